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
                foreach (var template in skin.templateVariants ?? []) Look(skin, "template_variants", template, Has<HeroSkinConfig>);

        void Look(object row, string column, string? address, Func<SceneObject, string?> findMissing)
        {
            if (address is null || !Assets.Has(AssetKind.Templates, address)) return; // reported as a reference that leads nowhere
            var instance = Template.At(address).Instantiate();
            if (findMissing(instance) is { } missing) tables.Report(row, column, $"{CheckedColumn.KeyColumnOf(row.GetType()).Field.GetValue(row)}.{column}: '{address}' has no {missing}");
            instance.Destroy();
        }
    }

    static string? Has<T>(SceneObject one) where T : Script => one.Get<T>() is null ? typeof(T).Name : null;
}
