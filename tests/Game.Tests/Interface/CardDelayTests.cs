/*
 * Walks the player up to building after building from several sides in kept games and measures how
 * many frames pass until the card is open. The one test steers with the joystick system as a
 * player would, lets go of the stick near the building and then counts. Stops that took too long
 * are gathered in a list, so a failure names them all with their side and time, instead of ending
 * at the first.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>At every building that he can reach, from all sides, among all who live there and whose animals his arms catch on the way.</summary>
[Trait("Pace", "long")]
public sealed class CardDelayTests(ITestOutputHelper output)
{
    /// <summary>From the middle of a building: he runs against most of them, or stops a step before.</summary>
    const float RightAtIt = 14, AStepBefore = 18, Start = 34;

    /// <summary>
    /// In frames, 60 to the second: 18 are 0.30 s.
    /// </summary>
    const int Latest = 18;

    /// <param name="kept">The game.</param>
    /// <param name="holds">His arms catch all the while, and he goes right up to each building.</param>
    [Theory]
    [InlineData("Minute 40", false)]
    [InlineData("Minute 40", true)]
    [InlineData("Steps", false)]
    [InlineData("Steps", true)]
    [InlineData("Evening 7", false)]
    [InlineData("Underroot", false)]
    public void Whoever_stops_at_a_building_sees_its_card_at_once(string kept, bool holds) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        TestInterface.Turn(60);
        var (stick, signs, hero) = (World.Default.System<JoystickInputSystem>(), World.Default.System<ConstructionUiDynamicDataSystem>(), game.Get<HeroesModel>().LocationPlayer);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var (late, stops) = (new List<string>(), 0);
        // Takes active buildings with a sign that he can walk to. ToList settles the choice before
        // the walking starts, which may change the game.
        foreach (var building in game.Get<ConstructionsModel>().LocationValues.Where(static one => one is { IsActive: true, WorldUIKey.Length: > 0 } && World.Default.System<PlayerNavAidSystem>().CanWalkTo(one.Pos, one.Radius)).ToList())
        {
            if (!World.Default.System<ConstructionGeneratorSystem>().TryFind(building.Key, out var entity) || entity.Has<ConstructionInactiveMarker>() || !signs.HasToSay(entity)) continue;
            var size = GroundBeside.RoomAround(entity);
            // Eight sides lie 45 degrees apart. With holds only 0, 2, 4 and 6 are taken, and even
            // sides are those where he goes right up to the building.
            for (var side = 0; side < 8; side += holds ? 2 : 1)
            {
                // SinCos gives the sine first: side 0 points along z, side 2 along x.
                var (x, z) = MathF.SinCos(side * MathF.Tau / 8);
                var way = new Vector3(x, 0, z) * size;
                // A side is left out if there is no ground near the start or something blocks the
                // way in. For a size of 1 he starts at 34 and the way is checked up to 19.
                if (!World.Default.Ground.Nearest(building.Pos + way * Start, 1, out var start) || World.Default.Ground.Blocked(start, building.Pos + way * (AStepBefore + 1))) continue;
                RoundWalk.Stand(start);
                TestInterface.Turn(5);
                // He walks for 90 frames at most, because a building may stop him before the
                // wanted distance.
                for (var i = 0; i < 90 && Vector3.Distance(hero.Position, building.Pos) > (side % 2 == 0 ? RightAtIt : AStepBefore) * size; i++)
                {
                    // The stick points against the way out from the building, that is, towards it.
                    stick.OnJoystickMove(new Vector2(-x, -z));
                    Turn();
                }

                stick.OnJoystickDrop();
                if (game.App.Navigator!.Count > 1) game.App.FlowContext.RootNavigator.PopToFirst(); // a reward
                var (frames, isHit) = (0, false);
                // The sign must belong to this building and the card be really open; an open card
                // of a neighbour does not count. After 180 frames the stop is given up and counts
                // as late.
                for (; frames < 180 && !(entity.Has<OpenSignMarker>() && World.Default.System<WorldViewUpdateSystem>().IsCardOpen); frames++)
                {
                    Turn();
                    isHit |= !World.Default.System<HeroRestSystem>().IsSafe;
                }

                if (isHit) continue; // he has to see who strikes
                stops++;
                if (frames > Latest) late.Add($"{building.Key} from {way:0.0}: {frames / 60d:0.00} s");
            }
        }

        output.WriteLine($"{stops} stops");
        // With few stops the empty list of late ones would prove little.
        Assert.True(stops > 15, $"{stops}");
        Assert.True(late.Count == 0, $"{late.Count} of {stops}: {string.Join("\n", late)}");

        // The marker is set anew before each frame, so his arms are still catching in every frame
        // that is measured.
        void Turn()
        {
            if (holds) player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));
}
