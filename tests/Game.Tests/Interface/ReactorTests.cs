/*
 * Plays the reactor through its interface and checks chance, payment, show and saved state
 * together. Most tests start from AtTheReactor, open the page with Open, start a try by tap or by
 * StartReactorCommand, and then let Roll overwrite what was rolled before Turn moves the show on.
 * That order matters, because Roll replaces the result of a try that has already begun. The later
 * tests use PlayedPlace instead, without playing the show, to compare the numbers of the upgrade
 * row with the model. Chances rise by 10 for each level and by 50 for each miss, up to 100.
 */
namespace Grellix.Game.Tests;

/// <summary>Tries at the reactor, from the payment to the tap that ends the show.</summary>
public class ReactorTests
{
    /// <summary>With two levels the chance is 30 of 100.</summary>
    [Theory]
    [InlineData(0f, "ActiveGood", 0, "spark", "Spark hops out of the jar! Catch him: he brings Silver.")]
    [InlineData(29.9f, "ActiveGood", 2, "spark", "Spark hops out of the jar! Catch him: he brings Silver.")]
    public void The_light_stops_where_it_was_rolled_and_somebody_comes_out(float rolled, string lamp, int index, string comer, string said) => WholeGame.Play([game =>
    {
        // The gems are read further down before the page opens, so the later comparison covers the
        // whole show with its reward.
        var (reactor, chance) = (game.Get<ReactorsModel>().MainReactor, game.Get<ReactorProbabilitiesModel>().Get("Lightning"));
        var gems = game.Get<CurrenciesModel>().Get("HardCurrency").Amount;
        Open(game, "Reactor");
        game.App.ExecuteWithTransaction(new StartReactorCommand("Reactor_1"));
        Roll(game, chance, rolled);
        Turn(0.1);
        Assert.Null(ScreenLayers.Find("Let it strike!")); // so nothing is paid twice
        // A try costs 100, and it is paid at the start, before the result is shown.
        Assert.Equal(500 - 100, game.Get<CurrenciesModel>().Get("WinterGem_1").Amount);

        Turn(3.6);
        // Ten lamps share the 100 percent, so a roll of 0 stops at index 0 and 29.9 at index 2,
        // the last lamp that wins at a chance of 30.
        Assert.Equal((10, lamp), (chance.States.Count, chance.States[index].ToString()));
        // Just one lamp may be marked as the one where the light stopped.
        Assert.Equal(1, chance.States.Count(static state => state >= ProbabilityState.ActiveGood));
        Turn(4.5);
        Assert.Equal(1, game.App.Navigator!.Routes.Count(static page => page.Name == "camera_focus_screen")); // the popup has gone
        Assert.Equal(2, game.App.Navigator.Count);
        Assert.True(game.Get<UnitFocusSystem>().GetFocusUnit(comer).IsAlive);
        Assert.Equal((true, false), (Scenes.Find("Awake") is { Active: true }, Scenes.Find("Puff") is { Active: true }));
        // Whoever came out may not wander off while the camera is on him; this turns true after
        // the second tap.
        Assert.False(game.Get<UnitsModel>().Get(comer).CanGoToIdle);

        TestInterface.Tap("continue");
        Turn(4);
        Assert.NotNull(ScreenLayers.Find(said)); // now he is shown
        TestInterface.Tap("continue");
        Turn(4);
        // NeedStart falls only when the show is done, and WasActivated is what keeps the portal
        // awake from then on.
        Assert.Equal((true, false), (reactor.WasActivated, reactor.NeedStart));
        Assert.True(Scenes.Find("Awake") is { Active: true });
        Assert.False(Scenes.Find("Puff") is { Active: true });
        Assert.True(game.Get<UnitsModel>().Get(comer).CanGoToIdle);
        Turn(2);
        Assert.Equal(1, game.App.Navigator.Count); // no page covers the place for some Gems
        Assert.Equal(gems + 6, game.Get<CurrenciesModel>().Get("HardCurrency").Amount);
        Assert.True(game.App.IsFlowExecutionAllowed());
    }], content: "", beginning: AtTheReactor);

    /// <summary>
    /// Two misses in a row on the same page, then a strike. The chance begins at 30, goes to 80
    /// after the first miss, and the second would make it 130 but stops at 100.
    /// </summary>
    [Fact]
    public void After_a_miss_the_page_stays_and_the_next_try_begins_there() => WholeGame.Play([static game =>
    {
        var (reactor, chance) = (game.Get<ReactorsModel>().MainReactor, game.Get<ReactorProbabilitiesModel>().Get("Lightning"));
        RoundWalk.Stand(RoundWalk.Stops(game.Get<ConstructionsModel>().Get("Reactor")).First());
        Open(game, "Reactor");
        for (var chanceAfter = 80; chanceAfter <= 100; chanceAfter += 20)
        {
            TestInterface.Tap("Let it strike!");
            // 99.9 loses at 30 as well as at 80, so both rounds miss whatever the real roll was.
            Roll(game, chance, 99.9f);
            Turn(8);
            // Two open pages mean that the reactor page is still there above the place, and
            // NeedStart is down, so the button can be tapped again.
            Assert.Equal((2, false, false), (game.App.Navigator!.Count, reactor.NeedStart, reactor.WasActivated));
            Assert.Equal(chanceAfter, chance.Probability);
            Assert.NotNull(ScreenLayers.Find($"{chanceAfter}%"));
            Assert.NotNull(ScreenLayers.Find("Only a puff! Now more lamps shine."));
            Assert.True(game.Get<UnitFocusSystem>().GetFocusUnit("fizzle").IsAlive);
            // Unlike the one who comes out after a strike, this one is free to go at once, since
            // no camera page holds him.
            Assert.True(game.Get<UnitsModel>().Get("fizzle").CanGoToIdle);
        }

        // No Roll is needed here, because the chance has reached 100.
        TestInterface.Tap("Let it strike!");
        Turn(6);
        Assert.True(reactor.WasActivated);
    }], content: "", beginning: AtTheReactor);

    /// <summary>
    /// With the portal already awake and a chance of 100 the flow ends by itself: after six seconds
    /// other flows are allowed again and the reactor page is still open.
    /// </summary>
    [Fact]
    public void A_sure_strike_at_an_awake_portal_is_over_soon_without_a_tap() => WholeGame.Play([static game =>
    {
        var gems = game.Get<CurrenciesModel>().Get("HardCurrency").Amount;
        Open(game, "Reactor");
        TestInterface.Tap("Let it strike!");
        Turn(6);
        Assert.Equal((2, true), (game.App.Navigator!.Count, game.App.IsFlowExecutionAllowed()));
        // The message is looked for only after the reactor page is closed, when the place is in
        // front again.
        game.App.Navigator.Back();
        Turn(2);
        Assert.NotNull(ScreenLayers.Find("Spark hops out of the jar! Catch him: he brings Silver."));
        Assert.True(game.Get<UnitFocusSystem>().GetFocusUnit("spark").IsAlive);
        Assert.Equal(gems + 6, game.Get<CurrenciesModel>().Get("HardCurrency").Amount);
    }], content: "", beginning: AtTheReactor.With(static data =>
    {
        // Level 9 gives 10 + 9 * 10 = 100 percent, so the test needs no Roll. This overwrites the
        // level 2 that AtTheReactor sets.
        data.Upgrades.Lookup["Reactor_Lightning"].Lvl.Value = 9;
        data.Reactors.Lookup.GetOrCreate("Reactor_1", out _).WasActivated.Value = true;
    }));

    [Fact]
    public void The_grey_button_says_what_is_missing() => WholeGame.Play([static game =>
    {
        // 86 is less than the price of 100, and it replaces the 500 that AtTheReactor hands out.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("WinterGem_1").Data.Amount.Value = 86;
        Open(game, "Reactor");
        TestInterface.Tap("Let it strike!");
        Turn(1);
        Assert.NotNull(ScreenLayers.Find("Not enough yet"));
        // The tap is answered with a message, but no try may have begun.
        Assert.False(game.Get<ReactorsModel>().MainReactor.NeedStart);
    }], content: "", beginning: AtTheReactor);

    /// <summary>
    /// The reactor needs snow base 4 and the ice works at level 1. Each row leaves out one or both,
    /// which is why these cases build their own Beginning; AtTheReactor already meets both.
    /// </summary>
    [Theory]
    [InlineData(3, 0, "It needs the ice works and snow base 4")]
    [InlineData(3, 1, "It still needs snow base 4")]
    [InlineData(4, 0, "It still needs the ice works")]
    public void Its_page_names_only_what_is_missing(int snowBase, int iceWorks, string said) => WholeGame.Play([game =>
    {
        Open(game, "Reactor");
        Assert.NotNull(ScreenLayers.Find(said));
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", snowBase).With("ice_works", iceWorks));

    /// <summary>One look at the portal is enough for some Gems.</summary>
    [Fact]
    public void Who_has_caught_him_before_only_reads_that_he_comes() => WholeGame.Play([static game =>
    {
        Open(game, "Reactor");
        game.App.ExecuteWithTransaction(new StartReactorCommand("Reactor_1"));
        Roll(game, game.Get<ReactorProbabilitiesModel>().Get("Lightning"), 0);
        Turn(8.2);
        // One tap is enough here, while somebody who is new needs a second one after he has been
        // shown.
        TestInterface.Tap("continue");
        Turn(3);
        Assert.Equal((1, true), (game.App.Navigator!.Count, game.App.IsFlowExecutionAllowed()));
        Assert.NotNull(ScreenLayers.Find("Spark hops out of the jar! Catch him: he brings Silver."));
        Assert.True(game.Get<UnitFocusSystem>().GetFocusUnit("spark").IsAlive);
    }], content: "", beginning: AtTheReactor.With(static data => data.Units.Lookup.GetOrCreate("spark", out _).CaughtOnce.Value = true));

    /// <summary>Whoever is cut off while the wheel turns gets at the next start what was rolled, once.</summary>
    [Fact]
    public void A_game_that_was_closed_meanwhile_tells_the_result_at_its_next_start() => WholeGame.Play(
        [
            static game =>
            {
                // Nothing opens the page in this run. The command alone pays and rolls, and the
                // run ends one second later, in the middle of the show.
                game.App.ExecuteWithTransaction(new StartReactorCommand("Reactor_1"));
                Roll(game, game.Get<ReactorProbabilitiesModel>().Get("Lightning"), 12);
                Turn(1);
                // NeedStart is still up when the game closes; it is the saved sign that a result
                // is yet to be told.
                Assert.True(game.Get<ReactorsModel>().MainReactor.NeedStart);
            },
            static game =>
            {
                Turn(2);
                Assert.NotNull(ScreenLayers.Find("It has struck!"));
                // The result counts as soon as it is told, before OK is tapped: the portal is
                // awake and NeedStart is down, so the third start has nothing left to tell.
                Assert.Equal((true, false), (game.Get<ReactorsModel>().MainReactor.WasActivated, game.Get<ReactorsModel>().MainReactor.NeedStart));
                Assert.True(game.Get<UnitFocusSystem>().GetFocusUnit("spark").IsAlive);
                Assert.True(Scenes.Find("Awake") is { Active: true });
                TestInterface.Tap("OK");
            },
            static game =>
            {
                Turn(2);
                Assert.Null(ScreenLayers.Find("It has struck!"));
                Assert.True(Scenes.Find("Awake") is { Active: true });
            },
        ],
        content: "", beginning: AtTheReactor);

    /// <summary>There, a reactor has two chances and no portal.</summary>
    [Fact]
    public void After_a_lost_wheel_no_other_turns_and_without_a_portal_a_page_tells_it() => WholeGame.Play([static game =>
    {
        var chances = game.Get<ReactorProbabilitiesModel>();
        Open(game, "Reactor");
        game.App.ExecuteWithTransaction(new StartReactorCommand("Reactor_1"));
        // Only the first chance is given a value. 70 makes it lose, and that alone must end the
        // try.
        Roll(game, chances.Get("Stability"), 70);
        Turn(1);
        // The page is closed while the wheel turns, so the rest of the show has to go on without
        // it.
        game.App.Navigator!.Back();
        Turn(2.8);
        // The second chance stays untouched: it keeps its default state and is given no lamps at
        // all.
        Assert.Equal((ReactorState.Bad, ReactorState.Default), (chances.Get("Stability").ReactorState, chances.Get("Ignition").ReactorState));
        Assert.Empty(chances.Get("Ignition").States);
        Turn(6);
        Assert.NotNull(ScreenLayers.Find("Only a puff"));
        TestInterface.Tap("OK");
        Turn(1);
        Assert.Equal(1, game.App.Navigator.Count);
        Assert.True(game.App.IsFlowExecutionAllowed());
    }], content: "workshops", beginning: new Beginning());

    /// <summary>
    /// Walks from level 0 to 9 and compares the row with the model at each: level 0 shows 10
    /// percent and one good lamp, level 9 shows 100 percent and ten. The row is shown once and must
    /// follow every write.
    /// </summary>
    [Fact]
    public void Each_level_gives_what_its_row_promised_and_lights_a_lamp_more() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var row = new TestInterface(place.App.App, place.App.Get).Show<UpgradesReactorMenuItemState>(new UpgradesReactorMenuItemWidget("Reactor_Lightning"));
        var chance = place.App.Get<ReactorProbabilitiesModel>().Get("Lightning");
        for (var level = 0; level <= 9; level++)
        {
            Assert.Equal((level, 10 + 10 * level, chance.Probability), (row.Lvl, row.CurrentValue, row.CurrentValue));
            var lamps = row.Lamps;
            Assert.Equal((10, level + 1), (lamps.Count, lamps.Count(static lamp => lamp == ProbabilityState.Good)));
            // The next value is checked only up to level 8, as level 9 already stands at 100.
            if (level < 9) Assert.Equal(row.CurrentValue + 10, row.NextValue);
            place.App.Write(data => data.Upgrades.Lookup["Reactor_Lightning"].Lvl.Value = level + 1);
        }
    });

    /// <summary>What the sign shows is what is rolled.</summary>
    [Theory]
    [InlineData(0, 40, 50, 90, 4, false)]
    [InlineData(1, 90, 100, 100, 9, false)]
    [InlineData(2, 100, 100, 100, 10, true)]
    public void Each_miss_lights_lamps_and_the_third_try_is_sure(int misses, int percent, int next, int afterMiss, int lit, bool isSure) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var row = new TestInterface(place.App.App, place.App.Get).Show<UpgradesReactorMenuItemState>(new UpgradesReactorMenuItemWidget("Reactor_Lightning"));
        var chance = place.App.Get<ReactorProbabilitiesModel>().Get("Lightning");
        // At level 3 the base is 40. One miss makes it 90, and a second would make 140 but is held
        // at 100, which is when the row calls it sure.
        place.App.Write(data =>
        {
            data.Upgrades.Lookup["Reactor_Lightning"].Lvl.Value = 3;
            chance.Data.Misses.Value = misses;
        });
        // NextValue is the chance one level higher with the same misses, and AfterMiss the chance
        // at this level with one miss more. With no misses these are 50 and 90; with one, both are
        // held at 100. Lamps follow the percentage, one for each 10.
        Assert.Equal((percent, percent, next, afterMiss, lit, isSure), (chance.Probability, row.CurrentValue, row.NextValue, row.AfterMiss, row.Lamps.Count(static lamp => lamp == ProbabilityState.Good), row.IsSure));
    });

    /// <summary>
    /// Counts real rolls, without Roll, to show that the promised chance is the one used.
    /// </summary>
    [Fact]
    public void It_strikes_as_often_as_the_row_says() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var (reactor, tries, won) = (place.App.Get<ReactorsModel>().MainReactor, 10_000, 0);
        place.App.Write(static data =>
        {
            (data.Constructions.Lookup["winter_base"].Lvl.Value, data.Constructions.Lookup["ice_works"].Lvl.Value) = (4, 1);
            data.Upgrades.Lookup["Reactor_Lightning"].Lvl.Value = 2;
            // At 100 for each try this pays for exactly the 10,000 tries, so whoever raises their
            // number must raise this too.
            data.Currencies.Lookup["WinterGem_1"].Amount.Value = 1_000_000;
        });
        for (var i = 0; i < tries; i++)
        {
            place.App.App.ExecuteWithTransaction(new StartReactorCommand("Reactor_1"));
            if (reactor.Data.Result.Value) won++;
            // The show is never played here, so the reactor is put back by hand; otherwise the try
            // would still be pending and the next command would find it so.
            place.App.Write(_ => (reactor.Data.NeedStart.Value, reactor.Data.LastTryTime.Value) = (false, default));
        }

        // Level 2 promises 30 percent, so about 3,000 wins are expected with a standard deviation
        // of about 46. The bounds, 2,850 and 3,150, lie a little over three deviations away.
        // Misses must not add up in this loop either, since a single one would lift the chance to
        // 80.
        Assert.InRange(won, tries * 0.285, tries * 0.315);
    });

    /// <summary>His works have brought him some, and he stands before a grey button.</summary>
    [Fact]
    public void Who_lacks_Ice_cubes_can_take_those_of_a_quest_at_the_jar() => WholeGame.Play([static game =>
    {
        Open(game, "Reactor");
        TestInterface.Tap("Let it strike!");
        Turn(1);
        // He owns none, so the whole price is missing, and the finished quest is offered because
        // it pays in the same currency.
        Assert.NotNull(ScreenLayers.Find("100 Ice cubes missing. A quest that you have done brings 550 Ice cubes!"));
        TestInterface.Tap("Claim");
        Turn(3);
        Assert.Equal(550, game.Get<CurrenciesModel>().Get("WinterGem_1").Amount);
        // 550 covers the price of 100, so the button that was grey can now start a try.
        Assert.True(game.Get<ReactorsModel>().MainReactor.CanStart);
    }], content: "", beginning: new Beginning().With("winter_base", 4).With("ice_works", 1).Doing("Quest_23").With(static data => data.Units.Lookup.GetOrCreate("skidder", out _).CaughtOnce.Value = true));

    /// <summary>
    /// Everything the reactor asks for, with 500 to spend, which is enough for five tries, and
    /// level 2, which makes the chance 30. Each use builds a new Beginning, so what one test adds
    /// with With does not reach another.
    /// </summary>
    static Beginning AtTheReactor => new Beginning().With("winter_base", 4).With("ice_works", 1).Owning(500, "WinterGem_1").With(static data =>
    {
        data.Upgrades.Lookup.GetOrCreate("Reactor_Lightning", out _).Lvl.Value = 2;
        data.Units.Lookup.GetOrCreate("skidder", out _).CaughtOnce.Value = true; // he knows the snow
    });

    /// <summary>
    /// The flow is not awaited. The turns after it carry it on until the page is open, so callers
    /// can tap right away.
    /// </summary>
    static void Open(WholeGame game, string building)
    {
        Turn(1);
        game.App.FlowContext.InitiateFlow(new OpenConstructionFlow(building)).Forget();
        Turn(1);
    }

    /// <summary>As if chance had wanted it.</summary>
    static void Roll(WholeGame game, ReactorProbabilityModel chance, float rolled)
    {
        // Value and result are written in one transaction and must agree, because the lamps follow
        // the first and the outcome the second. The comparison is strict: at a chance of 30 a roll
        // of 29.9 wins and 30 loses. Call it after the try has started, or the start would roll
        // over it.
        using var _ = game.App.UserDataService.Root.BeginTransactionScope();
        chance.Data.RolledValue.Value = rolled;
        game.Get<ReactorsModel>().MainReactor.Data.Result.Value = chance.Probability > rolled;
    }

    /// <summary>
    /// One second is 60 turns, so 3.6 becomes 216; the cast drops any fraction that is left.
    /// </summary>
    static void Turn(double seconds) => TestInterface.Turn((int)(seconds * 60));
}
