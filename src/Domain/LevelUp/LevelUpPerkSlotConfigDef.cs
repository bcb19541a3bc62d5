namespace Grellix.Domain;

/// <summary>How each of the three perk slots, and the claim-all button, is paid from a given level on.</summary>
[DDEObject]
public sealed class LevelUpPerkSlotConfigDef
{
    [DDE("key")] public string key;
    /// <summary>It holds from this level on.</summary>
    [DDE("level", 0)] public int level;
    [DDE("slot_0", "free")] public string slot0;
    [DDE("slot_1", "rv")] public string slot1;
    [DDE("slot_2", "crystal")] public string slot2;
    /// <summary>How all three are paid together.</summary>
    [DDE("claim_all", "crystal")] public string claimAll;
}
