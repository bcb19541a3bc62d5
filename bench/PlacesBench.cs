/*
 * Holds the picture in different parts of the game to one limit of triangles. Run plays four games
 * one after another, each from its own beginning. In each the player is sent to a point, frames
 * are turned there, and Count looks through the main camera. Sending and counting go through
 * World.Default and RenderWorld.Current, so they belong inside a WholeGame.Play.
 */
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
        ("the laboratory", new(222, 0, -336)), ("the workshop", new(222, 0, -466)),
    ];

    public static void Run()
    {
        Measure.Repeats = false;
        WholeGame.Play([static _ => MeasurePlaces()], content: "");
        WholeGame.Play([MeasureHelpers], content: "", beginning: new Beginning().BehindEastGate()
            .With("upgrades", 12).With("black_market", 12).With("spring", 12).With("burrow", 12).With("pond", 5).With("hero_skins", 1).With("bot_shop", 1)
            .WithUpgrade("Bot_Catchers", 4).WithUpgrade("Bot_Delivers", 4).WithUpgrade("bot_deliver", 1).WithUpgrade("bot_catcher_winter", 1));
        WholeGame.Play([static _ => MeasureAt("the carousel with all its riders", new(20, 0, 44))], content: "", beginning: new Beginning().BehindEastGate().After("Quest_Stars_Main").With("carousel", 10));
        WholeGame.Play([static _ => MeasureAt("the finished raft", new(0, 0, -4))], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 10));
    }

    static void MeasurePlaces()
    {
        // One game serves for all views, in the order of the table, so a later place is measured
        // with whatever the earlier visits left behind.
        foreach (var (place, point) in views) MeasureAt(place, point);
    }

    static void MeasureAt(string place, Vector3 point)
    {
        Send(Player, point);
        Turn(300);
        Count($"at {place}");
    }

    /// <summary>On the finished island all of them come to the same building.</summary>
    static void MeasureHelpers(WholeGame game)
    {
        var pages = game.App.Navigator!;
        game.App.SetNavigator(null!); // where there are no pages, nobody is introduced
        game.App.InitiateFlow(new UpdateBotsCountFlow(), checkSingle: false).Done();
        // The pages are back before the first frame is turned below.
        game.App.SetNavigator(pages);
        foreach (var (building, point) in new[] { ("nest", new Vector3(0, 0, -26)), ("market", new Vector3(20, 0, 30)) })
        {
            Send(Player, point);
            Turn(300);
            var count = 0;
            // Spreads the helpers over two rows, 6 apart along x. The count goes up between the
            // two uses: the first helper gets x = -24 and z = 1 * 6 - 4 = 2, the second x = -18
            // and z = -4, the third x = -12 and z = 2 again.
            foreach (var helper in World.Default.Filter.With<BotComponent>().Build())
                Send(helper, point + new Vector3(count++ * 6 - 24, 0, count % 2 * 6 - 4));
            Turn(5);
            Count($"at the {building} with {count} helpers beside it");
        }
    }

    /// <summary>
    /// Searched anew at each use, because every game played here has its own player.
    /// </summary>
    static Entity Player => World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player) ? player : throw new InvalidOperationException("There is no player");

    static void Send(Entity creature, Vector3 point) => creature.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = point });

    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            Frame.Turn(PlayedPlace.Step);
            // Count asks the render world and not the game, so it has to be brought up to date
            // after the frame.
            RenderWorld.Current.Update();
        }
    }

    static void Count(string where) => Measure.AtMost(55_000, RenderWorld.Current.See(Camera.Main!).TriangleCount, $"triangles {where}");
}
