namespace Grellix.Game;

/// <summary>Shows an object as long as a formula about the game holds.</summary>
public sealed class ConditionActivator : Script
{
    public string condition = "";
    public SceneObject target = null!;

    /// <summary>Shows it as long as the formula doesn't hold.</summary>
    public bool inverse;

    protected override void OnStarted()
    {
        var formulas = App.Current!.Container.Get<AppSharedFormulaContext>();
        var predicate = new FormulaPredicate(condition);
        Reaction.On(Lifetime, () => predicate.Calc(formulas) != inverse, isShown => target.Active = isShown);
    }
}

/// <summary>What the conditions in a place read must have a value.</summary>
sealed class SceneConditionsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var location in tables.Def.Locations.Items)
        {
            if (!Assets.Has(AssetKind.Scenes, location.locationScene)) continue;
            var scene = Scenes.Add(location.locationScene).Result;
            foreach (var activator in Scenes.GetAll<ConditionActivator>(inactive: true))
                if (FormulasRule.FindMistake(activator.condition, tables) is { } mistake)
                    tables.Report(Assets.NameOf(AssetKind.Scenes, location.locationScene), 1, $"'{activator.condition}': {mistake}");
            Scenes.Leave(scene);
        }
    }
}
