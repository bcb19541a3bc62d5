/*
 * Answers a UnitEatenEvent with a burst of particles on the hero that caught the unit, if the unit
 * carried extra currency and the active multiprogress event names an effect. The burst is
 * instantiated under the hero and kept in a component on it, so later meals with the same effect
 * only play it again. For the player's hero a sound follows, and at most once in this system's
 * life a message naming the currency.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a hero that has eaten a carrier: the burst of that event.</summary>
public struct MultiprogressHeroEatUnitEffectComponent
{
    public Template template;
    public SceneObject Parent;
    public Particles Particles;
}

/// <summary>What a carrier brought bursts when it is eaten. Who has never brought any home is told where it must go.</summary>
public sealed class MultiprogressEffectAfterUnitEatenSystem(
    World world, TimedEventsModel events, GameData gameData, CurrenciesModel currencies, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    bool hasTold;

    public override void Update(float dt)
    {
        if (meals.IsEmpty || gameData.IsPlayingGalaxySkirmora || events.ActiveMultiprogress?.EffectWhenEatUnit is not { Length: > 0 } effect) return;
        foreach (var meal in meals)
        {
            var hero = meal.catcherHeroEntityId;
            if (!meal.eatenUnitId.IsAlive || !meal.eatenUnitId.TryGet<UnitExtraCurrencyComponent>(out var extra) || !hero.IsAlive || !templates.TryGet(effect, out var template)) continue;
            if (!hero.TryGet<MultiprogressHeroEatUnitEffectComponent>(out var burst) || burst.template != template)
            {
                // A burst left from another effect goes first, because the Set below replaces the
                // component that refers to it.
                if (burst.Parent is not null) SceneObjectPool.Destroy(burst.Parent);
                if (!TryInstantiateParticles(hero, template, out burst)) continue;
                hero.Set(burst);
            }

            burst.Particles.Play();
            if (!hero.Has<PlayerHeroMarker>()) continue;
            sounds.PlayOneShot(SoundKeys.TwinkleCaught);
            // Any amount ever collected, even if spent since, shows that the player knows the way.
            if (hasTold || currencies.Get(extra.point.model.Currency).TotalCollected > BigDouble.Zero) continue;
            hasTold = true;
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.BRING_HOME, LocalizationService.Localize(extra.point.model.Currency)));
        }
    }

    static bool TryInstantiateParticles(Entity hero, Template template, out MultiprogressHeroEatUnitEffectComponent burst)
    {
        // A hero without a scene object leaves with this empty burst, and the caller then skips
        // the sound and the message too.
        burst = default;
        if (!hero.TryGet<SceneObjectComponent>(out var body)) return false;
        var instance = SceneObjectPool.Instantiate(template, default, Quaternion.Identity, body.sceneObject.Transform);
        // Puts the burst at the hero's own origin, whatever became of the default place passed
        // above.
        instance.Transform.LocalPosition = default;
        burst = new() { template = template, Parent = instance, Particles = instance.GetBelow<Particles>() ?? throw new InvalidOperationException($"'{instance.Name}' has no Particles") };
        return true;
    }
}
