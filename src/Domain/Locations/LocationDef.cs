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

/// <summary>The level counts in every location.</summary>
sealed class LocationLevelsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Locations.Items)
            if (def.levelExp is { Count: 0 })
                tables.Report(def, "level_exp", $"{def.key}: No level has an experience");
    }
}
