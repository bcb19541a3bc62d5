using System.Numerics;

namespace Grellix.Bench;

/// <summary>What the player sees in the wider world stays as light as the island.</summary>
static class PlacesBench
{
    static readonly (string Place, Vector3 Point)[] views =
    [
        ("the Steps", new(150, 0, 0)), ("the Den", new(215, 0, -20)), ("the fog", new(262, 0, 0)), ("the sandbank", new(275, 0, -68)),
        ("the snow base", new(410, 0, 45)), ("the drifts", new(540, 0, 70)), ("the root door", new(620, 0, 22)),
        ("the cocoon", new(-70, 0, -375)), ("the hall of giants", new(80, 0, -415)),
    ];

    public static void Run() => WholeGame.Play([Measure], content: "");

    static void Measure(WholeGame game)
    {
        if (!World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player)) throw new InvalidOperationException("There is no player");
        foreach (var (place, point) in views)
        {
            player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = point });
            for (var i = 0; i < 300; i++)
            {
                Frame.Turn(PlayedPlace.Step);
                RenderWorld.Current.Update();
            }

            Bench.Measure.AtMost(50_000, RenderWorld.Current.See(Camera.Main!).TriangleCount, $"triangles at {place}");
        }
    }
}
