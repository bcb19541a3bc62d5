namespace Grellix.Domain;

/// <summary>Fixed perks offered in the three slots at a given level.</summary>
[DDEObject]
public sealed class LevelUpPerkPresetDef
{
    [DDE("key")] public string key;
    /// <summary>The level at which just these are offered.</summary>
    [DDE("level", 0)] public int level;
    /// <summary>Unless it holds, the next row of the same level counts, or chance does.</summary>
    [DDE("condition", null)] public FormulaPredicate? condition;
    [DDE("slot_0", null), DDEExternalKey(typeof(PerkDef))] public string? slot0;
    [DDE("slot_1", null), DDEExternalKey(typeof(PerkDef))] public string? slot1;
    [DDE("slot_2", null), DDEExternalKey(typeof(PerkDef))] public string? slot2;
}
