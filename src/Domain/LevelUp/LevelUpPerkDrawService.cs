using System.Collections.Immutable;

namespace Grellix.Domain;

/// <summary>The perks of one offer.</summary>
/// <param name="Slot0PerkKey">The first perk. The others are at least as rare.</param>
/// <param name="Slot0AllowedDuplicate">Nothing else was left, so that it may be offered twice.</param>
public readonly record struct LevelUpPerkDrawResult(
    string Slot0PerkKey, string Slot1PerkKey, string Slot2PerkKey, bool Slot0AllowedDuplicate, bool Slot1AllowedDuplicate, bool Slot2AllowedDuplicate)
{
    public bool HadAnyDuplicateFallback => Slot0AllowedDuplicate || Slot1AllowedDuplicate || Slot2AllowedDuplicate;
}

/// <summary>Draws the perks among which the player chooses: first how rare each is, then which one it is.</summary>
public static class LevelUpPerkDrawService
{
    public const int SlotCount = 3;

    /// <param name="levelIndex">The level that was reached, from 0.</param>
    /// <param name="perks">All perks.</param>
    /// <param name="rarityWeightDefs">All weights.</param>
    /// <param name="formulaContext">The variables of the perks' conditions.</param>
    /// <param name="weightsKey">Which weights count.</param>
    /// <param name="excludedPerkKeys">Perks that are drawn only if nothing else is left.</param>
    /// <param name="lifetimeLimitFilter">A further condition.</param>
    /// <param name="leastRarities">For each slot: its perk is at least as rare, if there is any.</param>
    /// <param name="strengthen">Which card is offered for the one that was drawn.</param>
    /// <returns>Nothing if the tables give no choice.</returns>
    public static LevelUpPerkDrawResult? Draw(
        int levelIndex, IEnumerable<PerkDef> perks, IEnumerable<LevelUpPerkRarityWeightsDef> rarityWeightDefs, FormulaContext<BigDouble> formulaContext,
        string weightsKey, IEnumerable<string>? excludedPerkKeys = null, Predicate<PerkDef>? lifetimeLimitFilter = null,
        IReadOnlyList<LevelUpPerkRarity>? leastRarities = null, Func<PerkDef, PerkDef>? strengthen = null)
    {
        var eligible = perks.Where(perk => LevelUpPerkRarityNames.IsKnown(perk.rarity) && IsEligible(perk, formulaContext, lifetimeLimitFilter)).ToList();
        if (eligible.Count == 0 || ResolveRarityWeights(rarityWeightDefs, levelIndex, weightsKey) is not { } weights) return null;

        var drawn = new (string Key, bool IsDuplicate)[SlotCount];
        var excluded = new HashSet<string>(excludedPerkKeys ?? []);
        foreach (var perk in eligible.FindAll(perk => excluded.Contains(perk.key))) Exclude(perk);
        var floor = LevelUpPerkRarity.Common;
        for (var slot = 0; slot < SlotCount; slot++)
        {
            if (leastRarities?[slot] is { } least && least > floor) floor = least;
            floor = RollRarity(GetSlotWeights(weights, slot), floor);
            var (perk, isDuplicate) = PickPerk(eligible, floor, excluded);
            drawn[slot] = (strengthen?.Invoke(perk).key ?? perk.key, isDuplicate);
            Exclude(perk);
        }

        return new(drawn[0].Key, drawn[1].Key, drawn[2].Key, drawn[0].IsDuplicate, drawn[1].IsDuplicate, drawn[2].IsDuplicate);

        void Exclude(PerkDef perk) => excluded.UnionWith(eligible.Where(other => IsSameCard(perk, other)).Select(static other => other.key));
    }

    /// <summary>They give the same, one of them more of it.</summary>
    public static bool IsSameCard(PerkDef one, PerkDef other) =>
        one.key == other.key || (one.localizeTitleKey is { } title && title == other.localizeTitleKey && one.location == other.location);

    /// <summary>The row of the highest level that was reached.</summary>
    public static LevelUpPerkRarityWeightsDef? ResolveRarityWeights(IEnumerable<LevelUpPerkRarityWeightsDef> defs, int levelIndex, string weightsKey) =>
        defs.Where(def => def.level <= levelIndex && def.key.Equals(weightsKey, StringComparison.OrdinalIgnoreCase)).MaxBy(static def => def.level);

    public static LevelUpPerkSlotRarityWeightsDef GetSlotWeights(LevelUpPerkRarityWeightsDef def, int slot) => slot switch
    {
        0 => def.slot0,
        1 => def.slot1,
        2 => def.slot2,
        _ => throw new ArgumentOutOfRangeException(nameof(slot)),
    };

    /// <summary>Nothing rarer than the slot's weights allow, and nothing more common than the slot before.</summary>
    public static LevelUpPerkRarity RollRarity(LevelUpPerkSlotRarityWeightsDef weights, LevelUpPerkRarity minRarity)
    {
        var rarities = LevelUpPerkSlotRarityWeightsDef.RaritiesInOrder.Where(rarity => rarity >= minRarity).ToList();
        return rarities.Sum(weights.GetWeight) > 0 ? PickWeighted(rarities, weights.GetWeight) : minRarity;
    }

    public static bool IsEligible(PerkDef perk, FormulaContext<BigDouble> formulaContext, Predicate<PerkDef>? lifetimeLimitFilter) =>
        perk.weight >= 1 && perk.condition?.Calc(formulaContext) != false && lifetimeLimitFilter?.Invoke(perk) != false;

    /// <summary>If there is no perk of this rarity at all, one of the next lower that has any serves, or else of the next higher.</summary>
    static (PerkDef Perk, bool IsDuplicate) PickPerk(List<PerkDef> eligible, LevelUpPerkRarity rarity, HashSet<string> excluded)
    {
        var pool = eligible.GroupBy(static perk => Enum.Parse<LevelUpPerkRarity>(perk.rarity!, ignoreCase: true))
            .MinBy(group => (group.Key > rarity, Math.Abs(group.Key - rarity)))!.ToList();
        var fresh = pool.FindAll(perk => !excluded.Contains(perk.key));
        return (PickWeighted(fresh.Count > 0 ? fresh : pool, static perk => perk.weight), fresh.Count == 0);
    }

    static T PickWeighted<T>(List<T> items, Func<T, int> weightGetter)
    {
        var left = Chance.Whole(0, items.Sum(weightGetter));
        return items.Find(item => (left -= weightGetter(item)) < 0) ?? items[0];
    }
}

/// <summary>How tables and screens name what <see cref="LevelUpPerkRarity"/> numbers.</summary>
public static class LevelUpPerkRarityNames
{
    public const string Common = "Common";
    public const string Rare = "Rare";
    public const string Epic = "Epic";
    public const string Legendary = "Legendary";

    public static readonly ImmutableArray<string> All = [Common, Rare, Epic, Legendary];

    /// <summary>The name as it is listed here. What isn't known is common.</summary>
    public static string Normalize(string? rarity) => All.FirstOrDefault(name => name.Equals(rarity, StringComparison.OrdinalIgnoreCase)) ?? Common;

    public static bool IsKnown(string? rarity) => All.Contains(rarity ?? "", StringComparer.OrdinalIgnoreCase);
}
