/*
 * Reports formulas of upgrades with a card that read a name a card can't supply. The names allowed
 * are the shared ones and "n", which CardModel registers as the level.
 */
namespace Grellix.Domain;

/// <summary>A card shows what its upgrade gives, and knows only the level for that.</summary>
sealed class CardsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var readable = SharedFormulaNames.Of(tables).Append("n").ToHashSet();
        // An unknown upgrade key puts null into the set; the type test in the loop keeps it from
        // matching.
        var upgrades = tables.Def.Cards.Items.Select(card => tables.Def.Upgrades.TryGet(card.upgradeKey, out var upgrade) ? upgrade : null).ToHashSet();
        foreach (var column in tables.Columns)
        {
            if (column.Row is not UpgradeDef upgrade || !upgrades.Contains(upgrade)) continue;
            foreach (var name in FormulasRule.NamesIn(column))
                if (!readable.Contains(name) && FormulasRule.IsReadable(name, column, readable))
                    tables.Report(column, $"A formula can't read '{name}' here: the upgrade has a card");
        }
    }
}
