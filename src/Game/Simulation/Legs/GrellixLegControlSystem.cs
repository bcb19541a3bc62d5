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
            var target = entry.Entity.Get<FishingRodComponent>().fishingTarget;
            if (heroes.IsGrellixSleeping || !target.IsAlive) ClearGrellixLegTarget(leg);
            else TargetGrellixLegOn(leg, UnitAsideComponent.PositionOf(target));
        }
    }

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
