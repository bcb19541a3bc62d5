using System.Numerics;

namespace Grellix.Game;

/// <summary>Hands the player's velocity to its agent, which moves the creature over the ground at the end of the frame.</summary>
public sealed class PlayerNavMeshVelocityApplySystem(World world) : GameSystem
{
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<NavMeshAgentComponent>().With<VelocityComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var player in players) player.Get<NavMeshAgentComponent>().agent.Velocity = player.Get<VelocityComponent>().velocity + TakeKnock(player, dt);
    }

    static Vector3 TakeKnock(Entity player, float dt)
    {
        if (!player.Has<KnockComponent>()) return default;
        ref var knock = ref player.Get<KnockComponent>();
        var velocity = knock.velocity;
        if ((knock.secondsLeft -= dt) <= 0) player.Remove<KnockComponent>();
        return velocity;
    }
}
