/*
 * Checks which store items are offered, how long they stay, and what buying or collecting gives. A
 * test prepares the data with game.Write, lets commands change it through game.Execute and then
 * reads the models, which work on that same data. xUnit makes a new instance of the class for each
 * case, so each begins with its own PlayedGame and no case sees another's purchases. Time passes
 * by moving Clock.UtcNow, followed by PlayedGame.Wait(0) before the models are read again.
 */
namespace Grellix.Domain.Tests;

public sealed class StoreItemTests : IDisposable
{
    readonly PlayedGame game = new("economy");

    public void Dispose() => game.Dispose();

    StoreItemsModel Items => game.Get<StoreItemsModel>();

    /// <summary>
    /// The expected keys are joined in the order FindByCurrency returns them, so a change of order
    /// fails as well. The 45 row is there for the 5 already owned: just the missing 40 has to be
    /// covered, and the same two packs are offered as for 30.
    /// </summary>
    [Theory]
    [InlineData("HardCurrency", 30, "pack big_pack")]
    [InlineData("HardCurrency", 45, "pack big_pack")] // he has 5
    [InlineData("HardCurrency", 60, "big_pack")]
    [InlineData("HardCurrency", 1000, "")] // nothing is enough
    [InlineData("Money", 25, "coins")]
    [InlineData("Ore", 25, "")]
    public void A_price_is_covered_by_the_smallest_that_is_enough(string currency, int price, string offered)
    {
        game.Write(static data =>
        {
            data.Currencies.Get("HardCurrency").AddAmount(5);
            data.Currencies.Get("Money").AddAmount(20);
        });
        Assert.Equal(offered, string.Join(' ', Items.FindByCurrency(currency, price).Select(static item => item.Key)));
    }

    [Fact]
    public void A_group_leads_to_what_its_category_shows()
    {
        StoreItemModel? item = null;
        Assert.True(Items.HasAvailableGroup("gems", ref item));
        Assert.Equal(("big_pack", "shelf"), (item!.Key, Items.StoreGroupToCategory("gems")));
        // The second call runs only if the first gives false, so passing proves both. The item
        // found above must be cleared by a failed search, not left as a stale result; the next
        // line checks that.
        Assert.False(Items.HasAvailableGroup("shoes", ref item) || Items.HasAvailableGroup(null, ref item));
        Assert.Null(item);
        Assert.False(Items.Get("sample").IsAvailable); // comes only with an offer
    }

    [Fact]
    public void What_is_sold_for_a_while_goes_when_its_time_is_up_whatever_the_clock_does()
    {
        var bargain = Items.Get("bargain");
        // Before its life time is started the bargain is available with 0 seconds left, so 0
        // doesn't mean that it has run out.
        Assert.Equal((true, 0, false), (bargain.IsAvailable, bargain.TotalSecondsLeft, bargain.ShouldStartLifeTime));
        game.Execute(new SetStoreItemHasBeenSeenCommand("bargain"));
        Assert.True(bargain.ShouldStartLifeTime);
        game.Execute(new SetStoreItemEndLifeTimeCommand("bargain"));
        game.Write(static data => data.Currencies.Get("Money").AddAmount(60)); // its condition no longer holds
        Assert.Equal((true, 100, false), (bargain.IsAvailable, bargain.TotalSecondsLeft, bargain.ShouldStartLifeTime));

        // The end now lies a year and 100 seconds ahead. The time left stays capped at 100, and
        // ShouldStartLifeTime asks for a new end, which the command sets by the changed clock.
        Clock.UtcNow = Clock.UtcNow.AddYears(-1);
        PlayedGame.Wait(0);
        Assert.Equal((100, true), (bargain.TotalSecondsLeft, bargain.ShouldStartLifeTime));
        game.Execute(new SetStoreItemEndLifeTimeCommand("bargain"));

        Clock.UtcNow = Clock.UtcNow.AddSeconds(101);
        PlayedGame.Wait(0);
        Assert.False(bargain.IsAvailable);
        bargain.IsOpened = true; // whoever looks at it can still buy it
        Assert.True(bargain.IsAvailable);
        // IsOpened is still true here, so the purchase takes the bargain away even from whoever
        // has it open.
        game.Execute(new ChangeStoreItemBuyCountCommand("bargain", 1));
        Assert.False(bargain.IsAvailable);
    }

    [Fact]
    public void A_gift_comes_after_its_wait_and_never_later()
    {
        var gift = game.Get<StoreGiftsModel>().Get("present");
        Assert.False(gift.IsReady);
        Pass(3599);
        Assert.False(gift.IsReady);
        Pass(1);
        Assert.True(gift.IsReady);

        // The gift has been ready for 5000 seconds by now. The next wait counts from the
        // collecting: TimeProgress is back at 1 and falls to 0.5 after 1800 of the 3600 seconds,
        // so nothing of the delay is credited.
        Pass(5000);
        game.Execute(new CollectStoreGiftCommand("present"));
        Assert.Equal((5, 1f), (game.Data.Drops.Dict.Single().Drop.BigDoubleAmount, gift.TimeProgress));
        Pass(1800);
        Assert.Equal((0.5f, false), (gift.TimeProgress, gift.IsReady));
        using (var log = new LogCapture())
        {
            game.Execute(new CollectStoreGiftCommand("present"));
            game.Execute(new CollectStoreGiftCommand("nobody"));
            Assert.Equal(2, log.Messages.Count());
        }

        // With the clock a year back the gift is ready at once instead of a year later. The single
        // drop shows that the refused command above has added nothing.
        Pass(-365 * 86_400);
        Assert.True(gift.IsReady);
        Assert.Single(game.Data.Drops.Dict);

        static void Pass(double seconds)
        {
            Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds);
            PlayedGame.Wait(0);
        }
    }

    [Fact]
    public void A_pack_is_sold_again_after_its_wait()
    {
        game.Write(static data =>
        {
            data.Currencies.Get("HardCurrency").AddAmount(45);
            data.Currencies.Get("Money").AddAmount(20);
        });
        Buy();
        // Money is still 20, as the bought coins lie unopened in the drops. The list is empty
        // because of the wait, not because 25 could be paid.
        Assert.Empty(Items.FindByCurrency("Money", 25));
        Assert.Throws<InvalidOperationException>(Buy);
        // The first purchase took 10 of 45. The one that threw must not have taken another 10.
        Assert.Equal(35, game.Data.Currencies.Get("HardCurrency").Amount.Value);

        Clock.UtcNow = Clock.UtcNow.AddSeconds(600);
        PlayedGame.Wait(0);
        Assert.Equal("coins", Items.FindByCurrency("Money", 25).Single().Key);

        void Buy() => game.Execute(new CurrencyPurchaseAddDropCommand("coins", "shelf"));
    }

    [Theory]
    [InlineData("coins", 20, 10, "Money 60")]
    [InlineData("coins", 0, 0, "")] // nothing for it, so nothing is paid
    [InlineData("keys", 0, 45, "GoldenKey 3")]
    [InlineData("nothing", 0, 0, "")]
    public void Price_and_goods_go_together(string purchase, int earned, int price, string goods)
    {
        game.Write(data =>
        {
            data.Currencies.Get("HardCurrency").AddAmount(45);
            data.Currencies.Get("Money").AddAmount(earned);
        });
        Assert.Equal(earned > 0, game.Get<CurrencyPurchasesModel>().Get("coins").IsAvailable);
        // The two kinds of purchase have their own commands, but both must take the price and
        // queue the goods together or do neither. With 20 earned, "coins" takes 10 and queues 60
        // Money; with 0 earned it leaves all 45 in place.
        if (purchase == "coins") game.Execute(new CurrencyPurchaseAddDropCommand(purchase, "shelf"));
        else game.Execute(new PurchaseForCurrencyAddDropCommand(purchase, "shelf"));

        Assert.Equal(45 - price, game.Data.Currencies.Get("HardCurrency").Amount.Value);
        var queued = game.Data.Drops.Dict.SelectMany(static one => DropUtils.GetAllDrops(one.Drop)).Select(static drop => $"{drop.ItemKey} {drop.BigDoubleAmount}");
        Assert.Equal(goods, string.Join(' ', queued));
    }
}
