namespace Grellix.Domain;

/// <summary>Prices and switches of the perk choice screen.</summary>
[DDEObject]
public sealed class LevelUpPerkSettingsDef
{
    [DDE("key")] public string key;
    [DDE("claim_all_crystal_cost", 0)] public int claimAllCrystalCost;
    [DDE("reshuffle_crystal_cost", 0)] public int reshuffleCrystalCost;
    [DDE("paid_slot_crystal_cost", 0)] public int paidSlotCrystalCost;
    [DDE("rv_fallback_crystal_cost", 0)] public int rvFallbackCrystalCost;
    [DDE("reshuffle_unlock_level", 0)] public int reshuffleUnlockLevel;
    [DDE("first_reshuffle_free", false)] public bool firstReshuffleFree;
}
