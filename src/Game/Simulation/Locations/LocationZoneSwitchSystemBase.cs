namespace Grellix.Game;

/// <summary>Marks the entities of one kind that belong to the part of the location where the player is, and shows the buildings of that part.</summary>
public abstract class LocationZoneSwitchSystemBase(World world, GameData gameData, Filter targets) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<SceneObjectComponent>().Build();
    string? lastLocationZone;

    public override void Update(float dt)
    {
        var zone = gameData.CurrentLocationZone.Value;
        if (lastLocationZone == zone) return;

        foreach (var construction in constructions)
            construction.Get<SceneObjectComponent>().sceneObject.Active = zone == CoreConstants.LocationZones.DEFAULT ? !construction.Has<World3>() : !construction.Has<DefaultWorld>();

        var (before, now) = (0, 0);
        var last = lastLocationZone;
        lastLocationZone = zone;
        foreach (var entity in targets)
        {
            if (entity.Has<InLocationZoneMarker>()) before++;
            if (!IsInLocationZone(entity)) entity.Remove<InLocationZoneMarker>();
            else
            {
                now++;
                entity.Set<InLocationZoneMarker>();
            }
        }

        Log.Information($"{GetType().Name}: from '{last}' to '{zone}', {before} of {targets.Count} were marked, {now} are now");
    }

    /// <summary>The next place has other entities.</summary>
    public override void Dispose() => lastLocationZone = null;

    /// <summary>Without a zone of its own an entity belongs to all.</summary>
    protected abstract string? GetLocationZone(Entity entity);

    bool IsInLocationZone(Entity entity) => GetLocationZone(entity) is not { Length: > 0 } zone || zone == lastLocationZone;
}
