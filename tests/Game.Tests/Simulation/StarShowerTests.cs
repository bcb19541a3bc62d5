/*
 * Plays the star shower in the whole game, from its start and introduction to its rewards and its
 * next run. Each test hands WholeGame.Play one or two scripts and a beginning; the scripts send
 * commands, tap buttons by their text and let turns pass, because flows are started here without
 * being awaited. Begin starts the shower without its page, Check compares rings with carriers, and
 * ReachThreeStages sets up what EndAndCollect counts. Write wraps changes of the saved data in a
 * transaction.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The star shower as it is played: where Twinkles fall, what its pages offer, and how it ends.</summary>
public class StarShowerTests
{
    /// <summary>
    /// The shower goes by three keys, which are easily confused: Event_Shower is the event,
    /// "shower" its spawn model, and Event_MeteorShower the currency that is caught. NoneHere must
    /// match the words on the screen, since it is searched for there.
    /// </summary>
    const string Shower = "Event_Shower", NoneHere = "There is no Twinkle here right now.";

    [Fact]
    public void Seven_Twinkles_are_always_where_somebody_can_get_them() => WholeGame.Play(
    [
        static game =>
        {
            // Each pass ends the shower and starts it again, so the rings are filled anew twelve
            // times and Check sees twelve different draws.
            for (var i = 0; i < 12; i++) // whatever chance chooses
            {
                World.Default.Execute(new FinishEventCommand(Shower));
                Begin(game);
                Check(game);
            }

            Assert.Equal(0, Spawn(game).GetSpawnPoint("bubbles")!.assignedSlots); // its gate is closed

            // An open ring must be usable at once, and one that closes during the shower must give
            // up its slots: the thicket has to be at 0 while upgrades is at level 3.
            Write(game, static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
            Write(game, static data => data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 3); // which closes the thicket
            Check(game, least: 6); // where two lie no single one falls
            Assert.Equal(0, Spawn(game).GetSpawnPoint("thicket")!.assignedSlots);
            Write(game, static data => data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 12);

            Check(game);
            World.Default.Execute(new FinishEventCommand(Shower));
            TestInterface.Turn(2);
            // Carriers and slots are counted separately, so an animal that still carries something
            // after the end is noticed even if the model is already empty.
            Assert.Equal((0, 0), (Carriers.Count, Spawn(game).SlotsInWorld));
        },
    ], content: "", beginning: new Beginning().With("upgrades", 12).With("spring", 5));

    [Fact]
    public void A_caught_Twinkle_comes_home_with_the_load_and_another_one_falls_later() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            Check(game);
            var (hero, spawn) = (game.Get<HeroesModel>().LocationPlayer, Spawn(game));
            // The boosts are far larger than he needs, so that a catch comes soon wherever he
            // stands. The loop below stops in the very turn in which the first slot is gone, or
            // gives up after 1800 turns.
            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingSpeed, 10000, BoostInfos.Initial);
            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingRadius, 200, BoostInfos.Initial);
            var before = spawn.SlotsInWorld;
            for (var i = 0; i < 1800 && spawn.SlotsInWorld == before; i++) TestInterface.Turn(1);
            // Compared in the same turn as the catch: if 7 lay there and 6 are left, he must
            // already carry 1.
            Assert.Equal(before - spawn.SlotsInWorld, hero.CurrentCurrencies.GetValueOrDefault("Event_MeteorShower").RoundToIntUnsafe()); // at no moment it is lost
            TestInterface.Turn(120);
            // Counted again, because he may have caught more during the 120 turns.
            var caught = before - spawn.SlotsInWorld;
            Assert.True(caught > 0, "Nothing was caught");
            Assert.Equal(caught, hero.CurrentCurrencies.GetValueOrDefault("Event_MeteorShower").RoundToIntUnsafe());

            // The first ones lead home whoever has asked for them, the others don't. Rewards come before any way.
            for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) game.App.FlowContext.Execute(new FinishQuestCommand(reward.Part));
            Assert.NotEqual(HomeCall.Treasure, game.Get<GuidanceModel>().Call);
            // Same load as before, but now somebody has asked for this currency; that alone must
            // turn the call into Treasure.
            World.Default.System<MultiprogressHomecomingSystem>().Seek("Event_MeteorShower");
            TestInterface.Turn(5);
            Assert.Equal(HomeCall.Treasure, game.Get<GuidanceModel>().Call);
            // Outweighs the 200 added above, so that no further catch disturbs the load that is
            // written by hand below.
            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingRadius, -1000, BoostInfos.Initial);
            // A sale of 5 stands for the first delivery. The single one that he carries afterwards
            // must no longer call him home.
            Write(game, _ => hero.Data.Currencies["Event_MeteorShower"] = 5);
            World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
            TestInterface.Turn(5);
            Write(game, _ => hero.Data.Currencies["Event_MeteorShower"] = 1);
            TestInterface.Turn(5);
            Assert.NotEqual(HomeCall.Treasure, game.Get<GuidanceModel>().Call);
            // The clock jumps ahead instead of the game being played that long. Check then wants
            // all seven again, which shows that the caught ones have been replaced.
            Clock.UtcNow = Clock.UtcNow.AddSeconds(361);
            Check(game);
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12).With("spring", 5));

    [Fact]
    public void Who_has_just_built_the_snow_base_is_paid_in_Snowflakes() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            // The amount is written directly, so that the first stage is reached without a catch;
            // the command then queues its free reward, which is read from the head of the queue.
            Write(game, static data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = 5);
            World.Default.Execute(new CollectMultiprogressEventRewardCommand("Shower_White_1", true));
            Assert.Equal(("SnowFlake", 20), (game.Data.Drops.First.Drop.LootBoxDrops[0].ItemKey, game.Data.Drops.First.Drop.LootBoxDrops[0].BigDoubleAmount.RoundToIntUnsafe()));
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("winter_base", 2));

    [Fact]
    public void Who_closes_the_introduction_is_not_flown_anywhere() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new StartEventCommand(Shower));
        TapButton();
        // Waits at most 1200 turns for the page. If it doesn't come, the tap on its button further
        // down has nothing to hit.
        for (var i = 0; i < 40 && ScreenLayers.Find("Show me!") is null; i++) TestInterface.Turn(30);
        TestInterface.Turn(60);
        TestInterface.Tap("×");
        // Looks again and again over 600 turns, since a flight that starts late would be missed by
        // a single look at the end.
        for (var i = 0; i < 20; i++)
        {
            TestInterface.Turn(30);
            Assert.False(Showing.IsViewAway);
        }

        // A count of 1 means that nothing lies over the root page. Closing the page also counts as
        // having seen the introduction.
        Assert.Equal((true, 1), (game.Get<TimedEventsModel>().Get(Shower).DidShowIntroductoryScreen, game.App.FlowContext.RootNavigator.Count));
    }], content: "", beginning: new Beginning());

    /// <summary>One page, ever. Where no ring can be shown, the flight ends by itself.</summary>
    [Fact]
    public void The_flight_to_the_first_Twinkle_is_a_present() => WholeGame.Play(
    [
        static game =>
        {
            var shower = game.Get<TimedEventsModel>().Get(Shower);
            TestInterface.Turn(60);
            World.Default.Execute(new StartEventCommand(Shower));
            TapButton();
            for (var i = 0; i < 40 && ScreenLayers.Find("Show me!") is null; i++) TestInterface.Turn(30);
            TestInterface.Turn(60);
            // The shower already runs, but as long as its introduction is open no slot may be
            // filled.
            Assert.Equal(0, Spawn(game).SlotsInWorld);
            TestInterface.Tap("Show me!");
            TestInterface.Turn(30);
            Assert.True(shower.DidShowIntroductoryScreen);
            AwaitFlight();
            Assert.True(Showing.IsViewAway);
            GoOnByTap();
            TestInterface.Turn(300);
            // The view is back with him, and no page is left open.
            Assert.Equal((false, 1), (Showing.IsViewAway, game.App.FlowContext.RootNavigator.Count));
            Assert.Empty(game.Warnings);

            World.Default.InitiateFlow(new OpenEventMenuFlow(Shower)).Forget(); // he can see it again
            TestInterface.Turn(60);
            TestInterface.Tap("Info");
            TestInterface.Turn(60);
            TestInterface.Tap("Show me!");
            AwaitFlight();
            Assert.Equal((true, 1), (Showing.IsViewAway, game.App.FlowContext.RootNavigator.Count));
            GoOnByTap();
            TestInterface.Turn(300);

            // Remembered before he travels: the slots belong to the shower and not to the place he
            // is in, so they must be the same in the Lagoon.
            var before = Spawn(game).SlotsInWorld;
            World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
            TestInterface.Turn(600);
            Assert.Equal((false, before), (game.Get<LocationsModel>().Current.IsMain, Spawn(game).SlotsInWorld));
            World.Default.InitiateFlow(new MultiprogressEventFocusUnitFlow(Shower), checkSingle: false).Forget();
            // Up to 2400 turns, because a flight or hint that is under way comes first and has to
            // be tapped away before the answer can appear.
            for (var i = 0; i < 80 && ScreenLayers.Find(NoneHere) is null; i++)
            {
                TestInterface.Turn(30);
                if (ScreenLayers.Find("Tap to go on") is not null) TestInterface.Tap("Tap to go on"); // whatever runs ends first
            }

            Assert.NotNull(ScreenLayers.Find(NoneHere));
            Assert.False(Showing.IsViewAway);

            World.Default.Execute(new RequestLocationChangeCommand("Main"));
            TestInterface.Turn(600);
            // The animals of the meadow are made anew when he returns. Each assigned slot must
            // find its carrier again, with none lost and none doubled.
            Assert.Equal(Spawn(game).GetSpawnPoint("meadow")!.assignedSlots, Carriers.Count(static one => one.Get<UnitExtraCurrencyComponent>().point.unitZoneKey == "meadow"));
        },
    ], content: "", beginning: new Beginning());

    /// <summary>Its page has a button that explains it once more, whenever he opens it.</summary>
    [Theory]
    [InlineData("all are caught")]
    [InlineData("it is over")]
    public void Who_asks_to_be_shown_a_Twinkle_gets_an_answer(string when) => WholeGame.Play(
    [
        game =>
        {
            Begin(game);
            TestInterface.Turn(60);
            var spawn = Spawn(game);
            Assert.NotEqual(0, spawn.SlotsInWorld);
            // Empties each ring through the model, without a hero. The loop ends because each call
            // takes one slot from the point.
            foreach (var point in spawn.SpawnPoints)
                while (point.assignedSlots > 0) spawn.ProcessCaughtUnit(point);
            if (when == "it is over") World.Default.Execute(new FinishEventCommand(Shower));
            World.Default.InitiateFlow(new OpenEventMenuFlow(Shower), checkSingle: false).Forget();
            TestInterface.Turn(60);
            TestInterface.Tap("Info");
            TestInterface.Turn(60);
            if (when == "it is over")
            {
                // After the end the page tells when it falls again, and has no button that would
                // lead to nothing.
                Assert.Equal((true, false), (ScreenLayers.Find("It falls") is not null, ScreenLayers.Find("Show me!") is not null));
                return;
            }

            TestInterface.Tap("Show me!");
            TestInterface.Turn(60);
            Assert.NotNull(ScreenLayers.Find(NoneHere));
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>Whoever changes the rings or how often something falls looks here.</summary>
    [Fact, Trait("Pace", "hours")]
    public void Who_follows_the_compass_has_all_after_three_quarters_of_an_hour() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            Give(game, "star_compass", true);
            var (shower, minutes) = (game.Get<TimedEventsModel>().Get(Shower), 0);
            var player = new SimulatedPlayer(game) { Obeys = true };
            // One step plays 300 and counts as 5 minutes, so the result is a multiple of five. If
            // he never completes it, the loop stops at 150, which is outside the range below and
            // fails the test.
            for (; minutes < 150 && !game.Get<MultiprogressEventProgressesModel>().IsComplete(shower); minutes += 5) player.Play(300);
            Assert.True(minutes is >= 35 and <= 65, $"{minutes} minutes, {game.Get<CurrenciesModel>().Get("Event_MeteorShower").Amount} Twinkles, {player}");
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12).With("spring", 10).With("burrow", 5));

    // Time is up or not, he has the pass, he has the compass: what is offered.
    [Fact]
    public void The_pass_page_offers_what_still_makes_sense() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            // Each row gives a state and the one price that may be on the page; an empty price
            // means that none of the three is offered.
            foreach (var (isOver, hasPass, hasCompass, price) in new[]
            {
                (false, false, false, "199"), (false, false, true, "149"), (false, true, false, "99"), (false, true, true, ""),
                (true, false, false, "149"), (true, false, true, "149"), (true, true, false, ""), (true, true, true, ""),
            })
            {
                // The first flag is brought about by the amount alone: 110 Twinkles or 0. The
                // clock isn't moved, and the shower goes on through all eight rows.
                Write(game, data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = isOver ? 110 : 0);
                // Give also takes away, so no row depends on what the row before it has left
                // behind.
                Give(game, "star_pass", hasPass);
                Give(game, "star_compass", hasCompass);
                World.Default.InitiateFlow(new OpenMultiprogressPurchasePassPopupFlow(Shower), checkSingle: false).Forget();
                TestInterface.Turn(60);
                // Joins whatever prices are found. Two at once would give "199149", for example,
                // which equals no expected text, so a surplus offer fails as well as a missing
                // one.
                Assert.Equal(price, string.Concat(new[] { "199", "149", "99" }.Where(static text => ScreenLayers.Find(text) is not null)));
                game.App.FlowContext.RootNavigator.Pop();
                TestInterface.Turn(60);
            }
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    [Fact]
    public void Who_declines_has_bought_nothing_and_who_taps_twice_has_bought_once() => WholeGame.Play(
    [
        static game =>
        {
            Clock.UtcNow = Clock.UtcNow.AddDays(8); // pocket money for two of them
            Begin(game);
            var items = game.Get<ItemsModel>();
            World.Default.InitiateFlow(new OpenMultiprogressPurchasePassPopupFlow(Shower), checkSingle: false).Forget();
            TestInterface.Turn(60);
            // The answer must be set before the tap, since the question comes up while the
            // purchase is already running.
            ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.No;
            TestInterface.Tap("199");
            TestInterface.Turn(30);
            Assert.Equal((false, false, 0), (items.Has("star_pass"), items.Has("star_compass"), CountReceipts()));

            ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
            TestInterface.Tap("199");
            // The button may be gone after the first tap. If it's still there, the second tap must
            // not lead to a second purchase.
            if (ScreenLayers.Find("199") is not null) TestInterface.Tap("199");
            TestInterface.Await("Collect");
            TestInterface.Tap("Collect");
            TestInterface.Turn(60);
            // One receipt covers both items, so the count stays at 1 although he has got two
            // things.
            Assert.Equal((true, true, 1), (items.Has("star_pass"), items.Has("star_compass"), CountReceipts()));
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>Three stages wait to be claimed, and he has the pass.</summary>
    [Theory]
    [InlineData("he looks at nothing")]
    [InlineData("page")]
    [InlineData("pass")]
    [InlineData("Lagoon")]
    [InlineData("console")]
    public void Whatever_he_does_at_its_end_all_rewards_come_once(string where) => WholeGame.Play(
    [
        game =>
        {
            ReachThreeStages(game);
            if (where is "page" or "pass") World.Default.InitiateFlow(new OpenEventMenuFlow(Shower)).Forget();
            if (where == "Lagoon") World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
            TestInterface.Turn(60);
            if (where == "pass") World.Default.InitiateFlow(new OpenMultiprogressPurchasePassPopupFlow(Shower), checkSingle: false).Forget();
            TestInterface.Turn(240);

            // Moves the clock past the end of the shower while he is wherever the case has put
            // him.
            Clock.UtcNow = Clock.UtcNow.AddHours(61);
            TestInterface.Turn(60);
            // The page of the pass is closed by hand, so that what remains can be counted below in
            // the same way as in the case "page".
            if (where == "pass") game.App.FlowContext.RootNavigator.Pop();
            if (where == "Lagoon") World.Default.Execute(new RequestLocationChangeCommand("Main"));
            // Finishes the shower explicitly after its time has already run out, so an end that is
            // handled twice would pay twice here.
            if (where == "console") World.Default.System<TimedEventsSystem>().Finish(game.Get<TimedEventsModel>().Get(Shower));
            TestInterface.Turn(30);
            // Two are the root and the page of the event that he had already opened.
            if (where is "page" or "pass") Assert.Equal(2, game.App.FlowContext.RootNavigator.Count); // no second one lies over it
            EndAndCollect(game);
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>He earns much more soon afterwards.</summary>
    [Fact]
    public void Who_waits_before_he_takes_a_reward_gets_no_more() => WholeGame.Play(
    [
        static game =>
        {
            ReachThreeStages(game);
            var (money, stage) = (game.Get<CurrenciesModel>().Get(CurrencyKeys.Money), game.Get<MultiprogressEventProgressesModel>().Get("Shower_Green_1"));
            // Read before he earns more: this is the amount that was fixed when the stage was
            // reached.
            var reached = ((CurrencyDropDef)stage.GetPendingDrops(free: true).Single()).amount!.Value;
            Write(game, _ =>
            {
                // Ten minutes of catches, each worth a whole reward, raise the income from which
                // such rewards are computed.
                for (var second = 0; second < 600; second++) money.Data.AddCatch(reached, 1);
            });
            TestInterface.Turn(60);
            // Makes sure that the test proves something: the same reward computed now would be
            // more than twice as large, so the old and the new amount can't be mistaken for each
            // other.
            Assert.True(stage.AmountOf((CurrencyDropDef)stage.FreeDrops[0]) > reached * 2);
            World.Default.Execute(new CollectMultiprogressEventRewardCommand(stage.Key, Free: true));
            Assert.Contains(game.Data.Drops.Dict.SelectMany(static queued => DropUtils.GetAllDrops(queued.Drop)), drop => drop.ItemKey == CurrencyKeys.Money && drop.BigDoubleAmount == reached);
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>He stands, and has reached all.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Its_page_opens_by_itself_only_if_something_is_left_to_take(bool hasTakenAll) => WholeGame.Play(
    [
        game =>
        {
            ReachThreeStages(game);
            // Enough for each stage, so that nothing but unclaimed rewards can be a reason to open
            // the page.
            Write(game, static data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = 1000);
            if (hasTakenAll) World.Default.Execute(new CollectAllMultiprogressRewardsCommand(Shower));
            // Clears the queue first, for at most 3000 turns, so that no reward lies in the way of
            // the page.
            for (var i = 0; i < 100 && !game.Data.Drops.IsEmpty; i++)
            {
                if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
                TestInterface.Turn(30);
            }

            game.Get<TimedEventsModel>().Get(Shower).ShouldPopUp = true; // as after each start
            World.Default.InitiateFlow(new ShowEventPopupsFlow(), checkSingle: false).Forget();
            TestInterface.Turn(60);
            Assert.Equal(!hasTakenAll, game.App.FlowContext.RootNavigator.Routes.Any(static page => page.Name == "event_menu_" + Shower));
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>
    /// Two scripts with a week between them: the first leaves three stages unclaimed, the second
    /// finds the shower long over and must still get exactly what was due.
    /// </summary>
    [Fact]
    public void Who_comes_back_after_a_week_finds_the_page_and_his_rewards() => WholeGame.Play([ReachThreeStages, EndAndCollect], content: "", beginning: new Beginning().BehindEastGate(), apart: TimeSpan.FromDays(7));

    /// <summary>The snow base is built between them.</summary>
    [Fact]
    public void The_next_shower_begins_by_the_calendar_with_nothing_and_pays_in_Snowflakes() => WholeGame.Play(
    [
        static game =>
        {
            var (shower, items, stages) = (game.Get<TimedEventsModel>().Get(Shower), game.Get<ItemsModel>(), game.Get<MultiprogressEventProgressesModel>());
            ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.No;
            // The run is also the level that Feast_Spirit must have after it: 1 after the first
            // shower, 2 after the second.
            foreach (var (run, segment, pay) in new[] { (1, "Shower_Green", "Money"), (2, "Shower_White", "SnowFlake") })
            {
                // Nobody sends a start command here; the calendar has to do it within 600 turns.
                for (var i = 0; i < 20 && !shower.IsActive; i++) TestInterface.Turn(30);
                Assert.Equal((true, segment, 0), (shower.IsActive, shower.MultiprogressSegment, game.Get<CurrenciesModel>().Get("Event_MeteorShower").Amount));
                Assert.Equal((false, false), (items.Has("star_pass"), items.Has("star_compass")));
                // Amount, pass, compass and claimed stages were all changed in the run before, so
                // the second pass proves that each of them was reset.
                Assert.All(stages.Values, static stage => Assert.True(stage is { WasAnyTaken: false, HasUnclaimedRewards: false }));

                Give(game, "star_pass", true);
                Give(game, "star_compass", true);
                Write(game, static data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = 110);
                TestInterface.Turn(5);
                // Ends the shower with its rewards unclaimed, which must put them into the queue
                // in the currency of this segment.
                World.Default.System<TimedEventsSystem>().Finish(shower);
                Assert.Contains(game.Data.Drops.Dict.SelectMany(static queued => DropUtils.GetAllDrops(queued.Drop)), drop => drop.ItemKey == pay);
                while (!game.Data.Drops.IsEmpty) World.Default.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
                Assert.Equal(run, (int)game.Data.Upgrades.Get("Feast_Spirit").Lvl.Value);

                // Built between the runs, this turns the segment from green to white. On the
                // second pass it changes nothing.
                Write(game, static data => data.Constructions.Lookup.GetOrCreate("winter_base", out _).Lvl.Value = 2);
                Assert.True(shower.StartsInFuture);
                // One second past the announced start, so that the wait at the top of the loop
                // finds the shower beginning.
                Clock.UtcNow = Clock.UtcNow.AddSeconds(shower.SecondsBeforeStart + 1);
            }
        },
    ], content: "", beginning: new Beginning().BehindEastGate().Owning(5, "Event_Light"));

    /// <summary>Whatever comes between: one page, ever. Then he steers, and the next reward opens.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("Lagoon")]
    [InlineData("Underroot")] // from there he comes to Frostcap, where no ring has any. The way home is shown, too
    [InlineData("flees")]
    [InlineData("dies")]
    [InlineData("helper")] // catches the carrier while the view is there
    [InlineData("steers")]
    [InlineData("closes the game")]
    public void The_introduction_comes_once_and_gives_back_all_that_it_took(string between) => WholeGame.Play(
    [
        game =>
        {
            var (hero, shower) = (game.Get<HeroesModel>().LocationPlayer, game.Get<TimedEventsModel>().Get(Shower));
            if (between == "Lagoon") World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
            if (between == "Underroot") World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("portal_door"))).Forget();
            if (between == "dies") Write(game, _ => hero.Data.Health.Value = 0);
            TestInterface.Turn(600);
            World.Default.Execute(new StartEventCommand(Shower));
            // In these cases he is away, dead or on the run when the shower starts. For all twenty
            // rounds the page has to hold back, and it may come only once that is over.
            if (between is "Lagoon" or "Underroot" or "dies" or "flees")
            {
                for (var i = 0; i < 20; i++)
                {
                    // Turns round each time, so that he keeps moving without getting far from
                    // where he began.
                    if (between == "flees") Steer(i % 2 == 0 ? KeyCode.D : KeyCode.A);
                    else TestInterface.Turn(30);
                    Assert.Null(ScreenLayers.Find("Show me!"));
                }
            }

            if (between == "Lagoon") World.Default.Execute(new RequestLocationChangeCommand("Main"));
            if (between == "Underroot") World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("caves_portal"))).Forget();
            if (between == "dies") TestInterface.Tap("Wake up at home");
            TestInterface.Turn(120);
            TapButton();
            TestInterface.Turn(60);
            TestInterface.Tap("Show me!");
            AwaitFlight();
            Assert.Equal((true, true), (Showing.IsViewAway, shower.DidShowIntroductoryScreen));
            // Leaves in the middle of the flight. The second script then shows that he can steer
            // after loading and that the page doesn't come again.
            if (between == "closes the game") return;

            TestInterface.Turn(150);
            // Takes away what the view is looking at; it must still find its way back.
            if (between == "helper")
                foreach (var carrier in Carriers) carrier.Destroy();
            if (between == "steers") Steer(KeyCode.D);
            // How many hints he has to tap away: none if steering has already ended the flight,
            // two from Underroot, where the way home is shown as well, otherwise one.
            for (var taps = between switch { "steers" => 0, "Underroot" => 2, _ => 1 }; taps > 0; taps--)
            {
                GoOnByTap();
                TestInterface.Turn(60);
            }

            if (between == "Underroot") Assert.True(World.Default.System<PlayerNavAidSystem>().IsLeading); // to the door
            GoOn(game);
        },
        GoOn,
    ], content: "", beginning: new Beginning());

    /// <summary>The view leaves him to show something.</summary>
    static void AwaitFlight()
    {
        // Waits at most 600 turns and doesn't fail by itself, so callers check IsViewAway
        // afterwards where it matters.
        for (var i = 0; i < 20 && !Showing.IsViewAway; i++) TestInterface.Turn(30);
    }

    static void GoOnByTap()
    {
        // The hint appears some time after the view has arrived, and a tap before that would find
        // no button.
        TestInterface.Await("Tap to go on");
        TestInterface.Tap("Tap to go on");
    }

    /// <summary>
    /// Starts the flow as a tap on the event's button would. It isn't awaited, so the caller has to
    /// let turns pass before the page is there.
    /// </summary>
    static void TapButton() => World.Default.InitiateFlowOfTap(new StartEventsFlow(Shower)).Forget();

    /// <summary>
    /// Proves that the introduction has let go of everything: no page returns within 600 turns, the
    /// view is his, the keys move him and a queued reward opens by itself.
    /// </summary>
    static void GoOn(WholeGame game)
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        for (var i = 0; i < 20; i++)
        {
            TestInterface.Turn(30);
            Assert.Null(ScreenLayers.Find("Show me!"));
        }

        Assert.False(Showing.IsViewAway);
        var place = hero.Position;
        Steer(KeyCode.A);
        Assert.True(Vector3.Distance(place, hero.Position) > 1, "He can't steer");
        // The amount doesn't matter. If the introduction still held back the queue, "Collect"
        // would never appear and the wait for it would fail.
        World.Default.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Money", 7), DropSourceType.InGame, "test", "test", false, ScreenType.General));
        TestInterface.Await("Collect");
        TestInterface.Tap("Collect");
        TestInterface.Turn(60);
    }

    /// <summary>
    /// The key must be released again, or he would walk on through the rest of the test. The two
    /// turns after it let the game notice that.
    /// </summary>
    static void Steer(KeyCode key)
    {
        Input.KeyDown(key);
        TestInterface.Turn(30);
        Input.KeyUp(key);
        TestInterface.Turn(2);
    }

    /// <summary>
    /// Hard currency is reset so that EndAndCollect can compare an exact sum. With the pass, 13
    /// Twinkles reach three stages, and the turns at the end let the game take note of them.
    /// </summary>
    static void ReachThreeStages(WholeGame game)
    {
        Begin(game);
        World.Default.Execute(new ResetCurrenciesCommand(CurrencyKeys.HardCurrency));
        Give(game, "star_pass", true);
        Write(game, static data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = 13);
        TestInterface.Turn(5);
    }

    /// <summary>
    /// Needs ReachThreeStages before it, in this script or an earlier one, because the sum at the
    /// end relies on its reset and its three stages.
    /// </summary>
    static void EndAndCollect(WholeGame game)
    {
        var shower = game.Get<TimedEventsModel>().Get(Shower);
        // Must be added up before the loop, which empties the queue. These presents for his
        // absence would otherwise look like surplus rewards of the shower.
        var presents = game.Data.Drops.Dict.Where(static queued => queued.SourceName == DropSources.WhileAway).SelectMany(static queued => DropUtils.GetAllDrops(queued.Drop))
            .Where(static part => part.ItemKey == CurrencyKeys.HardCurrency).Sum(static part => part.BigDoubleAmount.RoundToIntUnsafe()); // of chest and shop
        // Taps whatever is offered until the shower is over and the queue is empty, for at most
        // 12000 turns. If it gets stuck, the check below fails instead of the test running
        // forever.
        for (var i = 0; i < 400 && (shower.IsActive || !game.Data.Drops.IsEmpty); i++)
        {
            foreach (var button in new[] { "Collect", "Tap to go on", "Take all", "Good night!" })
                if (ScreenLayers.Find(button) is not null) TestInterface.Tap(button);
            TestInterface.Turn(30);
        }

        Assert.Equal((false, true), (shower.IsActive, game.Data.Drops.IsEmpty));
        // The three stages hold 25 with the pass. More would mean that something was paid twice,
        // less that something was lost.
        Assert.Equal(25 + presents, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount.RoundToIntUnsafe());
        Assert.True(shower.StartsInFuture);
    }

    /// <summary>
    /// Splitting at the item's name gives one piece more than there are receipts: one receipt
    /// leaves two pieces, hence 1. Without a file nothing was bought yet.
    /// </summary>
    static int CountReceipts() => File.Exists(PlayerData.PathOf("receipts.json")) ? File.ReadAllText(PlayerData.PathOf("receipts.json")).Split("star_pass_compass").Length - 1 : 0;

    /// <summary>
    /// Searches the world anew at each call and returns a list of its own, so a caller can destroy
    /// carriers while going through it.
    /// </summary>
    static List<Entity> Carriers
    {
        get
        {
            List<Entity> found = [];
            foreach (var carrier in World.Default.Filter.With<UnitComponent>().With<UnitExtraCurrencyComponent>().Build()) found.Add(carrier);
            return found;
        }
    }

    static MultiprogressEventSpawnModel Spawn(WholeGame game) => game.Get<MultiprogressEventSpawnsModel>().Get("shower");

    /// <summary>
    /// The second command marks the introduction as seen, so that the slots are filled without its
    /// page or flight getting in the way of the test.
    /// </summary>
    static void Begin(WholeGame game)
    {
        TestInterface.Turn(60);
        World.Default.Execute(new StartEventCommand(Shower));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get(Shower)));
    }

    /// <summary>All fall at once, into open rings. Each ring whose animals are in the world has a carrier for each slot.</summary>
    static void Check(WholeGame game, int least = 7)
    {
        TestInterface.Turn(60);
        var spawn = Spawn(game);
        // Never more than seven; fewer only where the caller has said so, as after a ring was
        // closed during the shower.
        Assert.InRange(spawn.SlotsInWorld, least, 7);
        foreach (var point in spawn.SpawnPoints)
        {
            if (point.assignedSlots == 0) continue;
            Assert.True(spawn.IsSpawnPointAvailable(point), $"{point.unitZoneKey} is closed");
            // Animals exist only in zones that are visible, so the others are left out. The key
            // stands on both sides just to name the ring when the counts differ.
            if (point.unitZone!.Entity.Has<UnitZoneVisibleMarker>()) Assert.Equal((point.unitZoneKey, point.assignedSlots), (point.unitZoneKey, Carriers.Count(one => one.Get<UnitExtraCurrencyComponent>().point == point)));
        }
    }

    /// <summary>
    /// Works in both directions, so a test can set the state it needs whatever he had before.
    /// </summary>
    static void Give(WholeGame game, string item, bool has) => Write(game, _ =>
    {
        if (has) game.Get<ItemsModel>().Add(item);
        else game.Get<ItemsModel>().Remove(item);
    });

    /// <summary>
    /// The change runs inside a transaction that closes right after it. What the game makes of it
    /// may take some turns, which the caller has to let pass.
    /// </summary>
    static void Write(WholeGame game, Action<GameData> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game.Data);
    }
}
