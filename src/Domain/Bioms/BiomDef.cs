namespace Grellix.Domain;

/// <summary>One biome: a circular area whose hero boosts apply inside it.</summary>
[DDEObject]
public sealed class BiomDef
{
    [DDE("key")] public string key;
    /// <summary>How far it reaches.</summary>
    [DDE("radius")] public BigDouble radius;
    [DDE("pos_x")] public float posX;
    [DDE("pos_z")] public float posZ;
    /// <summary>What it does to heroes while they are in it.</summary>
    [DDE("hero", DDE.Empty), DDEExternalKey(typeof(HeroDef)), DDEFormula("{key}_adapt", IsShared = false)] public Dictionary<string, HeroBoostsDef> heroBoosts;
}
