using System.Numerics;

namespace Grellix.Game;

/// <summary>Marks the units that are in view or nearly so. The others are neither drawn nor animated, nor are those that walk in fog.</summary>
public sealed class UnitVisibilitySystem(World world, FogAreasModel fog) : GameSystem
{
    const float Margin = 5, ShowReach = 0.1f, HideReach = 1;

    readonly Filter units = world.Filter.With<UnitComponent>().With<PositionComponent>().Build();
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    readonly ComponentStore<UnitComponent> components = world.Store<UnitComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<UnitVisibleMarker> visible = world.Store<UnitVisibleMarker>();

    public override void Update(float dt)
    {
        if (!cameras.TryFirst(out var camera)) return;
        var view = GroundBox.SeenBy(camera.Get<MainCameraComponent>());
        foreach (var entity in units)
        {
            var model = components.Get(entity).model;
            if (!model.IsAffectedByVisibilitySystem) continue;
            var (isVisible, position) = (visible.Has(entity), positions.Get(entity).position);
            var isSeen = view.Meets(position, default, Margin + (isVisible ? HideReach : ShowReach)) && (model.Type == UnitType.flying || !fog.IsCatchingLockedAtPosition(position));
            if (isSeen == isVisible) continue;
            if (isVisible) visible.Remove(entity);
            else visible.Set(entity);
            if (entity.TryGet<AnimatorComponent>(out var animated)) animated.animator.Object.Active = !isVisible;
        }
    }
}

/// <summary>Marks the units that stay when their zone is cleared: those that are outside it, are hunted, or always stay.</summary>
public sealed class UnitKeepAliveSystem(World world) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().With<PositionComponent>().Build();
    readonly ComponentStore<UnitComponent> components = world.Store<UnitComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<UnitSpawnerBaseComponent> spawners = world.Store<UnitSpawnerBaseComponent>();
    readonly ComponentStore<UnitKeepAliveMarker> kept = world.Store<UnitKeepAliveMarker>();

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            ref var unit = ref components.Get(entity);
            var stays = unit.model.KeepAlive || entity.Has<BotHuntTargetMarker>() || !IsInUnitZoneRange(unit.spawnerEntity, positions.Get(entity).position);
            if (stays == kept.Has(entity)) continue;
            if (stays) kept.Set(entity);
            else kept.Remove(entity);
        }
    }

    bool IsInUnitZoneRange(Entity spawner, Vector3 position)
    {
        if (!spawner.IsAlive) return false;
        ref var zone = ref spawners.Get(spawner);
        return new GroundBox(zone.position, zone.patrolBox).Contains(position);
    }
}

/// <summary>Ends the units of kinds that live for a limited time. All of a kind share one clock, which stands still behind a page.</summary>
public sealed class UnitLifetimeSystem(World world) : GameSystem
{
    readonly Filter mortals = world.Filter.With<UnitComponent>().With<LifetimeMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly List<UnitModel> resting = [];

    public override void Update(float dt)
    {
        if (App.Current.Navigator is { Count: > 1 })
        {
            foreach (var entity in mortals)
                if (entity.Get<UnitComponent>().model is var kind && !resting.Contains(kind)) resting.Add(kind);
            foreach (var kind in resting) kind.RestedTime += dt;
            return;
        }

        foreach (var kind in resting) world.Execute(new ProlongUnitCommand(kind));
        resting.Clear();
        foreach (var entity in mortals)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.CurrentLifetime > 0) continue;
            entity.Remove<LifetimeMarker>();
            Expire(unit);
        }
    }

    void Expire(in UnitComponent unit)
    {
        world.Execute(new SetSpawnTimeUnitCommand(unit.model.Key, default)); // long ago, so the rest of its kind expires as well
        if (unit.spawnerEntity.IsAlive)
        {
            var spawner = unit.spawnerEntity.Get<UnitSpawnerBaseComponent>();
            world.Execute(new ReturnUnitToSpawnerCommand(spawner.key, unit.model.Key, spawner.type));
        }

        world.PublishNextFrame(new UnitDestroyRequestedEventData(unit.selfEntity));
    }
}

/// <summary>Thieves that were out of their zone stay when it is cleared. Once their quest is over they go, as soon as nobody sees them.</summary>
public sealed class LeftThiefSystem(World world) : GameSystem
{
    readonly Filter hidden = world.Filter.With<UnitComponent>().With<QuestUnitMarker>().Without<UnitVisibleMarker>().Without<UnitIsCatchedMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in hidden)
            if (entity.Get<UnitComponent>() is { model.IsHuntOnlyOnQuest: true, spawnerEntity: { IsAlive: true } zone } && !zone.Has<UnitZoneActiveMarker>())
                world.PublishNextFrame(new UnitDestroyRequestedEventData(entity));
    }
}

/// <summary>Takes units out of the world. It runs late, so that in their last frame all others still find them.</summary>
public sealed class UnitDestroySystem(World world) : GameSystem, ILateSystem
{
    readonly EventStream<UnitDestroyRequestedEventData> requests = world.Events<UnitDestroyRequestedEventData>();

    public override void Update(float dt)
    {
        foreach (var request in requests)
            if (request.entityId.IsAlive) DestroyUnit(request.entityId);
    }

    /// <summary>At once: who calls it in the middle of a frame must not be going through a filter.</summary>
    public void DestroyUnit(Entity entity)
    {
        if (entity.TryGet<QuestUnitMarker>(out var quest))
            foreach (var notifier in quest.notifiers) notifier.Active = false;

        if (entity.TryGet<UnitExtraCurrencyComponent>(out var extra) && extra.visualInstance is not null) SceneObjectPool.Destroy(extra.visualInstance);
        if (entity.TryGet<UnitComponent>(out var unit))
        {
            if (unit.spawnerEntity.IsAlive) unit.spawnerEntity.Get<UnitSpawnerBaseComponent>().units.Remove(entity);
            if (unit.targetedRods.Count > 0) (unit.hitCount, unit.isCatching) = (0, false); // its tentacles will have nobody to let go
        }

        if (entity.TryGet<SceneObjectComponent>(out var objects))
        {
            SceneObjectPool.Destroy(objects.sceneObject);
            if (objects.additionalSceneObject is not null) SceneObjectPool.Destroy(objects.additionalSceneObject);
        }

        if (entity.IsAlive) entity.Destroy();
        world.PublishNextFrame(new UnitDestroyedEventData());
    }
}

/// <summary>Takes all units along when the place is left.</summary>
public sealed class UnitCleanupSystem(World world) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().Build();

    public override void Dispose()
    {
        foreach (var unit in units) unit.Destroy();
    }
}
