/*
 * Corrects and saves the positions of heroes, and marks what is close to the player. The first
 * system overwrites the height in PositionComponent, the second copies that component into the
 * hero's model, and the third measures from the player's place as HeroesModel gives it, not from a
 * component.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Keeps heroes at their height, if their kind has one.</summary>
public sealed class HeroPositionFixSystem(World world) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().With<PositionComponent>().Build();

    public override void Update(float dt)
    {
        // A kind without a height is left alone, while 0 is a height like any other.
        foreach (var hero in heroes)
            if (hero.Get<HeroComponent>().model.Def.fixedPosY is { } height)
                hero.Get<PositionComponent>().position.Y = height;
    }
}

/// <summary>Remembers where each hero is. There it stands at the next start.</summary>
public sealed class HeroPositionSaveSystem(World world) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().With<PositionComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var hero in heroes) hero.Get<HeroComponent>().model.Position = hero.Get<PositionComponent>().position;
    }
}

/// <summary>Marks what the player is near to.</summary>
public sealed class PlayerNearbyTrackSystem(World world, HeroesModel heroes) : GameSystem
{
    readonly Filter moved = world.Filter.With<PlayerNearbyTrackerComponent>().With<PositionComponent>().Build();
    readonly Filter far = world.Filter.With<PlayerNearbyTrackerComponent>().Without<PlayerNearbyMarker>().Build();
    readonly Filter near = world.Filter.With<PlayerNearbyTrackerComponent>().With<PlayerNearbyMarker>().Build();
    readonly ComponentStore<PlayerNearbyTrackerComponent> trackers = world.Store<PlayerNearbyTrackerComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<ScaleComponent> scales = world.Store<ScaleComponent>();

    public override void Update(float dt)
    {
        // A tracker without a PositionComponent is not refreshed here, but it is still tested
        // below with the position that it holds.
        foreach (var entity in moved) trackers.Get(entity).position = positions.Get(entity).position;

        if (far.IsEmpty && near.IsEmpty) return;
        var player = heroes.LocationPlayer.Position;
        foreach (var entity in far)
            if (IsNear(entity, player)) entity.Set<PlayerNearbyMarker>();
        // An entity marked just above may turn up here again. It keeps its marker, because
        // position and reach are the same for both tests.
        foreach (var entity in near)
            if (!IsNear(entity, player)) entity.Remove<PlayerNearbyMarker>();
    }

    bool IsNear(Entity entity, Vector3 player)
    {
        ref var tracker = ref trackers.Get(entity);
        var reach = tracker.activationDistance * (scales.TryGet(entity, out var own) ? own.scale : 1);
        // Compares squares to spare the root. With an activationDistance of 10 and a scale of 1.5
        // the reach is 15: at 14 away 196 < 225 holds, at exactly 15 it is no longer near.
        return Vector3.DistanceSquared(tracker.position, player) < reach * reach;
    }
}
