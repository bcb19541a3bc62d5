/*
 * Checks the perk tables against what the draw and LevelUpPerkSelectionModel expect of them, and
 * reports each breach at a row. Check goes through perks, slot rows and weight rows one by one,
 * and then asks whether the tables suffice together. It changes nothing; it asks
 * LevelUpPerkDrawService for weights.
 */
namespace Grellix.Domain;

/// <summary>A choice of perks needs something to draw, and a way to take it without paying.</summary>
sealed class PerksRule : TablesRule
{
    static readonly string[] payments = [LevelUpPerkSelectionModel.PaymentFree, LevelUpPerkSelectionModel.PaymentRv, LevelUpPerkSelectionModel.PaymentCrystal];

    protected override void Check(CheckedTables tables)
    {
        foreach (var perk in tables.Def.LevelUpPerks.Items) CheckPerk(tables, perk);
        foreach (var slots in tables.Def.LevelUpPerkSlotConfigs.Items) CheckSlots(tables, slots);
        foreach (var weights in tables.Def.LevelUpPerkRarityWeights.Items) CheckWeights(tables, weights);
        // Without perks there is nothing to draw, so the tables below may be missing. Otherwise
        // the first perk merely serves as the row to which their absence is reported.
        if (tables.Def.LevelUpPerks.Items.FirstOrDefault() is not { } any) return;

        foreach (var key in (string[])[LevelUpPerkRarityWeightsDef.DefaultKey, LevelUpPerkRarityWeightsDef.ReshuffleKey])
            if (LevelUpPerkDrawService.ResolveRarityWeights(tables.Def.LevelUpPerkRarityWeights.Items, 0, key) is null)
                tables.Report(any, null, $"Perks can't be drawn: there are no weights '{key}' for the first level");
        if (!tables.Def.LevelUpPerkSettings.TryGet("default", out _)) tables.Report(any, null, "Perks have no prices: there are no settings 'default'");
        // The selection model takes the highest row whose level isn't above the level index, which
        // counts from 0. With rows for 3 and 6 only, the indexes 0 to 2 would find none, and all
        // slots would be free.
        if (!tables.Def.LevelUpPerkSlotConfigs.Items.Exists(static slots => slots.level == 0)) tables.Report(any, null, "No table says how the perks of the first level are paid");
    }

    static void CheckPerk(CheckedTables tables, PerkDef perk)
    {
        if (!LevelUpPerkRarityNames.IsKnown(perk.rarity)) tables.Report(perk, "rarity", $"{perk.key}.rarity: It is one of {string.Join(", ", LevelUpPerkRarityNames.All)}");
        if (perk.drops.Exists(static drop => drop is CurrencyDropDef { min: not null } or ExpDropDef { min: not null }))
            tables.Report(perk, "drops", $"{perk.key}.drops: The card would promise another amount of a range than the player gets");
    }

    static void CheckSlots(CheckedTables tables, LevelUpPerkSlotConfigDef slots)
    {
        string[] all = [slots.slot0, slots.slot1, slots.slot2];
        if (!all.Contains(LevelUpPerkSelectionModel.PaymentFree)) tables.Report(slots, null, $"{slots.key}: Who can't pay could never choose; one slot must be free");
        // The claim-all payment joins only here, so "free" there doesn't replace a free slot.
        // Empty passes, as it means that all can't be taken together. Except also drops repeats: a
        // wrong word in two slots is reported once.
        foreach (var payment in all.Append(slots.claimAll).Where(static payment => payment.Length > 0).Except(payments))
            tables.Report(slots, null, $"{slots.key}: '{payment}' is no way to pay; there are {string.Join(", ", payments)}");
    }

    static void CheckWeights(CheckedTables tables, LevelUpPerkRarityWeightsDef weights)
    {
        foreach (var rarity in LevelUpPerkSlotRarityWeightsDef.RaritiesInOrder)
            if (Enumerable.Range(0, LevelUpPerkDrawService.SlotCount).Any(slot => LevelUpPerkDrawService.GetSlotWeights(weights, slot).GetWeight(rarity) > 0)
                && !tables.Def.LevelUpPerks.Items.Exists(perk => perk.weight > 0 && LevelUpPerkRarityNames.Normalize(perk.rarity) == rarity.ToString()))
                tables.Report(weights, null, $"{weights.key}: There is no perk of the rarity {rarity}");
    }
}
