using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets the legs on the tentacles reach for what these hold.</summary>
public sealed class GrellixLegControlSystem(World world, HeroesModel heroes) : GameSystem
{
    const int WidestTurn = 20;

    EntityStates<Entity>? legs;

    public override void Wake() =>
        legs = EntityStates(world.Filter.With<FishingRodComponent>().Build(), InitRodLeg, static (_, leg) => ClearGrellixLegTarget(leg));

    public override void Update(float dt)
    {
        legs!.Process();
        foreach (var entry in legs)
        {
            var leg = entry.Record;
            if (!leg.IsAlive) continue;
            var rod = entry.Entity.Get<FishingRodComponent>();
            if (heroes.IsGrellixSleeping || !rod.fishingTarget.IsAlive) ClearGrellixLegTarget(leg);
            else TargetGrellixLegOn(leg, EndOf(rod) + InFlight(rod.fishingTarget, leg));
        }
    }

    /// <summary>Where it holds its unit. Some are held however far away the hero runs: then it only points there.</summary>
    static Vector3 EndOf(in FishingRodComponent rod)
    {
        var place = UnitAsideComponent.PositionOf(rod.fishingTarget);
        if (!rod.heroEntity.IsAlive) return place;
        var hero = rod.heroEntity.Get<HeroComponent>();
        var unit = rod.fishingTarget.Get<UnitComponent>();
        var (distance, longest) = (FishingRodsHuntSystem.DistanceTo(hero, unit.position), FishingRodsHuntSystem.LongestHold(hero.model, unit.model));
        return distance > longest ? Vector3.Lerp(hero.position, place, longest / distance) : place;
    }

    /// <summary>Who flies to the mouth turns over and gets small. The tentacle would end beside him, as a stub.</summary>
    /// <param name="unit">Whom it holds.</param>
    /// <param name="leg">It aims at the middle of his body, as long as he stands.</param>
    static Vector3 InFlight(Entity unit, Entity leg) =>
        unit.Has<UnitFsmStates.JumpingToHero>() && unit.TryGet<RotationComponent>(out var turn) && unit.TryGet<ScaleComponent>(out var size) && leg.TryGet<GrellixLegComponent>(out var aim)
            ? Vector3.Transform(aim.targetOffset, turn.rotation) * size.baseScale.Y - aim.targetOffset
            : default;

    /// <summary>The tentacle's leg, or no entity. Each leaves the body another way, so that they don't lie in each other.</summary>
    public static Entity InitRodLeg(Entity rod)
    {
        if (rod.Get<FishingRodComponent>().sceneObjectInternal.GetBelow<GrellixLegProvider>()?.Entity is not { IsAlive: true } leg) return default;
        ref var handle = ref leg.Get<GrellixLegComponent>().handle1;
        handle = Vector3.Transform(handle, Quaternion.CreateFromAxisAngle(Vector3.UnitY, Chance.Whole(-WidestTurn, WidestTurn) * (MathF.PI / 180)));
        return leg;
    }

    public static void TargetGrellixLegOn(Entity leg, Vector3 targetPosition) => leg.Set(new GrellixLegTargetComponent { targetPosition = targetPosition });

    public static void ClearGrellixLegTarget(Entity leg)
    {
        if (leg.IsAlive) leg.Remove<GrellixLegTargetComponent>();
    }
}
