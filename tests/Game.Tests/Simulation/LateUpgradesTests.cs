namespace Grellix.Game.Tests;

public class LateUpgradesTests
{
    /// <summary>What he earns in a minute on his third evening, on his fourth, two hours later, on the seventh after he has spent what the night brought, and on two evenings of the second week, with the levels that he has by then.</summary>
    [Theory]
    [InlineData(300_000, 12, 11, 8)]
    [InlineData(4_000_000, 18, 18, 16)]
    [InlineData(8_000_000, 32, 34, 23)]
    [InlineData(24_000_000, 38, 42, 27)]
    [InlineData(25_000_000, 37, 41, 24)]
    [InlineData(30_000_000, 40, 42, 26)]
    public void Something_is_always_a_few_minutes_away_and_nothing_more_than_half_an_hour(int income, int speed, int health, int pay) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1)
            .WithUpgrade("Catching_Speed", speed).WithUpgrade("HP", health).WithUpgrade("Coin_Pay", pay).Save());
        var upgrades = place.App.Get<UpgradesModel>();
        var minutes = new[] { "Catching_Speed", "HP", "Coin_Pay" }.Select(key => upgrades.Get(key).UpgradePrices[CurrencyKeys.Money].ToDoubleUnsafe() / income).ToList();
        Assert.InRange(minutes.Min(), 0.5, 10);
        Assert.InRange(minutes.Max(), 1, 30);
    });

    /// <summary>Each land's money buys something that he feels in all of them, also on his ninth evening.</summary>
    [Theory]
    [InlineData("Caviar_On_Top"), InlineData("Snow_On_Top"), InlineData("Glowdust_On_Top"), InlineData("Pearls_On_Top")]
    public void What_is_sold_for_ever_is_still_felt(string key) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().WithUpgrade("Coin_Pay", 27)
            .WithUpgrade("Caviar_On_Top", 9).WithUpgrade("Snow_On_Top", 3).WithUpgrade("Glowdust_On_Top", 12).WithUpgrade("Pearls_On_Top", 11).Save());
        Assert.InRange(place.App.Get<UpgradesModel>().Get(key).PlayerChange!.Value.Share.ToDoubleUnsafe(), 0.04, 0.25);
    });
}
