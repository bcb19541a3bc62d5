namespace Grellix.Domain;

/// <summary>Whoever buys a first level gets something for it at once, and sees it in the numbers beside its price. A page with more to buy isn't enough, nor is what only helpers have of a building.</summary>
sealed class FirstLevelsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var players = tables.Def.Heroes.Items.Where(static hero => hero.group == CoreConstants.Heroes.PLAYERS).Select(static hero => hero.key).ToHashSet();
        var ofHelpers = tables.Def.Constructions.Items.SelectMany(static building => building.heroUpgrades).Where(pair => !players.Contains(pair.Key)).Select(static pair => pair.Value).ToHashSet<object>();
        var useful = tables.Columns.Where(column => column.Value is BigDoubleBoostDef { Formula: { } formula } && !ofHelpers.Contains(column.Record) && Changes(formula, column.Row is ConstructionDef building ? building.initialLvl : 0))
            .Select(static column => column.Row).ToHashSet();

        foreach (var upgrade in tables.Def.Upgrades.Items)
            if (upgrade is { initialLvl: 0, price.Count: > 0, drops.Count: 0 } && !useful.Contains(upgrade)) tables.Report(upgrade, "price", $"{upgrade.key}.price: Its first level changes nothing");

        var works = tables.Def.Mines.Items.Select(static mine => mine.constructionKey).Concat(tables.Def.UnitFarms.Items.Select(static farm => farm.constructionKey))
            .Concat(tables.Def.Campfires.Items.Where(useful.Contains).Select(static fire => fire.key)).ToHashSet();
        foreach (var building in tables.Def.Constructions.Items)
            if (building.initialLvl < building.maxLvl && building is { spawnUnitZoneKey: null, prestigeCurrency: null, dropRewards.Count: 0, upgradePrice.Count: > 0 } && !works.Contains(building.key) && !useful.Contains(building))
                tables.Report(building, "upgrade_cost", $"{building.key}.upgrade_cost: Its first level changes nothing");

        // What doesn't go by the level holds before the purchase, too.
        static bool Changes(FormulaBigDouble formula, int level)
        {
            try
            {
                return BigString.ToString(formula.Calc(ContextOf(level + 1)) - formula.Calc(ContextOf(level))) != "0";
            }
            catch (ExpressionException)
            {
                return true; // another rule reports what can't be parsed
            }
        }
    }

    static FormulaContext<BigDouble> ContextOf(int level)
    {
        var context = new FormulaContext<BigDouble>(null, static _ => static () => 1);
        context.RegisterVariable("n", () => level);
        return context;
    }
}
