/*
 * Moves SpeedComponent towards DesiredSpeedComponent for entities with an acceleration, in steps
 * scaled by the remaining gap and by Multiplier, which fades a temporary boost back to 1 and then
 * removes it.
 */
namespace Grellix.Game;

/// <summary>Brings speeds to what is desired, the faster the further they are off.</summary>
public sealed class AccelerationSystem(World world) : GameSystem
{
    const float SlowestWalk = 5;

    readonly Filter moving = world.Filter.With<DesiredSpeedComponent>().With<AccelerationComponent>().Build();
    readonly ComponentStore<DesiredSpeedComponent> desiredSpeeds = world.Store<DesiredSpeedComponent>();
    readonly ComponentStore<AccelerationComponent> accelerations = world.Store<AccelerationComponent>();
    readonly ComponentStore<AccelerationMultComponent> multipliers = world.Store<AccelerationMultComponent>();
    readonly ComponentStore<SpeedComponent> speeds = world.Store<SpeedComponent>();
    readonly ComponentStore<World3> inWorld3 = world.Store<World3>();

    public override void Update(float dt)
    {
        var decay = Math.Clamp(4 * dt, 0, 1);
        foreach (var entity in moving)
        {
            var goal = desiredSpeeds.Get(entity).value;
            var speed = speeds.TryGet(entity, out var current) ? current.value : 0;
            var acceleration = accelerations.Get(entity).value * Multiplier(entity, decay);
            // With goal 10, speed 0 and acceleration 2 the factor is about 3, so speed grows by
            // about 6 per second; near the goal the factor falls to 1. The 0.01 avoids a division
            // by 0 at goal 0.
            var step = acceleration * (2 * MathF.Abs(goal - speed) / (goal + 0.01f) + 1) * dt;
            // The goal must not be below 0, or the bounds cross and Math.Clamp throws.
            speed = Math.Clamp(Maths.Step(speed, goal, step), -goal, goal);
            speeds.Set(entity, new SpeedComponent { value = speed > SlowestWalk || inWorld3.Has(entity) ? speed : SlowestWalk });
        }
    }

    float Multiplier(Entity entity, float decay)
    {
        if (!multipliers.Has(entity)) return 1;
        ref var multiplier = ref multipliers.Get(entity).value;
        var before = multiplier;
        // With decay 0.1 a multiplier of 3 becomes 2.8, written through the ref so that the next
        // frame goes on from there.
        var value = multiplier += decay * (1 - multiplier);
        if (Maths.IsNearly(value, 1) || (value == before && decay > 0)) multipliers.Remove(entity); // short frames can't bring it all the way
        return value;
    }
}
