namespace Grellix.Domain;

/// <summary>One location: its scene, home construction and level curve.</summary>
[DDEObject]
public sealed class LocationDef
{
    [DDE("key")] public string key;
    [DDE("location_scene"), DDEAsset(ContentKind.Scene)] public string locationScene;
    [DDE("home_construction"), DDEExternalKey(typeof(ConstructionDef))] public string homeConstruction;
    [DDE("max_level")] public int maxLevel;
    [DDE("level_exp"), DDEFormula("n")] public List<FormulaBigDouble> levelExp;
    [DDE("new_max_level", 0)] public int newMaxLevel;
    [DDE("new_level_exp", null), DDEFormula("n")] public List<FormulaBigDouble>? newLevelExp;
}
