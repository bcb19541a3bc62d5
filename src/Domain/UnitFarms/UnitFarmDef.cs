namespace Grellix.Domain;

/// <summary>One unit farm: a grid next to a construction that grows units over time for a currency.</summary>
[DDEObject]
public sealed class UnitFarmDef
{
    [DDE("key")] public string key;
    /// <summary>The building that it belongs to.</summary>
    [DDE("construction_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionKey;
    /// <summary>What a bed pays.</summary>
    [DDE("target_currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? targetCurrencyKey;
    /// <summary>What can grow in it.</summary>
    [DDE("units"), DDEExternalKey(typeof(UnitDef))] public List<string> units;
    /// <summary>How many it holds.</summary>
    [DDE("base_unit_count", 0)] public BigDouble baseUnitCount;
    /// <summary>Seconds until the next one has grown.</summary>
    [DDE("base_spawn_time", 0)] public BigDouble baseSpawnTime;
    [DDE("pos_x")] public float posX;
    [DDE("pos_z")] public float posZ;
    /// <summary>The distance between two places.</summary>
    [DDE("spawn_radius", 0f)] public float spawnRadius;
    /// <summary>Places side by side.</summary>
    [DDE("size_x", 1)] public int sizeX;
    /// <summary>Places behind each other.</summary>
    [DDE("size_z", 1)] public int sizeZ;
    /// <summary>What opening it costs.</summary>
    [DDE("unlock_price", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble>? unlockPrice;
}

/// <summary>A farm has something to grow, and room for it.</summary>
sealed class UnitFarmsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.UnitFarms.Items)
        {
            if (def.units is { Count: 0 }) tables.Report(def, "units", $"{def.key}: The farm grows nothing");
            if (def.baseUnitCount > def.sizeX * def.sizeZ) tables.Report(def, "base_unit_count", $"{def.key}: The farm has only {def.sizeX * def.sizeZ} cells");
        }
    }
}
