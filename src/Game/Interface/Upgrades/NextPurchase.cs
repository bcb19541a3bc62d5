namespace Grellix.Game;

/// <summary>Says which upgrade to buy next.</summary>
public sealed class NextPurchase(UpgradesModel upgrades, Gains gains, GuidanceModel guidance, CurrenciesModel currencies)
{
    /// <summary>His goal also while a reward waits for a tap.</summary>
    NextStep? Goal => guidance.Own is { IsClaim: true } ? guidance.AfterReward : guidance.Own;

    /// <summary>Of all that he can pay at a building: his goal, else what leaves him the price of that, and brings him the most. None: he had better save up.</summary>
    public string? FindAt(string building)
    {
        var payable = upgrades.GetUpgradesByConstruction(building).FindAll(static row => row is { IsForSale: true, IsHardUpgrade: false, CanShow: true, UpgradePrices.Count: > 0 });
        return (payable.Find(row => IsGoal(row.Key)) ?? gains.FindBest(payable.FindAll(row => Gains.HelpsToEarn(row) && !row.UpgradePrices.Any(TakesFromGoal))))?.Key;
    }

    /// <summary>The line at the top asks for it.</summary>
    public bool IsGoal(string upgrade) => Goal?.About == upgrade;

    /// <summary>What the line at the top asks for costs so much of it.</summary>
    public BigDouble PriceOfGoal(string currency) => Goal is not { } goal ? BigDouble.Zero
        : goal.Prices?.TryGetValue(currency, out var price) == true ? price
        : goal.Currency == currency ? goal.Target : BigDouble.Zero;

    bool TakesFromGoal(KeyValuePair<string, BigDouble> price) => PriceOfGoal(price.Key) is var goal && goal > BigDouble.Zero && price.Value + goal > currencies.Get(price.Key).Amount;
}
