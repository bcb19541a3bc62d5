namespace Grellix.Domain;

/// <summary>All zones in which units live.</summary>
public sealed class UnitZonesModel(Lifetime lifetime, Func<UnitZoneDef, UnitZoneData, UnitZoneModel> factory, LookupCollection<UnitZoneDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<UnitZoneDef, UnitZoneData, UnitZoneModel>(lifetime, factory, defs, gameData.UnitZones.Lookup)
{
    public IReadOnlyList<UnitZoneModel> AllValues => Values;

    /// <summary>Reaches the zone whenever it comes.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, UnitZoneBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<UnitZoneModel, bool>? stateEnabled = null) =>
        ProcessEachWithKey(lifetime, key, zone => Register(lifetime, zone, boosts, boostParams, info, stateEnabled));

    public void RegisterBoostsForAll(
        Lifetime lifetime, UnitZoneBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<UnitZoneModel, bool>? stateEnabled = null) =>
        ProcessEach(lifetime, zone => Register(lifetime, zone, boosts, boostParams, info, stateEnabled));

    static void Register(
        Lifetime lifetime, UnitZoneModel zone, UnitZoneBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<UnitZoneModel, bool>? stateEnabled) =>
        zone.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled is null ? null : () => stateEnabled(zone));
}

public sealed class UnitZonesModule : KeyedModelModule<UnitZoneDef, UnitZoneData, UnitZoneModel, UnitZonesModel>;
