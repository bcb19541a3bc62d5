/*
 * Pairs each optional modifier of a construction with the parameter it changes, and gives the
 * pairs to the base class as one list.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a construction: one modifier a parameter.</summary>
[DDEObject]
public sealed class ConstructionBoostsDef : BoostsBaseDef<ConstructionParameter>
{
    [DDE("investigation_speed", null)] public BigDoubleBoostDef? investigationSpeed;
    [DDE("investigation_count", null)] public BigDoubleBoostDef? investigationCount;
    [DDE("prestige_reward", null)] public BigDoubleBoostDef? prestigeReward;

    /// <summary>
    /// A modifier that the table leaves out stays in the list as null, beside its parameter.
    /// </summary>
    protected override Info[] ListBoosts() =>
    [
        (investigationSpeed, ConstructionParameter.InvestigationSpeed),
        (investigationCount, ConstructionParameter.InvestigationCount),
        (prestigeReward, ConstructionParameter.PrestigeReward),
    ];
}

public enum ConstructionParameter
{
    InvestigationSpeed = 1,
    InvestigationCount = 2,
    PrestigeReward = 3,
}
