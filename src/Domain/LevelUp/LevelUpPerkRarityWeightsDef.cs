namespace Grellix.Domain;

/// <summary>Rarity weights of the three perk slots from a given level on. Two rows have fixed keys that the draw looks up: "default" (the record's constant DefaultKey) and "reshuffle" (its constant ReshuffleKey).</summary>
[DDEObject]
public sealed class LevelUpPerkRarityWeightsDef
{
    [DDE("key")] public string key;
    [DDE("level", 0)] public int level;
    [DDE("slot_0")] public LevelUpPerkSlotRarityWeightsDef slot0;
    [DDE("slot_1")] public LevelUpPerkSlotRarityWeightsDef slot1;
    [DDE("slot_2")] public LevelUpPerkSlotRarityWeightsDef slot2;
}
