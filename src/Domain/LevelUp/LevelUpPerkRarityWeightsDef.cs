namespace Grellix.Domain;

/// <summary>Rarity weights of the three perk slots from a given level on.</summary>
[DDEObject]
public sealed class LevelUpPerkRarityWeightsDef
{
    /// <summary>Weights of a first offer.</summary>
    public const string DefaultKey = "default";

    /// <summary>Weights of an offer that takes the place of another one.</summary>
    public const string ReshuffleKey = "reshuffle";

    [DDE("key")] public string key;
    /// <summary>They hold from this level on.</summary>
    [DDE("level", 0)] public int level;
    [DDE("slot_0")] public LevelUpPerkSlotRarityWeightsDef slot0;
    [DDE("slot_1")] public LevelUpPerkSlotRarityWeightsDef slot1;
    [DDE("slot_2")] public LevelUpPerkSlotRarityWeightsDef slot2;
}
