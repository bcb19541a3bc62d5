using System.Numerics;

namespace Grellix.Game;

/// <summary>Gives things the size that their entities have. The player's creature grows and shrinks gently.</summary>
public sealed class ApplyScaleSystem(World world) : GameSystem
{
    const float ScaleTransitionSpeed = 8;

    readonly Filter scaled = world.Filter.With<ScaleComponent>().Without<PlayerHeroMarker>().Build();
    readonly Filter players = world.Filter.With<ScaleComponent>().With<PlayerHeroMarker>().Build();
    readonly ComponentStore<ScaleComponent> scales = world.Store<ScaleComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in scaled)
        {
            ref var own = ref scales.Get(entity);
            var target = own.baseScale * own.scale;
            if (own.root is { } root && Vector3.DistanceSquared(root.LocalScale, target) >= 1e-10f) root.LocalScale = target;
        }

        foreach (var entity in players)
        {
            ref var own = ref scales.Get(entity);
            own.root.LocalScale = Maths.Step(own.root.LocalScale, own.baseScale * own.scale, ScaleTransitionSpeed * dt);
        }
    }
}
