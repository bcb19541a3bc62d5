/*
 * Answers each evolution event of the frame with the particles that the evolving hero carries in
 * its own component, and with a sound.
 */
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a hero: what is seen when it evolves.</summary>
public struct HeroEvolutionEffectComponent
{
    public Particles particles;
}

public sealed class HeroEvolutionEffectProvider : EntityProvider<HeroEvolutionEffectComponent>;

/// <summary>One sees and hears the creature evolve.</summary>
public sealed class HeroPlayEvolutionEffectSystem(World world, ISoundEffectService sounds) : GameSystem
{
    readonly EventStream<HeroEvolutionEventData> evolutions = world.Events<HeroEvolutionEventData>();

    public override void Update(float dt)
    {
        foreach (var evolution in evolutions)
        {
            if (!evolution.heroId.IsAlive || !evolution.heroId.TryGet<HeroEvolutionEffectComponent>(out var effect)) continue;
            effect.particles.Play();
            // The sound is that of a level gained. It stays behind the check above, so a hero that
            // is dead or has no effect component evolves in silence.
            sounds.PlayOneShot(SoundKeys.LevelUp);
        }
    }
}
