namespace Grellix.Framework;

/// <summary>Lets developers see modifiers that change nothing.</summary>
public sealed class BoostsModule : IScriptableModule
{
    public string Name => "Boosts";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
    }

    public Task Install(ScriptableModule.Resolver resolver)
    {
        Later("GamePropertiesModel"); // its "show_nothing_boosts" becomes BoostValue.ShowNothingBoostsInDetails
        return Task.CompletedTask;
    }
}
