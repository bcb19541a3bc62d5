namespace Grellix.Domain;

/// <summary>One level step of a location's zones: its unlock cost and rewards.</summary>
[DDEObject]
public sealed class ZoneLevelDef
{
    [DDE("key")] public string key;
    [DDE("location"), DDEExternalKey(typeof(LocationDef))] public string location;
    /// <summary>The level of the place that it brings. 0 brings none.</summary>
    [DDE("level_index")] public int levelIndex;
    /// <summary>What he gets as soon as it opens.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    /// <summary>What opening it takes.</summary>
    [DDE("cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
}
