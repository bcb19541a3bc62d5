namespace Grellix.Domain;

/// <summary>Prizes stay in proportion: no tap is worth more than three minutes of play, and who gets to the end of a row finds the best there.</summary>
sealed class PrizesRule : TablesRule
{
    /// <summary>Gems that the shop asks for a minute's income.</summary>
    const int GemsOfMinute = 10;

    const int MostMinutes = 3;

    protected override void Check(CheckedTables tables)
    {
        foreach (var column in tables.Columns)
            if (column.Record is CurrencyDropDef drop && column.Definition.Name == "gps_coefficient" && drop.gpsCoefficient > MostMinutes)
                tables.Report(column, $"Nothing that one taps pays more than {MostMinutes} minutes' income");

        foreach (var chest in tables.Def.Chests.Items)
            if (chest.drops?.Exists(drop => MinutesIn(drop) * chest.maxStack > MostMinutes) == true)
                tables.Report(chest, "max_stack", $"{chest.key}.max_stack: All that waits is taken with one tap, and pays no more than {MostMinutes} minutes' income");

        foreach (var row in tables.Def.TimedEventRewards.Items.GroupBy(static prize => prize.group))
        {
            var prizes = row.OrderBy(static prize => prize.progress).ToList();
            CheckLast(prizes[^1], prizes[^1].key, "drops", [.. prizes.Select(static prize => prize.drops)]);
        }

        foreach (var sky in tables.Def.MinigameEvents.Items) CheckLast(sky, sky.key, "milestone_rewards", [.. sky.milestoneRewards.Select(static prize => new List<DropDef> { prize })]);

        void CheckLast(object record, string key, string column, List<List<DropDef>> prizes)
        {
            if (prizes.Count > 0 && prizes.Exists(prize => WorthOf(prize) > WorthOf(prizes[^1]))) tables.Report(record, column, $"{key}.{column}: The last prize of a row is worth most");
        }
    }

    static BigDouble MinutesIn(DropDef drop) => drop switch
    {
        CurrencyDropDef part => part.gpsCoefficient ?? 0,
        LootboxDropDef box => box.drops.Aggregate(BigDouble.Zero, static (sum, part) => sum + MinutesIn(part)),
        _ => 0,
    };

    /// <summary>In Gems. What is no currency can't be compared, and counts nothing.</summary>
    static BigDouble WorthOf(List<DropDef> prize) => prize.OfType<CurrencyDropDef>().Aggregate(BigDouble.Zero, static (sum, part) =>
        sum + (part.gpsCoefficient ?? 0) * GemsOfMinute + (part.currency == CurrencyKeys.HardCurrency ? part.amount ?? 0 : 0));
}
