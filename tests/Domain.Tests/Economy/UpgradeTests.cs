/*
 * Checks how upgrades are limited, offered, priced and paid for, either with money or by watching
 * videos. Most tests build an EconomyGame, some from a small table written inline, then set levels
 * and money directly through Write and read the models back. Whatever needs a game runs inside
 * OwnThread.Run; the curve test calls static functions and does without. Tables go in at
 * construction, so state can be written only after that.
 */
namespace Grellix.Domain.Tests;

public class UpgradeTests
{
    /// <summary>
    /// With caps 10, 20, 30 and a required level of 1, construction level 1 opens 0..10 and level 2
    /// opens 10..20, but the second tier starts only once the upgrade stands at 10. A single cap
    /// holds however high the construction is, while three caps run out at construction level 4.
    /// </summary>
    [Theory]
    [InlineData("10, 20, 30", 1, 1, 5, "0..10")]
    [InlineData("10, 20, 30", 1, 1, 10, "0..10")]
    [InlineData("10, 20, 30", 1, 2, 10, "10..20")]
    [InlineData("10, 20, 30", 1, 2, 9, "0..10")] // a tier that isn't full isn't left
    [InlineData("10, 20, 30", 2, 1, 0, "0..0")] // the construction is too low
    [InlineData("10, 20, 20", 1, 3, 20, "0..20")]
    [InlineData("10, 20, 20", 1, 4, 20, "0..2147483647")] // past the last cap there is no end
    [InlineData("10", 1, 4, 10, "0..10")]
    [InlineData("", 1, 1, 500, "0..2147483647")]
    public void Each_level_of_the_construction_opens_a_tier(string caps, int required, int constructionLevel, int level, string expected) => OwnThread.Run(() =>
    {
        using var game = new EconomyGame(("upgrades", $$"""
            ---
            key: "Tested"
            construction: "upgrades"
            required_construction_level: {{required}}
            max_level: [{{caps}}]
            price: { Money: "1" }
            """));
        game.Write(data =>
        {
            data.Constructions.Get("upgrades").Lvl.Value = constructionLevel;
            data.Upgrades.Get("Tested").Lvl.Value = level;
        });

        var upgrade = game.Upgrades.Get("Tested");
        Assert.Equal(expected, $"{upgrade.TierInitialLvl}..{upgrade.TierMaxLvl}");
        // The formula is 1 while the upgrade is below its tier's end and 0 once it has reached it:
        // level 5 of 0..10 gives 1, level 10 gives 0.
        Assert.Equal(level < upgrade.TierMaxLvl ? 1 : 0, game.Formula("upgrade_tier_not_capped_Tested"));
    });

    /// <summary>
    /// The price is 1 Money. The first two rows lie on both sides of it; the others keep the money
    /// and add one condition that isn't met, such as "Money &gt; 1" with exactly 1.
    /// </summary>
    [Theory]
    [InlineData("", 1, true)]
    [InlineData("", 0, false)]
    [InlineData("condition_expression: \"Money > 1\"", 1, false)]
    [InlineData("unlocks_at_level: 5", 1, false)]
    public void Only_what_can_be_bought_now_is_for_sale(string condition, int money, bool isForSale) => OwnThread.Run(() =>
    {
        using var game = new EconomyGame(("upgrades", $$"""
            ---
            key: "Tested"
            construction: "upgrades"
            price: { Money: "1" }
            {{condition}}
            """));
        game["Money"] = money;
        Assert.Equal(isForSale, game.Upgrades.Get("Tested").IsForSale);
    });

    /// <summary>
    /// One Shard would pay for Endless, but Tested costs one as well, so two are needed. If Tested
    /// is at its cap of 1, or costs Money, it claims no Shards and one is enough.
    /// </summary>
    [Theory]
    [InlineData("Shards", 0, 1, false)]
    [InlineData("Shards", 0, 2, true)] // enough for both
    [InlineData("Shards", 1, 1, true)] // the other one is bought for now
    [InlineData("Money", 0, 1, true)]
    public void Nobody_is_led_to_what_has_no_end_until_there_is_enough_for_the_others_too(string other, int level, int shards, bool isForSale) => OwnThread.Run(() =>
    {
        using var game = new EconomyGame(("upgrades", $$"""
            ---
            key: "Endless"
            construction: "upgrades"
            comes_last: true
            price: { Shards: "1" }
            ---
            key: "Tested"
            construction: "upgrades"
            max_level: [1]
            price: { {{other}}: "1" }
            """));
        game["Shards"] = shards;
        game.Write(data => data.Upgrades.Get("Tested").Lvl.Value = level);
        Assert.Equal(isForSale, game.Upgrades.Get("Endless").IsForSale);
        Assert.True(game.Upgrades.Get("Endless") is { IsUnlocked: true, UpgradeAvailability.Type: UpgradeAvailabilityType.Available }); // he can buy it all the same
    });

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 1, 1.111)]
    [InlineData(3, 3.3, 1.339)]
    [InlineData(10, 14.5, 2.2)]
    [InlineData(12, 18.6, 3.472)]
    [InlineData(13, 21.7, 4.633)]
    [InlineData(15, 30.9, 7.015)]
    public void Curves_bend_at_the_eleventh_level(int level, double income, double price)
    {
        Assert.Equal(income, UpgradeCurves.Income(level).ToDoubleUnsafe(), 3);
        Assert.Equal(price, UpgradeCurves.Price(level).ToDoubleUnsafe(), 3);
        // The sum starts at level 1, so PriceSum(0) has to be 0, and Price(0) belongs to no sum.
        Assert.Equal(Enumerable.Range(1, level).Sum(i => UpgradeCurves.Price(i).ToDoubleUnsafe()), UpgradeCurves.PriceSum(level).ToDoubleUnsafe(), 6);
    }

    [Fact]
    public void Production_of_automatic_mines_pays_and_a_video_takes_no_money() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game["Money"] = 10;
        game.Wait(30);
        game.Upgrade("OreRate");
        Assert.Equal((1, 20, 9), (game.Upgrades.Get("OreRate").Lvl, game["Water"], game["Money"]));
        Assert.Equal(120, game.Mines.Get("OreMine").MinesRate);

        game.Write(data => data.Upgrades.Get("OreRate").Lvl.Value = 10);
        // Paid by video, the upgrade rises from 10 to 11, and Money stays at the 9 that the first
        // purchase left.
        game.Execute(new UpgradeCommand("OreRate", "", RVOfferUpgrade: true));
        Assert.Equal((11, 20, 9), (game.Upgrades.Get("OreRate").Lvl, game["Water"], game["Money"]));
    });

    [Fact]
    public void Videos_pay_for_levels_with_a_pause_between_them() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var upgrade = game.Upgrades.Get("Group_Attack");
        Assert.True(upgrade.ShouldShowRV);
        Assert.False(game.Upgrades.Get("HP").ShouldShowRV); // it has no condition

        // A video watched just now hides the offer for 60 seconds. Five watched videos hide it as
        // well, though the pause is over.
        game.Write(data => data.RVUpgradesLastUpdateTime.Value = game.Get<ITimeService>().Now);
        Assert.False(upgrade.ShouldShowRV);
        game.Wait(60);
        Assert.True(upgrade.ShouldShowRV);

        game.Write(data => data.RVUpgradesWatchedCounter.Value = 5);
        Assert.False(upgrade.ShouldShowRV);
    });

    [Fact]
    public void A_day_after_the_last_video_they_count_anew() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        for (var i = 0; i < 8; i++) game.Execute(new RVOfferUpgradesCommand(ByPass: false));
        Assert.Equal(6, Watched()); // one that was watched at the cap still counts
        game.Wait(23 * 60 * 60);
        game.Execute(new RVOfferUpgradesCommand(ByPass: true));
        Assert.Equal(6, Watched());

        // That makes 24 hours since the eight videos. The call after 23 hours must not have
        // started the day anew, and the one that clears the counter isn't counted itself, so 0 is
        // left.
        game.Wait(60 * 60);
        game.Execute(new RVOfferUpgradesCommand(ByPass: true));
        Assert.Equal(0, Watched());
        Assert.True(game.Upgrades.Get("Group_Attack").ShouldShowRV);

        int Watched() => game.Get<GameData>().RVUpgradesWatchedCounter.Value;
    });
}
