/*
 * Runs PurchaseFlow against a store that answers at once, in a game with two products. Frames are
 * turned by hand, so the tests can look between the payment and the player's answer. The first
 * test holds that answer back with the minigame's flag, then restarts the game to see what was
 * saved. The second lets a handler fail after the purchase.
 */
namespace Grellix.Domain.Tests;

public sealed class PurchaseTests
{
    const string ROWS = """
        ---
        key: "gems"
        type: "Consumable"
        price_usd_cents: 199
        drops: [{ type: "currency", currency: "HardCurrency", amount: 5 }]
        ---
        key: "thanks"
        type: "NonConsumable"
        price_usd_cents: 499
        """;

    [Theory]
    [InlineData("gems", true, 2, 1)] // its own reward and an extra one, in one box
    [InlineData("thanks", true, 1, 1)]
    [InlineData("gems", false, 0, 0)]
    [InlineData("unknown", true, 0, 0)]
    public void What_is_paid_for_waits_for_the_player_also_if_the_game_is_closed_in_the_minigame(string purchase, bool isPaid, int rewards, int count)
    {
        using var log = new LogCapture();
        using var game = new PlayedGame("economy", ("purchases", ROWS));
        var shop = new Shop(isPaid);
        // The flow needs this store, so it is registered before the flow begins.
        App.Current.Container.Register(typeof(IStore), shop);
        game.Write(static data => data.IsPlayingGalaxySkirmora = true);
        // Set to 0 so that the sum read below comes from this purchase alone.
        Preferences.Set("pylonStoredPurchases", 0f);
        var saves = game.Saves;
        var answers = new List<bool>();

        var flow = App.Current.FlowContext.InitiateFlow(new PurchaseFlow(null, purchase, "shop", [Drop.Int("item", "extra", 1)], answers.Add));
        Frame.Turn(0.1);
        Frame.Turn(0.1);
        Assert.Empty(answers);
        Assert.Equal(purchase == "unknown" ? 0 : 1, shop.Questions);
        // The purchase is saved once while the answer is still held back, so closing the game at
        // this point loses nothing.
        Assert.Equal(count, game.Saves - saves);
        // The store's price counts and not the table's: "thanks" is listed at 499 cents, but 1.99
        // is added.
        Assert.Equal(count > 0 ? shop.Price : 0, Preferences.Get("pylonStoredPurchases", 0f));
        // Read while the flow still waits for the minigame to end, as it must not block other
        // flows meanwhile.
        var isFreeForOthers = App.Current.IsFlowExecutionAllowed();

        game.Write(static data => data.IsPlayingGalaxySkirmora = false);
        flow.TurnFrames();
        Assert.Equal([count > 0], answers);
        Assert.True(isFreeForOthers);

        game.Restart();
        // Single also checks that the rewards share one box. "gems" has its own reward and the
        // extra one, "thanks" just the extra one.
        Assert.Equal(rewards, game.Data.Drops.IsEmpty ? 0 : Assert.Single(game.Data.Drops.Dict).Drop.LootBoxDrops.Length);
        Assert.Equal(count, game.Data.Purchases.Lookup.TryGetValue(purchase, out var bought) ? bought.PurchasesCount.Value : 0);
    }

    [Fact]
    public void Who_was_granted_something_hears_so_even_if_a_report_fails_then()
    {
        using var log = new LogCapture();
        using var game = new PlayedGame("economy", ("purchases", ROWS));
        App.Current.Container.Register(typeof(IStore), new Shop(isPaid: true));
        App.Current.Container.Register(typeof(IPurchaseHandler), new BrokenHandler());
        var answers = new List<bool>();

        var flow = App.Current.FlowContext.InitiateFlow(new PurchaseFlow(null, "gems", "shop", OnEnd: answers.Add));
        Frame.Turn(0.1);
        Frame.Turn(0.1);
        // The answer arrives although the flow ends with the handler's exception.
        Assert.Equal([true], answers);
        Assert.True(flow.IsFaulted);
    }

    sealed class BrokenHandler : IPurchaseHandler
    {
        public void HandleSuccessfulPurchase() => throw new IOException("The disk is full");
    }

    sealed class Shop(bool isPaid) : IStore
    {
        public int Questions { get; private set; }

        public int Returns { get; private set; }

        public float Price => 1.99f;

        public IReadOnlyList<Receipt> Receipts => [];

        public int DaysLeft(string purchaseKey) => 0;

        public void TakeBack(Receipt receipt) => Returns++;

        public string PriceText(string? key) => "";

        public Task<Receipt?> Buy(string purchaseKey)
        {
            Questions++;
            // A null receipt means that nothing was paid. The task is already complete, so the
            // store itself adds no waiting.
            return Task.FromResult(isPaid ? new Receipt(purchaseKey, ProductType.Consumable, 1.99, Clock.UtcNow, "receipt") : null);
        }
    }
}
