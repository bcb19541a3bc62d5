using System.Numerics;
using Grellix.Engine.Tests;

namespace Grellix.Game.Tests;

public class PocketTests
{
    const int Ways = 16;
    const float Step = 0.4f;

    /// <summary>Whoever runs against a house or a tree slides past it. Two that stand too close would hold him, unless he turns back.</summary>
    [Fact]
    public void Nothing_on_the_island_holds_who_steers_past_it() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Wait(1);
        var ground = place.World.Ground.Mesh!;
        var stuck = new Dictionary<(int, int), HashSet<int>>();
        for (var x = -110; x <= 60; x += 5)
            for (var z = -70; z <= 140; z += 5)
                for (var turn = 0; turn < Ways; turn++)
                    if (ground.Nearest(new Vector2(x, z), 0.1f, -1, out var start) >= 0 && Run(ground, start, turn) is { } end)
                    {
                        var spot = ((int)MathF.Round(end.X / 3) * 3, (int)MathF.Round(end.Y / 3) * 3);
                        if (!stuck.TryGetValue(spot, out var ways)) stuck[spot] = ways = [];
                        ways.Add(turn);
                    }

        Assert.DoesNotContain(stuck, static spot => spot.Value.Any(turn => spot.Value.Contains((turn + 1) % Ways) && spot.Value.Contains((turn + 2) % Ways)));
    });

    /// <returns>Where it stands still, though there is ground behind what is before it: else it is the shore.</returns>
    static Vector2? Run(GroundMesh ground, Vector2 place, int turn)
    {
        var (x, z) = MathF.SinCos(turn * MathF.Tau / Ways);
        var way = new Vector2(x, z);
        for (var i = 0; i < 60; i++) place = ground.Slide(place, way * Step, -1, 0.7f);
        var stands = Vector2.Distance(place, ground.Slide(place, way * Step, -1, 0.7f)) < 0.05f;
        return stands && (ground.Nearest(place + way * 14, 0.5f, -1, out _) >= 0 || ground.Nearest(place + way * 22, 0.5f, -1, out _) >= 0) ? place : null;
    }
}
