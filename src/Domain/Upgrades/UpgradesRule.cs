/*
 * Checks the upgrade tables and reports each entry that breaks a rule, without changing any. Check
 * goes through all upgrades, then compares the basic ones with each other, then looks at the medal
 * shops. CheckCaps holds the arithmetic that ties an upgrade's list of caps to the levels of its
 * construction.
 */
namespace Grellix.Domain;

/// <summary>Upgrades that would stop their construction for ever, or that others can't read.</summary>
sealed class UpgradesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Upgrades.Items)
        {
            CheckCaps(tables, def);
            if (def.hasPercentOutput && def.GetPrimaryBoost().IsPercentBoost)
                tables.Report(def, "has_percent_output", $"{def.key}.has_percent_output: Its value counts in percent already, so a hundred times as much would be promised");
        }

        var basic = tables.Def.Upgrades.Items.FindAll(def => UpgradeModel.IsBasicKey(def.key));
        // The first basic upgrade is the measure for rv_cap; with none the loop doesn't run, so
        // basic[0] is never read from an empty list.
        foreach (var def in basic)
        {
            if (!def.price.ContainsKey(CurrencyKeys.Money)) tables.Report(def, "price", $"{def.key}.price: Formulas read what it costs in '{CurrencyKeys.Money}'");
            if (def.rvCap != basic[0].rvCap) tables.Report(def, "rv_cap", $"{def.key}.rv_cap: One number holds for all basic upgrades, and {basic[0].key} has {basic[0].rvCap}");
        }

        foreach (var shop in tables.Def.MedalUpgrades.Items)
            if (shop.key != shop.upgradesSubCategory || shop.price.Count != 1 || !shop.price.ContainsKey(shop.key))
                tables.Report(shop, null, $"{shop.key}: A medal shop, its sub-category and the one currency that it takes have the same key");
    }

    // Past its last cap an upgrade has no end, and the construction waits for all levels up to the cap. A single cap never ends.
    static void CheckCaps(CheckedTables tables, UpgradeDef def)
    {
        if (def.ignoreForConstructionUpgrade || def.price.ContainsKey(CurrencyKeys.HardCurrency) || def.maxLvl.Count == 1) return;
        // An unknown construction is passed over here without a report.
        if (!tables.Def.Constructions.TryGet(def.construction, out var construction) || construction.ignoreUpgradesOnUpgrade) return;
        // With maxLvl 10, initialLvl 1 and requiredConstructionLevel 3 this gives 10 - 1 - 3 + 2 =
        // 8, so 7 caps are reported and 8 pass.
        var needed = construction.maxLvl - construction.initialLvl - def.requiredConstructionLevel + 2;
        if (def.maxLvl.Count < needed)
            tables.Report(def, "max_level", $"{def.key}.max_level: {construction.key} needs {needed} caps, or it could never be levelled up again");
    }
}
