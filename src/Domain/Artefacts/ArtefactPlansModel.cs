/*
 * Holds the artefact plans, passes boosts on to them, and connects both plans and artefacts to the
 * module system. The module deals with the artefact models itself and leaves the plans to its base
 * class.
 */
namespace Grellix.Domain;

/// <summary>All plans from which artefacts are crafted.</summary>
public sealed class ArtefactPlansModel(
    Lifetime lifetime, Func<ArtefactPlanDef, ArtefactPlanData, ArtefactPlanModel> factory, LookupCollection<ArtefactPlanDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ArtefactPlanDef, ArtefactPlanData, ArtefactPlanModel>(lifetime, factory, defs, gameData.ArtefactPlans.Lookup)
{
    /// <summary>
    /// The same definition, context and lifetime go to each plan, so the boosts aren't aimed at a
    /// single one.
    /// </summary>
    public void RegisterBoostsForAll(Lifetime lifetime, ArtefactPlanBoostsDef? planBoosts, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        ProcessEach(lifetime, plan => plan.RegisterBoosts(lifetime, planBoosts, boostParams, info));
}

public sealed class ArtefactsModule : KeyedModelModule<ArtefactPlanDef, ArtefactPlanData, ArtefactPlanModel, ArtefactPlansModel>
{
    public override void Setup(ModuleSetup module)
    {
        module.ProvidesKeyedModel<ArtefactDef, ArtefactData, ArtefactModel, ArtefactsModel>();
        base.Setup(module);
    }

    public override async Task Install(Resolver resolver)
    {
        // Awaited first, so the artefact models are registered before the base class installs the
        // plans.
        await resolver.RegisterKeyedModel<ArtefactDef, ArtefactData, ArtefactModel, ArtefactsModel>();
        await base.Install(resolver);
    }
}
