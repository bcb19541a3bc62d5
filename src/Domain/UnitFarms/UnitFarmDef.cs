namespace Grellix.Domain;

/// <summary>One unit farm: a grid next to a construction that grows units over time for a currency.</summary>
[DDEObject]
public sealed class UnitFarmDef
{
    [DDE("key")] public string key;
    [DDE("construction_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionKey;
    [DDE("target_currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? targetCurrencyKey;
    [DDE("units"), DDEExternalKey(typeof(UnitDef))] public List<string> units;
    [DDE("base_unit_count", 0)] public BigDouble baseUnitCount;
    [DDE("base_spawn_time", 0)] public BigDouble baseSpawnTime;
    [DDE("pos_x")] public float posX;
    [DDE("pos_z")] public float posZ;
    [DDE("spawn_radius", 0f)] public float spawnRadius;
    [DDE("size_x", 1)] public int sizeX;
    [DDE("size_z", 1)] public int sizeZ;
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
