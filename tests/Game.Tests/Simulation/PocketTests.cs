using System.Numerics;
using Grellix.Engine.Tests;

namespace Grellix.Game.Tests;

public class PocketTests
{
    const int Ways = 16;
    const float Step = 0.4f;

    /// <summary>Whoever runs against a house, a tree or the shore slides past it. Two that stand too close would hold him, unless he turns back.</summary>
    /// <param name="scene">All its lands, and the planets.</param>
    /// <param name="kept">What stands there by then. Empty: a new game.</param>
    /// <param name="opensGates">All of them, whatever they ask for.</param>
    [Theory]
    [InlineData("scenes/Main", "", false)]
    [InlineData("scenes/Main", "Underroot", true)]
    [InlineData("scenes/Lagoon", "Lagoon", false)]
    public void Nothing_holds_who_steers_past_it(string scene, string kept, bool opensGates) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: kept.Length > 0 ? new Beginning(KeptGame.Read(kept)).Save() : null);
        place.Enter(scene);
        place.Wait(1);
        if (opensGates)
        {
            foreach (var blocker in Scenes.GetAll<GroundBlocker>())
                if (blocker.Object.Name == "Door") blocker.Enabled = false;
            place.Wait(1);
        }

        var ground = place.World.Ground.Mesh!;
        var stuck = new Dictionary<(int, int), HashSet<int>>();
        foreach (var corner in ground.Vertices)
            for (var turn = 0; turn < Ways; turn++)
                if (Holds(ground, corner, turn))
                {
                    var spot = ((int)MathF.Round(corner.X / 3) * 3, (int)MathF.Round(corner.Y / 3) * 3);
                    if (!stuck.TryGetValue(spot, out var ways)) stuck[spot] = ways = [];
                    ways.Add(turn);
                }

        Assert.DoesNotContain(stuck, static spot => spot.Value.Any(turn => spot.Value.Contains((turn + 1) % Ways) && spot.Value.Contains((turn + 2) % Ways)));
    });

    /// <summary>Whoever is steered that way stands still, though there is ground to go to behind what is before him: else it is the shore.</summary>
    static bool Holds(GroundMesh ground, Vector2 corner, int turn)
    {
        var (x, z) = MathF.SinCos(turn * MathF.Tau / Ways);
        var (way, piece) = (new Vector2(x, z), ground.Islands[ground.Locate(corner)]);
        return Vector2.Distance(corner, ground.Slide(corner, way * Step, piece, 0.7f)) < 0.05f
            && (ground.Nearest(corner + way * 14, 0.5f, piece, out _) >= 0 || ground.Nearest(corner + way * 22, 0.5f, piece, out _) >= 0);
    }
}
