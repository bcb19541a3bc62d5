/*
 * Holds the four rarity weights of a slot and hands them out through GetWeight. Whoever walks
 * RaritiesInOrder can ask for each weight in turn, as PerksRule does.
 */
namespace Grellix.Domain;

/// <summary>The weights of one slot.</summary>
[DDEObject]
public sealed class LevelUpPerkSlotRarityWeightsDef
{
    [DDE("common", 0)] public int common;
    [DDE("rare", 0)] public int rare;
    [DDE("epic", 0)] public int epic;
    [DDE("legendary", 0)] public int legendary;

    /// <summary>The order in which the draw walks the rarities.</summary>
    public static readonly IReadOnlyList<LevelUpPerkRarity> RaritiesInOrder =
        [LevelUpPerkRarity.Common, LevelUpPerkRarity.Rare, LevelUpPerkRarity.Epic, LevelUpPerkRarity.Legendary];

    /// <summary>
    /// A rarity that has no case here throws, so a new one needs a field and a case.
    /// </summary>
    public int GetWeight(LevelUpPerkRarity rarity) => rarity switch
    {
        LevelUpPerkRarity.Common => common,
        LevelUpPerkRarity.Rare => rare,
        LevelUpPerkRarity.Epic => epic,
        LevelUpPerkRarity.Legendary => legendary,
        _ => throw new ArgumentOutOfRangeException(nameof(rarity)),
    };
}

/// <summary>
/// PerksRule compares these member names with normalized rarity texts, so renaming one breaks the
/// match.
/// </summary>
public enum LevelUpPerkRarity
{
    Common = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
}
