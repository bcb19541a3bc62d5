/*
 * Checks the radio of the "workshop": drawing its parts, choosing between old and new ones,
 * prices, chances and the tabs of its menu. Tests that need the running game use WholeGame.Play,
 * with Open and Turn to reach the menu and let seconds pass; those about chance or a single widget
 * use a PlayedPlace on a thread of their own. A drawn part is held as new beside the old one,
 * rolls for a while, and replaces the old one only when it is taken. Commands draw or take
 * directly, where the way through the buttons is not the matter.
 */
namespace Grellix.Game.Tests;

/// <summary>The lost radio: its parts are drawn, and then the player chooses.</summary>
public class ComputerMenuTests
{
    /// <summary>What was drawn is saved before anything turns, and its reward waits until it stands still.</summary>
    [Fact]
    public void A_draw_that_is_cut_off_stays_the_same_and_pays_once()
    {
        // Carries the rarities from the first step to the second, which compares what was saved
        // with them.
        int[] drawn = [];
        WholeGame.Play([Begin, GoOn], content: "", beginning: new Beginning().With("workshop", 2));

        void Begin(WholeGame game)
        {
            Open(game);
            TestInterface.Tap("Parts");
            TestInterface.Turn();
            TestInterface.Tap("Draw");
            // Half a second is too short for the draw to end, so the first step stops while the
            // parts still turn.
            Turn(0.5);
            Assert.Null(ScreenLayers.Find("Draw")); // so a second tap draws nothing
            Assert.True(Items(game).TrueForAll(static item => item is { HasNew: true, IsRolling: true, NewLvl: 2 }));
            drawn = [.. Items(game).Select(static item => item.NewRarity)];
            // The next draw already has its price, though this one is not over.
            Assert.Equal(400, game.Get<ConstructionsModel>().Get("workshop").RollPrice);
        }

        void GoOn(WholeGame game)
        {
            Turn(3);
            // The 5 are there once the parts stand still, although the step that began the draw
            // has ended.
            Assert.Equal(5, game.Get<CurrenciesModel>().Get("HardCurrency").Amount);
            Assert.Equal(drawn, Items(game).Select(static item => item.NewRarity));

            Open(game); // on the tab with the choice
            TestInterface.Tap("Take"); // nobody asks: there are no old parts
            Turn(1);
            Assert.Equal(drawn, Items(game).Select(static item => item.Rarity));
            Assert.True(Items(game).TrueForAll(static item => item is { HasNew: false, Lvl: 2, CanRollByTime: false }));
            // The boost is 12 for rarity 0 and grows by 0.4 of that with each rarity: rarity 2
            // would give 12 * 1.8 = 21.6.
            Assert.Equal(12 * (1 + 0.4 * drawn[1]), Items(game)[1].CurrentBoostValue.ToDoubleUnsafe(), 3);
            Assert.Null(ScreenLayers.Find("Draw"));
            // A little over eight hours, after which a draw by time is possible again and the
            // button is back.
            Clock.UtcNow += TimeSpan.FromHours(8.1);
            Turn(1);
            TestInterface.Tap("Draw");
            Turn(9); // the Gems fly by themselves: no button comes over those that pay
            TestInterface.Tap("Take"); // now old ones would be lost
            Turn(1);
            // The first tap has only asked; the new parts are still waiting beside the old ones
            // until "Yes".
            Assert.True(Items(game).TrueForAll(static item => item.HasNew));
            TestInterface.Tap("Yes");
            Turn(1);
            Assert.False(Items(game).Exists(static item => item.HasNew));
        }
    }

    /// <summary>Or one would pay for it and feel nothing for hours.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_better_radio_has_new_parts_at_once_and_for_nothing(bool isChosen) => WholeGame.Play([game =>
    {
        var radio = game.Get<ConstructionsModel>().Get("workshop");
        // The first draw uses up the free one, so the check before the upgrade can tell a price
        // from none. The case without a choice leaves these new parts lying there during the
        // upgrade.
        game.App.ExecuteWithTransaction(new RollComputerItemsCommand([.. Items(game).Select(static item => item.Key)], 0, ""));
        if (isChosen) game.App.ExecuteWithTransaction(new TakeNewComputerCommand(radio.Key));
        Assert.False(IsFreeNow());
        game.App.ExecuteWithTransaction(new UpgradeConstructionCommand(radio.Key, 1));
        Assert.True(IsFreeNow());

        // Both are needed: the price must be zero and the draw must really be allowed.
        bool IsFreeNow() => radio.RollPrice == 0 && game.Get<ComputerItemsModel>().CanRoll(radio, game.Get<CurrenciesModel>());
    }], content: "", beginning: new Beginning().With("cocoon", 3).With("workshop", 1).Owning(12_000, "CaveMoney"));

    /// <summary>Those of a better radio are better still.</summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(1, true)]
    public void Who_has_the_best_parts_waits_for_none(int level, bool waits) => WholeGame.Play([game =>
    {
        // The radio has level 2. Legendary parts of level 2 cannot be surpassed, so the page says
        // so; those of level 1 can, and the words are absent.
        foreach (var item in Items(game)) game.App.ExecuteWithTransaction(new SetNewComputerItemCommand(item.Key, (int)ComputerItemRarity.Legendary, level, false));
        game.App.ExecuteWithTransaction(new TakeNewComputerCommand("workshop"));
        Open(game);
        TestInterface.Tap("Parts");
        Turn(1);
        Assert.Equal(waits, ScreenLayers.Find(LocalizationService.Localize("RADIO_ALL_BEST")) is null);
    }], content: "", beginning: new Beginning().With("workshop", 2));

    /// <summary>
    /// The part that lies there is Epic, so each of the 50 further draws may give Epic or Legendary
    /// and nothing below. The highest one so far stays the lower limit.
    /// </summary>
    [Fact]
    public void A_part_that_is_drawn_again_never_gets_worse() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var item = place.App.Get<ComputerItemsModel>().Get("Radio_Tubes");
        place.App.App.ExecuteWithTransaction(new SetNewComputerItemCommand(item.Key, (int)ComputerItemRarity.Epic, 1, false));
        for (var i = 0; i < 50; i++)
        {
            place.App.App.ExecuteWithTransaction(new RollComputerItemsCommand([item.Key], 0, ""));
            Assert.InRange(item.NewRarity, (int)ComputerItemRarity.Epic, (int)ComputerItemRarity.Legendary);
        }
    });

    /// <summary>Each further draw of a part costs more and counts the best of more. The best part needs none.</summary>
    [Fact]
    public void A_single_part_is_drawn_again_for_its_price() => WholeGame.Play([static game =>
    {
        var dust = game.Get<CurrenciesModel>().Get("CaveMoney");
        game.App.ExecuteWithTransaction(new RollComputerItemsCommand([.. Items(game).Select(static item => item.Key)], 0, ""));
        Turn(2);
        Open(game);
        // Each row holds the button, the dust left after the tap, the next price and the draws the
        // next try will count. 7000 less 1000 leaves 6000, less 5000 leaves 1000, and the draws go
        // from 5 to 25 to 125.
        foreach (var (button, left, price, draws) in new[] { ("Best of 5 tries", 6000, 5000, 25), ("Best of 25 tries", 1000, 25_000, 125) })
        {
            TestInterface.Tap(button);
            Turn(0.5);
            // Payment is taken at once, while the one part is still rolling.
            Assert.Equal((1, left), (Items(game).Count(static item => item.IsRolling), dust.Amount));
            Turn(3.5);
            Assert.Single(Items(game), item => item.PriceAmount == price && item.RollProgress == draws && !item.IsRolling);
        }

        const string TooDear = "Best of 125 tries";
        // It would cost 25000 with 1000 left, so nothing rolls and nothing is paid.
        TestInterface.Tap(TooDear);
        Turn(1);
        Assert.Equal((0, 1000), (Items(game).Count(static item => item.IsRolling), dust.Amount));

        // The part with the 125 draws is made Legendary by hand, since chance might not bring it;
        // its button then has to go.
        using (game.App.UserDataService.Root.BeginTransactionScope()) Items(game).Single(static item => item.RollProgress > 100).Data.NewRarity.Value = (int)ComputerItemRarity.Legendary;
        Turn(1);
        Assert.Null(ScreenLayers.Find(TooDear));
    }], content: "", beginning: new Beginning().With("workshop", 1).Owning(7000, "CaveMoney"));

    /// <summary>Each waits for the one before, which makes way for it.</summary>
    [Fact]
    public void Who_taps_at_part_after_part_has_them_all_drawn_at_once() => WholeGame.Play([static game =>
    {
        var (dust, items) = (game.Get<CurrenciesModel>().Get("CaveMoney"), Items(game));
        game.App.ExecuteWithTransaction(new RollComputerItemsCommand([.. items.Select(static item => item.Key)], 0, ""));
        // With the lowest rarity in each part, none is at its best by luck, and each one has its
        // button.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var item in items) item.Data.NewRarity.Value = 0;
        Turn(2);
        Open(game);
        for (var i = 0; i < items.Count; i++)
        {
            TestInterface.Tap("Best of 5 tries");
            // 0.2 s are 12 frames, while a draw left alone still rolls after half a second. So
            // each tap comes during the draw before it.
            Turn(0.2);
        }

        // Four parts at 1000 each: none of the quick taps was lost or charged twice.
        Assert.Equal(7000 - 4000, dust.Amount);
        Turn(1.3);
        // Two draws each, the common one at the start and the one that was tapped.
        Assert.All(items, static item => Assert.Equal((false, 2), (item.IsRolling, item.Data.RollCount.Value.Value)));
    }], content: "", beginning: new Beginning().With("workshop", 1).Owning(7000, "CaveMoney"));

    /// <summary>
    /// A part drawn before counts the best of five tries. Legendary then comes in 1 - 0.99^5 =
    /// 0.049 of the draws, instead of 0.01.
    /// </summary>
    [Theory]
    [InlineData(0, 0.01)]
    [InlineData(1, 0.049)] // one minus 0.99 five times
    public void Draws_come_out_as_often_as_the_screen_says(int before, double legendary) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var item = place.App.Get<ComputerItemsModel>().Get("Radio_Tubes");
        var counts = new int[5];
        for (var i = 0; i < 10_000; i++)
        {
            // Both are set back before each draw. Otherwise the count would grow with the rounds,
            // and the new part still lying there would keep the next from being worse.
            place.App.Write(data => (data.ComputerItems.Lookup[item.Key].RollCount.Value, data.ComputerItems.Lookup[item.Key].HasNew.Value) = (before, false));
            place.App.App.ExecuteWithTransaction(new RollComputerItemsCommand([item.Key], 0, ""));
            counts[item.NewRarity]++;
        }

        // Chance needs some room: for 0.01 between 70 and 130 of the 10000 may be Legendary.
        Assert.InRange(counts[4] / 10_000d, legendary * 0.7, legendary * 1.3);
        // The lowest rarity comes only if each try gives it: 0.6 for one try, 0.6^5 or about 0.078
        // for five, with 0.02 allowed either way.
        Assert.InRange(counts[0] / 10_000d, Math.Pow(0.6, Math.Pow(5, before)) - 0.02, Math.Pow(0.6, Math.Pow(5, before)) + 0.02);
    });

    /// <summary>
    /// The tap on "Parts" does nothing until the workshop has its first level. The menu stays open
    /// while the level is written, so the tab must follow the data without being opened anew.
    /// </summary>
    [Fact]
    public void A_locked_tab_stays_closed() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var menu = new TestInterface(place.App.App, place.App.Get).Show<ComputerMenuState>(new ComputerMenuWidget("workshop"));
        TestInterface.Tap("Parts");
        Assert.Equal(ComputerTab.Construction, menu.CurrentTab.Value);
        place.App.Write(static data => data.Constructions.Lookup["workshop"].Lvl.Value = 1);
        TestInterface.Turn(2); // the tab finds its place on the changed page
        TestInterface.Tap("Parts");
        Assert.Equal(ComputerTab.Computer, menu.CurrentTab.Value);
    });

    /// <summary>
    /// Shows the widget by itself, with no menu around it, so both words have to come from the
    /// widget.
    /// </summary>
    [Fact]
    public void A_part_alone_says_what_it_is_and_how_rare() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        new TestInterface(place.App.App, place.App.Get).Show<ComputerItemState>(new ComputerItemWidget("Radio_Tubes", ComputerItemRarity.Epic, 12));
        Assert.All(["Tubes", "Epic"], static text => Assert.NotNull(ScreenLayers.Find(text)));
    });

    static List<ComputerItemModel> Items(WholeGame game) => game.Get<ComputerItemsModel>().GetByConstruction("workshop");

    /// <summary>
    /// Opens the page of the workshop. The flow is not awaited, since it needs the frames of the
    /// second that is turned after it; the second before lets the game settle.
    /// </summary>
    static void Open(WholeGame game)
    {
        Turn(1);
        game.App.FlowContext.InitiateFlow(new OpenConstructionFlow("workshop")).Forget();
        Turn(1);
    }

    /// <summary>
    /// Counts in seconds at 60 frames each, so 0.2 gives 12. The cast drops a part of a frame.
    /// </summary>
    static void Turn(double seconds) => TestInterface.Turn((int)(seconds * 60));
}
