/*
 * Names the values of a mine that boosts can change and how each is counted. The definition pairs
 * its optional fields with parameters, and MineModel keeps its boosts by the same parameters.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a mine: one modifier a parameter.</summary>
[DDEObject]
public sealed class MineBoostsDef : BoostsBaseDef<MineParameter>
{
    [DDE("rate", null)] public BigDoubleBoostDef? rate;
    [DDE("capacity", null)] public BigDoubleBoostDef? capacity;
    [DDE("production_multiplier", null)] public BigDoubleBoostDef? extraProductionPercent;
    [DDE("production_time", null)] public BigDoubleBoostDef? productionTime;
    [DDE("production_speed", null)] public BigDoubleBoostDef? productionSpeed;

    /// <summary>
    /// A new boost needs its field, its parameter and a pair here.
    /// </summary>
    protected override Info[] ListBoosts() =>
    [
        (rate, MineParameter.Rate),
        (capacity, MineParameter.Capacity),
        (extraProductionPercent, MineParameter.ExtraProductionPercent),
        (productionTime, MineParameter.ProductionTime),
        (productionSpeed, MineParameter.ProductionSpeed),
    ];
}

public enum MineParameter
{
    Rate = 1,
    Capacity = 2,
    ExtraProductionPercent = 3,
    ProductionTime = 4,
    ProductionSpeed = 5,
}

public static class MineParameterExtensions
{
    /// <summary>
    /// MineModel multiplies an investment by 1 plus the extra production, so 0.5 turns 100 into
    /// 150.
    /// </summary>
    public static BoostOutputType GetBoostOutputType(this MineParameter parameter) =>
        parameter == MineParameter.ExtraProductionPercent ? BoostOutputType.Percent : BoostOutputType.Value;
}
