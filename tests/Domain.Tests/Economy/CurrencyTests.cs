/*
 * Checks the figures of single currencies in the small economy: what is held, mined, reserved for
 * research or still flying on the screen, what a prestige takes and gives, and what a restart
 * repairs. Each of these tests starts its own EconomyGame, puts saved values in place directly and
 * then reads the models. The last test needs no game and checks the reported transaction alone.
 */
namespace Grellix.Domain.Tests;

public class CurrencyTests
{
    [Fact]
    public void A_currency_has_three_amounts() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var water = game.Currencies.Get("Water"); // at most 500
        game["Water"] = 490;
        game.Wait(30);
        water.SetInvestigation("research", 25);
        // The mine makes 30 in these 30 seconds. 490 + 30 is capped at 500, and less 25 for the
        // research leaves 475; without the mined 30 it is 445.
        Assert.Equal((475, 445), (water.Amount, water.AmountWithoutMines));
        // IsEnough goes by the saved 490, IsEnoughWithAutoCollect by the 475.
        Assert.Equal((true, false), (water.IsEnough(490), water.IsEnoughWithAutoCollect(490)));

        var flying = water.AddAnimatedCurrency(50);
        Assert.Equal(425, water.AmountWithDelayedVisualization);
        using (water.AddDelayedCurrency(430)) Assert.Equal(0, water.AmountWithDelayedVisualization); // part of it is spent already
        flying.Dispose();
        // Disposing twice must give the 50 back just once.
        flying.Dispose();
        Assert.Equal(475, water.AmountWithDelayedVisualization);

        game.Write(data => data.Upgrades.Get("WaterRoom").Lvl.Value = 1);
        // The upgrade raises the cap, so 490 + 30 - 25 now counts in full.
        Assert.Equal(495, water.Amount);
        Assert.False(game.Currencies.Get("Money").HasMaxAmount);
    });

    [Fact]
    public void Prestige_gives_up_what_it_rewards() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var altar = game.Constructions.Get("Altar");
        game.Write(data =>
        {
            data.Currencies.Get("Glow").AddAmount(99);
            data.Upgrades.Get("GlowBlessing").Lvl.Value = 2;
        });
        Assert.Equal("Construction prestige not available", Assert.Throws<InvalidOperationException>(() => game.Execute(new UsePrestigeConstructionCommand("Altar"))).Message);

        game.Write(data => data.Currencies.Get("Glow").AddAmount(101));
        Assert.Equal((60, 200), (altar.PrestigeRewardAmount, altar.PrestigePrice["Glow"])); // a tenth, three times
        game.Execute(new UsePrestigeConstructionCommand("Altar"));
        // The reward comes as a drop, so Shards change only once it is opened.
        game.OpenDrops();
        Assert.Equal((60, 0, 0, 1), (game["Shards"], game["Glow"], game.Upgrades.Get("GlowBlessing").Lvl, altar.PrestigeCount));
        Assert.False(altar.CanUsePrestige);
    });

    [Fact]
    public void A_new_start_repairs_what_can_not_be() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        // Writes states that play doesn't lead to: more money held than ever collected, a level
        // below the first and a negative index.
        game.Write(data =>
        {
            data.Currencies.Get("Money").Amount.Value = 50;
            data.Constructions.Get("upgrades").Lvl.Value = 0;
            data.ChainExchangers.Get("Trader").ExchangeIndex.Value = -1;
        });
        game.Restart();
        Assert.Equal((50, 1, 0), (game.Currencies.Get("Money").TotalCollected, game.Constructions.Get("upgrades").Lvl, game.Data.ChainExchangers.Get("Trader").ExchangeIndex.Value));
    });

    [Theory]
    [InlineData(CurrencyCategory.Primary, "250", -100, "currency_transaction", 150)]
    [InlineData(CurrencyCategory.TreasureKey, "250", -100, "item_transacion", 150)]
    [InlineData(CurrencyCategory.Feature, "1E400", 100, "currency_transaction", long.MaxValue)]
    public void A_change_is_reported_with_the_balance_after_it(CurrencyCategory category, string held, long delta, string name, long balance)
    {
        // The amount held is the one before the change, so 250 - 100 reports 150. 1E400 is too
        // large for a long, and the balance stops at the largest one.
        var change = new TransactionEvent("id", "shop", delta, "Money", BigDouble.Parse(held), (int)category, "reason", null);
        Assert.Equal((name, balance), (change.Name, change.CurrencyBalance));
    }
}
