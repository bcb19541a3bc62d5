/*
 * Checks when a price button can be paid, what a tap on it does, and which taps it must ignore.
 * Some tests show a bare CostButtonWidget in a PlayedPlace, where OnBuy only counts or notes the
 * purchase; others play a whole game through WholeGame.Play and read levels and the page on top.
 * Timing is the heart of it: TestInterface.Turn lets frames pass between taps, and the numbers of
 * frames decide whether a tap counts. BusyFlow and its runner, at the end, stand for a flow that
 * runs until the test ends it.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Game.Tests;

public class CostButtonTests
{
    [Fact]
    public void A_price_turns_payable_with_the_last_coin_and_a_greyed_button_buys_nothing() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("economy");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        var bought = 0;
        // One short of the 100 that the button asks for, so it starts as blocked.
        Pay("Money", 99);
        var state = screen.Show<CostButtonState>(new CostButtonWidget(new Dictionary<string, BigDouble> { ["Ore"] = 5, ["Money"] = 100 }, "test")
        {
            PrimaryCurrency = "Money",
            Interactable = true,
            OnBuy = () => bought++,
        });
        // The price has two currencies, and PrimaryCurrency decides that Money is the one the
        // state reports. The 5 Ore must still be readable beside it.
        Assert.Equal(("Money", "blocked"), (state.PriceCurrencyKey, state.ColorKey));
        Assert.NotNull(ScreenLayers.Find("5"));

        // The button isn't shown anew: the state that is already there has to follow the balance.
        Pay("Money", 100);
        Assert.Equal("default", state.ColorKey);
        TestInterface.Tap("100");
        Assert.Equal(1, bought);
        // A picture is only written if the environment variable names a folder, so an ordinary run
        // leaves no file.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "price.png"));

        screen.Navigator.Pop();
        // Interactable isn't set here. The balance was set to 100 and the price is 7, so it isn't
        // a lack of Money that keeps the count at 1.
        screen.Show<CostButtonState>(new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 7 }, "test") { OnBuy = () => bought++ });
        TestInterface.Tap("7");
        Assert.Equal(1, bought);

        void Pay(string currency, double amount) => app.Write(data => data.Currencies.Get(currency).Amount.Value = (BigDouble)amount);
    });

    /// <summary>He has read where it is sold, and wants to go there. Whoever only buys on finds the page still open.</summary>
    [Fact]
    public void A_price_that_he_carries_leads_home_from_its_page() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new Vector3(64, 0, 30));
        TestInterface.Turn(30);
        var hero = game.Get<HeroesModel>().LocationPlayer.Data;
        // The Money goes into the currencies of the hero himself, not into those of the game, so
        // he carries it and can't pay with it yet.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (hero.Cargo.Value, hero.Currencies[CurrencyKeys.Money]) = (5, 1_000_000);
        World.Default.OpenUpgrades();
        TestInterface.Turn(60);
        // The label is put together from the localized texts, so the test doesn't depend on their
        // wording.
        TestInterface.Tap(string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("PRICE_CARRIED"), LocalizationService.Localize(ConstructionModel.HomeKey)));
        TestInterface.Turn(60);
        // The tap has brought up "Show me" while the upgrades page is still among the routes. Only
        // the next tap takes him off it.
        Assert.Contains(App.Current.Navigator!.Routes, static page => page.Name == UpgradesMenuWidget.Page);
        TestInterface.Tap("Show me");
        TestInterface.Turn(20);
        Assert.Equal(1, App.Current.Navigator.Count);
        Assert.True(World.Default.System<PlayerNavAidSystem>().HasShownWay);
    }], content: "", beginning: new Beginning().With("upgrades", 6));

    /// <summary>Who taps twice on "Collect" doesn't buy what lies below it. Any other tap counts at once.</summary>
    [Fact]
    public void A_price_takes_no_second_tap_of_those_that_have_closed_the_page_over_it() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("economy");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        app.Write(static data => data.Currencies.Get("Money").Amount.Value = 100);
        var bought = new List<int>();
        Show(7, 8);
        // The 7 lies where the 5 was tapped, so a tap on it five frames after the page has gone
        // buys nothing. The 8 lies elsewhere, and its tap counts in the same short time.
        foreach (var (next, expected) in new[] { ("7", new List<int>()), ("8", [8]) })
        {
            Show(5, 6);
            TestInterface.Tap("5"); // it lies over the 7
            // The tap on the 5 has bought something itself. From here on the list holds only what
            // the next tap buys.
            bought.Clear();
            screen.Navigator.Pop();
            TestInterface.Turn(5);
            TestInterface.Tap(next);
            Assert.Equal(expected, bought);
        }

        // After 40 more frames the same place takes taps again. The 8 is still in the list from
        // the last round, hence 8 and then 7.
        TestInterface.Turn(40);
        TestInterface.Tap("7");
        Assert.Equal([8, 7], bought);

        // Both pages are built alike, so the first price of the upper one covers the first of the
        // lower one, and the second covers the second. Each button notes its own price in the
        // list.
        void Show(params int[] prices)
        {
            var column = new ColumnWidget { Gap = 100, Children = [.. prices.Select(price => new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = price }, "test") { Interactable = true, OnBuy = () => bought.Add(price) })] };
            screen.Navigator.Push(new PageRoute(new RouteSettings("test"), _ => column));
            TestInterface.Turn(2);
        }
    });

    /// <summary>A reward that has been seen long enough goes, and the finger was on its way to "Collect".</summary>
    [Fact]
    public void A_price_takes_no_tap_that_was_meant_for_the_button_of_a_page_that_has_gone_by_itself() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("economy");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        app.Write(static data => data.Currencies.Get("Money").Amount.Value = 100);
        var bought = new List<int>();
        Show(7, 8);
        Show(5, 6); // the 5 lies over the 7
        // Nobody taps on the upper page. It stands for 120 frames and is then taken away by code,
        // so this can't rest on an earlier tap at the same place.
        TestInterface.Turn(120);
        screen.Navigator.Pop();
        // Ten frames after the page has gone, the tap is ignored; after 20 more, the same tap
        // buys.
        TestInterface.Turn(10);
        TestInterface.Tap("7");
        Assert.Empty(bought);
        TestInterface.Turn(20);
        TestInterface.Tap("7");
        Assert.Single(bought);

        // The same column for both pages, so that the 5 comes to lie exactly over the 7.
        void Show(params int[] prices)
        {
            var column = new ColumnWidget { Gap = 100, Children = [.. prices.Select(price => new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = price }, "test") { Interactable = true, OnBuy = () => bought.Add(price) })] };
            screen.Navigator.Push(new PageRoute(new RouteSettings("test"), _ => column));
            TestInterface.Turn(2);
        }
    });

    /// <summary>Nobody knows by himself who has Ink.</summary>
    [Fact]
    public void A_tap_on_a_price_that_is_too_high_says_what_is_missing_and_who_brings_it() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Far enough from the laboratory that "Build it!" isn't shown yet, but near enough for its
        // price to be tapped.
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("laboratory").Pos - 14 * Vector3.UnitZ);
        TestInterface.Turn(120);
        Assert.Null(ScreenLayers.Find("Build it!"));
        TestInterface.Tap("200"); // the small sign opens
        TestInterface.Turn(30);
        // The first tap has only opened the sign. This one is on the price itself, which he can't
        // pay, and so brings the alert with "Show me".
        TestInterface.Tap("200");
        TestInterface.Turn(30);
        Assert.Equal("alert_ALERT_TITLE_TO_EARN", game.App.FlowContext.RootNavigator.Top.Name);
        Assert.NotNull(ScreenLayers.Find("Show me"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3));

    /// <summary>Research is paid when it ends, but what it has taken buys nothing else: no mark calls to it, and the price says why.</summary>
    [Fact]
    public void What_research_has_taken_pays_for_no_better_laboratory() => WholeGame.Play([static game =>
    {
        var laboratory = game.Get<UpgradeConstructionsModel>().Get("laboratory");
        // The next level costs 660, so 665 is just enough and the building calls for it.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveBlackElixir").Data.Amount.Value = 665;
        TestInterface.Turn(60);
        Assert.True(laboratory.HasLevelNotifier);
        game.App.FlowContext.Execute(new StartInvestigationCommand("firm_grip", GoesFirst: true));
        game.App.FlowContext.InitiateFlow(new OpenConstructionFlow("laboratory")).Forget();
        TestInterface.Turn(60);
        Assert.False(laboratory.HasLevelNotifier);
        // Research has taken 30, which leaves 635 of the 665, less than 660. The label names the
        // 30 instead of the price.
        TestInterface.Tap("30 in research");
        TestInterface.Turn(60);
        // The level hasn't changed, and an alert has come in place of the purchase.
        Assert.Equal(1, laboratory.Model.Lvl);
        Assert.StartsWith("alert", game.App.FlowContext.RootNavigator.Top.Name, StringComparison.Ordinal);
        game.App.FlowContext.RootNavigator.Pop();
        // Pausing the research frees what it had taken. The full 665 count again, the button shows
        // 660, and the tap buys level 2.
        game.App.FlowContext.Execute(new PauseInvestigationCommand("firm_grip"));
        TestInterface.Turn(60);
        TestInterface.Tap("660");
        TestInterface.Turn(60);
        Assert.Equal(2, laboratory.Model.Lvl);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).After("Quest_32"));

    /// <summary>The next level costs more than he has left. Once he could read that, a tap says what is missing.</summary>
    [Fact]
    public void A_quick_second_tap_on_a_price_that_was_just_paid_opens_nothing() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos - 14 * Vector3.UnitZ);
        TestInterface.Turn(120);
        // The button is found by its key, because its price changes with the purchase and couldn't
        // be used to find it again.
        TestInterface.Tap("costButton");
        TestInterface.Turn(5);
        TestInterface.Tap("costButton");
        TestInterface.Turn(60);
        // Only the root page is there: the second tap, five frames after the first, has neither
        // bought nor opened an alert.
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
        TestInterface.Tap("costButton");
        TestInterface.Turn(30);
        Assert.Equal("alert_ALERT_TITLE_TO_EARN", game.App.FlowContext.RootNavigator.Top.Name);
    }], content: "", beginning: new Beginning().Owning(10, CurrencyKeys.Money));

    /// <summary>Each catching crab costs three times as much as the one before.</summary>
    [Theory]
    [InlineData(75, 2)]
    [InlineData(110, 3)]
    public void A_price_that_has_jumped_takes_no_tap_before_it_was_read(int frames, int level) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("bot_shop")).Forget();
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        // The place is noted before the first purchase, since the text 1.92K is gone after it.
        // Both taps go to the same point, as those of a finger would.
        var price = ScreenLayers.Find("1.92K")!.Value;
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        // The first tap takes the level from 1 to 2. After 75 frames the second one is still
        // ignored; after 110 it counts and gives level 3. The next price is about 5.76K, so
        // 1,000,000 Money is enough in both cases and only the time decides.
        TestInterface.Turn(frames);
        // The number of frames is part of the name, or the second case would overwrite the picture
        // of the first.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, $"jumped {frames}.png"));
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        TestInterface.Turn(10);
        Assert.Equal(level, game.Get<UpgradesModel>().Get("Bot_Catchers").Lvl);
    }], content: "", beginning: new Beginning().With("bot_shop", 1).WithUpgrade("Bot_Catchers", 1).Owning(1_000_000, "Money"));

    [Fact]
    public void What_was_missing_before_a_film_is_not_said_after_it() => WholeGame.Play([static game =>
    {
        // The app can only run BusyFlow once a runner is registered for its type.
        game.App.RegisterFlowRunner(typeof(BusyFlow), new BusyFlowRunner());
        TestInterface.Turn(60);
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos - 14 * Vector3.UnitZ);
        TestInterface.Turn(120);
        var end = new TaskCompletionSource();
        game.App.FlowContext.InitiateFlow(new BusyFlow(end.Task)).Forget();
        // Tapped while the flow runs. It ends 90 frames later, and by then the tap must be
        // forgotten: after 60 more frames there is still no alert.
        TestInterface.Tap("costButton");
        TestInterface.Turn(90);
        end.SetResult();
        TestInterface.Turn(60);
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
        // The same tap without a flow in its way brings the alert, which proves that the price was
        // indeed too high before.
        TestInterface.Tap("costButton");
        TestInterface.Turn(30);
        Assert.Equal("alert_ALERT_TITLE_TO_EARN", game.App.FlowContext.RootNavigator.Top.Name);
    }], content: "", beginning: new Beginning());

    [Fact]
    public void A_tap_on_a_price_waits_for_a_flow_that_lets_none_in_while_its_page_is_on_top() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("economy");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        app.App.RegisterFlowRunner(typeof(BusyFlow), new BusyFlowRunner());
        app.Write(static data => data.Currencies.Get("Money").Amount.Value = 100);
        var bought = 0;
        screen.Show<CostButtonState>(new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 7 }, "test") { Interactable = true, OnBuy = () => bought++ });

        // With the page still on top, the waiting tap buys as soon as the flow ends, and the total
        // becomes 1.
        Assert.Equal(1, BoughtAfterBusyTap(static () => { }));
        // Another page has come over the button while the tap waited, so the tap is dropped. The
        // method returns the total, so 1 means that nothing was added.
        Assert.Equal(1, BoughtAfterBusyTap(() => screen.Show<CostButtonState>(new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 8 }, "test"))));

        // Taps the 7 while a flow runs, lets something happen meanwhile, and checks that nothing
        // is bought before the flow ends. Returns all purchases so far, not only those of this
        // call.
        int BoughtAfterBusyTap(Action meanwhile)
        {
            var before = bought;
            var end = new TaskCompletionSource();
            app.App.FlowContext.InitiateFlow(new BusyFlow(end.Task)).Forget();
            TestInterface.Tap("7");
            meanwhile();
            TestInterface.Turn(30);
            Assert.Equal(before, bought);
            end.SetResult();
            // A few frames for the waiting tap to be carried out or dropped.
            TestInterface.Turn(3);
            return bought;
        }
    });

    /// <summary>
    /// Carries the task that decides how long the flow lasts.
    /// </summary>
    readonly record struct BusyFlow(Task End) : IFlow;

    /// <summary>
    /// Hands back the task of the flow itself, so the flow is busy exactly until the test calls
    /// SetResult.
    /// </summary>
    sealed class BusyFlowRunner : IFlowRunner<BusyFlow>
    {
        public Task Execute(FlowContext context, BusyFlow flow) => flow.End;
    }
}
