/*
 * Turns start requests into a NavigationInProgressMarker and then sets a level velocity straight
 * towards the end point. Positions are only read here; MoveSystem turns the velocity into
 * movement. Update takes starts first, then stops, then the walks, and Stop ends a walk by
 * removing both marker and velocity.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Leads those who fly straight to their goals.</summary>
public sealed class FlyingNavigationSystem(World world) : GameSystem
{
    readonly Filter starting = world.Filter.With<FlyingAgentComponent>().With<PositionComponent>().With<StartNavigationRequestComponent>().Build();
    readonly Filter stopping = world.Filter.With<FlyingAgentComponent>().With<PositionComponent>().With<ResetNavigationRequestComponent>().Build();
    readonly Filter walking = world.Filter.With<FlyingAgentComponent>().With<SpeedComponent>().With<PositionComponent>()
        .With<NavigationInProgressMarker>().Without<ResetNavigationRequestComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in starting)
        {
            entity.Set(new NavigationInProgressMarker
            {
                startPoint = entity.Get<PositionComponent>().position,
                endPoint = entity.Get<StartNavigationRequestComponent>().targetPoint,
            });
            entity.Remove<StartNavigationRequestComponent>();
        }

        foreach (var entity in stopping)
        {
            // Stops come after starts, so an entity that carries both requests in one frame ends
            // up without a walk.
            entity.Remove<StartNavigationRequestComponent>();
            entity.Remove<ResetNavigationRequestComponent>();
            Stop(entity);
        }

        world.Commit();
        foreach (var entity in walking)
        {
            var position = entity.Get<PositionComponent>().position;
            ref var walk = ref entity.Get<NavigationInProgressMarker>();
            var left = (walk.endPoint - position) with { Y = 0 };
            var whole = (walk.endPoint - walk.startPoint) with { Y = 0 };
            var direction = Maths.Direction(left);
            // From 0 to 10 and now at 12, whole is 10 and left is -2: the product is below 0, so
            // it has flown past. Equal start and end give 0 and stop too, which keeps the division
            // below from a zero length.
            if (direction == default || Vector3.Dot(whole, left) <= 0)
            {
                Stop(entity); // there, or past it
                continue;
            }

            // Progress is the share still to go: at 4 on the way from 0 to 10 it is 0.6.
            walk.progress = left.Length() / whole.Length();
            entity.Set(new VelocityComponent { velocity = direction * entity.Get<SpeedComponent>().value });
        }
    }

    static void Stop(Entity entity)
    {
        entity.Remove<NavigationInProgressMarker>();
        entity.Remove<VelocityComponent>();
    }
}
