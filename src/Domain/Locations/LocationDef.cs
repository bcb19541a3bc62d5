namespace Grellix.Domain;

/// <summary>One location: its scene, home construction and level curve.</summary>
[DDEObject]
public sealed class LocationDef
{
    [DDE("key")] public string key;
    /// <summary>What stands in it.</summary>
    [DDE("location_scene"), DDEAsset(ContentKind.Scene)] public string locationScene;
    /// <summary>Home: only selling there empties the whole hold.</summary>
    [DDE("home_construction"), DDEExternalKey(typeof(ConstructionDef))] public string homeConstruction;
    /// <summary>The highest level.</summary>
    [DDE("max_level")] public int maxLevel;
    /// <summary>Experience from each level to the next, the first one first. The last one holds for all that follow.</summary>
    [DDE("level_exp"), DDEFormula("n")] public List<FormulaBigDouble> levelExp;
    /// <summary>The highest level of the newer way.</summary>
    [DDE("new_max_level", 0)] public int newMaxLevel;
    /// <summary>The same for the newer way to count levels. Without it the older one holds.</summary>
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
