namespace Grellix.Game;

/// <summary>The order of the rows of a page that sells something. It is made as the page opens and stays until it closes, or the next tap would hit another row.</summary>
public sealed class RowOrder
{
    const int LongWait = 60;

    readonly List<string> keys = [];

    /// <summary>What can be paid now comes first, then what can be earned within an hour. What has ended is last. Rows that come later stand behind the others.</summary>
    public IEnumerable<UpgradeModel> Of(IEnumerable<UpgradeModel> upgrades, CurrenciesModel currencies)
    {
        return Of(upgrades.OrderBy(static upgrade => upgrade.OrderInMenu), static upgrade => upgrade.Key, upgrade => upgrade.UpgradeAvailability.Type switch
        {
            UpgradeAvailabilityType.Available when upgrade.IsUnlockedLevelBased => 0,
            UpgradeAvailabilityType.AtMaxLvl => 3,
            _ => upgrade.UpgradePrices.Any(IsFar) ? 2 : 1,
        });

        bool IsFar(KeyValuePair<string, BigDouble> price) => currencies.Get(price.Key) is var currency && price.Value > currency.Amount + currency.Gps * LongWait;
    }

    public IEnumerable<T> Of<T, TRank>(IEnumerable<T> rows, Func<T, string> keyOf, Func<T, TRank> rankOf)
    {
        var all = rows.ToList();
        using (Reactive.Untracked())
            foreach (var row in all.OrderBy(rankOf))
                if (!keys.Contains(keyOf(row))) keys.Add(keyOf(row));
        return all.OrderBy(row => keys.IndexOf(keyOf(row)));
    }
}
