/*
 * Ties each boost of a unit zone in the tables to the parameter it changes, and tells how that
 * parameter's value is expressed. UnitZoneModel passes GetBoostOutputType to its boost collection
 * and reads the results from there.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a unit zone: one modifier a parameter.</summary>
[DDEObject]
public sealed class UnitZoneBoostsDef : BoostsBaseDef<UnitZoneParameter>
{
    [DDE("normal_global_cooldown_reduction", null)] public BigDoubleBoostDef? normalGlobalCooldownReduction;
    [DDE("unit_count", null)] public BigDoubleBoostDef? unitCount;
    [DDE("spawn_time", null)] public BigDoubleBoostDef? spawnTime;

    protected override Info[] ListBoosts() =>
    [
        (normalGlobalCooldownReduction, UnitZoneParameter.NormalGlobalCooldownReductionPercent),
        (unitCount, UnitZoneParameter.UnitCount),
        (spawnTime, UnitZoneParameter.SpawnTime),
    ];
}

public enum UnitZoneParameter
{
    NormalGlobalCooldownReductionPercent = 0,
    UnitCount = 1,
    SpawnTime = 2,
}

public static class UnitZoneParameterExtensions
{
    /// <summary>
    /// Only the reduction is a percentage. UnitZoneModel adds 1 to it and divides the cooldown by
    /// the sum, so 1 halves it.
    /// </summary>
    public static BoostOutputType GetBoostOutputType(this UnitZoneParameter parameter) =>
        parameter == UnitZoneParameter.NormalGlobalCooldownReductionPercent ? BoostOutputType.Percent : BoostOutputType.Value;
}
