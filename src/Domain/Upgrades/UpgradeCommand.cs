namespace Grellix.Domain;

/// <summary>Buys a level of an upgrade.</summary>
/// <param name="UpgradeKey">Without one nothing happens.</param>
/// <param name="ConstructionKey">Reported as the shop.</param>
/// <param name="RVOfferUpgrade">A rewarded video has paid for it, whatever the price and the cap.</param>
public readonly record struct UpgradeCommand(string UpgradeKey, string ConstructionKey, bool RVOfferUpgrade) : ICommand;

/// <summary>Gives a level of an upgrade, whatever its cap.</summary>
public readonly record struct FreeUpgradeCommand(string UpgradeKey) : ICommand;

public sealed class UpgradeCommandHandler(UpgradesModel upgrades, CurrenciesModel currencies, MinesModel mines, IAnalytics analytics, IAdvertising advertising) : ICommandHandler<UpgradeCommand>
{
    public void Execute(CommandContext context, UpgradeCommand command)
    {
        if (string.IsNullOrEmpty(command.UpgradeKey)) return;
        var upgrade = upgrades.Get(command.UpgradeKey);
        if (!command.RVOfferUpgrade && upgrade.UpgradeAvailability.Type != UpgradeAvailabilityType.Available)
        {
            Log.Error("Upgrade not available!");
            return;
        }

        var prices = upgrade.UpgradePrices;
        foreach (var currency in prices.Keys) context.Execute(new CollectAutomaticMinesCommand(currency));
        if (!command.RVOfferUpgrade)
        {
            if (!currencies.CanPay(prices))
            {
                Log.Error("Not enough currency!");
                return;
            }

            context.Execute(new SpendCurrenciesCommand(prices, command.ConstructionKey, "Upgrade", upgrade.Key));
        }

        upgrade.GainLevel(mines, analytics, advertising);
        upgrade.Data.TimeAtUpgrade.Value = Clock.UtcNow;
    }
}

public sealed class FreeUpgradeCommandHandler(UpgradesModel upgrades, MinesModel mines, IAnalytics analytics, IAdvertising advertising) : ICommandHandler<FreeUpgradeCommand>
{
    public void Execute(CommandContext context, FreeUpgradeCommand command)
    {
        upgrades.Get(command.UpgradeKey).GainLevel(mines, analytics, advertising);
        context.RequestUserDataSave();
    }
}

static class UpgradeLevels
{
    /// <summary>Raises the level and reports what it gave before and gives now.</summary>
    public static void GainLevel(this UpgradeModel upgrade, MinesModel mines, IAnalytics analytics, IAdvertising advertising)
    {
        if (upgrade.Def.mineUpgrade is not null) mines.SettleRates();
        var before = upgrade.CurrentBoostValue.ToDoubleUnsafe();
        upgrade.Data.Lvl.Value += 1;
        analytics.Send(new UpgradeAnalyticsEvent(
            upgrade.Key, upgrade.Lvl, before, upgrade.CurrentBoostValue.ToDoubleUnsafe(), RvAvailable: advertising.IsRewardedAvailable ? 1 : 0));
    }
}
