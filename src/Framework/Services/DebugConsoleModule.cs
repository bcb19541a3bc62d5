/*
 * Puts developers' buttons and editable game properties into the debug console. The module gives
 * the console its headings, then registers the two registries that other modules resolve. A button
 * goes straight to the console. A property becomes a console variable whose shown number follows
 * the game, while an edit goes to the world as a command. Both registries bind what they add to
 * their lifetime, and they change place or group by making a new registry.
 */
using System.Collections.Immutable;

namespace Grellix.Framework;

/// <summary>The headings of the console.</summary>
public static class ConsoleGroups
{
    public const string Clock = "Clock and speed";
    public const string Currencies = "Currencies";
    public const string Levels = "Levels";
    public const string Quests = "Quests and missions";
    public const string Buildings = "Buildings";
    public const string Creature = "Creature";
    public const string Places = "Places";
    public const string Offers = "Offers and events";
    public const string Tests = "Tests and saves";

    /// <summary>
    /// The module hands this list to the console as its groups, so a heading added above must be
    /// added here as well.
    /// </summary>
    public static readonly ImmutableArray<string> All = [Clock, Currencies, Levels, Quests, Buildings, Creature, Places, Offers, Tests];
}

/// <summary>Takes the developers' buttons. While the debug console is off, nothing happens.</summary>
public interface ICheatButtonsRegistry
{
    /// <summary>Where its buttons stand.</summary>
    DebugPlace Place { get; }

    /// <summary>The same registry for buttons that stand somewhere else.</summary>
    ICheatButtonsRegistry At(DebugPlace place);

    void RegisterAction(string name, Action action);
}

/// <summary>Shows game properties in the debug console, where developers can change them.</summary>
public interface ICheatGamePropertiesRegistry
{
    /// <summary>The same registry for variables of another group.</summary>
    ICheatGamePropertiesRegistry In(string group);

    void Register(BoolGamePropertyName name);

    void Register(IntGamePropertyName name, int defaultValue = 0);

    /// <param name="name">The property.</param>
    /// <param name="refuse">Says why a number can't be used, or nothing.</param>
    void Register(FloatGamePropertyName name, Func<float, string?>? refuse = null);

    /// <summary>Adds the value to the property.</summary>
    void SetNewValue(FloatGamePropertyName name, float value);
}

public sealed class DebugConsoleCheatButtonsRegistry(Lifetime lifetime) : ICheatButtonsRegistry
{
    public DebugPlace Place { get; private init; } = new(ConsoleGroups.Tests);

    /// <summary>
    /// Makes a new registry, so buttons that are registered through this one later keep their
    /// place.
    /// </summary>
    public ICheatButtonsRegistry At(DebugPlace place) => new DebugConsoleCheatButtonsRegistry(lifetime) { Place = place };

    public void RegisterAction(string name, Action action) => DebugConsole.AddButton(lifetime, name, action, Place);
}

public sealed class DebugConsoleCheatGamePropertiesRegistry(Lifetime lifetime, World world, GamePropertiesModel properties) : ICheatGamePropertiesRegistry
{
    /// <summary>
    /// Set only by In, on the new registry, before anybody else can see it. Without In, variables
    /// land under the tests.
    /// </summary>
    string group = ConsoleGroups.Tests;

    public ICheatGamePropertiesRegistry In(string group) => new DebugConsoleCheatGamePropertiesRegistry(lifetime, world, properties) { group = group };

    public void Register(BoolGamePropertyName name)
    {
        if (DebugConsole.IsEnabled)
            Show(new DebugVariable<bool>(name.Name) { Place = new(group) }, () => properties.Get(name), value => world.Execute(new SetBoolGamePropertyCommand(name, value)));
    }

    public void Register(IntGamePropertyName name, int defaultValue = 0)
    {
        // The default goes to the console variable alone: neither the read nor the command uses
        // it, so it doesn't change the saved property.
        if (DebugConsole.IsEnabled)
            Show(new DebugVariable<int>(name.Name, defaultValue) { Place = new(group) }, () => properties.Get(name), value => world.Execute(new SetIntGamePropertyCommand(name, value)));
    }

    public void Register(FloatGamePropertyName name, Func<float, string?>? refuse = null)
    {
        // The check goes along with the variable and is for numbers entered there. SetNewValue
        // doesn't ask it.
        if (DebugConsole.IsEnabled)
            Show(new DebugVariable<float>(name.Name) { Place = new(group), Refuse = refuse }, () => properties.Get(name), value => world.Execute(new SetFloatGamePropertyCommand(name, value)));
    }

    /// <summary>
    /// Adds rather than sets: with 1.5 saved, a value of 2 sends a command for 3.5.
    /// </summary>
    public void SetNewValue(FloatGamePropertyName name, float value)
    {
        if (DebugConsole.IsEnabled) world.Execute(new SetFloatGamePropertyCommand(name, properties.Get(name) + value));
    }

    /// <summary>The console always shows the saved value, also when an edit wasn't taken.</summary>
    void Show<T>(DebugVariable<T> variable, Func<T> getSaved, Action<T> save) where T : struct, IParsable<T>
    {
        // Carries each change of the property to the console, whoever made it. It is set silently
        // so that it doesn't count as an edit and get saved again.
        Reaction.On(lifetime, getSaved, variable.SetSilently);
        variable.Edited += value =>
        {
            // The saved value goes back first, because a command that changes nothing gives the
            // reaction above nothing to report. With 3 saved and 5 entered, the console returns to
            // 3, and shows 5 only once the property is 5.
            variable.SetSilently(getSaved());
            save(value);
        };
        DebugConsole.AddVariable(lifetime, variable);
    }
}

public sealed class DebugConsoleModule : IScriptableModule
{
    public string Name => "Debug Console";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
        module.Provides<ICheatButtonsRegistry>();
        module.Provides<ICheatGamePropertiesRegistry>();
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        // Comes before the registrations, so the headings are there when a module that waited for
        // a registry adds its first entry.
        DebugConsole.Groups = ConsoleGroups.All;
        await resolver.Register<ICheatButtonsRegistry>().ToAsync<DebugConsoleCheatButtonsRegistry>();
        await resolver.Register<ICheatGamePropertiesRegistry>().ToAsync<DebugConsoleCheatGamePropertiesRegistry>();
    }
}
