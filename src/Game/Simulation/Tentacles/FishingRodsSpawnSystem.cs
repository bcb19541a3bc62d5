/*
 * Each update compares a hero's currentRods with the whole part of its model's RodsCount and calls
 * Grow or Shrink until the two agree; inactive heroes are skipped and keep what they have. Grow
 * instantiates the hero's template, wraps it in a new entity and appends that to the list, and
 * Shrink takes from its end. For the player, ShowBooster then picks which of two renderers is
 * active. Disposal and the view switches go through the filter of rod entities instead, not
 * through the heroes.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Gives each hero as many tentacles as it may have, and the look that they have now.</summary>
public sealed class FishingRodsSpawnSystem(World world, TemplateCache templates, TimedLimitedBoostersModel boosters) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().With<SceneObjectComponent>().Build();
    readonly Filter rods = world.Filter.With<FishingRodComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in heroes)
        {
            ref var hero = ref entity.Get<HeroComponent>();
            if (!hero.active) continue;
            // A RodsCount of 3.7 gives 3 tentacles. A hero that delivers gets 0, so the second
            // loop below takes away those it still has.
            var count = hero.model.BotBehaviour == BotBehaviour.Deliver ? BigDouble.Zero : BigDouble.Floor(hero.model.RodsCount); // carriers have their hands full
            while (hero.currentRods.Count < count) Grow(entity, ref hero);
            while (hero.currentRods.Count > count) Shrink(ref hero);
            if (hero.model.IsPlayer) ShowBooster(hero);
        }
    }

    public override void Dispose()
    {
        foreach (var rod in rods)
        {
            FishingRodsHuntSystem.CleanupRod(rod);
            rod.Destroy();
        }
    }

    /// <summary>Hides the tentacles that are out while something else is shown. The creature still has all of them: they rest at its body.</summary>
    public void DisableRodsView() => SetView(false);

    public void EnableRodsView() => SetView(true);

    void SetView(bool enabled)
    {
        // This sets Enabled on the renderer, while ShowBooster sets Active on the renderer's
        // object, so neither switch overwrites the other.
        foreach (var entity in rods) entity.Get<FishingRodComponent>().renderer.Enabled = enabled;
    }

    void Grow(Entity hero, ref HeroComponent component)
    {
        var instance = templates.Get(component.model.RodTemplate).Instantiate(hero.Get<SceneObjectComponent>().sceneObject.Transform);
        instance.Transform.LocalPosition = default;
        instance.Transform.LocalRotation = Quaternion.Identity;
        var config = instance.Get<FishingRodConfig>() ?? throw new InvalidOperationException($"'{component.model.RodTemplate}' has no FishingRodConfig");
        // ShowBooster runs for the player alone, so with other heroes this is what keeps the
        // boosted look off.
        config.boostRenderer.Object.Active = false;
        if (hero.TryGet<VisualRootComponent>(out var body)) config.restingRenderer?.Transform.SetParent(body.visualRoot, keepPlace: false); // a tentacle that is drawn in shrinks to nothing

        var rod = world.CreateEntity();
        rod.Set(new FishingRodComponent
        {
            sceneObjectInternal = instance,
            renderer = config.renderer,
            boosterRenderer = config.boostRenderer,
            restingRenderer = config.restingRenderer,
            defaultMaterial = config.renderer.SharedMaterial,
            heroEntity = hero,
        });
        component.currentRods.Add(rod);
        if (component.model.IsPlayer) SkinColors.PaintTentacles(hero);
    }

    static void Shrink(ref HeroComponent hero)
    {
        var rod = hero.currentRods[^1];
        hero.currentRods.RemoveAt(hero.currentRods.Count - 1);
        // A dead entity has no component left to clean up, so only its place in the list goes.
        if (!rod.IsAlive) return;
        FishingRodsHuntSystem.CleanupRod(rod);
        // Grow may have moved the resting renderer under the hero's visual root, where destroying
        // the tentacle's own object wouldn't take it along.
        rod.Get<FishingRodComponent>().restingRenderer?.Object.Destroy();
        rod.Get<FishingRodComponent>().sceneObjectInternal.Destroy();
        rod.Destroy();
    }

    void ShowBooster(in HeroComponent hero)
    {
        var isBoosted = boosters.IsBoosted(hero.model, BoosterEffects.CatchingSpeed);
        foreach (var entity in hero.currentRods)
        {
            if (!entity.IsAlive) return;
            ref var rod = ref entity.Get<FishingRodComponent>();
            rod.renderer.Object.Active = !isBoosted;
            rod.boosterRenderer.Object.Active = isBoosted;
        }
    }
}
