namespace Grellix.Game;

/// <summary>What the systems would miss in the templates of creatures, their tentacles and skins.</summary>
sealed class HeroTemplatesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var hero in tables.Def.Heroes.Items)
        {
            Look(hero, "template", hero.template, static body => Has<HeroConfig>(body) ?? Has<NavMeshAgentProvider>(body) ?? Has<TransformProvider>(body));
            Look(hero, "rod_template", hero.rodTemplate, static tentacle => Has<FishingRodConfig>(tentacle) ?? Has<GrellixLegProvider>(tentacle));
        }

        foreach (var skin in tables.Def.HeroSkins.Items)
            if (skin.type.IsBody())
                foreach (var template in skin.templateVariants ?? []) Look(skin, "template_variants", template, FindMissing);

        void Look(object row, string column, string? address, Func<SceneObject, string?> findMissing)
        {
            if (Template.Find(address)?.Instantiate() is not { } instance) return; // other rules report it
            if (findMissing(instance) is { } missing) tables.Report(row, column, $"{CheckedColumn.KeyColumnOf(row.GetType()).Field.GetValue(row)}.{column}: '{address}' has no {missing}");
            instance.Destroy();
        }
    }

    /// <summary>A skin opens its mouth while the creature eats.</summary>
    static string? FindMissing(SceneObject skin)
    {
        if (skin.Get<HeroSkinConfig>() is not { subProviders: var providers }) return nameof(HeroSkinConfig);
        var animators = providers.Select(static provider => provider?.Object.Get<AnimatorProvider>()?.component.animator).OfType<Animator>();
        return animators.All(static animator => animator.IndexOfLayer(HeroAnimatorSystem.AttackLayerName) < 0) ? $"animator with the layer '{HeroAnimatorSystem.AttackLayerName}'" : null;
    }

    static string? Has<T>(SceneObject one) where T : Script => one.Get<T>() is null ? typeof(T).Name : null;
}
