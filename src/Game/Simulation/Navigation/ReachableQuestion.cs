namespace Grellix.Game;

/// <summary>An entity of its own for a system that asks whether points can be reached, so that it gets no answer meant for others.</summary>
public struct ReachableQuestion
{
    public static Entity Create(World world)
    {
        var entity = world.CreateEntity();
        entity.Set<ReachableQuestion>();
        return entity;
    }
}
