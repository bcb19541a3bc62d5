namespace Grellix.Game;

/// <summary>Lets the agents have the last word on where their entities are. The height stays the entity's own.</summary>
public sealed class NavMeshSyncSystem(World world) : GameSystem
{
    readonly Filter walkers = world.Filter.With<NavMeshAgentComponent>().With<PositionComponent>().Build();
    readonly ComponentStore<NavMeshAgentComponent> agents = world.Store<NavMeshAgentComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in walkers)
        {
            var agent = agents.Get(entity).agent;
            if (!agent.Enabled) continue;
            ref var position = ref positions.Get(entity).position;
            position = agent.NextPosition with { Y = position.Y };
        }
    }
}
