/*
 * Checks purchases for real money and for gems, gifts, and scenes watched for a reward. The
 * smaller tests call Play, which sets up an economy with a given number of gems; some put in a
 * Shop that answers as it is told. The larger ones run a whole game with its own store and tap
 * through cards and questions. Both start a flow, turn frames until it has got somewhere, and then
 * compare what the seller heard with gems, receipts, drops and pages. Where a whole game asks for
 * real money, AnswerInAdvance has to be set before the press.
 */
namespace Grellix.Game.Tests;

/// <summary>Whatever becomes of a purchase, its seller hears it once, and money, goods and counts agree.</summary>
public sealed class ShopTests
{
    /// <summary>
    /// The last two numbers are how often the item counts as bought and how many receipts went back
    /// to the store. Only the refused purchase returns one.
    /// </summary>
    [Theory]
    [InlineData("pack", "yes", true, 1, 0)]
    [InlineData("pack", "no", false, 0, 0)]
    [InlineData("pack", "fails", false, 0, 0)]
    [InlineData("pack", "refused", false, 0, 1)] // what belongs to it: he has his money back
    [InlineData("bargain", "yes", true, 1, 0)]
    [InlineData("sample", "no", true, 1, 0)] // costs nothing, so nobody is asked
    public void Money_is_paid_for_what_is_granted(string item, string answer, bool isBought, int count, int returned) => Play(5, (place, _) =>
    {
        var (app, store) = (place.App, new Shop(answer));
        place.Store = store;
        using var log = new LogCapture();
        var heard = new List<(bool, bool)>();
        var own = new BatchCommand();
        // The unknown drop can't be granted, so the commit fails although the store has sold. Shop
        // gives a receipt for "refused", as for each word but "no" and "fails", and the flow has
        // to hand it back: count 0, returned 1.
        if (answer == "refused") own.Add(new PurchaseForCurrencyAddDropCommand("unknown", ""));
        else own.Add(new SetStoreItemHasBeenSeenCommand(item)); // stands for the step of a chain

        var flow = app.App.FlowContext.InitiateFlow(new PurchaseStoreItemByIapFlow(item, "test", false, (isSold, isSeen) => heard.Add((isSold, isSeen))) { CommitWith = own });
        TestInterface.Turn(3);
        // With "fails" the store throws, so the flow isn't asked for a good end here. The checks
        // below hold for it all the same.
        if (answer != "fails") flow.Done();

        var model = app.Get<StoreItemsModel>().Get(item);
        Assert.Equal([(isBought, false)], heard);
        // HasBeenSeen is set by the batch the caller sent along, so it shows whether that batch
        // went through together with the purchase.
        Assert.Equal((count, isBought, returned), (model.BuyCount, model.HasBeenSeen, store.Returned));
        Assert.Equal(count, app.Data.Drops.Dict.Count);
        // The sample is granted and counted but not paid for, so it leaves no purchase behind.
        Assert.Equal(isBought && item != "sample" ? 1 : 0, app.Data.Purchases.Lookup.Any(static one => one.PurchasesCount.Value == 1) ? 1 : 0);
    });

    [Fact]
    public void Whoever_closes_the_game_in_the_shop_breaks_nothing()
    {
        // Kept outside the step, because the warnings are read after the game has closed.
        WholeGame? closed = null;
        WholeGame.Play([game =>
        {
            closed = game;
            game.App.FlowContext.InitiateFlow(new OpenIAPStoreFlow(new ShopAnalyticsData("test", "", ""))).Forget();
            for (var i = 0; i < 60; i++) Frame.Turn(PlayedPlace.Step);
            Assert.Contains(game.Get<CurrencyPurchasesModel>().Values, static pack => pack.IsAvailable);
            Assert.Equal(2, game.App.FlowContext.RootNavigator.Count);
            // Queued in the last line of the step with the shop still open, so the game closes
            // with something left to do.
            World.Default.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Money", 1), DropSourceType.InGame, "test", "test", false, ScreenType.NoScreen));
        }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));
        Assert.Empty(closed!.Warnings);
    }

    [Fact]
    public void One_purchase_runs_at_a_time_and_what_is_sold_out_is_not_asked_for() => Play(5, (place, _) =>
    {
        // This store holds its answer back until Answer is called, so "first" is still running
        // when "second" comes.
        var store = new Shop("yes", waits: true);
        place.Store = store;
        var heard = new List<string>();
        Buy("first");
        Buy("second");
        // The second buyer is refused at once and hears it before the first one, who still waits.
        Assert.Equal(["second False"], heard);
        store.Answer();
        TestInterface.Turn(3);
        Buy("third");
        Assert.Equal(["second False", "first True", "third False"], heard);
        // "third" comes when the bargain is sold out. It is refused without a question to the
        // store, so the count stays at one.
        Assert.Equal(1, store.Questions);

        void Buy(string name)
        {
            place.App.App.FlowContext.InitiateFlow(new PurchaseStoreItemByIapFlow("bargain", "test", false, isSold => heard.Add($"{name} {isSold}"))).Forget();
            TestInterface.Turn(2);
        }
    });

    /// <summary>
    /// The keys cost 45 gems here: 50 - 45 = 5. Whoever has only 5 gets a notice with "OK" instead
    /// of a question.
    /// </summary>
    [Theory]
    [InlineData("Yes", 50, true, 5)]
    [InlineData("Cancel", 50, false, 50)]
    [InlineData("×", 50, false, 50)]
    [InlineData("Escape", 50, false, 50)]
    [InlineData("OK", 5, false, 5)] // not enough
    public void Gems_are_paid_after_a_yes(string answer, int gems, bool isBought, int left) => Play(gems, (place, screen) =>
    {
        var heard = new List<bool>();
        // A second round starts only if the first has brought exactly one answer. After a no,
        // heard holds one entry and i is 1, so it goes on; a missing or doubled answer ends the
        // loop and fails the last check.
        for (var i = 0; i < 2 && heard.Count == i; i++)
        {
            place.World.InitiateFlow(new StartPurchaseForCurrencyFlow("keys", "shelf", heard.Add)).Forget();
            TestInterface.Turn(60);
            if (answer is "Yes" or "Cancel")
            {
                var pages = screen.Navigator.Count;
                TestInterface.Tap("Ware"); // it is only a picture
                TestInterface.Turn(20);
                // Neither gems nor pages nor answers may change by a tap on the picture. The
                // number of answers so far equals i.
                Assert.Equal((gems, pages, i), (place.App.Data.Currencies.Get("HardCurrency").Amount.Value, screen.Navigator.Count, heard.Count));
            }

            if (answer == "Escape") screen.Navigator.Back();
            else TestInterface.Tap(answer);
            TestInterface.Turn(20);
            Assert.Equal(left, place.App.Data.Currencies.Get("HardCurrency").Amount.Value);
            if (isBought) break; // a no changes nothing: the same button works again
        }

        Assert.Equal(isBought ? [true] : [false, false], heard);
    });

    [Fact]
    public void After_a_purchase_that_failed_the_next_one_works() => Play(50, (place, _) =>
    {
        using var log = new LogCapture();
        var heard = new List<bool>();
        var failing = place.App.App.FlowContext.InitiateFlow(new StartPurchaseForCurrencyFlow("unknown", "shelf", heard.Add));
        TestInterface.Turn(3);
        // The flow ends in an error, yet its seller still has to hear a no. The list below
        // therefore begins with false, and the true after it shows that the failure doesn't stand
        // in the way of the next purchase.
        Assert.True(failing.IsFaulted);

        place.World.InitiateFlow(new StartPurchaseForCurrencyFlow("keys", "shelf", heard.Add)).Forget();
        TestInterface.Turn(60);
        TestInterface.Tap("Yes");
        TestInterface.Turn(20);
        Assert.Equal([false, true], heard);
    });

    [Fact]
    public void A_second_press_on_a_price_does_not_answer_the_question_behind_it() => Play(50, (place, screen) =>
    {
        place.World.InitiateFlow(new StartPurchaseForCurrencyFlow("keys", "shelf", null)).Forget();
        // Only 15 frames pass here, against 60 in the tests that pay. A "Yes" this early may be
        // the second half of a double press, so it must leave the 50 gems and the open question
        // alone.
        TestInterface.Turn(15);
        TestInterface.Tap("Yes");
        TestInterface.Turn(30);
        Assert.Equal((50, 2), (place.App.Data.Currencies.Get("HardCurrency").Amount.Value, screen.Navigator.Count));
    });

    /// <summary>
    /// The booster takes 30 gems and there are none. With "yes" the pack comes first and 40 are
    /// left, so it has brought 70: 0 + 70 - 30 = 40.
    /// </summary>
    [Theory]
    [InlineData("yes", true)]
    [InlineData("no", false)]
    public void Who_lacks_gems_for_a_booster_gets_it_once_he_has_bought_them(string answer, bool isCovered) => Play(0, (place, screen) =>
    {
        place.Store = new Shop(answer);
        var heard = new List<bool>();
        place.World.InitiateFlow(new StartBoosterPurchaseFlow(30, "HardCurrency", "test", heard.Add)).Forget();
        TestInterface.Turn(40);
        TestInterface.Tap("pack");
        TestInterface.Turn(40);
        if (!isCovered)
        {
            // A declined pack isn't yet an answer for the seller. He hears false only when the
            // offer is left, by the step back below.
            Assert.Empty(heard);
            screen.Navigator.Back(); // he can still take another card, or leave
        }

        TestInterface.Turn(60);

        Assert.Equal([isCovered], heard);
        Assert.Equal((isCovered ? 40 : 0, 1), (place.App.Data.Currencies.Get("HardCurrency").Amount.Value, screen.Navigator.Count));
    });

    [Fact]
    public void Who_lacks_gems_while_he_chooses_a_perk_buys_them_there_and_goes_on_choosing() => WholeGame.Play([static game =>
    {
        // The question about real money is answered at once and doesn't show up as something to
        // tap.
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
        TestInterface.TakeFirstCrab();
        TestInterface.Turn(60);
        game.Get<World>().Execute(new AddExpCommand(500)); // for two levels
        TestInterface.Await("Level up");
        TestInterface.Tap("Level up");
        TestInterface.Turn(240);
        var card = ScreenLayers.Find("slot0View")!.Value;
        // Each tap takes the card in the first place, until both levels are chosen and the button
        // appears. The long turn lets the next card arrive before it is tapped.
        for (; ScreenLayers.Find("Reshuffle") is null; TestInterface.Turn(240)) TestInterface.Tap("slot0View");
        Assert.Equal(card, ScreenLayers.Find("slot0View")); // who taps on takes the next card
        // The gap keeps a finger that taps on at the card's place away from the button.
        Assert.True(ScreenLayers.Find("Reshuffle")!.Value.Top > card.Bottom + 40);

        TestInterface.Tap("Reshuffle"); // the first one is free
        TestInterface.Turn(180);
        // Holds the amount itself and not its value, so gems.Value gives the present number each
        // time below.
        var gems = game.Data.Currencies.Get("HardCurrency").Amount;
        TestInterface.Tap("Reshuffle");
        TestInterface.Turn(60);
        TestInterface.Tap("99");
        TestInterface.Turn(120);
        // The pack is bought and its 40 gems are there, but the reshuffle isn't paid yet. The
        // player is back at his perks and has to ask again.
        Assert.Equal((40, "level_up_perk_selection_popup"), (gems.Value, game.App.FlowContext.RootNavigator.Top.Name));

        TestInterface.Tap("Reshuffle");
        TestInterface.Turn(60);
        Assert.Equal(40, gems.Value);
        TestInterface.Tap("Yes");
        TestInterface.Turn(60);
        // Paid only after the yes: 40 - 5 = 35. The choice of a perk is still open.
        Assert.Equal((35, true), (gems.Value, game.Data.LevelUpPerkSelection.IsPending.Value));
    }], content: "", beginning: new Beginning().With("bot_shop", 1));

    [Fact]
    public void Each_kind_of_card_sells_once_and_a_no_changes_nothing()
    {
        // Handed from the first start to the later ones, which have to find the same number.
        var gems = BigDouble.Zero;
        WholeGame.Play([game =>
        {
            TestInterface.TakeFirstCrab();
            TestInterface.Turn(300);
            // Without an answer in advance the question stays on the screen, where BuyByHand taps
            // it.
            ProgramPanels.AnswerInAdvance = static _ => null;
            // The number is the price in gems; a negative one is a gain, and 0 stands for goods
            // sold for money without gems. Five are sold for money and three for gems, which
            // together adds 40 + 75 + 75 - 5 - 5 - 40 = 140. Assert.Multiple runs them all even if
            // one fails.
            Assert.Multiple(
                () => BuyByHand(game, "Crystal_Pack_1", -40), () => BuyByHand(game, "gems_and_keys", -75), () => BuyByHand(game, "keys", 0),
                () => BuyByHand(game, "pack_steps", -75), () => BuyByHand(game, "New_Moon", 0),
                () => BuyByHand(game, "coins_small", 5), () => BuyByHand(game, "keys_for_gems", 5), () => BuyByHand(game, "Power_Load", 40));
            gems = CountGems(game);
        }, game =>
        {
            Assert.Equal((5, gems), (CountPaid(game), CountGems(game)));

            // As if the game had been killed right after a receipt.
            var file = PlayerData.PathOf("receipts.json");
            // Cuts off the closing bracket and puts one more receipt before a new one: "[a]"
            // becomes "[a, b]". TrimEnd makes sure that the bracket is the last character. In the
            // next start this receipt may neither count as a sixth nor bring gems.
            File.WriteAllText(file, $"{File.ReadAllText(file).TrimEnd()[..^1]}, {ReceiptOf("Crystal_Pack_1", 0.99)}]");
        }, game => Assert.Equal((5, gems), (CountPaid(game), CountGems(game)))],
            content: "", prepare: static folder => File.WriteAllText(Path.Combine(folder, "receipts.json"), $"[{ReceiptOf("pocket_money", -200)}]"),
            beginning: new Beginning().With("bot_shop", 1).With("garden", 1).Owning(100, "HardCurrency").Owning(1, "GoldenKey"));

        // The invariant culture writes 0.99 with a point on each machine; a comma would break the
        // JSON. With two dollar signs the single braces are plain text.
        static string ReceiptOf(string purchase, double price) => string.Create(System.Globalization.CultureInfo.InvariantCulture,
            $$"""{ "Purchase": "{{purchase}}", "Type": "Consumable", "PriceUsd": {{price}}, "Time": "{{WholeGame.Noon:O}}", "Id": "{{purchase}}" }""");
    }

    [Fact]
    public void Who_lacks_gems_for_a_card_buys_them_on_the_way_and_takes_a_gift_once() => WholeGame.Play([static game =>
    {
        TestInterface.TakeFirstCrab();
        TestInterface.Turn(300);
        ProgramPanels.AnswerInAdvance = static _ => null;
        // The card costs 5 gems and the player has none, so its price leads to the pack instead of
        // a question.
        var page = ShowCard(game, "coins_small");
        Press("Price");
        Press("99");
        Press("No");
        Press("99"); // it is still offered
        Press("Yes");
        // The pack brings the gems and nothing more: the player stands before the same card and
        // has to press the price again.
        Assert.Equal((40, page), (CountGems(game), game.App.FlowContext.RootNavigator.Top));
        // The place is kept because it is pressed again after the purchase, whatever lies there by
        // then.
        var price = ScreenLayers.Find("Price")!.Value;
        Press("Price");
        Press("Yes");
        Assert.Equal((35, 1), (CountGems(game), CountPaid(game)));
        PressTwice(price);
        Assert.Null(ScreenLayers.Find("Yes")); // the next one takes its time
        page.Close();

        ShowCard(game, "gift_gems");
        PressTwice(ScreenLayers.Find("Price")!.Value);
        TestInterface.Turn(60);
        // Two presses bring the gift once: 35 + 5 = 40, and no drop is left waiting.
        Assert.Equal((40, 0), (CountGems(game), game.Data.Drops.Dict.Count));

        static void Press(string text)
        {
            TestInterface.Tap(text);
            TestInterface.Turn(60);
        }
    }], content: "", beginning: new Beginning().With("bot_shop", 1).With("garden", 1).Owning(10_000, "Money").With(static data => data.Gifts.Lookup.GetOrCreate("gift_gems", out _)));

    /// <summary>The news says that a gift lies there.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Who_first_hears_of_the_shop_or_opens_it_finds_a_gift_once(bool isTold) => WholeGame.Play([game =>
    {
        // The gifts count as collected at the game's noon, see the beginning below, so none is
        // ready until the player meets the shop.
        var gifts = game.Get<StoreGiftsModel>().Values;
        Assert.DoesNotContain(gifts, static gift => gift.IsReady);
        Meet();
        Assert.All(gifts, static gift => Assert.True(gift.IsReady));
        game.App.ExecuteWithTransaction(new CollectStoreGiftCommand("gift_gems"));
        // The second meeting comes after the gift was taken and mustn't make it ready again.
        Meet();
        Assert.False(game.Get<StoreGiftsModel>().Get("gift_gems").IsReady);

        void Meet()
        {
            // Both ways have to lead to the same gift: the news about a new button, or the shop
            // being opened without it.
            if (isTold) game.App.FlowContext.InitiateFlow(new NewButtonFlow());
            else game.Get<NewButtons>().Meet(game.App.FlowContext, HudButton.Shop);
            TestInterface.Turn(60);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("bot_shop", 1).With(static data =>
    {
        foreach (var gift in data.Gifts.Lookup) gift.LastCollect.Value = new GameTime(WholeGame.Noon);
        // The other buttons are marked as met already, so the shop is the one that is still new.
        foreach (var button in Enum.GetValues<HudButton>()) data.Properties.SetBool(NewButtons.MarkOf(button).Name, button != HudButton.Shop);
    }));

    [Fact]
    public void Only_a_scene_that_was_watched_to_its_end_counts() => WholeGame.Play([static game =>
    {
        TestInterface.TakeFirstCrab();
        TestInterface.Turn(300);
        ProgramPanels.AnswerInAdvance = static _ => null;
        var heard = new List<bool>();
        for (var i = 0; i < 12; i++)
        {
            game.App.FlowContext.InitiateFlow(new ShowRewardedAdWithCallbackFlow(new RvAnalyticData("test", "test", "test", false), heard.Add)).Forget();
            TestInterface.Turn(60);
            if (i is 1 or 11)
            {
                Input.KeyDown(KeyCode.Escape); // leaves the scene, or what is said instead of it
                TestInterface.Turn(2);
                Input.KeyUp(KeyCode.Escape);
            }

            TestInterface.Turn(240);
        }

        // The second and the twelfth scene are left by Escape. That gives one true, one false,
        // nine true for the third to the eleventh, and a false at the end.
        Assert.Equal([true, false, .. Enumerable.Repeat(true, 9), false], heard);
    }], content: "", beginning: new Beginning().With("bot_shop", 1));

    /// <summary>
    /// Sets up the small economy on a thread of its own. The interface is built and the gems are
    /// written before the test runs, and the place is given up after it, even if it throws.
    /// </summary>
    static void Play(int gems, Action<PlayedPlace, TestInterface> test) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("economy");
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.Write(data => data.Currencies.Get("HardCurrency").Amount.Value = gems);
        test(place, screen);
    });

    static BigDouble CountGems(WholeGame game) => game.Data.Currencies.Get("HardCurrency").Amount.Value;

    /// <summary>
    /// Receipts at or below zero are left out, so the one of -200 that a test puts in beforehand
    /// isn't counted.
    /// </summary>
    static int CountPaid(WholeGame game) => game.Get<IStore>().Receipts.Count(static receipt => receipt.PriceUsd > 0);

    /// <summary>Declines in each way, then buys. Each time he presses the price twice.</summary>
    static void BuyByHand(WholeGame game, string key, int price)
    {
        var item = game.Get<StoreItemsModel>().Get(key);
        var navigator = game.App.FlowContext.RootNavigator;
        var page = ShowCard(game, key);
        try
        {
            // Taken once, before a question can cover the card, and used for each press below.
            var button = ScreenLayers.Find("Price")!.Value;
            var before = Count();
            // Goods for real money are refused in the store's panel, which has "No". Goods for
            // gems are refused in the game's own question, which has "Cancel" and a cross.
            string[] refusals = item.IapPurchaseKey is null ? ["Cancel", "×", "Escape"] : ["No", "Escape"];
            foreach (var refusal in refusals)
            {
                PressTwice(button);
                Assert.NotNull(ScreenLayers.Find("Yes"));
                if (refusal == "Escape") Input.KeyDown(KeyCode.Escape);
                else TestInterface.Tap(refusal);
                TestInterface.Turn(2);
                Input.KeyUp(KeyCode.Escape);
                TestInterface.Turn(60);
                // Key and refusal stand on both sides only so that a failure tells which card and
                // which way of declining it was.
                Assert.Equal((key, refusal, before), (key, refusal, Count()));
            }

            PressTwice(button);
            TestInterface.Tap("Yes");
            TestInterface.Turn(60);
            if (navigator.Top != page) Press(button); // behind the reward
            // Rewards may come one after another. Each round takes one if it is there, until no
            // drop is left and the card is on top again; after 20 rounds the check below decides.
            for (var i = 0; i < 20 && (game.Data.Drops.Dict.Count > 0 || navigator.Top != page); i++)
            {
                if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
                TestInterface.Turn(60);
            }

            var isMoney = item.IapPurchaseKey is not null;
            // A price of -40 turns 100 gems into 140. Real money also adds a receipt and a count
            // of one, while goods for gems leave both as they were.
            Assert.Equal((key, "", (before.Gems - price, before.Receipts + (isMoney ? 1 : 0), isMoney ? 1 : 0, 0, before.Pages)), (key, "", Count()));
        }
        finally
        {
            // Closed even after a failed check, so that the next card doesn't open above this one.
            page.Close();
            TestInterface.Turn(60);
        }

        (BigDouble Gems, int Receipts, int Bought, int Drops, int Pages) Count() =>
            (CountGems(game), CountPaid(game), item.BuyCount, game.Data.Drops.Dict.Count, navigator.Count);
    }

    /// <summary>
    /// Puts a single card on a page of its own, so nobody has to scroll through the shop for it.
    /// The caller compares the page with the top one and closes it.
    /// </summary>
    static PageRoute ShowCard(WholeGame game, string key)
    {
        var item = game.Get<StoreItemsModel>().Get(key);
        var page = new PageRoute(new RouteSettings("card"), _ => PurchasesStoreWidget.BuildPurchaseItem(item, item.Category));
        game.App.FlowContext.RootNavigator.Push(page);
        TestInterface.Turn(60);
        return page;
    }

    /// <summary>
    /// The second press begins 8 frames after the first, at the same place, where a question may
    /// just be opening. It must neither answer that question nor buy again.
    /// </summary>
    static void PressTwice(SkiaSharp.SKRect button)
    {
        Press(button);
        Press(button);
        TestInterface.Turn(60);
    }

    /// <summary>
    /// Presses a place and not a caption, so it works even if something else lies there by now. The
    /// pointer stays down for 3 frames.
    /// </summary>
    static void Press(SkiaSharp.SKRect button)
    {
        Input.PointerDown(0, new(button.MidX, button.MidY));
        TestInterface.Turn(3);
        Input.PointerUp(0, new(button.MidX, button.MidY));
        TestInterface.Turn(5);
    }

    /// <summary>
    /// Sells by a word: "no" gives null, "fails" throws, and other words give a receipt. With
    /// waits, Buy holds until Answer is called. Questions and Returned are what the tests read, as
    /// its list of receipts stays empty.
    /// </summary>
    sealed class Shop(string answer, bool waits = false) : IStore
    {
        readonly TaskCompletionSource answered = new();

        public int Questions { get; private set; }

        public int Returned { get; private set; }

        public IReadOnlyList<Receipt> Receipts => [];

        public string PriceText(string? key) => key ?? "";

        public int DaysLeft(string purchaseKey) => 0;

        /// <summary>
        /// May be called once per shop, since a second SetResult throws. Later purchases then pass
        /// without waiting.
        /// </summary>
        public void Answer() => answered.SetResult();

        public async Task<Receipt?> Buy(string purchaseKey)
        {
            // Counted before the wait, so a question that has no answer yet is included.
            Questions++;
            if (waits) await answered.Task;
            if (answer == "fails") throw new IOException("The line is dead");
            return answer == "no" ? null : new Receipt(purchaseKey, ProductType.Consumable, 0.99, Clock.UtcNow, "receipt");
        }

        public void TakeBack(Receipt receipt) => Returned++;
    }
}
