/*
 * Starts, follows and ends walks that a NavAgent carries out. Update takes stop requests first,
 * then start requests, then the walks, with a commit between the passes because each selects by
 * components that the one before may have changed. Start gives the agent its destination and sets
 * the NavigationInProgressMarker; Walk copies the agent's velocity and remaining distance back to
 * the entity. Stop is the common end for a stop request, an arrival and a start that finds no
 * ground.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Leads those who walk over the ground to their goals. An agent is switched on only while it walks.</summary>
public sealed class NavMeshNavigationSystem(World world) : GameSystem
{
    /// <summary>From the middle of a house to open ground.</summary>
    const float FarthestOut = 20;

    readonly Filter stopping = world.Filter.With<NavMeshAgentComponent>().With<PositionComponent>().With<ResetNavigationRequestComponent>().Build();
    readonly Filter starting = world.Filter.With<NavMeshAgentComponent>().With<PositionComponent>().With<StartNavigationRequestComponent>().Build();
    readonly Filter walking = world.Filter.With<NavMeshAgentComponent>().With<SpeedComponent>()
        .With<NavigationInProgressMarker>().Without<ResetNavigationRequestComponent>().Build();

    readonly ComponentStore<NavMeshAgentComponent> agents = world.Store<NavMeshAgentComponent>();
    readonly ComponentStore<SpeedComponent> speeds = world.Store<SpeedComponent>();
    readonly ComponentStore<NavigationInProgressMarker> walks = world.Store<NavigationInProgressMarker>();
    readonly ComponentStore<VelocityComponent> velocities = world.Store<VelocityComponent>();

    public override void Update(float dt)
    {
        // Stops come before starts here: with both requests in one frame the old walk ends and the
        // new one begins.
        foreach (var entity in stopping)
        {
            entity.Remove<ResetNavigationRequestComponent>();
            Stop(entity, agents.Get(entity).agent);
        }

        world.Commit();
        foreach (var entity in starting) Start(entity);

        world.Commit();
        foreach (var entity in walking) Walk(entity);
    }

    void Start(Entity entity)
    {
        var agent = agents.Get(entity).agent;
        var request = entity.Get<StartNavigationRequestComponent>();
        entity.Remove<StartNavigationRequestComponent>();
        if (!agent.Enabled) agent.Transform.Position = entity.Get<PositionComponent>().position; // it may be drawn beside its place, even behind a closed gate
        agent.Enabled = true;
        if (!agent.IsOnGround && !ComeOut(entity, agent))
        {
            Stop(entity, agent);
            return;
        }

        agent.SetDestination(request.targetPoint);
        // The start point is read only now because ComeOut may have moved the entity. Progress
        // begins at 1 since it is the share still to go.
        walks.Set(entity, new NavigationInProgressMarker
        {
            startPoint = entity.Get<PositionComponent>().position,
            endPoint = request.targetPoint,
            progress = 1,
            updateDestination = request.updateDestination,
        });
    }

    /// <summary>A house has come up where it rested. Inside it nobody could catch it, nor would it ever leave.</summary>
    bool ComeOut(Entity entity, NavAgent agent)
    {
        ref var position = ref entity.Get<PositionComponent>().position;
        if (!world.Ground.Nearest(position with { Y = 0 }, FarthestOut, out var open)) return false;
        // Writing through the ref moves the entity itself, at its old height, so that it and its
        // agent come out together.
        position = open with { Y = position.Y };
        agent.Enabled = false;
        agent.Transform.Position = position;
        agent.Enabled = true; // it stands on the ground there
        return agent.IsOnGround;
    }

    void Walk(Entity entity)
    {
        ref var walker = ref agents.Get(entity);
        var agent = walker.agent;
        var speed = speeds.Get(entity).value;
        // The second test catches an agent whose speed was changed elsewhere while the entity's
        // own stayed the same.
        if (MathF.Abs(walker.lastSpeed - speed) > 0.01f || MathF.Abs(agent.speed - speed) > 0.01f) walker.lastSpeed = agent.speed = speed;

        ref var walk = ref walks.Get(entity);
        if (walk.updateDestination) agent.SetDestination(walk.endPoint);
        var left = agent.RemainingDistance;
        var whole = Vector3.Distance(walk.startPoint, walk.endPoint);
        // The agent's distance is set against the straight line and isn't clamped: 12 left on a
        // line of 10 gives 1.2. Equal start and end give 0.
        walk.progress = whole > 0 ? left / whole : 0;
        velocities.Set(entity, new VelocityComponent { velocity = agent.Velocity });
        // With a stopping distance of 0.5 the walk ends at 0.6 left. This must follow the velocity
        // set above, since Stop removes it; the other way round a resting entity would keep one.
        if (!agent.Enabled || left <= agent.stoppingDistance + 0.1f) Stop(entity, agent);
    }

    static void Stop(Entity entity, NavAgent agent)
    {
        agent.ClearPath();
        agent.Enabled = false;
        entity.Remove<NavigationInProgressMarker>();
        entity.Remove<VelocityComponent>();
    }
}
