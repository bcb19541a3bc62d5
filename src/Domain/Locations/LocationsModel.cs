namespace Grellix.Domain;

/// <summary>All locations, and the one that is played.</summary>
public sealed class LocationsModel(Lifetime lifetime, Func<LocationDef, LocationData, LocationModel> factory, LookupCollection<LocationDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<LocationDef, LocationData, LocationModel>(lifetime, factory, defs, gameData.Locations.Lookup)
{
    public LocationModel Main => Get(CoreConstants.Locations.MAIN);

    public LocationModel Current => Get(gameData.CurrentLocation.Value ?? CoreConstants.Locations.MAIN);

    /// <summary>The same, or none in a place for trying things out.</summary>
    public LocationModel? CurrentOrNone => TryGet(gameData.CurrentLocation.Value ?? CoreConstants.Locations.MAIN, out var found) ? found : null;

    public IReadOnlyList<LocationModel> AllValues => Values;
}

public sealed class LocationsModule : KeyedModelModule<LocationDef, LocationData, LocationModel, LocationsModel>;
