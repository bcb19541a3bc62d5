/*
 * Pairs each optional boost of an artefact plan with the parameter it acts on, so that a plan's
 * boost collection can register them.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of an artefact plan: one modifier a parameter.</summary>
[DDEObject]
public sealed class ArtefactPlanBoostsDef : BoostsBaseDef<ArtefactPlanParameter>
{
    [DDE("resources_return", null)] public BigDoubleBoostDef? resourcesReturn;
    [DDE("plan_power", null)] public BigDoubleBoostDef? planPower;
    [DDE("additional_modifier_percent", null)] public BigDoubleBoostDef? additionalModifierPercent;

    /// <summary>
    /// This list ties a field to its parameter. A boost field that is added above has to be entered
    /// here as well.
    /// </summary>
    protected override Info[] ListBoosts() =>
    [
        (resourcesReturn, ArtefactPlanParameter.SpentResourcesReturnPercent),
        (planPower, ArtefactPlanParameter.PlanPower),
        (additionalModifierPercent, ArtefactPlanParameter.AdditionalModifierPercent),
    ];
}

public enum ArtefactPlanParameter
{
    PlanPower = 0,
    AdditionalModifierPercent = 1,
    SpentResourcesReturnPercent = 2,
}
