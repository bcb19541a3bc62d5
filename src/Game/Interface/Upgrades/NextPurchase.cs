namespace Grellix.Game;

/// <summary>Says which upgrade to buy next.</summary>
public sealed class NextPurchase(UpgradesModel upgrades, Gains gains, GuidanceModel guidance, CurrenciesModel currencies)
{
    /// <summary>Of all that a building sells: what the line at the top asks for, else what he can pay without losing more than a minute for that, and gets the most from. None: he had better save up.</summary>
    public string? FindAt(string building)
    {
        var rows = upgrades.GetUpgradesByConstruction(building).FindAll(static row => row is { HideInConstruction: false, IsHardUpgrade: false, LevelingUnitKey: null or "", IsUnlocked: true, IsUnlockedLevelBased: true, CanShow: true, UpgradePrices.Count: > 0 }
            && row.UpgradeAvailability.Type is UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency);
        return guidance.Own?.About is { } wanted && rows.Exists(row => row.Key == wanted) ? wanted
            : gains.FindBest(rows.FindAll(row => row.IsForSale && Gains.HelpsToEarn(row) && !row.UpgradePrices.Any(TakesFromGoal)))?.Key;
    }

    /// <summary>What the line at the top asks for costs so much of it.</summary>
    public BigDouble PriceOfGoal(string currency) => guidance.Own is not { } goal ? BigDouble.Zero
        : goal.Prices?.TryGetValue(currency, out var price) == true ? price
        : goal.Currency == currency ? goal.Target : BigDouble.Zero;

    /// <summary>He would have to earn for more than a minute what is then missing.</summary>
    bool TakesFromGoal(KeyValuePair<string, BigDouble> price)
    {
        var (goal, currency) = (PriceOfGoal(price.Key), currencies.Get(price.Key));
        return goal > BigDouble.Zero && BigDouble.Min(price.Value, price.Value + goal - currency.Amount) > currency.EarnedLately;
    }
}
