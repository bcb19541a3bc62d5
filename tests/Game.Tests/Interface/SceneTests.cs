/*
 * Plays whole stretches of the game through its real flows, commands and pages, and checks what
 * the player owns afterwards. Each entry in the list given to WholeGame.Play is one start of the
 * game, and the next entry goes on with what the last one left. Most tests first call Offer, which
 * waits until no page opens by itself and sets the film offer, then start a flow, tap by visible
 * text and take turns until it has settled. World.Default, Clock.UtcNow and
 * ProgramPanels.AnswerInAdvance are shared, so an answer must be set before the tap that asks for
 * it.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Short films, the jar and the plans, as the player meets them. Whenever the game ends, each thing is paid once and comes once.</summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class SceneTests
{
    /// <summary>The game ends behind the film, on the page of the reward, and at the next start: the reward waits, and is one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_film_or_a_key_brings_comes_once(bool isPaidWithKey)
    {
        // Lives outside both starts, because the second one compares with the amount the first one
        // read.
        var coins = BigDouble.Zero;
        WholeGame.Play(
            [
                game =>
                {
                    coins = Amount(game, "Money");
                    var offer = Offer(game, "video_coins");
                    Assert.Equal((true, 500), (offer.IsAvailable, offer.OfferAmount));
                    World.Default.InitiateFlow(new OpenAdOfferFlow(offer), checkSingle: false).Forget();
                    TestInterface.Turn(40);
                    // The button with the key's price reads "1". Paying so leaves 1 of the 2 keys,
                    // while a film leaves both. Offer has set the panel's answer to TimeIsUp,
                    // which counts as a film watched to its end.
                    TestInterface.Tap(isPaidWithKey ? "1" : "Watch");
                    TestInterface.Turn(60);
                    // The coins are unchanged although the offer is used up: the reward is queued,
                    // not yet paid. This start ends here, before anybody collects it.
                    Assert.Equal((coins, isPaidWithKey ? 1 : 2, false), (Amount(game, "Money"), Amount(game, "GoldenKey"), offer.IsAvailable));
                },
                game =>
                {
                    // Offer is not used in this start, since it goes Back from pages that open,
                    // and the page of the waiting reward is the one needed here.
                    Collect();
                    Assert.Equal((coins + 500, isPaidWithKey ? 1 : 2, true), (Amount(game, "Money"), Amount(game, "GoldenKey"), game.Data.Drops.IsEmpty));
                    Assert.Empty(game.Warnings);
                },
            ],
            content: "", beginning: Behind().Owning(2, "GoldenKey"));
    }

    /// <summary>The reward lies on that page, and what is bought there opens above it.</summary>
    [Fact]
    public void What_is_bought_beside_a_reward_opens_at_once() => WholeGame.Play(
        [
            game =>
            {
                var offer = Offer(game, "video_coins");
                World.Default.InitiateFlow(new OpenAdOfferFlow(offer), checkSingle: false).Forget();
                TestInterface.Turn(40);
                TestInterface.Tap("Watch");
                TestInterface.Turn(60);
                var coins = Amount(game, "Money");
                Assert.True(NavigatorRoutes.IsAdOfferRewardOpen(game.App.FlowContext.RootNavigator));
                // Stands for the purchase: 7 coins are queued as a second drop while the film's
                // 500 still wait on the open page.
                World.Default.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Money", 7), DropSourceType.InGame, "test", "test", false, ScreenType.General));
                World.Default.InitiateFlow(new DropOpeningFlow(), checkSingle: false).Forget();
                TestInterface.Turn(60);
                TestInterface.Tap("Collect");
                TestInterface.Turn(60);
                // The first Collect belongs to the upper page and pays only the 7. One drop is
                // left and its page is on top again; the second Collect pays the 500, which makes
                // 507.
                Assert.Equal((coins + 7, 1, "ad_offer_reward"), (Amount(game, "Money"), game.Data.Drops.Dict.Count, game.App.FlowContext.RootNavigator.Top.Name));
                TestInterface.Tap("Collect");
                TestInterface.Turn(60);
                Assert.Equal((coins + 507, true, false), (Amount(game, "Money"), game.Data.Drops.IsEmpty, offer.IsActive));
                Assert.Empty(game.Warnings);
            },
        ],
        content: "", beginning: Behind().With(static data => data.Currencies.Lookup.GetOrCreate("Money", out _).TotalCollected.Value = 10_000));

    /// <summary>
    /// Below 45 the jar can't be opened, so 44.75 pays nothing. At 52.75 it pays 52 and keeps 0.75.
    /// At the full 60 it pays 70, more than it holds, and keeps nothing.
    /// </summary>
    [Theory]
    [InlineData(44.75, 0, 44.75)]
    [InlineData(45, 45, 0)]
    [InlineData(52.75, 52, 0.75)]
    [InlineData(60, 70, 0)]
    public void The_jar_pays_whole_gems_once_and_keeps_the_rest(double held, int gems, double rest) => WholeGame.Play(
        [
            game =>
            {
                var jar = game.Get<PiggyBanksModel>().Get("jar");
                using (game.App.UserDataService.Root.BeginTransactionScope()) jar.Data.CurrentCapacity.Value = held;
                var before = Amount(game, "HardCurrency");
                World.Default.InitiateFlow(new OpenPiggyBankPopupFlow("jar"), checkSingle: false).Forget();
                TestInterface.Turn(45);
                if (gems > 0)
                {
                    // A refused purchase comes first: the jar must hold exactly what it held, and
                    // its button must still be there for the real one.
                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.No;
                    TestInterface.Tap("99");
                    TestInterface.Turn(20);
                    Assert.Equal(held, jar.CurrentCapacity);

                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
                    TestInterface.Tap("99");
                    // A second tap, if the button is still to be seen, must not pay again.
                    if (ScreenLayers.Find("99") is not null) TestInterface.Tap("99");
                    TestInterface.Turn(45);
                    TestInterface.Turn(60);
                }
                else Assert.Null(ScreenLayers.Find("99"));

                Assert.Equal(before + gems, Amount(game, "HardCurrency"));
                // The Gems paid out count as income and a quarter of them flows back. For 52 that
                // is 13, so with the rest of 0.75 the jar holds 13.75.
                Assert.Equal(rest + gems * 0.25, jar.CurrentCapacity); // its own Gems go in, too
                Assert.Empty(game.Warnings);
            },
        ],
        content: "", beginning: Behind());

    [Fact]
    public void A_plan_begins_with_its_gift_and_a_present_and_gives_its_gift_once() => WholeGame.Play(
        [
            game =>
            {
                Clock.UtcNow = Clock.UtcNow.AddDays(5); // pocket money
                var gems = Amount(game, "HardCurrency");
                Subscribe(game);
                // The first plan brings 5 and 12 Gems. The second, begun after a week has ended
                // the first, brings the 12 alone. Both times the Gems are read after the clock has
                // moved, so that what the days themselves bring is not counted.
                Assert.Equal(gems + 5 + 12, Amount(game, "HardCurrency"));

                Clock.UtcNow = Clock.UtcNow.AddDays(7);
                TestInterface.Turn(5);
                Assert.False(game.Get<SubscriptionsModel>().AnySubscriptionActive);
                gems = Amount(game, "HardCurrency");
                Subscribe(game);
                Assert.Equal(gems + 12, Amount(game, "HardCurrency"));
            },
        ],
        content: "", beginning: Behind());

    /// <summary>Two hours over the place, second by second. Each line: when something came or went, and what.</summary>
    [Fact]
    public void One_at_a_time_comes_at_the_left_and_what_was_taken_does_not_return() => WholeGame.Play(
        [
            game =>
            {
                Offer(game, "video_coins");
                // Both offers begin hidden and with known waiting times, whatever Offer has set
                // up, so that the seconds checked below can be exact.
                World.Default.Execute(new InitialConfigureAdOfferCommand());
                World.Default.Execute(new HideRVOfferCommand());
                var (offer, booster) = (game.Get<RVOfferModel>(), game.Get<RVBoosterOfferModel>());
                (offer.HideTime, booster.HideTime) = (40, 50);
                // The two systems are updated by hand, one second per round and without turns of
                // the interface, which makes two hours quick to play.
                var (film, boosters) = (World.Default.System<RVOfferUpdateSystem>(), World.Default.System<RVBoosterOfferUpdateSystem>());
                var changes = new List<(int Second, string What)>();
                for (var (second, before) = (0, ""); second < 7200; second++)
                {
                    film.Update(1);
                    boosters.Update(1);
                    var now = $"{(offer.IsActive ? "film" : "")}{(booster.IsActive ? "booster" : "")}";
                    Assert.NotEqual("filmbooster", now);
                    // Only changes are kept, and the assignment inside the tuple remembers the new
                    // state. A film giving way to a booster in the same second is one entry,
                    // "booster", without an empty one between.
                    if (now != before) changes.Add((second, before = now));
                    // Runs after the state was noted, so the booster's going is seen one round
                    // later.
                    if (booster.IsActive && booster.ShowTime < 20) World.Default.Execute(new HideRVBoosterOfferCommand()); // taken
                }

                // Seconds count from 0, so a wait of 40 ends at second 39. The film stays for 60
                // seconds, and the booster comes at 99, in the very second the film goes, although
                // its own wait was only 50.
                Assert.Equal([(39, "film"), (99, "booster"), (126, "")], changes.Take(3));
                Assert.InRange(changes.Count(static change => change.What == "film"), 5, 6);
                Assert.InRange(changes.Count(static change => change.What == "booster"), 4, 5);

                World.Default.Execute(new StartRVBingeCommand("binge"));
                // Starting the binge is not enough: it becomes active only once the 30 Event_Light
                // are there and some turns have passed.
                Assert.False(game.Get<RVBingesModel>().Get("binge").IsActive);
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Event_Light").AddAmount(30);
                TestInterface.Turn(5);
                Assert.True(game.Get<RVBingesModel>().Get("binge").IsActive);
                // While the binge is active, neither offer may show. The film is hidden first, so
                // that one still out from the two hours can't be mistaken for one that came by the
                // command.
                World.Default.Execute(new HideRVOfferCommand());
                World.Default.Execute(new ShowRVOfferCommand());
                World.Default.Execute(new ShowRVBoosterOfferCommand());
                Assert.False(offer.IsActive || booster.IsActive);
            },
        ],
        content: "", beginning: Behind().With("Ruzuv_forge", 1));

    /// <summary>
    /// Paying with Gems takes 2 of 9, and a film takes none. With 0 Gems the tap on the price does
    /// nothing: the booster stays off and the offer stays open.
    /// </summary>
    [Theory]
    [InlineData(9, "2", 7, true)]
    [InlineData(9, "Film", 9, true)]
    [InlineData(0, "2", 0, false)] // he buys no Gems either
    public void A_booster_that_is_offered_costs_its_price_once_and_is_gone(int gems, string way, int left, bool isTaken) => WholeGame.Play(
        [
            game =>
            {
                var offer = Offer(game, "video_move_speed");
                var booster = game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed");
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("HardCurrency").Amount.Value = gems;
                World.Default.InitiateFlow(new BoosterPopupFlow(booster), checkSingle: false).Forget();
                TestInterface.Turn(45);
                TestInterface.Tap(way);
                // The second tap finds the button only if the page is still there, and must
                // neither take the price twice nor start anything else.
                if (isTaken && ScreenLayers.Find(way) is not null) TestInterface.Tap(way);
                TestInterface.Turn(45);
                // Nothing was bought, so the popup is still open and is left by Back.
                if (!isTaken) game.App.FlowContext.RootNavigator.Back();
                TestInterface.Turn(30);

                Assert.Equal((left, isTaken, !isTaken), (Amount(game, "HardCurrency"), booster.IsActivated, offer.IsActive));
                Assert.Equal(isTaken ? "main_menu" : "booster_spawner", game.App.FlowContext.RootNavigator.Top.Name); // who declines is back on the page
                Assert.Empty(game.Warnings);
            },
        ],
        content: "", beginning: Behind().With("bot_shop", 1));

    [Fact]
    public void The_jar_takes_a_quarter_of_all_gems_and_opens_itself_once_ever() => WholeGame.Play(
        [
            game =>
            {
                Offer(game, "video_coins"); // until nothing shows itself
                var jar = game.Get<PiggyBanksModel>().Get("jar");
                var held = jar.CurrentCapacity;
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("HardCurrency").AddAmount(17); // without a page
                // The jar takes its share in a later turn and not within the transaction, so its
                // content must not be read before.
                TestInterface.Turn(3);
                Assert.Equal(held + 4.25, jar.CurrentCapacity);
                Assert.False(OpensItself());

                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("HardCurrency").AddAmount(1000);
                TestInterface.Turn(3);
                // A quarter of 1000 would be 250, but the jar stops at 60.
                Assert.Equal(60, jar.CurrentCapacity);
                Buy("Crystal_Pack_1");
                Assert.False(OpensItself()); // for the same marbles he would have got more Gems there
                Buy("keys");
                Assert.True(OpensItself());
            },
            game =>
            {
                Offer(game, "video_coins");
                // That the jar has shown itself is kept across the restart. It must not come
                // again, although it was never emptied.
                Assert.False(OpensItself());
            },
        ],
        content: "", beginning: Behind());

    /// <summary>It came earlier once. What gathers in it is his.</summary>
    [Fact]
    public void A_jar_that_has_begun_goes_on_where_it_would_not_begin_yet() => WholeGame.Play(
        [Earn, Earn],
        content: "", beginning: new Beginning().With(static data =>
        {
            var jar = data.PiggyBanks.Lookup.GetOrCreate("jar", out _);
            (jar.IsActive.Value, jar.CurrentCapacity.Value) = (true, 20);
        }));

    static void Earn(WholeGame game)
    {
        TestInterface.Turn(60);
        var jar = game.Get<PiggyBanksModel>().Get("jar");
        var held = jar.CurrentCapacity;
        // The condition for beginning is not met at this early place, yet the jar is active. That
        // pairing is the point of the test, so the beginning must not be moved further on.
        Assert.Equal((false, true, true), (jar.IsTriggerConditionMet, jar.IsActive, held >= 20));
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("HardCurrency").AddAmount(40);
        TestInterface.Turn(3);
        Assert.Equal(held + 10, jar.CurrentCapacity);
    }

    [Fact]
    public void Whichever_way_gems_come_in_a_quarter_of_them_goes_into_the_jar() => WholeGame.Play(
        [
            game =>
            {
                World.Default.System<CalmSystem>().Answer(); // he has just hired a helper
                Offer(game, "video_coins"); // until nothing shows itself
                var (jar, gems, heroes) = (game.Get<PiggyBanksModel>().Get("jar"), game.Get<CurrenciesModel>().Get("HardCurrency"), game.Get<HeroesModel>());
                // The player and a bot sell the same cargo, since Gems earned by a helper have to
                // reach the jar as well.
                foreach (var hero in new[] { heroes.LocationPlayer, heroes.AllValues.First(static one => one.IsBot) })
                {
                    Expect(3, () =>
                    {
                        World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "lucky", hero.Position, null));
                        World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
                        TestInterface.Turn(3);
                    });
                }

                Expect(40, static () =>
                {
                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
                    World.Default.InitiateFlow(new PurchaseStoreItemByIapFlow("Crystal_Pack_1", "test", waitForCollect: true, static (bool _) => { }), checkSingle: false).Forget();
                    TestInterface.Turn(120);
                });

                // Others may come meanwhile, as rewards of a quest.
                void Expect(int least, Action earn)
                {
                    // Measured by all Gems ever collected, not by those owned, so spending would
                    // not disturb it. Gems from elsewhere are in the difference, too. The sum
                    // holds only while the jar stays below its limit of 60.
                    var (held, before) = (jar.CurrentCapacity, gems.TotalCollected);
                    earn();
                    Assert.True(gems.TotalCollected - before >= least);
                    Assert.Equal(held + (gems.TotalCollected - before) * 0.25, jar.CurrentCapacity);
                }
            },
        ],
        content: "", beginning: Behind().With("bot_shop", 1).WithUpgrade("Bot_Catchers", 1));

    /// <summary>Five films on two days: a restart after the second, the last one of the day after the third, and the end while the fifth runs.</summary>
    [Fact]
    public void A_binge_goes_on_after_a_restart_and_at_midnight_and_ends_behind_its_last_film() => WholeGame.Play(
        [
            game =>
            {
                Offer(game, "video_coins");
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Event_Light").AddAmount(30);
                TestInterface.Turn(5);
                World.Default.InitiateFlow(new OpenRVBingeFlow("binge"), checkSingle: false).Forget();
                TestInterface.Turn(45);
                WatchNext(game, 1, hasPresent: true);
                WatchNext(game, 2, hasPresent: false);
            },
            game =>
            {
                Offer(game, "video_coins");
                World.Default.InitiateFlow(new OpenRVBingeFlow("binge"), checkSingle: false).Forget();
                TestInterface.Turn(45);
                var (binge, gems) = (game.Get<RVBingesModel>().Get("binge"), Amount(game, "HardCurrency"));
                WatchNext(game, 3, hasPresent: true);
                Assert.Equal(gems + 10, Amount(game, "HardCurrency"));

                // Seven more films outside the binge, after its three, make ten for the day. Then
                // no further one is available and the button is gone.
                for (var film = 3; film < 10; film++)
                {
                    game.App.FlowContext.InitiateFlow(new ShowRewardedAdFlow("test"), default(bool)).Forget();
                    TestInterface.Turn(10);
                }

                TestInterface.Turn(10);
                Assert.Equal((false, null), (binge.AdAvailable, ScreenLayers.Find("Watch")));
                // Goes to the next midnight, not 24 hours on. The page is still open and has to
                // offer the fourth film by itself.
                Clock.UtcNow = Clock.UtcNow.Date.AddDays(1);
                TestInterface.Turn(5);
                WatchNext(game, 4, hasPresent: false);
                // The clock jumps a day while the fifth film runs, so the binge expires before the
                // film has ended. Its present must be given all the same.
                ProgramPanels.AnswerInAdvance = static _ =>
                {
                    Clock.UtcNow = Clock.UtcNow.AddDays(1);
                    return PanelAnswer.TimeIsUp;
                };
                WatchNext(game, 5, hasPresent: true);
                // The third film's present brought 10 Gems, so the last one brings 20. Then the
                // page closes, down to the main menu.
                Assert.Equal((gems + 30, "main_menu"), (Amount(game, "HardCurrency"), game.App.FlowContext.RootNavigator.Top.Name));
                TestInterface.Turn(5);
                Assert.Equal((true, true), (binge.IsExpired, game.Data.Drops.IsEmpty));
            },
        ],
        content: "", beginning: Behind());

    /// <summary>
    /// Expects the binge's page open, with a film available and the panel's answer already set.
    /// Presents come after films 1, 3 and 5, and the page stays until the fifth.
    /// </summary>
    static void WatchNext(WholeGame game, int count, bool hasPresent)
    {
        TestInterface.Tap("Watch");
        TestInterface.Turn(120);
        Assert.Equal(count, game.Get<RVBingesModel>().Get("binge").AdsWatched);
        Assert.Equal(hasPresent, ScreenLayers.Find("Collect") is not null);
        // The place is kept before the tap, because the button may be gone when the second tap
        // comes 6 turns later. That tap must do no harm to whatever lies there by then.
        if (ScreenLayers.Find("Collect") is { } collect)
        {
            TestInterface.Tap("Collect");
            TestInterface.Turn(6);
            TestInterface.Tap(new Vector2(collect.MidX, collect.MidY)); // the second tap of somebody in a hurry
        }

        TestInterface.Turn(60);
        Assert.Equal(count < 5, ScreenLayers.Find("Film night") is not null);
    }

    /// <summary>
    /// Only announces a purchase as successful; nothing is paid or delivered here. The event goes
    /// out in the next frame, hence the turns.
    /// </summary>
    static void Buy(string item)
    {
        World.Default.PublishNextFrame(new OnPurchaseSuccessEventData(item, StoreItemType.IapPurchase));
        TestInterface.Turn(3);
    }

    /// <summary>
    /// Asks the flow whether the jar wants to show itself and looks at what is on top. If it
    /// opened, its page stays open and its one showing is used up, so a call is not a mere
    /// question.
    /// </summary>
    static bool OpensItself()
    {
        World.Default.InitiateFlow(new PiggyBankFlow(), checkSingle: false).Forget();
        TestInterface.Turn(30);
        return App.Current.FlowContext.RootNavigator.Top.Name == "piggy_bank";
    }

    static void Subscribe(WholeGame game)
    {
        World.Default.InitiateFlow(new OpenSubscriptionFlow("test"), checkSingle: false).Forget();
        TestInterface.Turn(45);
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
        TestInterface.Tap("Subscribe");
        // Several pages may follow one another after the purchase, and fewer the second time.
        // Eight rounds of 45 turns collect whatever shows up without counting the pages.
        for (var i = 0; i < 8; i++)
        {
            TestInterface.Turn(45);
            if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
        }
    }

    /// <summary>After a start it takes a while until the reward has its page.</summary>
    static void Collect()
    {
        // Waits for up to 600 turns, looking every 30, and goes on as soon as the button is there.
        for (var i = 0; i < 20 && ScreenLayers.Find("Collect") is null; i++) TestInterface.Turn(30);
        TestInterface.Tap("Collect");
        TestInterface.Turn(60);
    }

    /// <summary>
    /// The film pays 500 coins at the income set below. One coin less makes the condition true and
    /// one more makes it false; no page is needed, as the formula is calculated directly.
    /// </summary>
    [Theory]
    [InlineData(499, true)]
    [InlineData(501, false)]
    public void Coins_are_offered_to_who_has_less_than_a_film_pays(int owned, bool isOffered) => WholeGame.Play([game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Money").Gps.Value = 500;
        Assert.Equal(isOffered, game.Get<GameDef>().RVOffers.Get("video_coins").condition!.Calc(game.Get<AppSharedFormulaContext>()));
    }], content: "", beginning: new Beginning().Owning(owned, "Money"));

    /// <summary>
    /// Call this before setting a panel answer of your own, because it sets TimeIsUp. It returns
    /// the game's one film offer, not a new one, so a later call changes the same object.
    /// </summary>
    static RVOfferModel Offer(WholeGame game, string key)
    {
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.TimeIsUp;
        // Needs 20 quiet rounds in a row, at 30 turns each. A page above the root or a view that
        // is away starts the count again, and 120 rounds are the limit, so a game that never rests
        // can't hang the test.
        for (var (quiet, i) = (0, 0); quiet < 20 && i < 120; i++) // the new buildings show themselves first
        {
            TestInterface.Turn(30);
            quiet = game.App.FlowContext.RootNavigator.Count > 1 || Showing.IsViewAway ? 0 : quiet + 1;
            // A text that waits for a tap is tapped away; other pages above the root are left by
            // Back.
            if (ScreenLayers.Find("Tap to go on") is not null) TestInterface.Tap("Tap to go on");
            else if (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Back();
        }

        var (offer, tables) = (game.Get<RVOfferModel>(), game.Get<GameDef>());
        // The income is fixed because the coin offer is worked out from it: with 500,
        // "video_coins" offers 500 coins.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Money").Gps.Value = 500;
        // The offer is set directly instead of waiting for the game to pick one, so that each test
        // gets the one it names.
        offer.SetOffer(tables.RVOfferPools.Items[0], tables.RVOffers.Get(key));
        return offer;
    }

    static BigDouble Amount(WholeGame game, string currency) => game.Get<CurrenciesModel>().Get(currency).Amount;

    /// <summary>
    /// A place far enough on for the jar, the films and the plans; a bare Beginning does not yet
    /// meet the jar's condition. Each call makes a new one, so what a test adds stays with that
    /// test.
    /// </summary>
    static Beginning Behind() => new Beginning().BehindEastGate().With("garden", 1).With("level_boss", 1).With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
}
