/*
 * Keeps the player's location and zone in GameData, from loading to each journey.
 * InitialConfigureLocations repairs saved keys first. RequestLocationChange then only writes
 * DesiredLocation; SyncLocation later makes it the CurrentLocation and passes the zone on to
 * SwitchLocationZone, which stores it and publishes the event.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new locations, and finds out where the player is.</summary>
public readonly record struct InitialConfigureLocationsCommand : ICommand;

public sealed class InitialConfigureLocationsCommandHandler(GameData gameData, LookupCollection<LocationDef> defs) : ICommandHandler<InitialConfigureLocationsCommand>
{
    public void Execute(CommandContext context, InitialConfigureLocationsCommand command)
    {
        // The current location comes first, because the desired one falls back on its repaired
        // value.
        Repair(gameData.CurrentLocation, CoreConstants.Locations.MAIN);
        Repair(gameData.DesiredLocation, gameData.CurrentLocation.Value!);

        if (!gameData.TryGetPlayerPosition(out var position)) Log.Warning("no player position, set location zone to default");
        // Z decides alone: -150 and below is World3, anything above is Default.
        gameData.CurrentLocationZone.Value = CoreConstants.LocationZones.At(position);

        foreach (var def in defs.Items) gameData.Locations.Lookup.GetOrCreate(def.key, out _);
    }

    void Repair(UdValue<string?> location, string otherwise)
    {
        // A known key stays. Null is replaced silently, as nothing was saved yet; an unknown key
        // is also logged.
        if (defs.TryGet(location.Value, out _)) return;
        if (location.Value is not null) Log.Error($"Location {location.Value} not found, it becomes {otherwise}");
        location.Value = otherwise;
    }
}

/// <summary>The player wants to go there. The way is made as soon as nothing else is shown.</summary>
public readonly record struct RequestLocationChangeCommand(string LocationKey) : ICommand;

public sealed class RequestLocationChangeCommandHandler(GameData gameData, LocationsModel locations) : ICommandHandler<RequestLocationChangeCommand>
{
    public void Execute(CommandContext context, RequestLocationChangeCommand command)
    {
        // An unknown key leaves the earlier wish as it was.
        if (locations.TryGet(command.LocationKey, out _)) gameData.DesiredLocation.Value = command.LocationKey;
        else Log.Error($"Location {command.LocationKey} not found");
    }
}

/// <summary>The player is now where he wanted to go.</summary>
public readonly record struct SyncLocationCommand : ICommand;

public sealed class SyncLocationCommandHandler(GameData gameData, LocationsModel locations, HeroesModel heroes) : ICommandHandler<SyncLocationCommand>
{
    public void Execute(CommandContext context, SyncLocationCommand command)
    {
        // This must run before CurrentLocation is overwritten: afterwards both keys would be
        // equal, and neither health nor skin would be brought along. A location without a creature
        // skips both.
        if (gameData.CurrentLocation.Value != gameData.DesiredLocation.Value && locations.Get(gameData.DesiredLocation.Value!).PlayerGuid is { } guid)
        {
            if (!heroes.GetByGuid(guid).IsDead) context.Execute(new SetHeroHealthCommand(guid)); // he has had time to rest
            if (locations.CurrentOrNone?.PlayerGuid is { } left) context.Execute(new BringHeroSkinCommand(left, guid));
        }

        gameData.CurrentLocation.Value = gameData.DesiredLocation.Value;
        gameData.TryGetPlayerPosition(out var position);
        // Also runs if the location stays the same, so the zone is renewed and saved in any case.
        context.Execute(new SwitchLocationZoneCommand(CoreConstants.LocationZones.At(position)));
        context.RequestUserDataSave();
    }
}

/// <summary>The player enters another part of the location.</summary>
public readonly record struct SwitchLocationZoneCommand(string? Zone) : ICommand;

/// <summary>
/// Carries no data; listeners find the zone in GameData.
/// </summary>
public readonly record struct OnLocationSwitchedEventData;

public sealed class SwitchLocationZoneCommandHandler(GameData gameData) : ICommandHandler<SwitchLocationZoneCommand>
{
    public void Execute(CommandContext context, SwitchLocationZoneCommand command)
    {
        // Null or empty keeps the old zone, and no event follows.
        if (string.IsNullOrEmpty(command.Zone)) return;
        gameData.CurrentLocationZone.Value = command.Zone;
        // Published after the zone is stored, so that listeners read the new one, and also when it
        // is the same as before.
        context.PublishEvent(new OnLocationSwitchedEventData());
    }
}
