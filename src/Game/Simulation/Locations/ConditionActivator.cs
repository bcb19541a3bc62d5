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
