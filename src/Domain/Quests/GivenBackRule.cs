/*
 * Checks the tables for quests and buildings whose currency rewards are too high for what they
 * cost. Check runs through both, and hands each row to a local check together with a function that
 * tells its cost in a currency. For a quest that is the sum over its goals, for a building the
 * price of the one level that the reward belongs to.
 */
namespace Grellix.Domain;

/// <summary>What was paid is gone, or prices wouldn't matter. So quests and new buildings give back a third of it at most, whatever the player earns, and thank with Gems, cards or costumes.</summary>
sealed class GivenBackRule : TablesRule
{
    const int Part = 3;

    protected override void Check(CheckedTables tables)
    {
        var def = tables.Def;
        foreach (var quest in def.Quests.Items) Check(quest, quest.key, quest.dropRewards, currency => CostOf(quest, currency));
        // The first reward belongs to the first level above the initial one: from initial level 1,
        // index 0 means level 2, whose price is the first in the list.
        foreach (var building in def.Constructions.Items)
            for (var i = 0; i < building.dropRewards.Count; i++)
                if (building.initialLvl + i + 1 is var level) Check(building, building.key, [building.dropRewards[i]], currency => PriceOf(building, level, currency));

        void Check(object row, string key, List<DropDef> rewards, Func<string, BigDouble> costIn)
        {
            foreach (var reward in rewards.OfType<CurrencyDropDef>())
                if (costIn(reward.currency) is var cost && cost > BigDouble.Zero && (reward.gpsCoefficient is not null || (reward.amount ?? 0) * Part > cost))
                    tables.Report(row, "drop_rewards", $"{key}: It costs {cost} {reward.currency}, so it gives back a third of that at most, and no more to who earns more");
        }

        // Of several levels of a building only the last one counts: others may have been asked for before.
        BigDouble CostOf(QuestDef quest, string currency)
        {
            var sum = BigDouble.Zero;
            foreach (var (key, level) in quest.constructionGoal)
                if (def.Constructions.TryGet(key, out var building)) sum += PriceOf(building, level, currency);
            foreach (var (biom, size) in quest.biomGoal)
                foreach (var building in def.Constructions.Items.Where(building => building.biomKey == biom && building.biomUpgrade is not null))
                    sum += PriceOf(building, Enumerable.Range(building.initialLvl, building.maxLvl - building.initialLvl).FirstOrDefault(level => building.SizeAt(level) >= size, building.maxLvl), currency);
            foreach (var (category, levels) in quest.upgradeCategoryGoal)
                foreach (var price in def.Upgrades.Items.Where(upgrade => $"{upgrade.subCategory}/".StartsWith($"{category}/", StringComparison.Ordinal)).SelectMany(upgrade => PricesOf(upgrade, levels, currency)).Order().Take(levels))
                    sum += price;
            return sum;
        }
    }

    /// <summary>
    /// The price of this single step, not of all up to it; 0 at the initial level or in a currency
    /// that isn't asked.
    /// </summary>
    static BigDouble PriceOf(ConstructionDef building, int level, string currency) =>
        level > building.initialLvl && building.upgradePrice.TryGetValue(currency, out var prices) ? prices[level - building.initialLvl - 1] : BigDouble.Zero;

    static IEnumerable<BigDouble> PricesOf(UpgradeDef upgrade, int levels, string currency)
    {
        if (!upgrade.price.TryGetValue(currency, out var price)) yield break;
        var level = 0;
        var context = new FormulaContext<BigDouble>(null, static _ => static () => BigDouble.Zero);
        // The formula reads the level when it is calculated, so one context serves all steps: for
        // 3 levels n is 0, 1 and 2.
        context.RegisterVariable("n", () => level);
        for (; level < levels; level++) yield return price.Calc(context);
    }
}
