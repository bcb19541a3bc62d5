namespace Grellix.Domain;

/// <summary>Prices and switches of the perk choice screen.</summary>
[DDEObject]
public sealed class LevelUpPerkSettingsDef
{
    [DDE("key")] public string key;
    /// <summary>What all three cost together.</summary>
    [DDE("claim_all_crystal_cost", 0)] public int claimAllCrystalCost;
    /// <summary>What a new offer costs.</summary>
    [DDE("reshuffle_crystal_cost", 0)] public int reshuffleCrystalCost;
    /// <summary>What a slot costs that is "crystal".</summary>
    [DDE("paid_slot_crystal_cost", 0)] public int paidSlotCrystalCost;
    /// <summary>What a slot costs that is "rv", if there is no video.</summary>
    [DDE("rv_fallback_crystal_cost", 0)] public int rvFallbackCrystalCost;
    /// <summary>From this level on there are new offers.</summary>
    [DDE("reshuffle_unlock_level", 0)] public int reshuffleUnlockLevel;
    /// <summary>The first new offer of the whole game costs nothing.</summary>
    [DDE("first_reshuffle_free", false)] public bool firstReshuffleFree;
}
