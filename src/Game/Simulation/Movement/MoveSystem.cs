/*
 * Adds velocity times dt to positions, then blends rotations towards the direction of travel for
 * entities that also have a rotation speed.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Moves entities along their velocities and turns them to face the way they go.</summary>
public sealed class MoveSystem(World world) : GameSystem
{
    readonly Filter moving = world.Filter.With<PositionComponent>().With<VelocityComponent>().Build();
    readonly Filter turning = world.Filter.With<RotationComponent>().With<VelocityComponent>().With<RotationSpeedComponent>().Build();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<RotationComponent> rotations = world.Store<RotationComponent>();
    readonly ComponentStore<VelocityComponent> velocities = world.Store<VelocityComponent>();
    readonly ComponentStore<RotationSpeedComponent> rotationSpeeds = world.Store<RotationSpeedComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in moving) positions.Get(entity).position += velocities.Get(entity).velocity * dt;

        foreach (var entity in turning)
        {
            var velocity = velocities.Get(entity).velocity;
            // The limit applies to the squared length, so below 0.1 units per second the entity
            // keeps its facing; a velocity of zero has no direction to look in.
            if (velocity.LengthSquared() < 0.01f) continue;
            ref var rotation = ref rotations.Get(entity).rotation;
            // With a rotation speed of 5 and dt 0.02 the blend share is 0.1.
            rotation = Maths.Blend(rotation, Maths.LookRotation(velocity), rotationSpeeds.Get(entity).value * dt);
        }
    }
}
