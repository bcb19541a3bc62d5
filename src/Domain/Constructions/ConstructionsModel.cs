namespace Grellix.Domain;

/// <summary>All constructions of the game.</summary>
public sealed class ConstructionsModel : KeyedSingleInstanceModel<ConstructionDef, ConstructionData, ConstructionModel>
{
    readonly Computed<List<ConstructionModel>> locationValues;

    public ConstructionsModel(
        Lifetime lifetime, Func<ConstructionDef, ConstructionData, ConstructionModel> factory, LookupCollection<ConstructionDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.Constructions.Lookup) =>
        locationValues = new Computed<List<ConstructionModel>>(lifetime, () => Values.FindAll(construction => construction.Location == gameData.CurrentLocation.Value));

    public List<ConstructionModel> AllValues => Values;

    /// <summary>Those of the location where the player is.</summary>
    public List<ConstructionModel> LocationValues => locationValues.Value;

    /// <summary>Whose name and upgrades are at a building: those of the one that it opens, unless that one is still to be built elsewhere.</summary>
    public ConstructionModel OpenedBy(ConstructionModel building) => TryGet(building.OpenConstruction, out var opened) && opened.Lvl > 0 ? opened : building;

    /// <summary>Reaches the construction whenever it comes.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, ConstructionBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info, Func<bool>? stateEnabled = null) =>
        ProcessEachWithKey(lifetime, key, construction => construction.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled));
}

public sealed class ConstructionsModule : KeyedModelModule<ConstructionDef, ConstructionData, ConstructionModel, ConstructionsModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.ProvidesKeyedModel<ConstructionProgressDef, ConstructionProgressData, ConstructionProgressModel, ConstructionsProgressModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await base.Install(resolver);
        await resolver.RegisterKeyedModel<ConstructionProgressDef, ConstructionProgressData, ConstructionProgressModel, ConstructionsProgressModel>();
    }
}
