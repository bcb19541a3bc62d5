/*
 * Plays short games from prepared beginnings and checks how a place is to be reached: whether the
 * way is open, what condition or gate closes it, and through which door it goes. A test hands
 * WholeGame.Play a body and a Beginning; the body turns frames, puts the hero somewhere, turns
 * again, and then asks Ways or GuidanceModel. The answer depends on where he stands, so standing
 * and turning have to come before asking. Check is the short form for tables of buildings that are
 * asked from the place where the beginning leaves him. Changes to kept data are made inside a
 * transaction scope.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What gates, piers and doors of the world answer to somebody who wants to go there.</summary>
public sealed class WaysTests
{
    /// <summary>
    /// Bounds the walk from door to door. It goes on while the count is at most 4, so it can take a
    /// fifth door and then stops; five doors are reported as a fault, and a circle ends there
    /// instead of running on.
    /// </summary>
    const int MostDoors = 4;

    /// <summary>
    /// Compared as text with the condition that the way returns, so another spelling of the same
    /// rule fails too.
    /// </summary>
    const string EastGate = "CompletedQuestsCount >= Gate_Quest_Unlock_Required_Count";

    /// <summary>Where he wants to go, what opens the first closed gate on the way, or through which door he goes.</summary>
    [Fact]
    public void The_way_says_what_closes_it_or_which_door_to_take()
    {
        // A null condition means that nothing closed lies on the way, a null door that he walks.
        // Garden, winter_base and cocoon give the same gate here because the answer names just the
        // first closed one, even where another lies behind it.
        Check(new Beginning(), ("pond", null, null), ("Quester_Rocket_Main", "Quest_5_Finished OR upgrades_Level >= 6", null), ("garden", EastGate, null), ("winter_base", EastGate, null), ("cocoon", EastGate, null), ("raft", "Quest_Rocket_4_Finished OR raft_Level >= 2 OR (Quest_Rocket_2_Finished AND NOT(Boat_Comes_Later))", null));
        // With the east gate behind him the garden is free, and winter_base now names the next
        // obstacle, steps_2_Opened, which the row above couldn't show.
        Check(new Beginning().BehindEastGate(), ("Quester_Rocket_Main", null, null), ("garden", null, null), ("level_boss", "steps_2_Opened", null), ("winter_base", "steps_2_Opened", null));
        // The door is the one to take first from where he stands, so goals in different lands can
        // share it, as upgrades and raft do.
        Check(new Beginning(KeptGame.Read("Underroot")), ("cocoon", null, "Portal"), ("laboratory", null, "Portal"), ("upgrades", null, "winter_sledge"), ("raft", null, "winter_sledge"));
    }

    /// <summary>Whoever stops a screen before its end, to look round, isn't there yet.</summary>
    [Fact]
    public void A_way_for_which_he_has_asked_stays_until_he_stands_at_the_building() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // The path starts empty and is filled by Ground.Path below; its Length and At mean nothing
        // before that.
        var (arrows, pad, path) = (World.Default.System<PlayerNavAidSystem>(), game.Get<ConstructionsModel>().Get("launch_pad"), new GroundPath());
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("upgrades").Pos + 25 * Vector3.UnitX);
        TestInterface.Turn(30);
        arrows.LeadToBuilding(pad);
        // Measured from the hero to the end of the arrows that are shown, not to the middle of the
        // pad, so the stops below lie on the line he would walk.
        Assert.True(World.Default.Ground.Path(game.Get<HeroesModel>().LocationPlayer.Position, arrows.ShownWayEnd!.Value, path));
        // Counted back from the end: on a path of 200 he stands at 140, 160 and 180, for a second
        // each, and the arrows must outlast each stop.
        foreach (var left in new[] { 60, 40, 20 })
        {
            RoundWalk.Stand(path.At(path.Length - left));
            TestInterface.Turn(60);
            Assert.True(arrows.IsLeading && arrows.ShownBuilding == pad.Key, $"The arrows are gone {left} steps before");
        }

        RoundWalk.Stand(path.At(path.Length));
        TestInterface.Turn(60);
        Assert.False(arrows.HasShownWay);
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>Who has caught some of them meanwhile gets on, and only has to rest.</summary>
    [Theory]
    [InlineData(0, "hopper")]
    [InlineData(5, "")]
    public void Who_has_to_get_away_twice_without_a_catch_is_led_to_others(int caught, string feared) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // The model holds his health, while the damage event wants his entity, so both are
        // fetched.
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        // One escape isn't enough to make him fear anybody, hence the empty answer after it. The
        // second decides: with nothing caught in between the hoppers are feared, with 5 more
        // caught they aren't.
        BeDrivenOff();
        Assert.Equal("", game.Get<Ways>().Feared);
        // For the row with 0 this changes no count, so the two rows differ in the catch alone.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Units.Lookup.GetOrCreate("hopper", out _).CaughtCount.Value += caught;
        BeDrivenOff();
        Assert.Equal(feared, game.Get<Ways>().Feared);

        void BeDrivenOff()
        {
            // If no hopper is found this stays the default entity; if there are several, the last
            // one is taken, because the loop doesn't stop at the first.
            Entity biter = default;
            foreach (var unit in World.Default.Filter.With<UnitComponent>().Build())
                if (unit.Get<UnitComponent>().model.Key == "hopper") biter = unit;
            // The event arrives with the next frame, so frames are turned before his health falls.
            // That way the attacker is already known when he drops to a quarter.
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent { targetEntityId = player, attackerEntityId = biter });
            TestInterface.Turn(2);
            using (game.App.UserDataService.Root.BeginTransactionScope()) hero.CurrentHealth = hero.Health / 4;
            TestInterface.Turn(2);
            using (game.App.UserDataService.Root.BeginTransactionScope()) hero.CurrentHealth = hero.Health;
            // At 60 frames a second this is 25 seconds, which separates one escape from the next.
            TestInterface.Turn(25 * 60);
        }
    }], content: "", beginning: new Beginning());

    /// <summary>He has just walked over the place where it stands now, or is still there. Not even for a moment is the line without a goal: it would take another one.</summary>
    [Theory]
    [InlineData(14)]
    [InlineData(0)]
    public void Who_stands_before_a_new_building_still_finds_his_way(float east) => WholeGame.Play([game =>
    {
        var (ways, spring, goal) = (game.Get<Ways>(), game.Get<ConstructionsModel>().Get("spring"), StepFinder.PlaceOf(game.Get<ConstructionsModel>().Get("upgrades")));
        // He stands on the site first and is then moved by 14 or by 0. With 0 he is in the middle
        // of the building at the moment it appears.
        RoundWalk.Stand(spring.Pos);
        TestInterface.Turn(5);
        RoundWalk.Stand(spring.Pos + new Vector3(east, 0, 0));
        TestInterface.Turn(5);
        using (game.App.UserDataService.Root.BeginTransactionScope()) spring.Data.Lvl.Value = 1;
        // Asked after each single frame for two seconds. A look at the end alone would miss a gap
        // of one frame, and that is enough to lose the goal.
        for (var frame = 0; frame < 120; frame++)
        {
            TestInterface.Turn(1);
            Assert.True(ways.To(goal.Position, goal.Radius, goal.Location).IsOpen, $"frame {frame}");
        }
    }], content: "", beginning: new Beginning());

    /// <summary>From each islet, beach and room, through as many doors as it takes. No way ends at something that leads elsewhere, as the launch pad does, or goes round in a circle.</summary>
    [Theory]
    [InlineData("Steps")]
    [InlineData("Frostcap")]
    [InlineData("Underroot")]
    public void From_everywhere_the_ways_lead_to_every_goal(string kept) => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (ways, ground, teleports, faults, walks) = (game.Get<Ways>(), World.Default.Ground, game.Get<TeleportsModel>(), new List<string>(), 0);
            // Buildings and rings of prey together, as places with a position, a radius and a
            // location. The same list serves as starts and as goals, so a place is also paired
            // with itself.
            var goals = game.Get<ConstructionsModel>().LocationValues.Select(StepFinder.PlaceOf).Concat(game.Get<UnitZonesModel>().LocationValues.Select(StepFinder.PlaceOf)).ToList();
            foreach (var start in goals)
            {
                // A place without ground inside its radius can't be a start, but it stays in the
                // list as a goal.
                if (!ground.Nearest(start.Position, start.Radius, out var stand)) continue;
                foreach (var goal in goals)
                {
                    var (at, doors) = (stand, new List<string>());
                    // Asks for the way, goes through the door it names, and asks again from where
                    // that door lets him out. The walk ends when no door is named, when the way is
                    // closed, or after too many doors.
                    while (WayFrom(at, goal) is { IsOpen: true, Door: { } door } way && doors.Count <= MostDoors)
                    {
                        doors.Add(door);
                        at = teleports.Get(way.Teleport!).TargetPosition;
                    }

                    // Read as: too many doors, or an open way without a gate whose end isn't on
                    // the same piece of ground as the goal. A way that ends at something closed is
                    // no fault, since a kept game needn't have opened everything.
                    if (doors.Count > MostDoors || WayFrom(at, goal) is { IsOpen: true, Gate: null } && ground.PieceAt(at, 10) != ground.PieceAt(goal.Position, goal.Radius)) faults.Add($"{start.Key} to {goal.Key}: {string.Join(", ", doors)}");
                    if (doors.Contains("launch_pad")) faults.Add($"{start.Key} to {goal.Key} by the launch pad");
                    walks++;
                }
            }

            // Faults are gathered so that one run shows up to 30 of them. More than 1000 walks
            // need at least 32 places, as 31 times 31 is 961; this keeps the test from passing on
            // a nearly empty list.
            Assert.True(faults.Count == 0 && walks > 1000, $"{faults.Count} of {walks}: {string.Join("\n", faults.Take(30))}");

            Way WayFrom(Vector3 from, StepPlace goal)
            {
                // A move to a place a few steps away would be ignored and the old answer kept.
                // Going to a far point first makes both moves large, so the new place counts.
                // Within a distance of 1 the old place will do.
                if (Vector3.Distance(from, ways.Here) > 1) ways.Move(new(0, 0, 10000)); // small steps don't count
                ways.Move(from);
                return ways.To(goal.Position, goal.Radius, goal.Location);
            }
        },
    ], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>In the Lagoon nobody sees the island's gates, and still the line must name what comes first.</summary>
    [Fact]
    public void What_opens_a_land_is_known_elsewhere() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            foreach (var building in new[] { "upgrades", "garden", "winter_base", "cocoon" })
            {
                // Both sides are computed here, with no gate written out: what the lands name as
                // their gates must equal what the way reports as closed. If one of the two changes
                // alone, this fails.
                var place = StepFinder.PlaceOf(game.Get<ConstructionsModel>().Get(building));
                Assert.Equal(Lands.GatesTo(Lands.Of(place)), game.Get<IWays>().ClosedTo(place.Position, place.Radius, place.Location));
            }
        },
    ], content: "", beginning: new Beginning());

    /// <summary>On foot it is sometimes as short, and he would be turned round at some invisible border.</summary>
    [Fact]
    public void From_all_of_the_snow_the_sledge_leads_to_the_rocket() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (ways, rocket) = (game.Get<IWays>(), game.Get<ConstructionsModel>().Get("Quester_Rocket_Main"));
            // Each row is a spot and the door expected from it. The first and the last are
            // counter-examples outside the snow, from where he walks.
            foreach (var (x, z, door) in new (float, float, string?)[] { (220, 14, null), (460, -100, "winter_sledge"), (600, -60, "winter_sledge"), (375, -103, "winter_sledge"), (404, -22, "winter_sledge"), (352, 45, "winter_sledge"), (440, 0, "winter_sledge"), (380, 60, "winter_sledge"), (376, 92, "winter_sledge"), (500, 60, "winter_sledge"), (-66, 18, null) })
            {
                RoundWalk.Stand(new(x, 0, z));
                TestInterface.Turn(60);
                // The coordinates stand on both sides so that a failure names the spot. A null
                // door is written as nothing, so on foot reads as "220 14: ".
                Assert.Equal($"{x} {z}: {door}", $"{x} {z}: {ways.To(rocket.Pos, rocket.Radius, rocket.Location).Door}");
            }
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>He has just come out of the snow, and its sledge is nearer than home.</summary>
    [Fact]
    public void From_all_of_the_Steps_one_walks_home() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (ways, wardrobe) = (game.Get<IWays>(), game.Get<ConstructionsModel>().Get("hero_skins"));
            // The spots go from the snow towards home. The sledge is right at 404 and no longer at
            // 310, so the change must lie between these two.
            foreach (var (x, z, door) in new (float, float, string?)[] { (404, -22, "winter_sledge"), (310, 0, null), (220, 14, null), (120, 0, null) })
            {
                RoundWalk.Stand(new(x, 0, z));
                TestInterface.Turn(60);
                Assert.Equal($"{x} {z}: {door}", $"{x} {z}: {ways.To(wardrobe.Pos, wardrobe.Radius, wardrobe.Location).Door}");
            }
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>By sledge it is sometimes nearer, but that takes a second one, or a long way back.</summary>
    [Fact]
    public void From_all_of_the_snow_one_door_leads_to_Underroot_and_the_bridge_to_the_Steps() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (ways, buildings) = (game.Get<IWays>(), game.Get<ConstructionsModel>());
            foreach (var (x, z) in new[] { (430, 85), (352, 45), (405, 34), (460, -100), (520, 24), (600, -60), (640, 26) })
            {
                RoundWalk.Stand(new(x, 0, z));
                TestInterface.Turn(60);
                // One text checks two goals: Portal for the cocoon, and nothing after the comma
                // for the garden, which means on foot.
                Assert.Equal($"{x} {z}: Portal, ", $"{x} {z}: {DoorTo("cocoon")}, {DoorTo("garden")}");
            }

            // The pattern with var matches whatever it is given and serves to name the building
            // inside one expression, so the null branch isn't taken.
            string? DoorTo(string key) => buildings.Get(key) is var goal ? ways.To(goal.Pos, goal.Radius, goal.Location).Door : null;
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 2));

    /// <summary>Wherever the line leads: whoever taps without reading lands where he did the last time.</summary>
    [Fact]
    public void The_buttons_of_the_sledge_keep_their_places_and_only_that_to_the_goal_is_green() => WholeGame.Play(
    [
        static game =>
        {
            // Chosen before he goes to the sledge, because the followed quest decides which of the
            // two buttons leads to his goal.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<FollowedQuest>().Choose(game.Get<QuestsModel>().Get("Quest_Rocket_4_1"));
            RoundWalk.Stand(game.Get<ConstructionsModel>().Get("sledge").Pos);
            TestInterface.Await("Collect"); // no sign is read through what he has earned
            TestInterface.Tap("Collect");
            TestInterface.Turn(120);
            // Without this the comparison of colours would say nothing, as neither button need be
            // the one to the goal.
            Assert.Equal("sledge_to_underroot", game.Get<GuidanceModel>().Teleport);
            var (frostcap, underroot) = (TestInterface.ButtonOf("To Frostcap"), TestInterface.ButtonOf("To Underroot"));
            // The order is checked by the edges: Frostcap ends before Underroot begins, although
            // Underroot is the goal here. The colours are merely compared with each other, not
            // with a fixed green.
            Assert.True(frostcap.Bounds.Right < underroot.Bounds.Left);
            Assert.NotEqual(frostcap.Look.Panel!.Fill, underroot.Look.Panel!.Fill);
        },
    ], content: "", // no other quest waits to be handed in
        beginning: Enumerable.Range(1, 41).Aggregate(new Beginning(KeptGame.Read("Underroot")).With("cocoon", 2), static (beginning, quest) => beginning.After($"Quest_{quest}")));

    /// <summary>The best ring may lie elsewhere. While a reward waits for a tap, the pointer leads on to whom he needs next.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Prey_in_sight_is_meant_not_the_middle_of_its_ring(bool hasReward) => WholeGame.Play(
    [
        game =>
        {
            var (guidance, hero, hoppers) = (game.Get<GuidanceModel>(), game.Get<HeroesModel>().LocationPlayer, World.Default.Filter.With<UnitComponent>().Build());
            foreach (var place in new[] { new Vector3(-6, 0, -16), new Vector3(8, 0, -4) })
            {
                using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Position.Value = place;
                TestInterface.Turn(60);
                var nearest = float.PositiveInfinity;
                foreach (var one in hoppers)
                    if (one.Get<UnitComponent>() is { model.Key: "hopper" } hopper) nearest = MathF.Min(nearest, Vector3.Distance(hopper.position, hero.Position));
                // The two rows differ in whether the next step is a claim; the target is a hopper
                // in both, so a waiting reward doesn't blank the pointer.
                Assert.Equal((hasReward, "hopper"), (guidance.Next!.IsClaim, guidance.Target?.Unit));
                // The target needn't be the very nearest. With the nearest at 10 it may be up to
                // 18 away, which leaves room for animals that walk on between choice and check.
                Assert.InRange(Vector3.Distance(guidance.Target!.Value.Position, hero.Position), 0, nearest * 1.5f + 3); // it has gone some steps since
                // Compared exactly: a target that equals the middle of a ring would mean that the
                // ring was chosen and not an animal.
                Assert.DoesNotContain(game.Get<UnitZonesModel>().AllValues, ring => ring.Pos == guidance.Target!.Value.Position);
            }
        },
    ], content: "", beginning: new Beginning().With("upgrades", hasReward ? 2 : 1));

    /// <summary>At the nest he sees the field in the west, at the lower edge of the picture. The one in the east is nearer, but out of sight.</summary>
    [Theory]
    [InlineData("hopper")]
    [InlineData("magpie")]
    public void Nobody_is_led_away_from_those_at_the_edge_of_the_picture(string wanted) => WholeGame.Play(
    [
        game =>
        {
            RoundWalk.Stand(new(-15, 0, 14));
            TestInterface.Turn(120);
            Assert.Equal(wanted, game.Get<GuidanceModel>().Target?.Unit);
            // Within 20 of the middle of the west meadow, which tells the field in the west from
            // the nearer one in the east.
            Assert.InRange(Vector3.Distance(game.Get<GuidanceModel>().Target!.Value.Position, game.Get<UnitZonesModel>().Get("west_meadow").Pos), 0, 20);
        },
    ], content: "", beginning: wanted == "hopper" ? new Beginning() : new Beginning().With("upgrades", 6).With("black_market", 1).With("spring", 1).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5")
        .Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    /// <summary>Its quest is done, so it waits only for a tap.</summary>
    [Fact]
    public void To_the_Crumblers_one_goes_first_to_the_gate_until_it_is_open() => WholeGame.Play(
    [
        static game =>
        {
            var (ways, ring) = (game.Get<IWays>(), game.Get<UnitZonesModel>().Get("crumblers"));
            // About 17 west of where the gate is expected, so it still lies between him and the
            // ring.
            RoundWalk.Stand(new(30, 0, -415));
            TestInterface.Turn(60);
            // If no gate is named, the default stands for the origin, some 418 away, and the range
            // fails with a number instead of an exception.
            Assert.InRange(Vector3.Distance(ways.To(ring.Pos, PreyFinder.RingRadius, ring.Def.location).Gate ?? default, new(47, 0, -415)), 0, 10);

            // The command sets the gate's timer going, and FinishGateOpening then ends it for the
            // gate with this key, so the test needn't wait for it.
            game.App.FlowContext.Execute(new UnlockGateTimerCommand("Zone3_Gate_1"));
            var gates = World.Default.System<GateTimerSystem>();
            foreach (var gate in gates.GetGateEntities())
                if (gate.Get<GateTimerComponent>().key == "Zone3_Gate_1") gates.FinishGateOpening(gate);
            TestInterface.Turn(60);
            // The same question as before the opening, and now the way must be open with no gate
            // left on it.
            Assert.Equal((true, null), (ways.To(ring.Pos, PreyFinder.RingRadius, ring.Def.location) is var way && way.IsOpen, way.Gate));
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).After("Quest_Zone3_1_1"));

    /// <summary>They are few, and it is cold there. But nobody is sent away from them.</summary>
    [Theory]
    [InlineData(512, -62, true)]
    [InlineData(464, -36, false)]
    public void The_big_Skidders_of_a_frozen_lake_count_only_for_whoever_is_there(float x, float z, bool isLed) => WholeGame.Play(
    [
        game =>
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<UnitsModel>().Get("big_skidder").Data.CaughtOnce.Value = true;
            // Ten seconds pass below, and with his arms at work he could empty the lake before the
            // check.
            World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // they are few
            RoundWalk.Stand(new(x, 0, z));
            TestInterface.Turn(600);
            // The second spot is about 55 from the first, and from there he must not be sent to
            // the lake, though the same animals live in it.
            Assert.Equal(isLed, game.Get<GuidanceModel>().StepTo("SnowFlake").Place?.Unit == "big_skidder");
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>He was led to others just before.</summary>
    [Fact]
    public void Whoever_goes_to_the_big_Skidders_of_a_frozen_lake_is_not_called_back() => WholeGame.Play(
    [
        game =>
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<UnitsModel>().Get("big_skidder").Data.CaughtOnce.Value = true;
            World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // they are few
            // Both calls play in the same game, from left to right. The second search therefore
            // runs after he was led to the ordinary skidders, and swapping them would test
            // something else.
            Assert.Equal(("skidder", "big_skidder"), (FindAt(464, -36), FindAt(512, -62)));

            string? FindAt(float x, float z)
            {
                RoundWalk.Stand(new(x, 0, z));
                TestInterface.Turn(600);
                // Null when no ring is found, which then fails the comparison.
                return game.Get<PreyFinder>().FindBest("Quest_28", "SnowFlake", 1000).Ring?.UnitKey;
            }
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>The market's next level opens that gate. All that it costs is paid, and only has to be collected.</summary>
    [Fact]
    public void A_full_bar_that_opens_a_gate_is_collected_before_he_saves_up() => WholeGame.Play(
    [
        static game =>
        {
            var guidance = game.Get<GuidanceModel>();
            RoundWalk.Stand(new(-61, 0, -370));
            TestInterface.Turn(120);
            // Finishes what guidance itself names as ready to hand in, until something else comes
            // next. The limit of 20 ends the loop if a command changes nothing.
            for (var i = 0; i < 20 && guidance.Next is { Kind: StepKind.HandIn } done; i++)
            {
                World.Default.Execute(new FinishQuestCommand(done.Part)); // what waits in older lands
                TestInterface.Turn(5);
            }

            // Tracked after the old rewards are gone, as those would otherwise come first in what
            // he is told.
            World.Default.Execute(new QuestReworkTrackCommand("Quest_Zone3_1_1", Track: true));
            TestInterface.Turn(5);
            Assert.True(guidance.Next is { About: "cave_market", Hint.Key: StepTexts.BAR_FULL }, $"He is told {guidance.Next}");
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("cave_market", 1).WithUpgrade("Cave_Mites", 3).WithUpgrade("Cave_Moths", 2).After("Quest_31"));

    /// <summary>Through the snow, with two doors on the way.</summary>
    [Fact]
    public void From_all_of_Home_Island_the_sledge_leads_to_Underroot() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (ways, cocoon) = (game.Get<IWays>(), game.Get<ConstructionsModel>().Get("cocoon"));
            // All start on Home Island at different distances from the sledge, and the first door
            // must be the same.
            foreach (var building in new[] { "black_market", "upgrades", "pond", "burrow", "spring" })
            {
                RoundWalk.Stand(game.Get<ConstructionsModel>().Get(building).Pos);
                TestInterface.Turn(5);
                Assert.Equal($"{building}: sledge", $"{building}: {ways.To(cocoon.Pos, cocoon.Radius, cocoon.Location).Door}");
            }
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 1));

    /// <summary>
    /// Each call plays a game of its own, so rows of one table share a state and tables don't
    /// influence one another.
    /// </summary>
    static void Check(Beginning beginning, params (string Building, string? Condition, string? Door)[] expected) => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(60);
            var (ways, buildings) = (game.Get<IWays>(), game.Get<ConstructionsModel>());
            // The answers come in the order of the rows and are compared pair by pair; the key is
            // carried along so that a failure names the building. He isn't moved here, so the
            // beginning alone decides from where the ways are asked.
            Assert.Equal(expected, expected.Select(row => buildings.Get(row.Building)).Select(building => (building.Key, ways.To(building.Pos, building.Radius, building.Location))).Select(static row => (row.Key, row.Item2.Condition, row.Item2.Door)));
        },
    ], content: "", beginning: beginning);
}
