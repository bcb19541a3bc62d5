/*
 * Walks the ranks in table order and reports those whose rewards don't rise, cost more than the
 * tasks pay, or hold anything but currencies. The last threshold and the sum of Laurels carry over
 * from rank to rank.
 */
namespace Grellix.Domain;

/// <summary>Ranks that nobody can reach.</summary>
sealed class AscendTiersRule : TablesRule
{
    const int RewardsOfRank = 3;

    protected override void Check(CheckedTables tables)
    {
        var (before, laurels) = (0, 0);
        foreach (var rank in tables.Def.AscendTiers.Items.GroupBy(static row => row.Tier))
        {
            var points = rank.Select(static row => row.PointsRequired).ToList();
            // The former rank's last threshold goes in front, so 30 followed by 30, 40, 50 fails
            // at the first pair.
            if (points.Count != RewardsOfRank || points.Prepend(before).Zip(points).Any(static pair => pair.First >= pair.Second))
                tables.Report(rank.First(), "points_required", $"Rank {rank.Key} doesn't have three rewards that rise");
            laurels += tables.Def.Ascends.Items.Where(task => task.Tier == rank.Key).Sum(static task => task.Reward);
            if (laurels < points[^1]) tables.Report(rank.Last(), "points_required", $"The tasks up to rank {rank.Key} pay only {laurels} Laurels");
            foreach (var row in rank)
                if (row.drops.Exists(static drop => drop is not CurrencyDropDef)) tables.Report(row, "drops", $"{row.Key}: Only currencies can be shown in the chest of a rank");
            before = points[^1];
        }
    }
}
