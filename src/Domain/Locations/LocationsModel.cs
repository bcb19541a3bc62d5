namespace Grellix.Domain;

/// <summary>All locations, and the one that is played.</summary>
public sealed class LocationsModel(Lifetime lifetime, Func<LocationDef, LocationData, LocationModel> factory, LookupCollection<LocationDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<LocationDef, LocationData, LocationModel>(lifetime, factory, defs, gameData.Locations.Lookup)
{
    public LocationModel Main => Get(CoreConstants.Locations.MAIN);

    public LocationModel Current => Get(gameData.CurrentLocation.Value ?? CoreConstants.Locations.MAIN);

    public IReadOnlyList<LocationModel> AllValues => Values;
}

public sealed class LocationsModule : KeyedModelModule<LocationDef, LocationData, LocationModel, LocationsModel>;
