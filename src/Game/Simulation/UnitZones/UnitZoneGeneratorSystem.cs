/*
 * Covers the life of the zone entities. On waking, UnitZoneGeneratorSystem creates one for each
 * zone of the location whose unit is known, with markers taken from the model's state at that
 * moment; later it adds just the unlocked marker. UnitZoneSwitchSystem tells its base class to
 * which part of the location a zone belongs, and UnitZoneDestroySystem destroys the entities on
 * disposal.
 */
namespace Grellix.Game;

/// <summary>Gives each zone of the location its entity, and marks those that the player unlocks.</summary>
public sealed class UnitZoneGeneratorSystem(World world, UnitZonesModel zones, UnitsModel units) : GameSystem
{
    readonly Filter locked = world.Filter.With<UnitZoneComponent>().Without<UnitZoneUnlockedMarker>().Build();

    public override void Wake()
    {
        foreach (var zone in zones.LocationValues)
        {
            if (units.TryGet(zone.UnitKey, out _)) Generate(zone);
            else Log.Error($"The zone '{zone.Key}' stays empty: there is no unit '{zone.UnitKey}'");
        }
    }

    public override void Update(float dt)
    {
        // The marker takes the entity out of this filter, so a zone is handled once. Nothing here
        // takes the marker off again if the model should be locked later.
        foreach (var entity in locked)
            if (entity.Get<UnitZoneComponent>().model.IsUnlocked) entity.Set<UnitZoneUnlockedMarker>();
    }

    void Generate(UnitZoneModel zone)
    {
        var entity = world.CreateEntity();
        var position = zone.Pos;
        // The model keeps the entity so that code that starts from a model, such as
        // UnitZoneActiveSystem, can reach its markers.
        zone.Entity = entity;
        entity.Set(new PositionComponent { position = position });
        entity.Set(new UnitZoneComponent { key = zone.Key, position = position, model = zone });
        entity.Set(new UnitSpawnerBaseComponent
        {
            selfEntity = entity,
            position = position,
            spawnBox = zone.SpawnBox,
            patrolBox = zone.PatrolBox,
            type = SpawnerType.UnitZone,
            key = zone.Key,
            spawnRadius = zone.Def.spawnRadius,
            units = [],
        });

        // A zone that starts empty is marked at once, so UnitZoneExpirationCheckSystem doesn't
        // take it for one just emptied and publish UnitZoneClearedEventData.
        if (zone.UnitCount == 0) entity.Set<UnitZoneClearedMarker>();
        if (zone.ShowTimerUi) entity.Set<UnitZoneHasVisualTimerMarker>();
        if (zone.ShowGlobalTimerUi) entity.Set<UnitZoneHasVisualGlobalTimerMarker>();
        if (zone.IsActive) entity.Set<UnitZoneActiveMarker>();
        if (zone.IsUnlocked) entity.Set<UnitZoneUnlockedMarker>();
        if (zone.AlwaysVisible) entity.Set<UnitZoneKeepVisibleMarker>();
        if (zone.IsMiniGameZone) entity.Set<MinigameComponent>();
    }
}

/// <summary>Marks the zones of the part of the location where the player is.</summary>
public sealed class UnitZoneSwitchSystem(World world, GameData gameData)
    : LocationZoneSwitchSystemBase(world, gameData, world.Filter.With<UnitZoneComponent>().Build())
{
    protected override string? GetLocationZone(Entity entity) => entity.Get<UnitZoneComponent>().model.Def.locationZone;
}

/// <summary>Takes the zones along when the place is left.</summary>
public sealed class UnitZoneDestroySystem(World world) : GameSystem
{
    readonly Filter zones = world.Filter.With<UnitZoneComponent>().Build();

    public override void Dispose()
    {
        // The filter doesn't ask for InLocationZoneMarker, so zones in other parts of the location
        // go too.
        foreach (var zone in zones) zone.Destroy();
    }
}
