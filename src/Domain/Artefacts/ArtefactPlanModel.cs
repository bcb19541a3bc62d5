namespace Grellix.Domain;

/// <summary>A plan from which artefacts are crafted, and the power that it gives them.</summary>
public sealed class ArtefactPlanModel(Lifetime lifetime, ArtefactPlanDef def, ArtefactPlanData data) : Model<ArtefactPlanDef, ArtefactPlanData>(lifetime, def, data)
{
    readonly BoostCollection<ArtefactPlanParameter> boosts =
        new(lifetime, parameter => parameter == ArtefactPlanParameter.PlanPower ? BoostOutputType.Value : BoostOutputType.Percent);

    public string Key => Def.key;

    public BigDouble InitialPower => boosts.GetValue(ArtefactPlanParameter.PlanPower);

    public BigDouble AdditionalModifierPercent => boosts.GetValue(ArtefactPlanParameter.AdditionalModifierPercent);

    /// <summary>The share of the spent materials that comes back.</summary>
    public BigDouble ResourcesReturn => boosts.GetValue(ArtefactPlanParameter.SpentResourcesReturnPercent);

    public override void Initialize()
    {
        base.Initialize();
        boosts.RegisterAdditiveValue(Lifetime, ArtefactPlanParameter.PlanPower, Def.basePower, BoostInfos.Initial);
        Later("PlanMaterialModel");
    }

    public void RegisterBoosts(Lifetime lifetime, ArtefactPlanBoostsDef? planBoosts, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        boosts.RegisterBoosts(lifetime, planBoosts, boostParams, info);
}
