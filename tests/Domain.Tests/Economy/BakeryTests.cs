namespace Grellix.Domain.Tests;

public class BakeryTests
{
    /// <summary>Each batch takes the oven's levels with it. They have to pay for themselves by then, or it is best to buy none and make Cookies as soon as there are enough Crumbs. But nobody shall have all that Cookies buy after one evening.</summary>
    [Fact]
    public void Whoever_buys_the_oven_bakes_more_Cookies() => OwnThread.Run(static () => Assert.InRange(Bake(true) / Bake(false), 1.5, 4));

    /// <summary>The Cookies of half an hour.</summary>
    static double Bake(bool buysOven)
    {
        const int Minutes = 30;
        using var game = new GuidedGame();
        game.Build("bakery", 1);
        var (bakery, oven, crumbs) = (game.Get<ConstructionsModel>().Get("bakery"), game.Get<UpgradesModel>().Get("Bakery_Oven"), game.Get<CurrenciesModel>().Get("CaveCookieBase"));
        var cookies = BigDouble.Zero;
        for (var minute = 1; minute <= Minutes; minute++)
        {
            Clock.UtcNow = Clock.UtcNow.AddMinutes(1);
            Frame.Turn(0);
            game.Execute(new CollectAutomaticMinesCommand(crumbs.Key));
            while (buysOven && oven.UpgradeAvailability.Type == UpgradeAvailabilityType.Available && crumbs.IsEnough(oven.UpgradePrices[crumbs.Key])) game.Execute(new UpgradeCommand(oven.Key, bakery.Key, false));
            if (!bakery.CanUsePrestige || (buysOven && minute < Minutes)) continue;
            cookies += bakery.PrestigeRewardAmount;
            game.Execute(new UsePrestigeConstructionCommand(bakery.Key));
        }

        return cookies.ToDoubleUnsafe();
    }
}
