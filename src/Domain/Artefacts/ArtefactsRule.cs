namespace Grellix.Domain;

/// <summary>What the forge shows is true, and it always has something to make.</summary>
sealed class ArtefactsRule : TablesRule
{
    /// <summary>Two can be drawn, and the one that is worn is left out.</summary>
    const int LeastModifiers = 3;

    protected override void Check(CheckedTables tables)
    {
        var def = tables.Def;
        foreach (var plan in def.ArtefactPlans.Items)
            foreach (var key in plan.materials.Keys)
                if (!def.UnitFarms.Items.Exists(farm => farm.targetCurrencyKey == key))
                    tables.Report(plan, "material", $"{plan.key}.material: No farm has '{key}' as target_currency_key, so it stays locked");

        var power = def.ArtefactPlans.Items is { Count: > 0 } plans ? plans.Min(static plan => plan.basePower)! : BigDouble.Zero;
        foreach (var artefact in def.Artefacts.Items)
        {
            if (artefact.rarities.Sum(static entry => entry.weight) != 100) tables.Report(artefact, "rarities", $"{artefact.key}.rarities: Its weights are shown as percent, so they add up to 100");
            if (artefact.rarities.Exists(entry => def.Modifiers.Items.Count(modifier => modifier.CanBeDrawn(power, entry.rarity)) < LeastModifiers))
                tables.Report(artefact, "rarities", $"{artefact.key}.rarities: For each at least {LeastModifiers} modifiers must be possible at the lowest power");
        }
    }
}
