namespace Grellix.Game;

/// <summary>Hands the player's velocity to its agent, which moves the creature over the ground at the end of the frame.</summary>
public sealed class PlayerNavMeshVelocityApplySystem(World world) : GameSystem
{
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<NavMeshAgentComponent>().With<VelocityComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var player in players) player.Get<NavMeshAgentComponent>().agent.Velocity = player.Get<VelocityComponent>().velocity;
    }
}
