/*
 * Plays whole games and checks what an offer's page does with money, saved progress and time.
 * WholeGame.Play gets a list of steps, and where there are two, the second goes on from what the
 * first has saved. In most tests Begin brings an offer into the wanted state and opens its page,
 * Press taps a button by its text, and CloseAll collects and goes back. Two tests leave the pages
 * aside and watch which offers become active. Time passes by TestInterface.Turn and by moving
 * Clock.UtcNow, and the answer to a question has to be in ProgramPanels.AnswerInAdvance before the
 * press that asks it.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>
/// Clock.UtcNow and ProgramPanels.AnswerInAdvance are static, so what one line sets holds for the
/// following ones until it is set again. Set the wanted answer before adding a press.
/// </summary>
public class OfferPageTests
{
    /// <summary>Each is too dear first, if nothing is left of the last day's marbles, then refused, then bought, and always pressed twice.</summary>
    static readonly (string Offer, string Price, string? Event, bool StaysOpen)[] pages =
    [
        ("Offer_Level", "99", null, false),
        ("AfterQuest4DeathOfferNonPayer", "99", null, false),
        ("Offer_Cold", "99", null, false),
        ("AfterIceMeatAcquiredOfferNonPayer", "99", null, true),
        ("Offer_Days", "99", null, true),
        ("Offer_Wheel", "29", "Event_Housewarming", true),
        ("Offer_Chain", "99", "Event_Lantern", true),
        ("Offer_Steps", "33", null, true),
    ];

    /// <summary>
    /// One game goes through all eight pages, so marbles, receipts and the clock carry over from
    /// page to page. The key is in the compared tuples so that a failure names its offer.
    /// </summary>
    [Fact]
    public void A_press_buys_once_and_a_no_changes_nothing() => WholeGame.Play(
        [
            game =>
            {
                foreach (var (key, price, timedEvent, staysOpen) in pages)
                {
                    // No days are added, because the first press has to meet only what the page
                    // before has left over.
                    var offer = Begin(game, key, timedEvent, days: 0);
                    // The data is kept as text because offer.Data changes along with the offer,
                    // and comparing it with itself would show nothing.
                    var (receipts, saved) = (Receipts(game), offer.Data.ToString());
                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes; // he reads that it is too dear
                    // With enough marbles this press is left out: the answer is Yes already, and
                    // it would buy.
                    if (Marbles(price) > Marbles(game.Get<IStore>().Balance!)) Press(price);
                    Assert.Equal((key, receipts, saved, true), (key, Receipts(game), offer.Data.ToString(), offer.IsPageOpen));

                    // Goes on by just the days needed, at a hundred marbles a day. With 1 left and
                    // a price of 99, 98 / 100 is rounded up to one day; with 99 left it is zero
                    // and the clock stays.
                    Clock.UtcNow = Clock.UtcNow.AddDays(Math.Ceiling((Marbles(price) - Marbles(game.Get<IStore>().Balance!)) / 100));
                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.No;
                    Press(price);
                    Assert.Equal((key, receipts, saved, true), (key, Receipts(game), offer.Data.ToString(), offer.IsPageOpen));

                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
                    Press(price);
                    // Press taps again if the price is still there, so exactly one more receipt
                    // also shows that the second tap did not pay.
                    Assert.Equal((key, receipts + 1), (key, Receipts(game)));
                    // Collects the rewards but stops at the offer's page, if that is still there.
                    // A full CloseAll would hide whether the purchase itself has closed the page.
                    CloseAll(game, untilOffer: true);
                    Assert.Equal((key, staysOpen), (key, offer.IsPageOpen));
                    CloseAll(game);
                    Assert.False(offer.IsPageOpen);
                    World.Default.Execute(new ExpireOfferCommand(key)); // a pair gives its free half
                    TestInterface.Turn(60);
                }

                Assert.Empty(Warnings(game));
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>The game ends while the light runs, at the twelfth win too. What it has won waits for the next start.</summary>
    [Fact]
    public void Whoever_leaves_the_wheel_while_its_light_runs_has_won_all_the_same()
    {
        // Stands outside the steps because both need it: the first reads the amount before the
        // press, the second compares after the restart.
        var gems = BigDouble.Zero;
        WholeGame.Play(
            [
                game =>
                {
                    // Eleven cells are won and Begin enters eleven spins, so the next spin is the
                    // twelfth and takes the last cell.
                    var offer = Begin(game, "Offer_Wheel", "Event_Housewarming", wins: "0,1,2,3,4,5,6,7,8,9,10");
                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
                    gems = Gems(game);
                    Press("29");
                    // Checked straight after Press, because the spin has to be counted before its
                    // light has stopped. Otherwise leaving now would lose it.
                    Assert.Equal((12, true), (offer.CumulativeRewardClaims, offer.IsBoardEmpty));
                },
                game =>
                {
                    TestInterface.Turn(60);
                    CloseAll(game);
                    // Exactly 14 more than before the press, so the restart has neither lost the
                    // win nor paid it twice.
                    Assert.Equal(gems + 10 * 1.4, Gems(game));

                    Open("Offer_Wheel");
                    var offer = game.Get<ContextualOffersModel>().Get("Offer_Wheel");
                    // The wheel has gone on to pool 1 with no cell claimed, while the count of
                    // spins is kept at 12.
                    Assert.Equal((12, 1, ""), (offer.CumulativeRewardClaims, offer.CurrentDiscoOfferPool, offer.DiscoOfferClaimedIndexes));
                    Assert.Empty(Warnings(game));
                },
            ],
            content: "", beginning: new Beginning().BehindEastGate());
    }

    /// <summary>The game was closed between the third star and its reward.</summary>
    [Fact]
    public void A_full_bar_pays_at_the_latest_when_its_page_opens_again() => WholeGame.Play(
        [
            game =>
            {
                // The two stars have to be there before Begin, which takes a card and so brings
                // the third.
                using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Get<ContextualOffersModel>().Get("Offer_Chain").Data.PointsAccumulated.Value = 2;
                var offer = Begin(game, "Offer_Chain", "Event_Lantern"); // takes the first card, with the third star
                TestInterface.Turn(240);
                CloseAll(game);
                // Both values matter: an empty bar without gems would be a lost reward, and gems
                // with a full bar could be paid again.
                Assert.Equal((0, 15), (offer.PointsAccumulated, Gems(game)));
                Assert.Empty(Warnings(game));
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>Time runs out while he looks, during the question and while the light runs. The offer ends with its page.</summary>
    [Fact]
    public void No_offer_ends_while_its_page_is_open() => WholeGame.Play(
        [
            game =>
            {
                var offer = Begin(game, "Offer_Wheel", "Event_Housewarming");
                // This runs only when the question is asked, so the three days pass between the
                // press and the Yes.
                ProgramPanels.AnswerInAdvance = _ =>
                {
                    Clock.UtcNow = Clock.UtcNow.AddDays(3);
                    return PanelAnswer.Yes;
                };
                Press("29");
                TestInterface.Turn(60);
                // The offer is overdue, yet the spin counts, 11 + 1 = 12, and the seconds left
                // stop at 0 instead of falling below it.
                Assert.Equal((true, 12, 0), (offer.IsActive, offer.CumulativeRewardClaims, offer.SecondsBeforeEnd));
                Assert.NotNull(ScreenLayers.Find("Last dance"));

                TestInterface.Turn(240);
                CloseAll(game);
                TestInterface.Turn(10);
                // The count goes back to 0 when the offer ends, so it can no longer prove the win.
                // The gems on the next line do.
                Assert.Equal((false, true, 0), (offer.IsActive, offer.IsExpired, offer.CumulativeRewardClaims));
                Assert.True(Gems(game) > BigDouble.Zero);
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate());

    [Fact]
    public void Without_a_film_the_button_waits_for_new_ones() => WholeGame.Play(
        [
            game =>
            {
                // After one spin or three cards the next one is to be had for a film, so the
                // button says Watch.
                foreach (var (key, timedEvent, taken) in new[] { ("Offer_Wheel", "Event_Housewarming", 1), ("Offer_Chain", "Event_Lantern", 3) })
                {
                    var offer = Begin(game, key, timedEvent, taken: taken);
                    TestInterface.Turn(60);
                    CloseAll(game, untilOffer: true); // three stars have filled the bar
                    // Read only after CloseAll, because the reward of the full bar must not be
                    // mistaken for a change made by the press.
                    var saved = offer.Data.ToString();
                    ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.TimeIsUp; // he watches to the end
                    Preferences.Set("scenes_watched", 10);
                    Press("Watch");
                    Assert.Equal((key, saved, true), (key, offer.Data.ToString(), offer.IsPageOpen));

                    Clock.UtcNow = Clock.UtcNow.AddDays(1);
                    // Tap and not Press, which would tap again if it still found the button. Just
                    // one step is wanted, from 1 to 2 on the wheel and from 3 to 4 on the chain.
                    TestInterface.Tap("Watch");
                    TestInterface.Turn(300);
                    Assert.Equal((key, taken + 1), (key, offer.CumulativeRewardClaims));
                    TestInterface.Turn(300);
                    CloseAll(game);
                }

                Assert.Empty(Warnings(game));
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>Nobody has answered. Nothing is paid, and the spin still costs what it did.</summary>
    [Fact]
    public void Whoever_leaves_at_the_question_has_bought_nothing() => WholeGame.Play(
        [
            static game =>
            {
                Begin(game, "Offer_Wheel", "Event_Housewarming", wins: "0,1,2,3,4,5,6,7,8,9,10");
                // Null leaves the question unanswered, so its panel is still open when this step
                // ends.
                ProgramPanels.AnswerInAdvance = static _ => null;
                Press("29");
                Assert.NotNull(ProgramPanels.Open);
            },
            static game =>
            {
                TestInterface.Turn(60);
                CloseAll(game);
                Open("Offer_Wheel");
                var offer = game.Get<ContextualOffersModel>().Get("Offer_Wheel");
                // All is as Begin left it. A spin entered before the answer would show here as 12,
                // or as one more cell.
                Assert.Equal((11, "0,1,2,3,4,5,6,7,8,9,10", 0, 0), (offer.CumulativeRewardClaims, offer.DiscoOfferClaimedIndexes, Receipts(game), Gems(game)));
                Assert.NotNull(ScreenLayers.Find("29"));
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>With the page idle it ends when that is closed, with the page closed at once. Neither says a word, and no spin becomes free.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_offer_whose_time_runs_out_goes(bool isPageOpen) => WholeGame.Play(
        [
            game =>
            {
                var offer = Begin(game, "Offer_Wheel", "Event_Housewarming");
                if (!isPageOpen) CloseAll(game);
                Clock.UtcNow = Clock.UtcNow.AddDays(3);
                TestInterface.Turn(60);
                // The open page keeps the offer and its eleven spins. With the page closed, the 60
                // turns are enough to end it, and the count falls to 0.
                Assert.Equal((isPageOpen, isPageOpen ? 11 : 0), (offer.IsActive, offer.CumulativeRewardClaims));
                Assert.Equal(isPageOpen, ScreenLayers.Find("29") is not null);

                CloseAll(game);
                TestInterface.Turn(10);
                Assert.Equal((false, true), (offer.IsActive, offer.IsExpired));
                // CloseAll has left only the lowest page, so a second one would be a message that
                // came up in the ten turns since.
                Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>Two weeks of an hour a day. All that can bring an offer happens in each of them, as soon as the player has come so far.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_comes_with_a_fall_comes_soon_or_not_at_all(bool isElseNew) => WholeGame.Play([game =>
    {
        var offer = game.Get<ContextualOffersModel>().Get("AfterQuest4DeathOfferNonPayer");
        TestInterface.Turn(180);
        World.Default.Execute(new DeathTriggerCommand());
        Assert.True(offer.IsActive);
        for (var second = 0; second < 130; second++)
        {
            // Reports something new in every round. The offer then has to be gone after the 130
            // rounds; without these reports it has to be still active.
            if (isElseNew) World.Default.System<RightMomentSystem>().Introduced();
            TestInterface.Turn(60);
        }

        Assert.Equal(!isElseNew, offer.IsActive);
        World.Default.Execute(new DeathTriggerCommand());
        Assert.True(offer.IsActive); // another fall brings it again
    }], content: "", beginning: new Beginning().With("medal_shop", 1));

    /// <summary>
    /// Plays fourteen days and writes down in begins on which day an offer becomes active. Four
    /// offers with an occasion of their own come first, one a day, and after them only Offer_Level.
    /// </summary>
    [Fact]
    public void One_offer_of_the_day_at_a_time()
    {
        string[] ofTheDay = ["AfterQuest4DeathOfferNonPayer", "AfterIceMeatAcquiredOfferNonPayer", "Offer_Level", "Offer_Cold", "Offer_Days"];
        List<string> begins = [];
        WholeGame.Play(
            [
                game =>
                {
                    var offers = game.Get<ContextualOffersModel>();
                    var (start, last) = (Clock.UtcNow, new List<string>());
                    for (var hour = 0; hour < 14; hour++)
                    {
                        // The variable hour counts days: each round starts one day later, and
                        // minute goes from 0 to 50 within that day.
                        Clock.UtcNow = start.AddDays(hour);
                        Reach(game, hour + 1);
                        Note();
                        for (var minute = 0; minute < 60; minute += 10)
                        {
                            Clock.UtcNow = start.AddDays(hour).AddMinutes(minute);
                            TestInterface.Turn(2);
                            Note();
                            World.Default.Execute(new DeathTriggerCommand());
                            if (hour >= 2) World.Default.Execute(new CollectResourceCommand("SnowFlake", 1));
                            World.Default.Execute(new LevelUpTriggerCommand());
                            TestInterface.Turn(2);
                            // On day 5, in the last round, Offer_Days is bought to its end and
                            // expired, which frees the place for the next offer.
                            if (hour == 4 && minute == 50) Buy("Offer_Days");
                            Note();
                            Assert.True(last.Count <= 1, string.Join(", ", last));
                        }

                        void Note()
                        {
                            List<string> active = [.. offers.ActiveOffers.Select(static offer => offer.Key).Intersect(ofTheDay)];
                            // Only keys that were not active at the last call are added, so an
                            // offer that stays is written down once. In the round with hour 1 this
                            // gives "2: AfterQuest4DeathOfferNonPayer".
                            begins.AddRange(active.Except(last).Select(key => $"{hour + 1}: {key}"));
                            last = active;
                        }
                    }

                    void Buy(string key)
                    {
                        for (var day = 1; day <= 3; day++) World.Default.Execute(new SetDayBasedContextualOfferCurrentDayIndexCommand(key, day, day == 1, 0));
                        World.Default.Execute(new ExpireOfferCommand(key));
                    }
                },
            ],
            content: "", beginning: new Beginning().BehindEastGate());

        Assert.Equal(["2: AfterQuest4DeathOfferNonPayer", "3: Offer_Cold", "4: AfterIceMeatAcquiredOfferNonPayer", "5: Offer_Days"], begins.Take(4));
        Assert.All(begins.Skip(4), static one => Assert.EndsWith("Offer_Level", one));
        // Assert.All also passes on an empty list, so the lower bound of 5 is what proves that
        // Offer_Level came at least once. The upper bound lets it come six times.
        Assert.InRange(begins.Count, 5, 10);
    }

    /// <summary>How far an ordinary player is on that day.</summary>
    static void Reach(WholeGame game, int day)
    {
        using (App.Current.UserDataService.Root.BeginTransactionScope())
        {
            var data = game.Data;
            // Set outright and not added to, so the result depends on the day alone: 3 on day 1,
            // 16 on day 14.
            data.Locations.Lookup.Get("Main").LevelIndex.Value = 2 + day;
            if (day >= 2) data.Constructions.Lookup.Get("medal_shop").Lvl.Value = 1;
            if (day >= 4) data.Constructions.Lookup.Get("winter_base").Lvl.Value = 2;
            if (day >= 9) data.Quests.Lookup.GetOrCreate("Quest_Rocket_2", out _).QuestFinished.Value = true;
        }

        World.Default.Execute(new SyncGamePropertiesCommand());
        // The quest and the teleport belong to day 3 only, the day from which the test collects a
        // SnowFlake and on which it expects Offer_Cold.
        if (day != 3) return;
        var quest = game.Data.Quests.Lookup.GetOrCreate("Quest_21", out _);
        using (App.Current.UserDataService.Root.BeginTransactionScope()) quest.QuestStarted.Value = true; // the sledges come with the first Snowflake
        var hero = game.Get<HeroesModel>().LocationPlayer;
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(405, 0, 36), ref hero.entity); // and stand in the snow
    }

    /// <param name="game">Goes on with the page open.</param>
    /// <param name="key">Of the offer.</param>
    /// <param name="timedEvent">Runs meanwhile.</param>
    /// <param name="wins">Cells of the wheel that were won.</param>
    /// <param name="days">So many days of pocket money come before.</param>
    /// <param name="taken">Spins made, or cards taken. By itself so many that the next one costs money.</param>
    static ContextualOfferModel Begin(WholeGame game, string key, string? timedEvent, string? wins = null, int days = 3, int? taken = null)
    {
        // The clock moves before the offer and the event start, so these days are not taken from
        // their own time.
        Clock.UtcNow = Clock.UtcNow.AddDays(days);
        var offer = game.Get<ContextualOffersModel>().Get(key);
        using (App.Current.UserDataService.Root.BeginTransactionScope())
        {
            offer.Start();
            if (timedEvent is not null)
            {
                var run = game.Get<TimedEventsModel>().Get(timedEvent).Data;
                run.IsActive.Value = true;
                run.StartDate.Value = game.Get<ITimeService>().Now;
            }

            // Without a number given, eleven spins are entered, and the next one is the twelfth,
            // which costs 29 on the wheel.
            if (offer.Type == ContextualOfferType.DiscoOffer) offer.Data.CumulativeRewardClaims.Value = taken ?? 11;
            if (wins is not null) offer.Data.DiscoOfferClaimedIndexes.Value = wins;
        }

        if (offer.Type == ContextualOfferType.RollingOffer)
        {
            // The cards have to hang before they can be taken by key. They go in order from the
            // first, so with taken at 3 it is 0, 1 and 2.
            World.Default.Execute(new HangRollingOffersCommand(key));
            for (var card = 0; card < (taken ?? 1); card++) World.Default.Execute(new TakeRollingOfferCommand(key, offer.RollingOfferModels[card].Key));
        }

        // Closes what the start or the cards may have opened, so that the page opened next is not
        // hidden under it.
        CloseAll(game);
        Open(key);
        return offer;
    }

    static void Open(string key)
    {
        for (var i = 0; i < 60 && App.Current.FlowRunners.Count > 0; i++) // the view is on its way to a quest: who steers calls it back
        {
            Input.KeyDown(KeyCode.D);
            TestInterface.Turn(2);
            Input.KeyUp(KeyCode.D);
            TestInterface.Turn(10);
        }

        // The flow is not awaited. The turns after it carry it on until the page is there.
        World.Default.InitiateFlow(new OpenContextualOfferFlow(key)).Forget();
        TestInterface.Turn(45);
    }

    static void Press(string price)
    {
        TestInterface.Tap(price);
        // The impatient second tap comes before the 30 turns, while the first is still at work. If
        // the text has gone by then, there is nothing left to tap.
        if (ScreenLayers.Find(price) is not null) TestInterface.Tap(price);
        TestInterface.Turn(30);
    }

    /// <summary>As with Escape.</summary>
    static void CloseAll(WholeGame game, bool untilOffer = false)
    {
        // The lowest page always stays, hence Count > 1. The limit of 40 rounds keeps a page that
        // will not close from holding up the test for ever.
        for (var i = 0; i < 40 && game.App.FlowContext.RootNavigator is { Count: > 1 } navigator; i++)
        {
            // Comes before the search for Collect, so that nothing on the offer's own page is
            // tapped.
            if (untilOffer && navigator.Top.Name == "contextual_offer") return;
            if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
            else navigator.Back();
            TestInterface.Turn(30);
        }
    }

    /// <summary>The clock jumps here, and the coupons' service refuses a request from another day.</summary>
    static IEnumerable<string> Warnings(WholeGame game) => game.Warnings.Where(static warning => !warning.Contains("HttpApiService"));

    /// <summary>
    /// Receipts with a price of 0 are left out, so that something free does not pass for a
    /// purchase.
    /// </summary>
    static int Receipts(WholeGame game) => game.Get<IStore>().Receipts.Count(static receipt => receipt.PriceUsd > 0);

    /// <summary>
    /// Reads prices and the store's balance alike, and drops what follows a '&lt;': "99&lt;b&gt;"
    /// gives 99, and so does a plain "99". Text that is no number throws and fails the test.
    /// </summary>
    static double Marbles(string price) => double.Parse(price.Split('<')[0], BigDouble.Culture);

    static BigDouble Gems(WholeGame game) => game.Get<CurrenciesModel>().Get("HardCurrency").Amount;
}
