namespace Grellix.Game;

/// <summary>Lets units come back to their zones by the clock, also to those out of view. It looks at a few zones in each frame.</summary>
public sealed class UnitZoneExpirationCheckSystem(World world) : GameSystem
{
    const int MAX_AMOUNT_PER_FRAME = 10;

    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneActiveMarker>().Build();

    // The zones of this pass that are still to be looked at, the last one first.
    readonly List<Entity> waiting = [];

    public override void Update(float dt)
    {
        if (waiting.Count == 0)
        {
            foreach (var entity in zones) waiting.Add(entity);
            waiting.Reverse();
        }

        for (var count = 0; count < MAX_AMOUNT_PER_FRAME && waiting.Count > 0; count++)
        {
            var entity = waiting[^1];
            waiting.RemoveAt(waiting.Count - 1);
            if (zones.Contains(entity)) Check(entity, entity.Get<UnitZoneComponent>().model);
        }
    }

    public override void Dispose() => waiting.Clear();

    void Check(Entity entity, UnitZoneModel zone)
    {
        if (zone.CanRespawn) world.Execute(new UpdateUnitZoneRespawnCountCommand(zone.Key));
        else if (zone.HasGlobalCooldown && !zone.IsGlobalCooldownActiveNoAtom) world.Execute(new UpdateUnitZoneGlobalCooldownCommand(zone.Key));

        var wasCleared = entity.Has<UnitZoneClearedMarker>();
        var isCleared = zone.UnitCount < 1;
        if (isCleared && !wasCleared) world.PublishNextFrame(new UnitZoneClearedEventData(entity));
        Mark<UnitZoneClearedMarker>(entity, isCleared);
        Mark<UnitZoneExpiredMarker>(entity, isCleared && zone.RespawnUnitCount < 1);
        Mark<UnitZoneGlobalClearedMarker>(entity, wasCleared && zone.IsGlobalClearedNoAtom);
    }

    static void Mark<T>(Entity entity, bool isSet) where T : struct
    {
        if (!isSet) entity.Remove<T>();
        else if (!entity.Has<T>()) entity.Set<T>();
    }
}
