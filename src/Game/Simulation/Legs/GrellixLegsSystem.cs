/*
 * Each frame brings the leg records up to date with their entities, handles the one-shot markers,
 * settles who sleeps, and only then moves the legs. Legs with the same origin transform share a
 * group, through which they limit how many step at once and learn whether their body is in view.
 * The group's step count is rebuilt from zero before any leg moves, so the order of the passes in
 * the update matters.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Moves the legs and tentacles of all creatures in view. A leg steps by shrinking to nothing and growing out again to another place.</summary>
public sealed class GrellixLegsSystem(World world, HeroesModel heroes) : GameSystem
{
    /// <summary>A body is out of view, but its longest tentacle may not be.</summary>
    const float Margin = 30;

    readonly Filter forcedToStep = world.Filter.With<GrellixLegComponent>().With<GrellixLegForceReStepMarker>().Build();
    readonly Filter forcedToRescale = world.Filter.With<GrellixLegComponent>().With<GrellixLegForceRescaleMarker>().Build();
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<SceneObjectComponent>().Build();
    readonly ComponentStore<GrellixLegComponent> configs = world.Store<GrellixLegComponent>();
    readonly ComponentStore<GrellixLegTargetComponent> targets = world.Store<GrellixLegTargetComponent>();
    readonly Dictionary<Transform, GrellixLegGroup> groups = [];
    EntityStates<GrellixLeg>? legs;

    public override void Wake() => legs = EntityStates(world.Filter.With<GrellixLegComponent>().Build(), Make, Forget);

    public override void Update(float dt)
    {
        legs!.Process();
        foreach (var leg in forcedToStep)
        {
            leg.Remove<GrellixLegForceReStepMarker>();
            // At size 0 and shrinking, a walking leg that steps by itself picks a new foothold in
            // this same frame's update.
            if (legs.Has(leg)) legs[leg].Collapse();
        }

        foreach (var leg in forcedToRescale) leg.Remove<GrellixLegForceRescaleMarker>(); // all do so below

        // Has to come before the legs move: a sleeping leg that finds no pose wakes itself up.
        SetPlayerLegsSleeping(heroes.IsGrellixSleeping);
        GroundBox? view = cameras.TryFirst(out var camera) ? GroundBox.SeenBy(camera.Get<MainCameraComponent>()) : null;
        // Without a camera each group counts as seen.
        foreach (var group in groups.Values) (group.Stepping, group.IsSeen) = (0, view?.Meets(group.Body!.Position, default, Margin) ?? true);
        // A separate pass, since a leg may step only while its group's count is below 4. With
        // three counted here, the first due leg makes it four, and the next has to wait, though at
        // most 0.25 seconds.
        foreach (var entry in legs) entry.Record.Count(configs.Get(entry.Entity));
        foreach (var entry in legs)
        {
            // By reference, because the update writes the current scale back into the component.
            ref var config = ref configs.Get(entry.Entity);
            if (config.origin is null) continue; // reported when it was made
            Vector3? target = targets.TryGet(entry.Entity, out var own) ? own.targetPosition : null;
            GrellixLegIdleConfig? sleep = entry.Entity.TryGet<GrellixSleepStateComponent>(out var asleep) ? asleep.pose : null;
            entry.Record.Update(ref config, target, sleep, dt);
        }
    }

    public override void Dispose() => groups.Clear();

    GrellixLeg Make(Entity entity)
    {
        var config = configs.Get(entity);
        var body = config.legsOrigin ?? config.rootTransform;
        // A leg without an origin gets a group under its own root.
        if (!groups.TryGetValue(body, out var group)) groups.Add(body, group = new GrellixLegGroup { Body = body });
        group.Legs++;
        return new GrellixLeg(config, group);
    }

    /// <summary>Helpers and skins change often, so a body is forgotten with its last leg.</summary>
    void Forget(Entity entity, GrellixLeg leg)
    {
        if (--leg.Group.Legs == 0) groups.Remove(leg.Group.Body!);
    }

    /// <summary>Only the player's creature sleeps. The legs of bots walk on.</summary>
    void SetPlayerLegsSleeping(bool sleeping)
    {
        foreach (var entry in legs!)
        {
            var leg = entry.Record;
            // Skipping legs already in the wanted state keeps their sway phase from being drawn
            // anew each frame.
            if (leg.IsSleeping == sleeping || !IsOfPlayer(configs.Get(entry.Entity).legsOrigin)) continue;
            if (sleeping)
            {
                leg.FallAsleep();
                entry.Entity.Set(new GrellixSleepStateComponent { pose = configs.Get(entry.Entity).idleConfig });
            }
            else
            {
                leg.WakeUp();
                entry.Entity.Remove<GrellixSleepStateComponent>();
            }
        }
    }

    bool IsOfPlayer(Transform? legsOrigin)
    {
        if (!players.TryFirst(out var player)) return false;
        var body = player.Get<SceneObjectComponent>().sceneObject.Transform;
        // Starts at the origin itself and climbs through its parents, so a null origin gives
        // false.
        for (var at = legsOrigin; at is not null; at = at.Parent)
            if (at == body) return true;
        return false;
    }
}
