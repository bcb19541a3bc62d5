/*
 * Walks the buildings and upgrades through their levels and compares each price with the last one
 * in the same currency. Look does the walking: it sets a level, reads the prices, and collects the
 * jumps, which are reported together at the end.
 */
namespace Grellix.Game.Tests;

public class PriceStepsTests
{
    /// <summary>Else he takes the next level for a mistake, or for the end. What is free or nearly so at first may cost anything then.</summary>
    [Fact]
    public void No_price_is_more_than_about_three_times_the_last_one() => WholeGame.Play([static game =>
    {
        var (jumps, seen) = (new List<string>(), 0);
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            foreach (var building in game.Get<ConstructionsModel>().AllValues)
                Look(building.Key, building.Def.initialLvl, building.Def.maxLvl, level => building.Data.Lvl.Value = level, () => game.Get<UpgradeConstructionsModel>().Get(building.Key).UpgradePrices);
            foreach (var upgrade in game.Get<UpgradesModel>().AllValues)
                Look(upgrade.Key, 0, Math.Min(upgrade.TierMaxLvl, 40), level => upgrade.Data.Lvl.Value = level, () => upgrade.UpgradePrices);
        }

        // Without this, a walk that found no prices would pass, as it finds no jumps either.
        Assert.True(seen > 300, $"{seen} prices");
        Assert.True(jumps.Count == 0, string.Join('\n', jumps));

        void Look(string key, int first, int most, Action<int> reach, Func<IReadOnlyDictionary<string, BigDouble>> prices)
        {
            var before = new Dictionary<string, BigDouble>();
            for (var level = first; level < most; level++)
            {
                reach(level);
                foreach (var (currency, price) in prices())
                {
                    // After a price of 10, 33 passes and 34 is a jump. After 1 or less nothing
                    // counts.
                    if (before.TryGetValue(currency, out var last) && last > 1 && price > 3.35 * last) jumps.Add($"{key} {level + 1}: {price} {currency} after {last}");
                    before[currency] = price;
                    seen++;
                }
            }

            // Back to the first level, before the next one is walked.
            reach(first);
        }
    }], content: "");
}
