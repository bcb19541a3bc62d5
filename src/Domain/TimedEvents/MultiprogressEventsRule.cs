/*
 * Checks the stage and spawn tables and reports rows that the event models couldn't work with,
 * sending both drop lists of a stage through the local CheckPay.
 */
namespace Grellix.Domain;

/// <summary>Stages can be reached and pay what can be fixed, and each ring of an event has all that belongs to it.</summary>
sealed class MultiprogressEventsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var stage in tables.Def.MultiprogressEventProgress.Items)
        {
            // With 0 and no lower stage, the model's progress divides by 0: an amount of 0 then
            // gives NaN, which is never >= 1.
            if (stage.progress <= 0) tables.Report(stage, "progress", $"{stage.key}.progress: One has to gather something for it, so it is above 0");
            CheckPay(stage, "free_drops", stage.freeDrops);
            CheckPay(stage, "premium_drops", stage.premiumDrops);
        }

        foreach (var spawn in tables.Def.MultiprogressEventSpawns.Items)
        {
            var count = spawn.spawnPoints.Count;
            // CreatePoint reads all three lists at the ring's index, so with 3 rings and 2 entries
            // index 2 would throw.
            if (spawn.maximumEventUnitsConcurrent.Count != count || spawn.currencyCount.Count != count || spawn.spawnCondition.Count != count)
                tables.Report(spawn, "spawn_points", $"{spawn.key}.spawn_points: There are {count} rings, so each list beside them has {count} entries, too");
        }

        void CheckPay(MultiprogressEventProgressDef stage, string column, List<DropDef> drops)
        {
            // GetPendingDrops rebuilds upgrades with levels = 1, so a drop of 3 levels is
            // reported. An empty list passes.
            foreach (var drop in drops)
                if (drop is not (CurrencyDropDef or UpgradeDropDef { levels: 1 }))
                    tables.Report(drop, null, $"{stage.key}.{column}: A stage pays only currencies and single levels of upgrades, and this would be claimed as nothing");
        }
    }
}
