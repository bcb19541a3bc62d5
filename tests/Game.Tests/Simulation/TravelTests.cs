/*
 * Plays journeys through the whole game: past fog, through teleports between lands and rooms, and
 * by boat between places. Each test gives WholeGame.Play one or two steps, and a second step
 * checks what the first has left in the save. Flows and commands are only set off by a call; they
 * do their work while Turn runs frames, so a check needs enough turns before it. Change writes
 * player data and saves it, Put moves the hero, and GoTo changes the place and checks the zone.
 * The world is the shared World.Default, from which the tests also read markers and entity counts.
 */
using System.Diagnostics;
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Fog that is bought away, and ways that nobody walks, in the places of the game.</summary>
public class TravelTests
{
    static readonly Vector3 atTheFog = new(290, 0, 0);

    [Fact]
    public void A_cell_of_fog_is_paid_once_however_often_it_is_tapped() => WholeGame.Play([static game =>
    {
        var areas = game.Get<FogAreasModel>();
        var (fog, next) = (areas.Get("steps_fog"), new Vector3(303, 0, 0));
        // Enough for one cell at 12,000 with 3,000 left over, so the sum at the end shows whether
        // exactly one price was taken.
        Change(game, static game => game.Data.Currencies.Get("Money").Amount.Value = 15_000);
        Put(atTheFog);
        Assert.True(areas.IsCatchingLockedAtPosition(next));

        // The spot is looked up once, before the first tap. The second tap therefore hits the same
        // place on the screen whether or not the price is still shown there.
        var box = ScreenLayers.Find("12.0K") ?? throw new InvalidOperationException("There is no price");
        for (var i = 0; i < 2; i++)
        {
            Input.PointerDown(0, new Vector2(box.MidX, box.MidY));
            Turn(0.02f);
            Input.PointerUp(0, new Vector2(box.MidX, box.MidY));
            Turn(0.02f);
        }

        Turn(0.5f);
        Assert.False(areas.IsCatchingLockedAtPosition(next));
        Assert.Equal(15_000 - 12_000, game.Get<CurrenciesModel>().Get("Money").Amount);
        Assert.All([8, 18], cell => Assert.Equal(FogAreaCellUnlockAvailabilityType.AlreadyUnlocked, fog.GetCellUnlockAvailability(cell))); // they hide nothing of their own
    }], content: "");

    [Theory]
    [InlineData("portal_door", "caves_biom", "World3", "Between the roots")]
    [InlineData("caves_portal", null, "Default", "Between the roots")]
    [InlineData("sledge", null, "Default", "Through the snow")]
    [InlineData("laboratory_door", "caves_biom", "World3", "Through the laboratory door")]
    public void A_journey_is_seen_and_ends_at_its_place_in_one_step_and_the_load_keeps_its_share(string key, string? biom, string zone, string scene) => WholeGame.Play(
        [
            game =>
            {
                var (hero, teleport) = (game.Get<HeroesModel>().LocationPlayer, game.Get<TeleportsModel>().Get(key));
                Change(game, static game =>
                {
                    var load = game.Get<HeroesModel>().LocationPlayer.Data;
                    // The total and the amount of the single currency are set together, since the
                    // load is the sum of what he carries.
                    load.Cargo.Value = load.Currencies["Money"] = 5;
                });
                // Forget lets the flow go on by itself while the frames turn. The loop below looks
                // every two frames whether the journey has been counted.
                World.Default.InitiateFlow(new UseTeleportFlow(teleport)).Forget();
                while (teleport.UsedCount == 0) Turn(0.02f);
                Assert.Equal((biom, zone), (hero.BiomKey, game.Data.CurrentLocationZone.Value)); // in the same step in which it was counted
                // The share is compared and not the amount: 5 of 10 would pass as 10 of 20 if his
                // size changed on the way.
                Assert.Equal(5 / 10.0, (hero.CurrentCargo / hero.CargoSize).ToDoubleUnsafe(), 3); // where he arrives a home may buy it
                Assert.NotNull(ScreenLayers.Find(scene));
                Assert.Null(ScreenLayers.Find("Dots"));
                Turn(2);
                Assert.InRange(Vector3.Distance(teleport.TargetPosition, hero.Position), 0, 1);
                Assert.Null(ScreenLayers.Find(scene)); // the cover is gone
            },
            game =>
            {
                // What was saved must hold the whole journey: the place, the zone and a count of
                // one, so that loading neither repeats nor undoes it.
                var teleport = game.Get<TeleportsModel>().Get(key);
                Turn(0.5f);
                Assert.InRange(Vector3.Distance(teleport.TargetPosition, game.Get<HeroesModel>().LocationPlayer.Position), 0, 1);
                Assert.Equal((1, zone), (teleport.UsedCount, game.Data.CurrentLocationZone.Value));
            },
        ],
        content: "");

    /// <summary>Between them there is nothing to be seen but dark water.</summary>
    [Theory]
    [InlineData("cocoon", false)]
    [InlineData("laboratory", false)]
    [InlineData("upgrades", true)]
    public void From_Underroot_the_view_cuts_to_the_world_above(string building, bool isCut) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.App.Write(static data => data.CurrentLocationZone.Value = CoreConstants.LocationZones.WORLD_3);
        // The start lies in Underroot. The first two buildings are there as well, so the view may
        // glide to them; the way to the upgrades would cross the water, so it must cut.
        Assert.Equal(isCut, place.System<CameraFocusSystem>().ShouldUseCutBlend(new(-98, 0, -369), place.App.Get<ConstructionsModel>().Get(building).Pos));
    });

    [Fact]
    public void Trips_between_places_leave_nothing_behind() => WholeGame.Play([static _ =>
    {
        var counts = new List<int>();
        for (var trip = 0; trip < 4; trip++)
            foreach (var place in (string[])["Lagoon", "Main"])
            {
                World.Default.Execute(new RequestLocationChangeCommand(place));
                Turn(6);
                if (place == "Main") counts.Add(World.Default.EntityCount);
            }

        // The count is taken after each return to Main. counts[1] belongs to the second trip, so
        // whatever the first one creates for good doesn't look like a leak; only growth from there
        // to the fourth trip matters.
        Assert.InRange(counts[^1] - counts[1], -4, 4); // animals come and go
    }], content: "");

    /// <summary>He may still tap where its button was.</summary>
    [Fact]
    public void A_boat_offers_the_way_back_a_moment_after_the_ride() => WholeGame.Play([static game =>
    {
        foreach (var (place, key) in new[] { ("Main", "boat"), ("Lagoon", "lagoon_boat") })
        {
            if (game.Data.CurrentLocation.Value != place) GoTo(place);
            Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out var boat));
            var beside = boat.Get<ConstructionComponent>().position - 14 * Vector3.UnitZ;
            // He is put 44 units away first and then 14, so that he comes up to the boat as a
            // walker would and isn't beside it from the start.
            Put(beside - 30 * Vector3.UnitZ);
            Turn(1);
            Put(beside);
            Turn(5);
            Assert.True(boat.Has<OpenSignMarker>(), key);
            GoTo(place == "Main" ? "Lagoon" : "Main");
            World.Default.Execute(new RequestLocationChangeCommand(place)); // where he was
            var shut = 0;
            // The boat is looked up anew in each frame, as the place has been left and entered
            // again since the last look. While TryFind fails, the marker isn't asked for. After
            // 600 frames, ten seconds, the loop gives up and the last check fails.
            for (var i = 0; i < 600 && !(World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out boat) && boat.Has<OpenSignMarker>()); i++)
            {
                Frame.Turn(PlayedPlace.Step);
                // Counts frames in a row with just one entry on the navigator; any other number
                // starts it again from zero, so time under a cover doesn't count.
                shut = game.App.Navigator is { Count: 1 } ? shut + 1 : 0;
            }

            // At sixty frames a second that is between 0.75 and 4 seconds.
            Assert.InRange(shut, 45, 240); // his arms find prey there
            Assert.True(boat.Has<OpenSignMarker>(), key);
        }

        static void GoTo(string place)
        {
            World.Default.Execute(new RequestLocationChangeCommand(place));
            Turn(10);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>It floats between two shores.</summary>
    [Fact]
    public void Whoever_stops_at_the_boat_on_the_side_of_the_launch_pad_can_ride_it() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new RequestLocationChangeCommand("Main"));
        Turn(10);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("boat", out var boat));
        Put(new(14, 0, 182));
        Turn(3);
        Assert.True(boat.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>He has come for it. The way back waits for a moment.</summary>
    [Theory]
    [InlineData("laboratory")]
    [InlineData("workshop")]
    public void In_a_room_the_card_of_what_stands_there_is_open_at_once(string key) => WholeGame.Play([game =>
    {
        Turn(1);
        // He goes in by the door's own flow and isn't put beside the building, because the test is
        // about the card on arrival. The doors are named after what stands behind them, such as
        // laboratory_door.
        World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get($"{key}_door"))).Forget();
        Turn(4);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out var building));
        Assert.True(building.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3));

    /// <summary>Nobody buys in the room, and there he wants to pay.</summary>
    [Fact]
    public void What_he_brings_is_sold_at_the_door_of_a_room() => WholeGame.Play([static game =>
    {
        var (hero, ink) = (game.Get<HeroesModel>().LocationPlayer, game.Get<CurrenciesModel>().Get("CaveBlackElixir"));
        Put(game.Get<ConstructionsModel>().Get("laboratory_door").Pos - 10 * Vector3.UnitZ);
        Turn(1);
        // He gets the load when he already stands near the door, and the stock is read after that.
        // The sale must then add exactly these 20 and leave him with nothing.
        Change(game, _ => hero.Data.Cargo.Value = hero.Data.Currencies[ink.Key] = 20);
        var before = ink.Amount;
        World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("laboratory_door"))).Forget();
        Turn(4);
        Assert.Equal((before + 20, 0), (ink.Amount, hero.CurrentCargo));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3));

    [Fact]
    public void Each_way_leads_where_its_table_says_with_the_right_size_and_load_under_the_right_sky() => WholeGame.Play([static game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        var size = World.Default.Filter.With<PlayerHeroMarker>().With<ScaleComponent>().Build();
        var skies = new Dictionary<string, Color>();
        var pointedAt = World.Default.Filter.With<BasePointMarker>().Build();
        Turn(2);
        foreach (var teleport in game.Get<TeleportsModel>().Values)
        {
            // The load is set anew to the size he has before each journey, and must fill the size
            // he has after it, unless a home has bought it all. A half-full hero at the end is an
            // error.
            Change(game, game => hero.Data.Cargo.Value = hero.Data.Currencies["Money"] = hero.CargoSize); // full
            World.Default.InitiateFlow(new UseTeleportFlow(teleport)).Forget();
            Turn(8); // some show a scene
            Assert.True(size.TryFirst(out var player));
            // A way without a biom must leave him at scale 1, one with a biom at 0.25. All
            // conditions stand in one check, so that the message can show the whole state at once.
            Assert.True(
                (teleport.BiomKey, teleport.LocationZone, teleport.BiomKey is null ? 1f : 0.25f) == (hero.BiomKey, game.Data.CurrentLocationZone.Value, player.Get<ScaleComponent>().scale)
                && Vector3.Distance(teleport.TargetPosition, hero.Position) < 1 && (hero.CurrentCargo == hero.CargoSize || hero.CurrentCargo == BigDouble.Zero /* a home beside which it ends has bought it */) && !player.Has<BlockUserInputMarker>(),
                $"{teleport.Key}: {hero.BiomKey}, {game.Data.CurrentLocationZone.Value}, {player.Get<ScaleComponent>().scale}, {hero.Position}, {hero.CurrentCargo}");

            // The order of the cases matters. A room also has Z below -150, so X above 190 must be
            // asked first; at (-98, 0, -369) that fails and the second case gives cocoon. Whatever
            // matches none of the three is the home island.
            var home = hero.Position switch { { X: > 190, Z: < -150 } => "", { Z: < -150 } => "cocoon", { X: > 340 } => "winter_base", _ => "upgrades" };
            Assert.Equal(home, pointedAt.TryFirst(out var shown) ? shown.Get<ConstructionComponent>().model.Key : ""); // no way leads out of a closed room
            var (sign, name) = (LocalizationService.Localize($"TELEPORT_TO_{teleport.Key}"), home switch { "cocoon" => "To Underroot", "winter_base" => "To Frostcap", "upgrades" => "To Home Island", _ => "" });
            // Signs that don't begin with "To " may say anything. For a closed room the name is
            // empty, so a sign with "To " fails there too.
            Assert.True(!sign.StartsWith("To ", StringComparison.Ordinal) || sign == name, $"{teleport.Key} says {sign}, but leads {name}");
            var land = home.Length > 0 ? home : teleport.Key; // each room has its own light
            // The first arrival in a land records its colour, and TryAdd leaves it alone later.
            // Each further way into the same land is compared with it, so the light can't depend
            // on where he came from.
            skies.TryAdd(land, RenderWorld.Current.Sky!.color);
            Assert.Equal(skies[land], RenderWorld.Current.Sky!.color);
        }

        // The comparisons above would also pass if there were one colour everywhere; this rules
        // that out.
        Assert.Equal(5, skies.Values.Distinct().Count());
    }], content: "", beginning: new Beginning().After("Quest_5").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After("Quest_13")); // the piers to the rocket and to the launch pad are there

    /// <summary>The game may end in each frame, and what is saved by then must fit together.</summary>
    [Fact]
    public void Who_leaves_in_the_middle_of_a_catch_drags_nobody_along_and_is_never_half_way() => WholeGame.Play([static game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        var catching = World.Default.Filter.With<PlayerHeroMarker>().With<HeroIsFishingMarker>().Build();
        var caught = World.Default.Filter.With<UnitCatchingMarker>().Build();
        foreach (var way in game.Get<TeleportsModel>().Values.Select(static teleport => teleport.Key).Append("Lagoon"))
        {
            GoHome(game);
            // Waits up to 1,200 frames, twenty seconds, for a catch to begin, since leaving
            // without one would prove nothing.
            for (var i = 0; i < 600 && catching.IsEmpty; i++) Turn(0.02f);
            Assert.False(catching.IsEmpty, $"Nothing is caught before {way}");

            if (way == "Lagoon") World.Default.Execute(new RequestLocationChangeCommand(way));
            else World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get(way))).Forget();
            for (var i = 0; i < 500; i++)
            {
                Frame.Turn(PlayedPlace.Step);
                var (place, biom) = (game.Get<HeroesModel>().LocationPlayer.Position, game.Get<HeroesModel>().LocationPlayer.BiomKey);
                var zone = CoreConstants.LocationZones.At(place);
                // The zone reckoned from where he stands must be the one in the data, and World3
                // must go together with caves_biom. If he stood in World3 with no biom yet, the
                // right side would be false where the left is true, and the frame would fail.
                Assert.True((zone, zone == "World3") == (game.Data.CurrentLocationZone.Value, biom == "caves_biom"), $"{way}, frame {i}: {place}, {game.Data.CurrentLocationZone.Value}, {biom}");
            }

            Assert.True(catching.IsEmpty && caught.IsEmpty && hero.CurrentCargo <= hero.CargoSize, way);
        }

        static void GoHome(WholeGame game)
        {
            if (game.Data.CurrentLocation.Value != "Main") GoTo(game, "Main", "Default");
            // The command is run directly, without the flow and its scene, to bring him back from
            // wherever the last way led. Emptying the load makes room for the next catch, and Put
            // comes last because the teleport moves him too.
            game.App.ExecuteWithTransaction(new UseTeleportCommand("winter_sledge", game.Get<HeroesModel>().LocationPlayer.Guid));
            game.App.ExecuteWithTransaction(new EmptyCargoHeroCommand(game.Get<HeroesModel>().LocationPlayer.Guid));
            Put(new Vector3(31, 0, 10));
        }
    }], content: "");

    [Fact]
    public void In_another_place_one_is_in_the_zone_of_the_creature_that_lives_there() => WholeGame.Play(
        [
            static game =>
            {
                // The portal brings him into World3 first, so that the zones of the two places
                // differ. In the Lagoon it must read Default, and back in Main it must be World3
                // again, even after a load in between.
                World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("portal_door"))).Forget();
                Turn(8);
                GoTo(game, "Lagoon", "Default");
            },
            static game =>
            {
                Assert.Equal(("Lagoon", "Default"), (game.Data.CurrentLocation.Value, game.Data.CurrentLocationZone.Value));
                GoTo(game, "Main", "World3");
            },
        ],
        content: "");

    /// <summary>He has caught some of the rocket's fins, and takes the boat before he brings them home.</summary>
    [Fact]
    public void What_one_carries_still_counts_in_another_land() => WholeGame.Play([static game =>
    {
        Change(game, static game =>
        {
            var load = game.Get<HeroesModel>().LocationPlayer.Data;
            load.Cargo.Value = load.Currencies["RocketPart_3"] = 3;
        });
        GoTo(game, "Lagoon", "Default");
        // The goal counts what is carried and not yet delivered, so it must stay at 3 although he
        // is in a place where he can't hand it over.
        Assert.Equal(3, game.Get<QuestGoalsModel>().Get("Quest_Rocket_3_1").GoalCurrentAmountWithCargo.ToDoubleUnsafe());
        GoTo(game, "Main", "Default");
        Assert.Equal(3, game.Get<HeroesModel>().LocationPlayer.Carried("RocketPart_3").ToDoubleUnsafe());
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    [Fact]
    public void Who_has_stepped_into_the_boat_arrives_though_the_game_ends_at_once() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
                // No frame is turned between the command and the save. The destination must
                // therefore be in the data as soon as the command returns.
                game.App.UserDataService.SaveUserData();
            },
            static game =>
            {
                Turn(3);
                Assert.Equal(("Lagoon", "Default"), (game.Data.CurrentLocation.Value, game.Data.CurrentLocationZone.Value));
                Assert.Equal("raft", game.Get<LocationsModel>().Current.HomeConstruction);
                Assert.Equal("Quest_Raft_First", game.Get<GuidanceModel>().Next?.Quest);
            },
        ],
        content: "");

    /// <summary>He saves up for the snow base, and takes the boat.</summary>
    [Fact]
    public void In_the_Lagoon_he_has_a_goal_there_and_finds_his_own_at_home() => WholeGame.Play([static game =>
    {
        var followed = game.Get<FollowedQuest>();
        Turn(3);
        using (game.App.UserDataService.Root.BeginTransactionScope()) followed.Suggest(game.Get<QuestsModel>().Get("Quest_28"));
        Turn(3);
        // The goal suggested at home gives way to the Lagoon's own and must come back on the
        // return. The third leg shows that having followed Quest_28 again doesn't spoil the goal
        // of the Lagoon.
        foreach (var (place, goal) in new[] { ("Lagoon", "Quest_Raft_First"), ("Main", "Quest_28"), ("Lagoon", "Quest_Raft_First") })
        {
            GoTo(game, place, "Default");
            Turn(3);
            Assert.Equal(goal, followed.Quest?.QuestKey);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    [Theory]
    [InlineData("sledge")]
    [InlineData(null)] // the boat
    public void What_was_sold_is_counted_though_one_leaves_while_it_flies(string? teleport) => WholeGame.Play([game =>
    {
        var (hero, coins) = (game.Get<HeroesModel>().LocationPlayer, game.Get<CurrenciesModel>().Get("Money"));
        Change(game, _ => hero.Data.Cargo.Value = hero.Data.Currencies["Money"] = 8);
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(-22, 0, 12), ref hero.entity);
        // Small steps, so that the loop stops right after the sale has been counted and before the
        // coins have landed. It begins from a stock of zero.
        for (var i = 0; i < 300 && coins.Amount == 0; i++) Turn(0.02f);
        // Makes sure that some coins are still on their way; otherwise leaving now would test
        // nothing.
        Assert.True(coins.AmountWithDelayedVisualization < coins.Amount);
        if (teleport is null) GoTo(game, "Lagoon", "Default");
        else World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get(teleport))).Forget();
        Turn(8);
        Assert.Equal((8, 8), (coins.Amount, coins.AmountWithDelayedVisualization));
        Assert.Equal(0, hero.CurrentCargo);
    }], content: "");

    [Fact, Trait("Pace", "slow")]
    public void Ten_trips_leave_nothing_behind() => WholeGame.Play([static game =>
    {
        var (entities, objects, time) = (0, 0, 0.0);
        for (var trip = 1; trip <= 10; trip++)
        {
            foreach (var (place, way) in new[] { ("Main", "portal_door"), ("Main", "caves_portal"), ("Main", "winter_sledge"), ("Lagoon", null), ("Main", null) })
            {
                if (way is not null) World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get(way))).Forget();
                else World.Default.Execute(new RequestLocationChangeCommand(place));
                // The ways take eight seconds on the first trip, as a scene may be shown then, and
                // two later on.
                Turn(way is not null && trip == 1 ? 8 : 2);
                Assert.Equal(place, game.Data.CurrentLocation.Value);
            }

            Put(new Vector3(150, 0, 0)); // on the Steps
            Put(default);
            // The second trip is the measure, since the first still creates things that stay.
            // Everything after it is compared with these numbers.
            if (trip == 2) (entities, objects, time) = (World.Default.EntityCount, CountObjects(), MeasureFrame());
        }

        Assert.InRange(World.Default.EntityCount, 0, entities + 10); // units come and go
        Assert.InRange(CountObjects(), 0, objects + 100);
        TestContext.Current.TestOutputHelper?.WriteLine($"a frame takes {MeasureFrame() / time:0.00} times as long as before");
    }], content: "");

    /// <summary>The best of many, so that a busy machine doesn't matter.</summary>
    static double MeasureFrame() => Enumerable.Range(0, 40).Min(static _ =>
    {
        var start = Stopwatch.GetTimestamp();
        // A sample is fifteen frames, so the result is the time for fifteen and not for one. That
        // is enough for its use, which is the ratio of two such times.
        Turn(0.25f);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    });

    static int CountObjects()
    {
        return Scenes.All.Sum(static scene => Count(scene.Children));

        // Counts each child and everything below it: two children, one of which has a child of its
        // own, make three.
        static int Count(TransformChildren children)
        {
            var count = 0;
            foreach (var child in children) count += 1 + Count(child.Children);
            return count;
        }
    }

    /// <summary>Who hasn't grown there yet goes through the snow.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void The_sledge_leads_to_Underroot_and_its_door_home_once_he_has_grown_there(int cocoon, bool leadsThere) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new Vector3(-86, 0, -20));
        TestInterface.Turn(90);
        // With the cocoon at 1 the sign must be missing and the test ends there; at 2 he takes the
        // way down and back.
        Assert.Equal(leadsThere, ScreenLayers.Find("To Underroot") is not null);
        if (!leadsThere) return;
        TestInterface.Tap("To Underroot");
        Turn(4);
        Assert.Equal(("caves_biom", "World3"), (game.Get<HeroesModel>().LocationPlayer.BiomKey, game.Data.CurrentLocationZone.Value));
        RoundWalk.Stand(new Vector3(-98, 0, -343));
        TestInterface.Turn(90);
        TestInterface.Tap("To Home Island");
        Turn(4);
        Assert.Equal((null, "Default"), (game.Get<HeroesModel>().LocationPlayer.BiomKey, game.Data.CurrentLocationZone.Value));
        Assert.InRange(game.Get<HeroesModel>().LocationPlayer.Position.X, -100, 0);
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 2).With("cocoon", cocoon));

    /// <summary>One comes back to where one has sailed.</summary>
    [Fact]
    public void The_boat_in_the_Lagoon_leads_where_its_sign_says() => WholeGame.Play([static game =>
    {
        var (lagoon, home) = (game.Get<ConstructionsModel>().Get("lagoon_boat"), game.Get<ConstructionsModel>().Get("boat"));
        Turn(1);
        RoundWalk.Stand(World.Default.FindBeside(lagoon));
        TestInterface.Turn(90);
        Assert.NotNull(ScreenLayers.Find("To Home Island"));
        TestInterface.Tap("Go");
        Turn(6);
        var place = game.Get<HeroesModel>().LocationPlayer.Position;
        Assert.Equal(("Main", Lands.Home), (game.Data.CurrentLocation.Value, Lands.At(place, "Main")));
        // Main has other landing points, so the right land isn't enough: he must stand within the
        // radius of the boat there.
        Assert.InRange(Vector3.Distance(home.Pos, place), 0, home.Radius);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    [Fact]
    public void The_boat_asks_whoever_has_never_caught_anything_where_it_goes() => WholeGame.Play([static game =>
    {
        Turn(1);
        // The answers go from refusal to consent. The way back to Main is sailed without an
        // answer, and once the Lagoon has some Exp so is the way there.
        Sail("Not now");
        Assert.Equal("Main", game.Data.CurrentLocation.Value);
        Sail("Set sail!");
        Assert.Equal("Lagoon", game.Data.CurrentLocation.Value);
        Sail();
        Assert.Equal("Main", game.Data.CurrentLocation.Value);
        Change(game, static game => game.Get<LocationsModel>().Get("Lagoon").Data.Exp.Value = 5);
        Sail();
        Assert.Equal("Lagoon", game.Data.CurrentLocation.Value);

        static void Sail(string? answer = null)
        {
            World.Default.InitiateFlow(new OpenLocationsMenuFlow()).Forget();
            Turn(1);
            // Without an answer nothing is tapped. If the question were asked all the same, it
            // would stay open and the check of the place after it would fail.
            if (answer is not null) TestInterface.Tap(answer);
            Turn(4);
        }
    }], content: "");

    [Fact]
    public void The_dead_do_not_travel() => WholeGame.Play([static game =>
    {
        var teleport = game.Get<TeleportsModel>().Get("sledge");
        Change(game, static game => game.Get<HeroesModel>().LocationPlayer.Data.Health.Value = 0);
        World.Default.InitiateFlow(new UseTeleportFlow(teleport)).Forget();
        Turn(3);
        // The use is counted when a journey takes place, so zero after three seconds means that
        // the flow has turned him away.
        Assert.Equal(0, teleport.UsedCount);
    }], content: "");

    /// <summary>
    /// The zone is what is expected after the arrival, not a wish: the command is given the place
    /// alone.
    /// </summary>
    static void GoTo(WholeGame game, string place, string zone)
    {
        World.Default.Execute(new RequestLocationChangeCommand(place));
        Turn(3);
        Assert.Equal((place, zone), (game.Data.CurrentLocation.Value, game.Data.CurrentLocationZone.Value));
    }

    /// <summary>
    /// The key is empty because no teleport is used, so no journey is counted. The three seconds
    /// let the request be carried out and the surroundings react; callers needn't turn again for
    /// that.
    /// </summary>
    static void Put(Vector3 place)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = place });
        Turn(3);
    }

    /// <summary>
    /// The scope is closed before the save, so that the finished change is in it. A second step of
    /// the same test can rely on it.
    /// </summary>
    static void Change(WholeGame game, Action<WholeGame> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game);
        game.App.UserDataService.SaveUserData();
    }

    /// <summary>
    /// Runs sixty frames for a second and rounds up: 0.02 gives 1.2 and thus two frames, 3 gives
    /// 180.
    /// </summary>
    static void Turn(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
