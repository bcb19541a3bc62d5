/*
 * Keeps the models of the unit zones and offers selections of them by location and by minigame,
 * along with ways to boost them. The constructor sets up Computed values that filter the inherited
 * Values, and the properties read their results. Both public boost methods end in Register, which
 * hands the boosts to the zone's own Boosts; one picks the zone by key, the other takes no key.
 */
namespace Grellix.Domain;

/// <summary>All zones in which units live.</summary>
public sealed class UnitZonesModel : KeyedSingleInstanceModel<UnitZoneDef, UnitZoneData, UnitZoneModel>
{
    readonly Computed<List<UnitZoneModel>> locationValues, mainLocationValues;
    readonly Computed<List<string>> minigameKeys;

    public UnitZonesModel(Lifetime lifetime, Func<UnitZoneDef, UnitZoneData, UnitZoneModel> factory, LookupCollection<UnitZoneDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.UnitZones.Lookup)
    {
        // Plain equality decides, so while the current location is null only zones whose own
        // location is null match.
        locationValues = new(lifetime, () => ValuesOf(gameData.CurrentLocation.Value));
        mainLocationValues = new(lifetime, () => ValuesOf(CoreConstants.Locations.MAIN));
        minigameKeys = new(lifetime, () => [.. MiniGamesValues.Select(zone => zone.Key).Distinct()]);

        List<UnitZoneModel> ValuesOf(string? location) => Values.FindAll(zone => zone.Def.location == location);
    }

    public List<UnitZoneModel> AllValues => Values;

    /// <summary>Those of the location where the player is.</summary>
    public List<UnitZoneModel> LocationValues => locationValues.Value;

    public List<UnitZoneModel> MainLocationValues => mainLocationValues.Value;

    /// <summary>
    /// Filters anew at each enumeration, while MinigameKeys reads a Computed list of the distinct
    /// keys.
    /// </summary>
    public IEnumerable<UnitZoneModel> MiniGamesValues => Values.Where(zone => zone.IsMiniGameZone);

    public List<string> MinigameKeys => minigameKeys.Value;

    /// <summary>Reaches the zone whenever it comes.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, UnitZoneBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<UnitZoneModel, bool>? stateEnabled = null) =>
        ProcessEachWithKey(lifetime, key, zone => Register(lifetime, zone, boosts, boostParams, info, stateEnabled));

    public void RegisterBoostsForAll(
        Lifetime lifetime, UnitZoneBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<UnitZoneModel, bool>? stateEnabled = null) =>
        ProcessEach(lifetime, zone => Register(lifetime, zone, boosts, boostParams, info, stateEnabled));

    /// <summary>
    /// Binds the test to this zone, since the boosts take a condition without arguments. A null
    /// test stays null instead of becoming a lambda that would fail when called.
    /// </summary>
    static void Register(
        Lifetime lifetime, UnitZoneModel zone, UnitZoneBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<UnitZoneModel, bool>? stateEnabled) =>
        zone.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled is null ? null : () => stateEnabled(zone));
}

public sealed class UnitZonesModule : KeyedModelModule<UnitZoneDef, UnitZoneData, UnitZoneModel, UnitZonesModel>;
