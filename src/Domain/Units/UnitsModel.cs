/*
 * Holds the models of all unit kinds and keeps two views of them: bosses, gathered through a
 * handler during Initialize, and units with an active zone, kept by UpdateActiveZone. Boosts come
 * in by unit key and end in the Boosts collection of each matching unit. The module at the end
 * installs the collection together with LoadModel.
 */
namespace Grellix.Domain;

/// <summary>All kinds of units.</summary>
public sealed class UnitsModel(Lifetime lifetime, Func<UnitDef, UnitData, UnitModel> factory, LookupCollection<UnitDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<UnitDef, UnitData, UnitModel>(lifetime, factory, defs, gameData.Units.Lookup)
{
    public List<UnitModel> AllValues => Values;

    /// <summary>Those that live in at least one zone which is active now.</summary>
    public HashSet<UnitModel> UnitsWithActiveZone { get; } = [];

    public List<UnitModel> BossUnits { get; } = [];

    public override void Initialize()
    {
        ProcessEach(Lifetime, unit =>
        {
            if (unit.Def.isBoss) BossUnits.Add(unit);
        });
        base.Initialize();
    }

    /// <summary>
    /// Reads the zone's state at the moment of the call, so it has to be called again after
    /// IsActive changes. Repeating it is harmless, as both sides are sets.
    /// </summary>
    public void UpdateActiveZone(UnitModel unit, UnitZoneModel unitZone)
    {
        if (unitZone.IsActive)
        {
            unit.ActiveUnitZones.Add(unitZone);
            UnitsWithActiveZone.Add(unit);
        }
        else
        {
            unit.ActiveUnitZones.Remove(unitZone);
            // Another zone may still be active: with two, closing the first leaves the unit listed
            // and closing the second removes it.
            if (unit.ActiveUnitZones.Count == 0) UnitsWithActiveZone.Remove(unit);
        }
    }

    public void RegisterBoosts(Lifetime lifetime, Dictionary<string, UnitBoostsDef>? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info)
    {
        if (boosts is null) return;
        foreach (var (key, unitBoosts) in boosts) RegisterBoosts(lifetime, key, unitBoosts, boostParams, info);
    }

    /// <summary>Reaches the unit whenever it comes.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, UnitBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info, Func<UnitModel, bool>? stateEnabled = null)
    {
        // Without boosts or a context for their formulas nothing is registered, and the caller
        // isn't told.
        if (boosts is null || boostParams is null) return;
        // The condition is bound to each unit separately, so one predicate can switch a boost on
        // for one unit and off for another.
        ProcessEachWithKey(lifetime, key, unit =>
            unit.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled is null ? null : () => stateEnabled(unit)));
    }
}

public sealed class UnitsModule : KeyedModelModule<UnitDef, UnitData, UnitModel, UnitsModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.Provides<LoadModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await base.Install(resolver);
        await resolver.Register<LoadModel>().ToAsync<LoadModel>();
    }
}
