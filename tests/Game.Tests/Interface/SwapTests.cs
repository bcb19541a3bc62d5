/*
 * Checks what swaps at the trader and at the stall take and give, and how their worth compares
 * with the shop. The tests of the pages start from the funds in a Beginning, open a page with
 * Open, press buttons by their text or position, and compare the models with the expected amounts.
 * The last two tests open no page: they write an income into a PlayedPlace on a thread of their
 * own and calculate prices from the definitions. Income has to be written before prices are
 * calculated, and turns have to pass between a tap and its check.
 */
namespace Grellix.Game.Tests;

public class SwapTests
{
    /// <summary>Taken, taken, passed over: what each tap costs and brings, and that the trader remembers it.</summary>
    [Fact]
    public void Each_step_of_the_trader_is_paid_and_given_once() => WholeGame.Play(
        [
            static game =>
            {
                Open(new OpenChainExchangerMenuFlow("trader"));
                Tap("Exchange");
                // From 3000 1000 10, the first step took 1000 SnowFlake and gave 8 HardCurrency.
                Assert.Equal("2000 1000 18", Owned(game));
                Tap("Exchange");
                Tap("Skip"); // at once, while the list still moves
                // The second step took 1200 and gave 10. Skip moved the index on from 2 to 3
                // without touching the amounts.
                Assert.Equal(("800 1000 28", 3), (Owned(game), Trader(game).CurrentExchangeIndex));
            },
            static game =>
            {
                // Read before the page is opened, so the index cannot depend on the page.
                Assert.Equal(3, Trader(game).CurrentExchangeIndex);
                Open(new OpenChainExchangerMenuFlow("trader"));
                Tap("Exchange");
                Assert.Equal("800 700 40", Owned(game));
                Assert.Null(ScreenLayers.Find("Skip")); // nothing comes after the last one
                Tap("Exchange"); // too dear
                // A refused tap must leave both the amounts and the index alone.
                Assert.Equal(("800 700 40", 4), (Owned(game), Trader(game).CurrentExchangeIndex));

                // Eight hours later the chain starts again from 0. The page is still open and has
                // to offer the swap again by itself, for which it needs the turns.
                Clock.UtcNow += TimeSpan.FromHours(8);
                TestInterface.Turn(90);
                Assert.Equal((0, 1), (Trader(game).CurrentExchangeIndex, ScreenLayers.Find("Exchange") is null ? 0 : 1));
            },
        ],
        content: "", beginning: new Beginning().Owning(3000, "SnowFlake").Owning(1000, "WinterGem_1").Owning(10, "HardCurrency"));

    /// <summary>Ice cubes are asked for, but not before their turn, and no counter tells of them.</summary>
    [Fact]
    public void Nobody_sees_swaps_for_what_he_has_never_had() => WholeGame.Play(
        [
            static game =>
            {
                Open(new OpenChainExchangerMenuFlow("trader"));
                Assert.Null(ScreenLayers.Find("200"));
                // Only the total ever collected is raised, not the amount held: having had one is
                // enough to see the offer. The open page must pick this up without being opened
                // again.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("WinterGem_1").TotalCollected.Value = 1;
                TestInterface.Turn(4);
                Assert.NotNull(ScreenLayers.Find("200"));
            },
        ],
        content: "", beginning: new Beginning().Owning(10_000, "SnowFlake"));

    [Fact]
    public void The_stall_swaps_as_long_as_there_is_enough() => WholeGame.Play(
        [
            static game =>
            {
                Open(new OpenExchangerFlow("swap_stall"));
                // The height comes from the row that asks for 50 and the other coordinate from an
                // Exchange button, as the button's text alone does not tell which row is meant.
                // Both are read once, before the first swap.
                var (row, buttons) = (ScreenLayers.Find("50")!.Value, ScreenLayers.Find("Exchange")!.Value);
                for (var i = 0; i < 3; i++)
                {
                    Input.PointerDown(0, new(buttons.MidX, row.MidY));
                    TestInterface.Turn(2);
                    Input.PointerUp(0, new(buttons.MidX, row.MidY));
                    TestInterface.Turn(4);
                }

                // Three taps make two swaps: 120 falls to 70 and then to 20, which no longer pays
                // the 50. Each swap brought 4000 Money.
                Assert.Equal((20, 8000), (game.Data.Currencies.Get("Metall2").Amount.Value, game.Data.Currencies.Get("Money").Amount.Value));
            },
        ],
        content: "", beginning: new Beginning().Owning(120, "Metall2").With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true)); // or its gate is shown

    /// <summary>4,000 Coins are little to whoever earns millions, and Caviar for 25,000 would be as good as free. For Gems he can still give his Silver.</summary>
    [Theory]
    [InlineData(3000, true)]
    [InlineData(9_000_000, false)]
    public void No_swap_is_about_a_trifle(int perMinute, bool isOffered) => WholeGame.Play(
        [
            game =>
            {
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Money").BestHunt.Value = perMinute;
                Open(new OpenExchangerFlow("swap_stall"));
                // The third offer is expected in both cases. It shows that the page is open, so
                // the other two are missing because of the earnings and not because nothing was
                // drawn.
                Assert.Equal((isOffered, isOffered, true), (ScreenLayers.Find("4.00K") is not null, ScreenLayers.Find("25.0K") is not null, ScreenLayers.Find("100") is not null));
            },
        ],
        content: "", beginning: new Beginning().Owning(120, "Metall2").Owning(5, "HardCurrency").Owning(50, "Caviar").Owning(1000, "Money").With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    [Fact]
    public void Who_gets_more_for_a_swap_reads_it_and_gets_it() => WholeGame.Play(
        [
            static game =>
            {
                // The additive 0.5 makes the reward half as large again and leaves the cost alone:
                // the first step still takes 1000 but gives 12 instead of 8, so 10 becomes 22.
                game.Get<HeroesModel>().RegisterBoosts(Lifetime.Eternal, "grellix", new HeroBoostsDef { extraExchange = new() { additive = new("0.5") } }, new(), BoostInfos.Initial);
                Open(new OpenChainExchangerMenuFlow("trader"));
                Assert.NotNull(ScreenLayers.Find("60")); // for the last step
                Tap("Exchange");
                Assert.Equal("9000 1000 22", Owned(game));
            },
        ],
        content: "", beginning: new Beginning().Owning(10_000, "SnowFlake").Owning(1000, "WinterGem_1").Owning(10, "HardCurrency"));

    /// <summary>Whatever somebody earns: who buys in the shop and sells to the trader loses, but never more than two thirds.</summary>
    [Theory]
    [InlineData(3000)]
    [InlineData(40_000)]
    [InlineData(900_000)]
    public void The_trader_pays_nearly_what_the_shop_asks(int income) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.App.Write(data =>
        {
            // 1000L makes the product a long; with an int, an income of 3,000,000 would already
            // overflow.
            foreach (var key in new[] { "Money", "SnowFlake", "Caviar" }) (data.Currencies.Get(key).Gps.Value, data.Currencies.Get(key).TotalCollected.Value) = (income, income * 1000L);
        });
        var (trader, formulas) = (place.App.Get<ChainExchangersModel>().Get("trader"), place.App.Get<AppSharedFormulaContext>());
        // Gems for one unit of each currency, by the cheapest card: 20 for 100 units is 0.2, 50
        // for 500 is 0.1, and 0.1 is kept. Each card needs a rewardCurrency, as ToDictionary
        // throws on a null key.
        var shop = place.App.Get<LookupCollection<CurrencyPurchaseDef>>().Items.GroupBy(static card => card.rewardCurrency!)
            .ToDictionary(static cards => cards.Key, cards => cards.Min(card => (card.price / card.reward!.Calc(formulas)).ToDoubleUnsafe()));
        foreach (var step in trader.Def.exchanges)
        {
            var cost = trader.GetCost(step);
            // One currency that the shop does not sell is enough to leave the step out, since its
            // cost then has no full price in Gems.
            if (cost.Keys.Any(key => !shop.ContainsKey(key))) continue;
            var (inShop, paid) = (cost.Sum(part => part.Value.ToDoubleUnsafe() * shop[part.Key]), step.reward["HardCurrency"].ToDoubleUnsafe());
            // If the goods cost 30 Gems in the shop, the trader may give from 10 to 30.
            Assert.True(paid <= inShop && paid >= inShop / 3, $"He gives {paid} Gems for what costs {inShop:0.0} in the shop");
        }
    });

    /// <summary>Also for whoever has earned little so far.</summary>
    [Theory]
    [InlineData(8_000)]
    [InlineData(9_000_000)]
    public void The_larger_pack_of_Coins_brings_a_third_more_for_each_Gem(int collected) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        // Gps is the same in both cases, so only the total collected tells them apart.
        place.App.Write(data => (data.Currencies.Get("Money").Gps.Value, data.Currencies.Get("Money").TotalCollected.Value) = (3000, collected));
        var (cards, formulas) = (place.App.Get<LookupCollection<CurrencyPurchaseDef>>(), place.App.Get<AppSharedFormulaContext>());
        // If the small pack brings 100 Coins for a Gem, the large one must bring 133 to 200.
        Assert.InRange(PerGem("coins_large") / PerGem("coins_small"), 1.33, 2);

        // Coins for one Gem, so more is better, the reverse of the shop prices in the test above.
        double PerGem(string key) => (cards.Get(key).reward!.Calc(formulas) / cards.Get(key).price).ToDoubleUnsafe();
    });

    /// <summary>
    /// The flow is not awaited; the turns that follow give it time to put its page on the screen
    /// before anything is searched or tapped.
    /// </summary>
    static void Open<TFlow>(TFlow flow) where TFlow : struct, IFlow
    {
        World.Default.InitiateFlow(flow).Forget();
        TestInterface.Turn(60);
    }

    /// <summary>
    /// Waits for only a few turns, so a second Tap can fall into a movement that the first one
    /// started.
    /// </summary>
    static void Tap(string text)
    {
        TestInterface.Tap(text);
        TestInterface.Turn(4);
    }

    static ChainExchangerModel Trader(WholeGame game) => game.Get<ChainExchangersModel>().Get("trader");

    /// <summary>
    /// The order is fixed: SnowFlake, WinterGem_1, HardCurrency. Rounding to three digits keeps
    /// tiny remainders of the calculation out of the text, so 17.99999 reads 18.
    /// </summary>
    static string Owned(WholeGame game) => string.Join(' ', new[] { "SnowFlake", "WinterGem_1", "HardCurrency" }.Select(key => Math.Round(game.Get<CurrenciesModel>().Get(key).Amount.ToDoubleUnsafe(), 3)));
}
