/*
 * Holds the freeze states by key and lets other models boost their capacity and regen through
 * RegisterBoosts, which leaves the choice of states to ProcessEachWithKey. The module sets up this
 * collection and also supplies the temperature map.
 */
namespace Grellix.Domain;

/// <summary>All freeze states.</summary>
public sealed class FreezeStatesModel(
    Lifetime lifetime, Func<FreezeStateDef, FreezeStateData, FreezeStateModel> factory, LookupCollection<FreezeStateDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<FreezeStateDef, FreezeStateData, FreezeStateModel>(lifetime, factory, defs, gameData.FreezeStates.Lookup)
{
    public new IReadOnlyList<FreezeStateModel> Values => base.Values;

    /// <summary>Reaches the freeze state whenever it comes.</summary>
    public void RegisterBoosts(Lifetime lifetime, string? key, FreezeStateBoostsDef? boostsDef, FormulaContext<BigDouble> currentParams, BoostInfo info) =>
        ProcessEachWithKey(lifetime, key, state => state.Boosts.RegisterBoosts(lifetime, boostsDef, currentParams, info));
}

public sealed class TemperatureModule : KeyedModelModule<FreezeStateDef, FreezeStateData, FreezeStateModel, FreezeStatesModel>
{
    public override void Setup(ModuleSetup module)
    {
        // Announces the interface that Install registers; the two have to name the same one.
        module.Provides<ITemperatureMapProvider>();
        base.Setup(module);
    }

    public override Task Install(Resolver resolver)
    {
        // Registered before the base installs the models, so the map is already there by then.
        resolver.Register<ITemperatureMapProvider>().To(new ContentTemperatureMap());
        return base.Install(resolver);
    }
}
