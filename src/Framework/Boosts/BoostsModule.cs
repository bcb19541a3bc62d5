/*
 * Registers a console property and connects it to the breakdown of boost values.
 */
namespace Grellix.Framework;

/// <summary>Lets developers see modifiers that change nothing.</summary>
public sealed class BoostsModule : IScriptableModule
{
    public string Name => "Boosts";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var properties = await resolver.Get<GamePropertiesModel>();
        (await resolver.Get<ICheatGamePropertiesRegistry>()).In(ConsoleGroups.Creature).Register(AppGameProperties.ShowNothingBoostsInDetails);
        // The property is read at each call, so switching it shows in the next enumeration without
        // another install.
        BoostValue.ShowNothingBoostsInDetails = () => properties.Get(AppGameProperties.ShowNothingBoostsInDetails);
    }
}
