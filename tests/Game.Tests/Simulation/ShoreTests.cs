/*
 * Lets the creature run against shores, rocks and building sites, and checks where it ends up and
 * which way the arrows lead it. Each test opens a place from a saved game, then Enter loads the
 * scene and lets it settle, and Put moves the creature to each further start. Keys stay held until
 * Hold is called without any, so loops release them before the next start. Tests that try many
 * starts gather their failures and also check how many were tried, because starts without suitable
 * ground are skipped.
 */
using System.Numerics;
using Grellix.Engine.Shapes;
using Grellix.Engine.Tests;

namespace Grellix.Game.Tests;

/// <summary>What happens to who holds one direction at the water.</summary>
public class ShoreTests
{
    /// <summary>Whoever runs straight against the water stands there, and is carried nowhere.</summary>
    [Theory]
    [InlineData(-85, -15, -1, 0)]
    [InlineData(-102, 16, -0.73f, -0.68f)]
    [InlineData(45, -60, 0, -1)]
    public void A_shore_across_the_way_stops_the_creature(float x, float z, float east, float north) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var player = Enter(place, new Vector3(x, 0, z));
        place.System<JoystickInputSystem>().OnJoystickMove(new Vector2(east, north));
        place.Wait(4);
        // One more step in the held direction is blocked, so he really stands at the water and
        // didn't find a way past it.
        Assert.True(place.World.Ground.Blocked(player.Position, player.Position + new Vector3(east, 0, north)), $"{player.Position}");
        // The second vector is the direction turned by a right angle, so the product is how far he
        // slid sideways. For (0, -1) it is (1, 0, 0), and x may change by 3 at most.
        Assert.InRange(Vector3.Dot(player.Position - new Vector3(x, 0, z), new Vector3(-north, 0, east)), -3, 3);
    });

    /// <summary>All along the rock north of Underroot, also beside the door that stands before it. There is no sea.</summary>
    [Fact]
    public void The_rock_around_a_cave_neither_throws_back_nor_speaks_of_water() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Underroot")).Save());
        var player = Enter(place, new Vector3(-85, 0, -330));
        var (failures, heard) = (new List<string>(), new List<string>());
        // Subscribed before the first run, so that a message from any of the starts is kept for
        // the check at the end.
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        for (var x = -115; x <= -30; x += 5)
        {
            // The starts follow the rock: those from -115 to -65 lie at -318, those from -60 on at
            // -325.
            Put(place, player, new Vector3(x, 0, x is > -120 and < -60 ? -318 : -325));
            var (start, farthest, back) = (player.Position, player.Position.Z, 0f);
            place.Hold(KeyCode.W);
            place.Turn(180, _ =>
            {
                // Holds the northernmost point so far and the greatest distance he fell behind it.
                // Comparing only start and end would miss a throw back that he made good again.
                farthest = MathF.Max(farthest, player.Position.Z);
                back = MathF.Max(back, farthest - player.Position.Z);
            });
            place.Hold();
            // Up to 2 back is allowed. Sideways he may go 12, or twice as far as he came forward:
            // 10 forward allow 20, but 3 forward only 12.
            if (back > 2 || MathF.Abs(player.Position.X - start.X) > MathF.Max(12, 2 * (farthest - start.Z))) failures.Add($"{start} to {player.Position}, {back:0} back");
        }

        if (failures.Count > 0) Assert.Fail(string.Join("\n", failures));
        Assert.DoesNotContain(UiConstants.Messages.NO_SWIMMING, heard);
    });

    /// <summary>Those who bite live north of it, and away from them there is only water.</summary>
    [Fact]
    public void Past_those_who_bite_a_slanting_shore_leads_on() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Underroot")).Save());
        var player = Enter(place, new Vector3(26, 0, -66));
        place.Hold(KeyCode.A);
        place.Wait(3);
        // From 26 that is more than 46 to the west in three seconds, which he can't do if the
        // shore holds him up.
        Assert.True(player.Position.X < -20, $"{player.Position}");
    });

    /// <summary>West of both rings there is only water. Whoever runs away from them isn't left standing there.</summary>
    [Theory]
    [InlineData("slingers", 72, KeyCode.A)]
    [InlineData("slingers", 62, KeyCode.A)]
    [InlineData("snappers", -71, KeyCode.A)]
    public void Whoever_flees_from_those_who_bite_is_led_along_the_shore(string ring, float z, KeyCode key) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("burrow", 1).Save());
        var player = Enter(place, new Vector3(110, 0, 2));
        place.Wait(1);
        var biters = place.App.Get<UnitZonesModel>().Get(ring);
        Put(place, player, new Vector3(106, 0, z));
        place.Hold(key);
        place.Wait(3);
        // Beyond the patrol area and the radius of detection together, no animal at the edge of
        // its patrol notices him. With 10 and 8 he would have to be more than 18 away.
        Assert.True(Vector3.Distance(player.Position, biters.Pos) > biters.Def.maxPatrolArea + biters.Unit.DetectionRadius, $"{player.Position}");
    });

    /// <summary>In all eight directions, from the shore around each red ring. Who steers at it gets there.</summary>
    [Fact]
    public void No_shore_holds_or_leads_among_those_who_bite() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("burrow", 1).Save());
        var player = Enter(place, new Vector3(110, 0, 2));
        place.Wait(1);
        var (ground, failures, tried) = (place.World.Ground, new List<string>(), 0);
        var rings = new List<UnitZoneModel>();
        // The rings are listed before the first run, as the frames turned below may change which
        // zones are active. Rings without ground at their middle are left out.
        foreach (var zone in place.World.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().Build())
            if (zone.Get<UnitZoneComponent>().model is var model && model.Unit.FightsBack && ground.Nearest(model.Pos, 1, out _)) rings.Add(model);
        foreach (var ring in rings)
            for (var turn = 0; turn < 8; turn++)
            {
                // SinCos gives the sine first, so turn 0 looks along x and turn 2 along z. The
                // order has to match SteeringTests.Keys, whose entry of the same number is held
                // below.
                var (z, x) = MathF.SinCos(turn * MathF.Tau / 8);
                var ahead = new Vector3(x, 0, z);
                for (var side = -1; side <= 1; side += 2)
                {
                    // Starts beside the ring, not before it: for turn 0 the offset is along z,
                    // once to each side. So straight ahead leads past the animals, and only the
                    // shore could turn him towards them.
                    var edge = ring.Pos + new Vector3(-z, 0, x) * (side * (ring.PatrolBox.X + 8));
                    // Moves ahead in steps of 1 until one is blocked, or for about 30 if none is.
                    var start = edge;
                    while (!ground.Blocked(start, start + ahead) && Vector3.Distance(start, edge) < 30) start += ahead;
                    // Puts the start on the ground and passes over places without any, or where
                    // nothing blocks the next 20: there is no shore to test.
                    if (!ground.Nearest(start, 1, out start) || !ground.Blocked(start, start + ahead * 20)) continue;
                    Put(place, player, start);
                    if (IsInRing()) continue; // whoever is among them finds his own way
                    tried++;
                    var before = Vector3.Distance(start, ring.Pos);
                    place.Hold(SteeringTests.Keys[turn]);
                    place.Wait(1.5);
                    place.Hold();
                    // Both must hold for a failure: he came more than 3 nearer to the ring, and he
                    // is now where an animal notices him.
                    if (Vector3.Distance(player.Position, ring.Pos) < before - 3 && IsInRing()) failures.Add($"{ring.Key}: {start} towards {string.Join('+', SteeringTests.Keys[turn])} to {player.Position}");
                }
            }

        // Without this the test would also pass if every start had been skipped.
        Assert.True(tried > 3, $"{rings.Count} rings, {tried} shores");
        if (failures.Count > 0) Assert.Fail(string.Join("\n", failures));

        // Asks all animals whose attack zone is visible, not only those of the ring that is being
        // tested.
        bool IsInRing()
        {
            foreach (var biter in place.World.Filter.With<UnitComponent>().With<UnitAttackZoneVisibleMarker>().Build())
                if (biter.Get<UnitComponent>() is var unit && Vector3.Distance(unit.position, player.Position) < unit.model.DetectionRadius) return true;
            return false;
        }
    });

    /// <summary>Straight across the meadow it would be shorter, but bushes and lamps stand there.</summary>
    [Fact]
    public void Arrows_follow_the_paths() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().Save());
        var player = Enter(place, new Vector3(112, 0, 0));
        var goal = new Vector3(160, 0, 56);
        place.System<PlayerNavAidSystem>().Show("way", goal, 30, loop: false, navTemplate: null, 5);
        place.Turn(2);
        AssertOnPaths(0.8f);
        // The arrows have to be laid anew from here and still keep to the paths.
        Put(place, player, new Vector3(116, 0, 3)); // a little on, and aside
        place.Turn(2);
        AssertOnPaths(0.8f);

        void AssertOnPaths(float least)
        {
            var line = Scenes.Find("PathArrows")!.GetBelow<Line>(inactive: true)!.points;
            Assert.InRange(Vector3.Distance(line[^1], goal), 0, 8);
            var paths = place.World.Ground.Ways.Select(static way => way.Line()).ToList();
            // Takes ten points from each piece of the line: number 13 lies 0.3 along the second
            // piece. Heights are set to 0, so that only the distance on the map counts.
            var points = Enumerable.Range(0, (line.Count - 1) * 10).Select(i => Vector3.Lerp(line[i / 10], line[i / 10 + 1], i % 10 / 10f) with { Y = 0 }).ToList();
            // The share of points less than 5 from some path. It has to be at least 0.8, which
            // leaves room for the way to and from the paths.
            Assert.InRange(points.Count(point => paths.Exists(path => path.Min(stone => Vector3.Distance(stone, point)) < 5)) / (float)points.Count, least, 1);
        }
    });

    /// <summary>Across each red ring from eight sides, as far as there is ground. In Underroot some only hit back, but arms take hold of them by themselves.</summary>
    [Theory]
    [InlineData("", 110, 2)]
    [InlineData("Underroot", 78, -418)]
    public void Arrows_lead_round_those_who_hurt(string land, float east, float north) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: (land == "" ? new Beginning().BehindEastGate().With("burrow", 1) : new Beginning(KeptGame.Read(land)).With("cocoon", 6)).Save());
        var player = Enter(place, new Vector3(east, 0, north));
        place.Wait(1);
        var (ground, arrows, failures, tried) = (place.World.Ground, place.System<PlayerNavAidSystem>(), new List<string>(), 0);
        var rings = new List<UnitZoneModel>(); // what he catches on his way may open others
        foreach (var zone in place.World.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().Build())
            if (zone.Get<UnitZoneComponent>().model is { HasActiveUnits: true, Unit.FightsBack: true } ring) rings.Add(ring);
        foreach (var ring in rings)
        {
            // How far the danger goes from the middle. With a patrol area of 10 and a visible zone
            // of 8 it is 18, and the two ends below lie 30 from the middle on opposite sides.
            var reach = ring.Def.maxPatrolArea + (ring.Unit.Def.visibleAttackZone ? ring.Unit.DetectionRadius : UnitVisualAttackZoneSystem.Margin);
            for (var turn = 0; turn < 8; turn++)
            {
                var (z, x) = MathF.SinCos(turn * MathF.Tau / 8);
                var (from, to) = (ring.Pos + (reach + 12) * new Vector3(x, 0, z), ring.Pos - (reach + 12) * new Vector3(x, 0, z));
                // Only pairs with ground at both ends and a way between them are tried, so a
                // missing line below is a failure and not a matter of the land.
                if (!ground.Nearest(from, 1, out _) || !ground.Nearest(to, 1, out _) || !ground.CanWalk(from, to, 1)) continue;
                Put(place, player, from);
                arrows.TurnBack(); // the nearest way alone is drawn
                tried++;
                arrows.Show("way", to, 30, loop: false, navTemplate: null, 5);
                place.Turn(2);
                var line = Scenes.Find("PathArrows")!.GetBelow<Line>(inactive: true)!;
                // No line at all is a failure too, and has to be asked first, because Min throws
                // on an empty list. The heights are dropped, as the reach is measured on the map.
                if (line.points.Count == 0) failures.Add($"{ring.Key} from {from}: none");
                else if (line.points.Min(point => Vector3.Distance(point with { Y = 0 }, ring.Pos)) is var nearest && nearest < reach) failures.Add($"{ring.Key} from {from}: {nearest} of {reach}");
                // The arrows are taken away and two frames pass, so that the next pair doesn't
                // read this line.
                arrows.Hide("way");
                place.Turn(2);
            }
        }

        Assert.InRange(tried, 6, 100);
        Assert.True(failures.Count <= 3, string.Join("\n", failures)); // at the sea, and to and from the end of the cave behind the Moths
    });

    /// <summary>In all lands, from the buildings and rings to some that are near.</summary>
    [Fact]
    public void Arrows_go_round_what_stands_there() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Underroot")).Save());
        var player = Enter(place, new Vector3(0, 0, 0));
        place.Wait(1);
        var (ground, arrows, failures, tried) = (place.World.Ground, place.System<PlayerNavAidSystem>(), new List<string>(), 0);
        var places = place.App.Get<ConstructionsModel>().AllValues.Select(static building => building.Pos).Concat(place.App.Get<UnitZonesModel>().AllValues.Select(static ring => ring.Pos)).ToList();
        // From each place it takes others more than 45 and less than 170 away, sorted by distance,
        // and of these the first, the fifth and the ninth. That mixes near and farther goals
        // without trying all pairs.
        foreach (var from in places)
            foreach (var to in places.Where(to => Vector3.Distance(from, to) is > 45 and < 170).OrderBy(to => Vector3.Distance(from, to)).Where(static (_, i) => i % 4 == 0).Take(3))
            {
                // A building's middle may not be ground itself, so the ends may lie up to 15 from
                // it. The creature is put at the ground that was found.
                if (!ground.Nearest(from, 15, out var start) || !ground.Nearest(to, 15, out _) || !ground.CanWalk(from, to, 15)) continue;
                Put(place, player, start);
                tried++;
                arrows.Show("way", to, 30, loop: false, navTemplate: null, 5);
                place.Turn(2);
                var points = Scenes.Find("PathArrows")!.GetBelow<Line>(inactive: true)!.points.ConvertAll(static point => point with { Y = 0 });
                // Things near either end don't count, as the way has to begin and end beside
                // something. With a Reach of 5 a thing counts if it is more than 20 from both
                // ends, and the line goes through it if one of ten points on each piece is less
                // than 3 from its middle. Math.Max keeps the count from being negative when there
                // are no points, which Range would refuse.
                var through = ground.Things.Where(thing => Vector3.Distance(thing.Transform.Position, start) > 15 + thing.Reach && Vector3.Distance(thing.Transform.Position, to) > 15 + thing.Reach
                    && Enumerable.Range(0, Math.Max(points.Count - 1, 0) * 10).Any(i => Vector3.Distance(Vector3.Lerp(points[i / 10], points[i / 10 + 1], i % 10 / 10f), thing.Transform.Position) < 0.6f * thing.Reach)).ToList();
                if (through.Count > 0) failures.Add($"{start} to {to}: {string.Join(", ", through.Select(static thing => $"{thing.Object.Transform.Parent?.Object.Name} {thing.Transform.Position}"))}");
                arrows.Hide("way");
                place.Turn(2);
            }

        // At least 60 ways must have been tried, or the few failures allowed below would say
        // little.
        Assert.InRange(tried, 60, 1000);
        Assert.True(failures.Count <= 3, $"{failures.Count} of {tried}\n{string.Join("\n", failures)}");
    });

    /// <summary>The site of a house is flat. Once it stands, it is solid, and the creature isn't left inside.</summary>
    [Fact]
    public void One_walks_over_an_empty_site_until_a_house_stands_there() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var player = Enter(place, default);
        var site = place.App.Get<ConstructionsModel>().Get("black_market");
        Assert.Equal(0, site.Lvl);
        // About 15 from the middle, so to end within 9 of it he has to walk onto the site.
        Put(place, player, site.Pos + new Vector3(5, 0, -14));
        place.Hold(KeyCode.W);
        place.Wait(0.7);
        place.Hold();
        Assert.InRange(Vector3.Distance(player.Position, site.Pos), 0, 9);

        place.World.Execute(new UpgradeConstructionFreeCommand(site.Key, 1));
        var farthest = 0f;
        // Compares his place frame by frame, so last is renewed only after the body has measured.
        // A single jump would show up as one large distance.
        for (var (i, last) = (0, player.Position); i < 90; i++, last = player.Position)
        {
            place.Turn();
            farthest = MathF.Max(farthest, Vector3.Distance(last, player.Position));
        }

        Assert.Equal(1, site.Lvl);
        // He is outside the house but still near it, and with at most 2 in any frame he was pushed
        // out gradually.
        Assert.InRange(Vector3.Distance(player.Position, site.Pos), 11.5f, 20);
        Assert.InRange(farthest, 0, 2);
    });

    /// <summary>He stands on the far side of its site, where it will hide him.</summary>
    [Fact]
    public void A_new_house_lets_the_creature_out_before_it() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        var player = Enter(place, default);
        var site = place.App.Get<ConstructionsModel>().Get("medal_shop");
        // He starts 8 behind the middle, at the greater z. The range below is negative, so he has
        // to come out on the opposite side and not at the nearest edge.
        Put(place, player, site.Pos + new Vector3(0, 0, 8));
        place.World.Execute(new UpgradeConstructionFreeCommand(site.Key, 1));
        place.Wait(2);
        Assert.InRange(player.Position.Z - site.Pos.Z, -20, -8);
    });

    /// <summary>
    /// Loads the main scene and gives it 60 frames before the creature is moved. The model it
    /// returns is the one that Put and the checks go on using.
    /// </summary>
    static HeroModel Enter(PlayedPlace place, Vector3 start)
    {
        place.Enter("scenes/Main");
        place.Turn(60);
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        Put(place, player, start);
        return player;
    }

    /// <summary>
    /// The entity is passed by reference, so if the teleport assigns another one, the model has it
    /// too. The ten frames let the move take effect before keys are held or places read.
    /// </summary>
    static void Put(PlayedPlace place, HeroModel player, Vector3 start)
    {
        place.System<TeleportSystem>().TeleportHero("", player.Guid, start, ref player.entity);
        place.Turn(10);
    }
}
