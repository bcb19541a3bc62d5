namespace Grellix.Domain;

/// <summary>Only rolls of several slots make the next ones of a whole computer dearer.</summary>
sealed class ComputersRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var slots in tables.Def.ComputerItems.Items.GroupBy(static item => item.construction))
            if (slots.Key is { } key && slots.Count() == 1)
                tables.Report(slots.First(), "construction", $"{slots.First().key}: It is the only part of '{key}', so new ones would cost the same for ever");
    }
}
