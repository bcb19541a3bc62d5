/*
 * Plays short games in which the hero comes to a building, stands, hunts, sells or taps, and
 * checks whether the building's card opens, stays or gives way. OpenSignMarker on a building's
 * entity is what tells that its sign is open, and HeroIsFishingMarker on the hero's entity stands
 * for a hunt. Tests that stage a hunt switch real catching off and set that marker again before
 * each frame; others let his arms catch and check his cargo. Waiting times are counted in frames,
 * 60 to the second, so the numbers passed to TestInterface.Turn are part of what is tested.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Whoever stands still at a building sees its card within two seconds, from whichever side he came, unless it has nothing to say. Who runs past doesn't, and who hunts there neither.</summary>
[Trait("Pace", "long")]
public sealed class BuildingCardTests(ITestOutputHelper output)
{
    /// <summary>The ground before most buildings begins 13 from their middle. He runs up to every second side, and stops some steps before the others.</summary>
    const float RightAtIt = 17, SomeStepsBefore = 19, Start = 36;

    /// <summary>
    /// For four sides of a building he comes and waits, runs past, and comes again while hunting.
    /// Faults are gathered and not asserted at once, so one run names them all. What is counted are
    /// checks, not sides, as one side can give up to three.
    /// </summary>
    [Theory]
    [InlineData("Underroot")]
    [InlineData("Lagoon")]
    public void At_every_building_the_same_holds_on_every_side(string kept) => WholeGame.Play([game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody unless the test says so
        var (wrong, cases, stick) = (new List<string>(), 0, World.Default.System<JoystickInputSystem>());
        var (hero, open) = (game.Get<HeroesModel>().LocationPlayer, World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build());
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        foreach (var building in game.Get<ConstructionsModel>().LocationValues)
        {
            // Left out are buildings that aren't active or have no card to show, and those without
            // an entity in the world. The pattern also turns away a null key, as null has no
            // length.
            if (building is not { IsActive: true, WorldUIKey.Length: > 0 } || !World.Default.System<ConstructionGeneratorSystem>().TryFind(building.Key, out var entity) || entity.Has<ConstructionInactiveMarker>()) continue;
            // Scales the distances below: with a size of 2 he starts at 72 and stops at 34 or 38
            // instead of 17 or 19.
            var size = GroundBeside.RoomAround(entity);
            for (var side = 0; side < 4; side++)
            {
                // SinCos gives the sine first, so side 0 is north (0, 1), 1 is east, 2 south and 3
                // west. North and south are the sides on which he runs right up to it.
                var (x, z) = MathF.SinCos(side * MathF.Tau / 4);
                var (way, stop) = (new Vector3(x, 0, z), (side % 2 == 0 ? RightAtIt : SomeStepsBefore) * size);
                // He is steered in a straight line and finds no way round, so a side counts only
                // if there is ground at the start and nothing blocks the line to the stop.
                if (!World.Default.Ground.Nearest(building.Pos + way * Start * size, 1, out var start) || World.Default.Ground.Blocked(start, building.Pos + way * stop)) continue;
                var name = $"{building.Key} from {way * stop:0}";

                Come(start, stop, isHunting: false);
                if (Vector3.Distance(hero.Position, building.Pos) > stop + 1) continue; // something lies before it, and holds him
                // The two seconds within which the card has to be there.
                TestInterface.Turn(120);
                // A building with nothing to say must stay shut, so the expectation turns round
                // with HasToSay.
                if (World.Default.System<ConstructionUiDynamicDataSystem>().HasToSay(entity)) Count(IsItsCard(), $"{name}: no card");
                else Count(!entity.Has<OpenSignMarker>(), $"{name}: opens for nothing");

                var (opened, from) = ("", hero.Position);
                // Remembers which sign was open when he set off. Later his own building counts in
                // any case, and another one only if it wasn't open already.
                open.TryFirst(out var before); // another one's stays while he comes nearer to it
                for (var i = 0; i < 40; i++)
                {
                    // At right angles to the side he came from: from the north (0, 1) the stick
                    // points east (1, 0).
                    stick.OnJoystickMove(new Vector2(z, -x)); // past its side
                    TestInterface.Turn(1);
                    // The first 21 frames aren't judged, which gives the card he has just read
                    // time to close.
                    if (i > 20 && open.TryFirst(out var other) && (other == entity || other != before)) opened = other.Get<ConstructionComponent>().model.Key;
                }

                stick.OnJoystickDrop();
                // Judged only if he really got on, by more than 15 at size 1.
                if (Vector3.Distance(from, hero.Position) > 15 * size) Count(opened.Length == 0, $"{name}: {opened} opens while he runs past"); // else he has run against something, and stands

                if (!game.Get<UnitZonesModel>().LocationValues.Exists(ring => Vector3.Distance(ring.Pos, building.Pos) < 100)) continue; // nobody lives in a room
                // Hunt sets the marker before each frame, so it is taken off after the run;
                // otherwise his hunt would reach into the next side.
                var isShut = Come(start, stop, isHunting: true);
                player.Remove<HeroIsFishingMarker>();
                Count(isShut, $"{name}: opens while he runs after his prey");
                TestInterface.Turn(180); // then his hunt is over

                // Puts him at the start and steers him at the building until he is near enough or
                // 90 frames are over, so a wall can't hold the loop. The result tells whether all
                // signs stayed shut during a hunt; without one it is true and is ignored.
                bool Come(Vector3 begin, float near, bool isHunting)
                {
                    var isQuiet = true;
                    RoundWalk.Stand(begin);
                    TestInterface.Turn(5);
                    for (var i = 0; i < 90 && Vector3.Distance(hero.Position, building.Pos) > near; i++)
                    {
                        stick.OnJoystickMove(new Vector2(-x, -z));
                        // The single & matters: Hunt turns the frame, and with a short-circuit he
                        // would stop moving on after the first open sign.
                        if (isHunting) isQuiet &= Hunt();
                        else TestInterface.Turn(1);
                    }

                    stick.OnJoystickDrop();
                    return isQuiet;
                }
            }

            bool Hunt()
            {
                // No rod holds anybody; the marker alone makes him count as hunting.
                player.Set(new HeroIsFishingMarker { activeRods = [] });
                TestInterface.Turn(1);
                return open.IsEmpty;
            }

            // Another one's walls may be nearer, or the line may lead there.
            bool IsItsCard() => open.TryFirst(out var other) && (other == entity || other.Get<ConstructionComponent>().model.Key == game.Get<GuidanceModel>().Target?.Building
                || Vector3.Distance(hero.Position, other.Get<ConstructionComponent>().position) < Vector3.Distance(hero.Position, building.Pos) + 3);
        }

        output.WriteLine($"{cases - wrong.Count} of {cases}");
        Assert.True(wrong.Count == 0, $"{wrong.Count} of {cases}: {string.Join("\n", wrong)}");
        // Keeps the test from passing when nearly all buildings or sides were skipped.
        Assert.True(cases > 10, $"{cases}");

        void Count(bool holds, string fault)
        {
            cases++;
            if (!holds) wrong.Add(fault);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>The Leaflings live around the crabs' hut, and arms catch while he stands.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(23, false)]
    public void Among_prey_only_who_stands_at_a_building_sees_its_card(float away, bool isOpen) => WholeGame.Play([game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("bot_shop", out var hut));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        // Done twice, so that the second round begins after the card has been open, or after he
        // has been refused it, once before.
        for (var i = 0; i < 2; i++)
        {
            // A hunt out of reach comes first, and the marker is then taken off for one frame. So
            // he arrives at the hut as somebody who has just been hunting.
            Hunt(away: 30, seconds: 0.5);
            player.Remove<HeroIsFishingMarker>();
            RoundWalk.Stand(hut.Get<ConstructionComponent>().position - away * Vector3.UnitX);
            TestInterface.Turn(1);
            // 0.3 seconds are 18 frames and the 2.7 below are 162. The same must hold early and
            // after three seconds: at 3 away the card is there at once, and at 23 waiting doesn't
            // bring it.
            Hunt(away, seconds: 0.3);
            Assert.Equal(isOpen, hut.Has<OpenSignMarker>());
            Hunt(away, seconds: 2.7);
            Assert.Equal(isOpen, hut.Has<OpenSignMarker>());
        }

        void Hunt(float away, double seconds)
        {
            // Puts him back on the spot at each call, so he can't have drifted between two checks.
            RoundWalk.Stand(hut.Get<ConstructionComponent>().position - away * Vector3.UnitX);
            for (var i = 0; i < 60 * seconds; i++)
            {
                player.Set(new HeroIsFishingMarker { activeRods = [] });
                TestInterface.Turn(1);
            }
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).Owning(1_000_000, "Money"));

    /// <summary>Hoppers live beside it, and his arms catch on.</summary>
    [Theory]
    [InlineData(30, 21)]
    [InlineData(24, 23)]
    [InlineData(38, 21)]
    [InlineData(32, 25)]
    public void Who_stands_at_the_edge_of_the_market_s_site_sees_its_price(float east, float north) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        RoundWalk.Stand(new(east, 0, north));
        // Catching isn't switched off here, so these 200 frames are a real hunt.
        TestInterface.Turn(200);
        Assert.True(market.Has<OpenSignMarker>());
        // Without a catch the open card would prove nothing about hunting.
        Assert.True(game.Get<HeroesModel>().LocationPlayer.CurrentCargo > 0); // he has caught some meanwhile
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>Hoppers are around him, and his goal is another building.</summary>
    [Theory]
    [InlineData(27, 18)]
    [InlineData(32, 18)]
    public void Who_only_pauses_at_his_prey_sees_no_card_over_it(float east, float north) => WholeGame.Play([game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        RoundWalk.KnowAllUnits();
        RoundWalk.Stand(new(east, 0, north));
        // A hunt of ten frames and then a pause of four and a half seconds, longer than what opens
        // a card elsewhere.
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        TestInterface.Turn(10);
        player.Remove<HeroIsFishingMarker>();
        TestInterface.Turn(270);
        // This and the next check are conditions of the case: were the market his goal, or no prey
        // around, an open card could be right.
        Assert.NotEqual("black_market", game.Get<GuidanceModel>().Target?.Building);
        Assert.True(World.Default.System<ConstructionUnitSaleSystem>().IsPreyAround);
        // Looks at the signs of all buildings, not just the market's.
        Assert.True(World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build().IsEmpty);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 1));

    /// <summary>Hoppers are around him, and his arms catch on.</summary>
    [Theory]
    [InlineData(0, 32, 18, 8)]
    [InlineData(1, 32, 18, 14)]
    [InlineData(3, 32, 22, 14)]
    public void A_tap_on_a_building_opens_its_card_also_while_he_catches(int level, float east, float north, float height) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        RoundWalk.Stand(new(east, 0, north));
        TestInterface.Turn(120);
        // Shows that he was catching before the tap, so the card opens in spite of it.
        Assert.True(game.Get<HeroesModel>().LocationPlayer.CurrentCargo > 0);
        // The point tapped lies above the ground: 8 up at the empty site of level 0, and 14 up
        // once the stall stands.
        var seen = Camera.Main!.ToViewport(market.Get<ConstructionComponent>().position + height * Vector3.UnitY);
        // The viewport counts upwards from the bottom and the screen downwards from the top, so
        // 0.75 becomes 0.25 before it is scaled to the size of the screen.
        TestInterface.Tap(new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size);
        TestInterface.Turn(20);
        Assert.True(market.Has<OpenSignMarker>());
        Assert.NotNull(ScreenLayers.Find("Spice stall"));
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", level));

    /// <summary>He is so tall that he seems to stand right at it, and his arms catch on.</summary>
    [Fact]
    public void Whoever_stays_before_the_pond_sees_its_card_while_he_catches() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("pond", out var pond));
        RoundWalk.Stand(new(-54, 0, 64));
        // The card must still be shut after 4 seconds of catching and open after 5.5, so the wait
        // that it takes has to end between the two.
        Catch(240);
        Assert.False(pond.Has<OpenSignMarker>());
        Catch(90);
        Assert.True(pond.Has<OpenSignMarker>());

        void Catch(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // Set again before each frame, so that the hunt has no gap which could count as
                // rest.
                player.Set(new HeroIsFishingMarker { activeRods = [] });
                TestInterface.Turn(1);
            }
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>The moth has one of the rocket's lamps, and flies about beside the building. Whoever stays there wants its card all the same.</summary>
    [Fact]
    public void No_card_hides_the_thief_after_whom_he_runs() => WholeGame.Play([game =>
    {
        // Drops that wait and pages that lie open are cleared first, so that he is back in the
        // world. A copy of the list is walked, as opening a drop may change the dictionary.
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("bot_shop").Pos - RightAtIt * Vector3.UnitZ);
        var signs = World.Default.System<WorldViewUpdateSystem>();
        TestInterface.Turn(20);
        // The hut's sign is open already, so the loop below tests a sign that could hide
        // something.
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("bot_shop", out var crabs) && crabs.Has<OpenSignMarker>());
        // Checked after each frame, since the moth moves and could slip behind the sign for a
        // moment. It must also remain the marked prey throughout.
        for (var i = 0; i < 100; i++)
        {
            TestInterface.Turn(1);
            Assert.True(World.Default.System<PreyMarkSystem>().Marked is { IsAlive: true } thief && !signs.IsBehindSign(thief.Get<UnitComponent>().position), $"after {i} frames");
        }

        // 200 frames after he came a card must be open, so keeping the thief in sight delays it
        // but doesn't suppress it.
        TestInterface.Turn(80);
        Assert.True(World.Default.System<WorldViewUpdateSystem>().IsCardOpen);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>His load isn't full, and somebody strong keeps his arms busy for longer than he would wait.</summary>
    [Theory]
    [InlineData(10, true)]
    [InlineData(130, false)]
    public void Only_who_waits_at_the_market_hears_that_the_nest_buys_his_load(int framesOfHunt, bool isTold) => WholeGame.Play([game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var heard = new List<string>();
        // Subscribed before he is loaded and put at the market, so no message is missed.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, said => heard.AddRange(from one in said.ToArray() select one.messageKey));
        RoundWalk.KnowAllUnits();
        RoundWalk.Stand(new(32, 0, 26));
        // He is then loaded to at least 55 per cent: with room for 10 the loop ends at the first
        // load of 5.5 or more, and he isn't full.
        var hero = game.Get<HeroesModel>().LocationPlayer;
        while (hero.CurrentCargo < hero.CargoSize * 0.55) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        // Both rows last 130 frames. After 10 frames of hunting, 120 remain in which he waits;
        // with 130 none remain, and nothing may be said.
        for (var i = 0; i < 130; i++)
        {
            if (i < framesOfHunt) player.Set(new HeroIsFishingMarker { activeRods = [] });
            else player.Remove<HeroIsFishingMarker>();
            TestInterface.Turn(1);
        }

        Assert.Equal(isTold, heard.Contains(UiConstants.Messages.SOLD_AT_NEST));
    }], content: "", beginning: new Beginning().With("upgrades", 2).With("black_market", 1));

    /// <summary>Nothing that he sees there changes, and nobody needs to bring animals to the stall.</summary>
    [Fact]
    public void The_first_sale_after_the_stall_was_built_says_what_it_has_done() => WholeGame.Play([static game =>
    {
        // Looked for on the screen in its translated form, as the key itself isn't shown.
        var (hero, text, seen) = (game.Get<HeroesModel>().LocationPlayer, LocalizationService.Localize(UiConstants.Messages.SPICED), new List<bool>());
        for (var sale = 0; sale < 2; sale++)
        {
            // He is loaded away from home and then put beside it, so each sale begins with an
            // arrival.
            RoundWalk.Stand(new(-60, 0, -60));
            game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
            RoundWalk.Stand(World.Default.FindBeside(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey)));
            var isSeen = false;
            for (var i = 0; i < 300; i++)
            {
                TestInterface.Turn(1);
                // Once seen it stays true, even if the words have gone again before the 300 frames
                // are over.
                isSeen |= ScreenLayers.Find(text) is not null;
            }

            // Proves that he has sold; otherwise the missing words of the second round would mean
            // nothing.
            Assert.Equal(0, hero.CurrentCargo);
            seen.Add(isSeen);
        }

        Assert.Equal([true, false], seen);
    }], content: "", beginning: new Beginning().With("upgrades", 2).With("black_market", 1));

    /// <summary>With little he comes for something else.</summary>
    [Theory]
    [InlineData("Steps", "black_market", "hopper", 0.9, false, UiConstants.Messages.SOLD_AT_NEST)]
    [InlineData("Steps", "black_market", "hopper", 0.9, true, UiConstants.Messages.SOLD_AT_NEST)]
    [InlineData("Steps", "black_market", "hopper", 0.2, false, null)]
    [InlineData("Underroot", "cave_market", "mite", 0.9, false, UiConstants.Messages.SOLD_AT_COCOON)]
    public void Whoever_brings_a_good_load_to_a_market_hears_what_it_takes(string kept, string market, string prey, double part, bool isCatching, string? message) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        var (hero, heard) = (game.Get<HeroesModel>().LocationPlayer, new List<string>());
        // Only messages about where loads are sold are kept, so other news of the game can't spoil
        // the comparison.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, said => heard.AddRange(from one in said.ToArray() where one.messageKey.StartsWith("SOLD_AT_", StringComparison.Ordinal) select one.messageKey));
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(market).Pos - 14 * Vector3.UnitZ);
        TestInterface.Turn(60); // the way to another land ends at home, where his load is sold
        while (hero.CurrentCargo < hero.CargoSize * part) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, prey, default, null));
        // A hunter gets twice the time, as the message may come later while his arms are busy.
        for (var i = 0; i < (isCatching ? 400 : 200); i++)
        {
            if (isCatching && World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player)) player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
        }

        // The whole list is compared, so the message must come exactly once, and with little load
        // not at all.
        Assert.Equal(message is null ? [] : [message], heard);
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)).With("cave_market", 1));

    /// <summary>He stops as soon as he has sold. Guppies are within reach, and his arms catch them.</summary>
    [Theory]
    [InlineData(-48, 18)]
    [InlineData(-42, -2)]
    [InlineData(-30, 58)]
    public void Who_has_sold_at_the_raft_sees_its_card(float x, float z) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        TestInterface.Turn(60);
        var (hero, raft, stick) = (game.Get<HeroesModel>().LocationPlayer, game.Get<ConstructionsModel>().Get("raft").Pos, World.Default.System<JoystickInputSystem>());
        RoundWalk.Stand(new(x, 0, z));
        TestInterface.Turn(10);
        while (!hero.IsFull) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "guppy", default, null));
        // Ends in the frame in which his load is gone, or after five seconds. The stick is then
        // dropped, so he stands where he sold and not in front of the card.
        for (var i = 0; i < 300 && hero.CurrentCargo > 0; i++)
        {
            // Aimed anew in each frame, and brought to length 1 so that he runs equally fast near
            // and far.
            stick.OnJoystickMove(Vector2.Normalize(new(raft.X - hero.Position.X, raft.Z - hero.Position.Z)));
            TestInterface.Turn(1);
        }

        stick.OnJoystickDrop();
        TestInterface.Turn(180);
        // Takes whichever sign is open first, so another building's card fails the next line.
        Assert.True(World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build().TryFirst(out var open));
        Assert.Equal("raft", open.Get<ConstructionComponent>().model.Key);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>Hoppers are within his reach, so he has to go into the ring.</summary>
    [Fact]
    public void Where_the_nest_takes_no_load_nobody_reads_its_price() => WholeGame.Play([static game =>
    {
        RoundWalk.KnowAllUnits();
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest));
        var sold = 0;
        // Nine places on a line, from 12 to -4 in steps of 2, some outside the ring of the nest
        // and some inside it.
        for (var east = 12; east >= -4; east -= 2)
        {
            // Filled up away from the nest, so that the load isn't sold before he is on the place
            // to be tested.
            RoundWalk.Stand(new(30, 0, 8));
            TestInterface.Turn(10);
            while (!hero.IsFull) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
            RoundWalk.Stand(new(east, 0, 20));
            for (var (i, unsold) = (0, 0); i < 270; i++)
            {
                TestInterface.Turn(1);
                // Counts frames in a row in which the price is open though he is still full. Up to
                // 5 are let pass, as a sale may need a moment; any other frame sets it back to 0.
                unsold = nest.Has<OpenSignMarker>() && hero.IsFull ? unsold + 1 : 0;
                Assert.InRange(unsold, 0, 5);
            }

            if (!hero.IsFull) sold++;
        }

        // At least one place must sell and at least one must not. Otherwise the line wouldn't
        // cross the edge of the ring, and the loop would have tested one case only.
        Assert.InRange(sold, 1, 8);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("burrow", 4));

    /// <summary>All of them stand beside herds, and his arms catch. He runs against them until they stop him, can build them, and stays for some seconds.</summary>
    [Fact]
    public void Also_among_his_prey_each_side_of_a_building_shows_its_card() => WholeGame.Play([static game =>
    {
        var (shut, sides, hero) = (new List<string>(), 0, game.Get<HeroesModel>().LocationPlayer);
        RoundWalk.KnowAllUnits();
        foreach (var key in new[] { "bot_shop", "garden", "hero_skins", "carousel", "Quester_Main" })
        {
            var building = game.Get<ConstructionsModel>().Get(key);
            Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out var entity));
            for (var side = 0; side < 4; side++)
            {
                var (x, z) = MathF.SinCos(side * MathF.Tau / 4);
                // The start lies 26 out and the line must be free up to 16. Beyond that he may run
                // against the walls, which is wanted here.
                if (!World.Default.Ground.Nearest(building.Pos + new Vector3(x, 0, z) * 26, 1, out var start) || World.Default.Ground.Blocked(start, building.Pos + new Vector3(x, 0, z) * 16)) continue;
                RoundWalk.Stand(start);
                TestInterface.Turn(10);
                // 5 from the middle is nearer than walls would let him come, so usually the walls
                // or the 60 frames end the run.
                for (var i = 0; i < 60 && Vector3.Distance(hero.Position, building.Pos) > 5; i++)
                {
                    World.Default.System<JoystickInputSystem>().OnJoystickMove(new Vector2(-x, -z));
                    TestInterface.Turn(1);
                }

                World.Default.System<JoystickInputSystem>().OnJoystickDrop();
                TestInterface.Turn(210);
                sides++;
                if (!entity.Has<OpenSignMarker>()) shut.Add($"{key} from {start:0}");
            }
        }

        Assert.True(shut.Count == 0, string.Join(", ", shut));
        // Five buildings with four sides make 20, and more than half of them have to be reachable
        // for the test to count.
        Assert.True(sides > 10, $"{sides}");
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("winter_base", 3).After("Quest_Rocket_2").Owning(1_000_000, "Money"));

    /// <summary>He has seen it from some steps away, and catches somebody on his way. Arrows for which he has asked open it all the same.</summary>
    [Theory]
    [InlineData(21.5f, 19, false)]
    [InlineData(45, 19, true)]
    public void A_catch_closes_a_card_until_the_hunt_is_over(float start, float stop, bool isLed) => WholeGame.Play([game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("bot_shop", out var hut));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var (hero, place, stick) = (game.Get<HeroesModel>().LocationPlayer, hut.Get<ConstructionComponent>().position, World.Default.System<JoystickInputSystem>());
        RoundWalk.Stand(place - start * Vector3.UnitX);
        TestInterface.Turn(60);
        // From 21.5 away he has the card open already, from 45 not yet. The rows therefore test
        // closing and opening.
        Assert.Equal(!isLed, hut.Has<OpenSignMarker>());
        // Asked for as his own wish, which is what lets the card open during the hunt.
        if (isLed) World.Default.System<PlayerNavAidSystem>().LeadTo(place, "bot_shop", isOwnWish: true);
        // One frame of hunting before the first step, so the card is already shut when the loop
        // begins to check.
        Hunt();
        for (var i = 0; i < 120 && Vector3.Distance(hero.Position, place) > stop; i++)
        {
            stick.OnJoystickMove(Vector2.UnitX);
            Hunt();
            if (!isLed) Assert.False(hut.Has<OpenSignMarker>());
        }

        stick.OnJoystickDrop();
        for (var i = 0; i < 30; i++) Hunt();
        // Makes sure that he has come close and hasn't been held on the way, with 3 to spare for
        // running on after the stick is dropped.
        Assert.InRange(Vector3.Distance(hero.Position, place), 0, stop + 3);
        Assert.Equal(isLed, hut.Has<OpenSignMarker>());
        player.Remove<HeroIsFishingMarker>();
        // The hunt is over, and within 200 frames the card is open in both rows.
        TestInterface.Turn(200);
        Assert.True(hut.Has<OpenSignMarker>());

        void Hunt()
        {
            player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>They graze beside it, and what his arms take doesn't pull the price from under his finger.</summary>
    [Fact]
    public void A_catch_leaves_the_price_for_which_he_has_come() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("bot_shop", out var hut));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        RoundWalk.Stand(hut.Get<ConstructionComponent>().position - 19 * Vector3.UnitX);
        // Finishes waiting rewards, at most 20, since guidance names them before the quest that is
        // tracked next.
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) // those come first
        {
            World.Default.Execute(new FinishQuestCommand(reward.Part));
            TestInterface.Turn(5);
        }

        World.Default.Execute(new QuestReworkTrackCommand("Quest_11", Track: true));
        TestInterface.Turn(60);
        // The rule under test holds for the building that is his goal, so this has to be true
        // before the catching begins.
        Assert.Equal("bot_shop", game.Get<GuidanceModel>().Target?.Building);
        for (var i = 0; i < 60; i++)
        {
            // Checked before the marker is set: the first round proves that the card is open
            // without a hunt, the later ones that a catch hasn't closed it.
            Assert.True(hut.Has<OpenSignMarker>(), $"after {i} frames");
            player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).Owning(2000, "Money"));

    /// <summary>Then it hides less of his prey. It never changes to and fro.</summary>
    [Fact]
    public void Whoever_hunts_beside_a_building_reads_its_price_in_one_row_until_he_rests_or_taps_it() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        Assert.True(World.Default.Ground.Nearest(game.Get<ConstructionsModel>().Get("black_market").Pos - 14 * Vector3.UnitX, 5, out var beside));
        // The height of the card tells the two forms apart: small in one row, whole with
        // everything on it.
        var small = Come();
        Assert.NotNull(ScreenLayers.Find("18.0K"));
        // Compared exactly, so over 200 more frames of hunting the card may not grow at all.
        Assert.Equal(small, Catch(200));
        player.Remove<HeroIsFishingMarker>();
        TestInterface.Turn(200);
        var whole = Height();
        // The whole card must be at least half as high again, so a small difference in layout
        // doesn't pass for the other form.
        Assert.True(whole > 1.5f * small, $"{small} {whole}");
        // Once whole it stays so when he hunts on; it returns to one row only after he has gone
        // away and come again.
        Assert.Equal(whole, Catch(100));

        Assert.Equal(small, Come());
        // A tap does what the rest did before: the card becomes whole while the hunt goes on.
        TestInterface.Tap("Spice stall");
        Assert.Equal(whole, Catch(40));

        float Come()
        {
            // Goes 60 away for a second, hunting all the while, so the next card opens anew and
            // for somebody without any rest.
            RoundWalk.Stand(beside - 60 * Vector3.UnitX);
            for (var i = 0; i < 60; i++) Hold();
            RoundWalk.Stand(beside);
            return Catch(90);
        }

        float Catch(int frames)
        {
            for (var i = 0; i < frames; i++) Hold();
            return Height();
        }

        void Hold()
        {
            player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
        }

        // Throws if no card is on the screen, so each measurement also checks that one is open.
        static float Height() => ScreenLayers.Find("Building card")!.Value.Height;
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>The list of quests has covered the price, and he has closed it himself.</summary>
    [Fact]
    public void Whoever_closes_a_page_by_key_can_buy_at_once() => WholeGame.Play([static game =>
    {
        var nest = game.Get<ConstructionsModel>().Get("upgrades");
        RoundWalk.Stand(World.Default.FindBeside(nest));
        TestInterface.Turn(240);
        // The place of the button is kept before the page covers it, and the tap below goes to
        // this very spot, as a finger would.
        var price = ScreenLayers.Find("costButton")!.Value;
        TestInterface.Tap("rootRect");
        TestInterface.Turn(120);
        // The page of quests must really lie on top, or the key would have nothing to close.
        Assert.Equal(2, game.App.Navigator!.Count);
        // The key is held for two frames and then let go, so the game sees a press and a release.
        Input.KeyDown(KeyCode.Escape);
        TestInterface.Turn(2);
        Input.KeyUp(KeyCode.Escape);
        TestInterface.Turn(20);
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        TestInterface.Turn(30);
        Assert.Equal(4, nest.Lvl);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 1).With("spring", 1).Owning(10_000_000, "Money"));

    /// <summary>No crab could take it home for him yet.</summary>
    [Fact]
    public void The_hut_of_the_first_crab_is_paid_from_the_basket() => WholeGame.Play([static game =>
    {
        var (hero, hut, coins) = (game.Get<HeroesModel>().LocationPlayer, game.Get<ConstructionsModel>().Get("bot_shop"), game.Data.Currencies.Get("Money").Amount);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        // 485 coins and 40 of cargo are put straight into his basket, while the account stays
        // empty, so only the basket can pay.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (hero.Data.Currencies["Money"], hero.Data.Cargo.Value) = (485, 40);
        RoundWalk.Stand(World.Default.FindBeside(hut));
        TestInterface.Await("From your basket");
        Assert.Equal((0, 485), (coins.Value, hero.Carried("Money")));
        TestInterface.Tap("From your basket");
        TestInterface.Turn(60);
        // 485 carried less a price of 400 leaves 85. What is left goes to the account, and the
        // basket is empty afterwards.
        Assert.Equal((1, 85, 0), (hut.Lvl, coins.Value, hero.CurrentCargo));
    }], content: "", beginning: new Beginning().With("upgrades", 6).BehindEastGate());

    /// <summary>They lie over the whole place, but no button of theirs lies over the price.</summary>
    [Fact]
    public void Whoever_has_read_the_words_of_a_flight_can_buy_at_once() => WholeGame.Play([static game =>
    {
        var nest = game.Get<ConstructionsModel>().Get("upgrades");
        RoundWalk.Stand(World.Default.FindBeside(nest));
        TestInterface.Turn(240);
        var price = ScreenLayers.Find("costButton")!.Value;
        // Started without waiting for it, because the flight needs frames and those are turned by
        // the test itself.
        Show().Forget();
        // The flight gets three seconds to begin. If the loop below asked too soon, it could find
        // the view still at home and end at once.
        TestInterface.Turn(180);
        while (Showing.IsViewAway) TestInterface.Turn(1);
        TestInterface.Turn(40);
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        TestInterface.Turn(30);
        Assert.Equal(4, nest.Lvl);

        async Task Show()
        {
            // The view is disposed when Show ends, after the words, and not when the test goes on.
            await using var view = new Showing(game.App.FlowContext);
            Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
            await view.FlyTo(market);
            await view.SayForAWhile("gate_opened", "", "");
        }
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 1).With("spring", 1).Owning(10_000_000, "Money"));
}
