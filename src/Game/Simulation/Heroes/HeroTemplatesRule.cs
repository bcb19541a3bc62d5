/*
 * Checks the tables of heroes and skins for templates that lack scripts or an animator layer. Each
 * template is handed to Look with a function that returns null when nothing is missing, or else a
 * text that names it.
 */
namespace Grellix.Game;

/// <summary>What the systems would miss in the templates of creatures, their tentacles and skins.</summary>
sealed class HeroTemplatesRule : TemplatesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var hero in tables.Def.Heroes.Items)
        {
            // The chain stops at the first gap, so a body without HeroConfig and TransformProvider
            // is reported for HeroConfig only.
            Look(tables, hero, "template", hero.template, static body => Lacks<HeroConfig>(body) ?? Lacks<NavMeshAgentProvider>(body) ?? Lacks<TransformProvider>(body));
            Look(tables, hero, "rod_template", hero.rodTemplate, static tentacle => Lacks<FishingRodConfig>(tentacle) ?? Lacks<GrellixLegProvider>(tentacle));
        }

        foreach (var skin in tables.Def.HeroSkins.Items)
            if (skin.type.IsBody())
                foreach (var template in skin.templateVariants ?? []) Look(tables, skin, "template_variants", template, FindMissing);
    }

    /// <summary>A skin opens its mouth while the creature eats.</summary>
    static string? FindMissing(SceneObject skin)
    {
        if (skin.Get<HeroSkinConfig>() is not { subProviders: var providers }) return $"has no {nameof(HeroSkinConfig)}";
        var animators = providers.Select(static provider => provider?.Object.Get<AnimatorProvider>()?.component.animator).OfType<Animator>();
        // One animator with the layer is enough. Empty providers and those without an animator
        // have dropped out, and All is true for an empty list, so a skin with no animator is
        // reported too.
        return animators.All(static animator => animator.IndexOfLayer(HeroAnimatorSystem.AttackLayerName) < 0) ? $"has no animator with the layer '{HeroAnimatorSystem.AttackLayerName}'" : null;
    }

    static string? Lacks<T>(SceneObject one) where T : Script => one.Get<T>() is null ? $"has no {typeof(T).Name}" : null;
}
