/*
 * Checks the tables of binges, subscriptions and purchases against each other and reports each
 * mismatch on a row, without stopping at the first.
 */
namespace Grellix.Domain;

/// <summary>What the pages of binges and plans rely on.</summary>
sealed class ScenesRule : TablesRule
{
    static readonly string[] plans = ["Week_Subscription", "Month_Subscription", "Year_Subscription"];

    protected override void Check(CheckedTables tables)
    {
        foreach (var binge in tables.Def.RVBinges.Items)
        {
            if (binge.milestoneAds.Count != binge.milestoneDrops.Count) tables.Report(binge, "milestone_drops", $"{binge.key}: There must be as many as milestones");
            // A milestone with an empty drop list is reported too, since it holds no currency.
            if (binge.milestoneDrops.Exists(static drops => !drops.Exists(static drop => drop is CurrencyDropDef)))
                tables.Report(binge, "milestone_drops", $"{binge.key}: Each milestone gives a currency, which its page shows");
        }

        foreach (var plan in tables.Def.Subscriptions.Items)
            if (!tables.Def.Purchases.TryGet(plan.key, out var purchase) || purchase.type != ProductType.Subscription)
                tables.Report(plan, "key", $"{plan.key}: No purchase of this key sells it as a subscription");
        // A missing plan has no row of its own, so the report goes to the first one. An empty
        // table skips this check.
        if (tables.Def.Subscriptions.Items is [var first, ..])
            foreach (var key in plans)
                if (!tables.Def.Subscriptions.TryGet(key, out _)) tables.Report(first, "key", $"The page of the plans also shows '{key}'");
    }
}
