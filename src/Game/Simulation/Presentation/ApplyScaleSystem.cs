/*
 * Writes baseScale times scale from each ScaleComponent to the LocalScale of its root: at once for
 * ordinary entities, gradually for player heroes. An evolution event starts a countdown that the
 * player heroes share, and growth is spread over what is left of it. Outside the countdown
 * Maths.Step leads them to the target.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Gives things the size that their entities have. The player's creature grows and shrinks gently.</summary>
public sealed class ApplyScaleSystem(World world) : GameSystem
{
    const float ScaleTransitionSpeed = 8;

    /// <summary>It evolves so slowly that one sees it grow.</summary>
    const float EvolutionSeconds = 1.4f;

    readonly Filter scaled = world.Filter.With<ScaleComponent>().Without<PlayerHeroMarker>().Build();
    readonly Filter players = world.Filter.With<ScaleComponent>().With<PlayerHeroMarker>().Build();
    readonly ComponentStore<ScaleComponent> scales = world.Store<ScaleComponent>();
    readonly EventStream<HeroEvolutionEventData> evolutions = world.Events<HeroEvolutionEventData>();
    float evolutionLeft;

    public override void Update(float dt)
    {
        foreach (var entity in scaled)
        {
            ref var own = ref scales.Get(entity);
            var target = own.baseScale * own.scale;
            if (own.root is { } root && Vector3.DistanceSquared(root.LocalScale, target) >= 1e-10f) root.LocalScale = target;
        }

        if (!evolutions.IsEmpty) evolutionLeft = EvolutionSeconds;
        foreach (var entity in players)
        {
            ref var own = ref scales.Get(entity);
            var target = own.baseScale * own.scale;
            // A share of dt / evolutionLeft makes even steps towards a steady target: with dt 0.1
            // the first is 1/14 of the gap, the next 1/13 of the remaining 13/14, so 1/14 again.
            own.root.LocalScale = evolutionLeft > dt
                ? Vector3.Lerp(own.root.LocalScale, target, dt / evolutionLeft)
                : Maths.Step(own.root.LocalScale, target, ScaleTransitionSpeed * dt);
        }

        evolutionLeft -= dt;
    }
}
