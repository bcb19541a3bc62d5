namespace Grellix.Domain;

/// <summary>What can be boosted of a unit farm: one modifier a parameter.</summary>
[DDEObject]
public sealed class UnitFarmBoostsDef : BoostsBaseDef<UnitFarmParameter>
{
    [DDE("unit_count", null)] public BigDoubleBoostDef? unitCount;
    [DDE("spawn_time", null)] public BigDoubleBoostDef? spawnTime;

    protected override Info[] ListBoosts() =>
    [
        (unitCount, UnitFarmParameter.UnitCount),
        (spawnTime, UnitFarmParameter.SpawnTime),
    ];
}

public enum UnitFarmParameter
{
    UnitCount = 0,
    SpawnTime = 1,
}
