namespace Grellix.Framework;

/// <summary>Takes the developers' buttons. While the debug console is off, nothing happens.</summary>
public interface ICheatButtonsRegistry
{
    void RegisterAction(string name, Action action);
}

/// <summary>Shows game properties in the debug console, where developers can change them.</summary>
public interface ICheatGamePropertiesRegistry
{
    void Register(BoolGamePropertyName name);

    void Register(IntGamePropertyName name, int defaultValue = 0);

    void Register(FloatGamePropertyName name);

    /// <summary>Adds the value to the property.</summary>
    void SetNewValue(FloatGamePropertyName name, float value);
}

public sealed class DebugConsoleCheatButtonsRegistry(Lifetime lifetime) : ICheatButtonsRegistry
{
    public void RegisterAction(string name, Action action) => DebugConsole.AddButton(lifetime, name, action);
}

public sealed class DebugConsoleCheatGamePropertiesRegistry(Lifetime lifetime, World world, GamePropertiesModel properties) : ICheatGamePropertiesRegistry
{
    public void Register(BoolGamePropertyName name) =>
        Show(new DebugVariable<bool>(name.Name), () => properties.Get(name), value => world.Execute(new SetBoolGamePropertyCommand(name, value)));

    public void Register(IntGamePropertyName name, int defaultValue = 0) =>
        Show(new DebugVariable<int>(name.Name, defaultValue), () => properties.Get(name), value => world.Execute(new SetIntGamePropertyCommand(name, value)));

    public void Register(FloatGamePropertyName name) =>
        Show(new DebugVariable<float>(name.Name), () => properties.Get(name), value => world.Execute(new SetFloatGamePropertyCommand(name, value)));

    public void SetNewValue(FloatGamePropertyName name, float value)
    {
        if (DebugConsole.IsEnabled) world.Execute(new SetFloatGamePropertyCommand(name, properties.Get(name) + value));
    }

    /// <summary>The console always shows the saved value, also when an edit wasn't taken.</summary>
    void Show<T>(DebugVariable<T> variable, Func<T> getSaved, Action<T> save) where T : struct, IParsable<T>
    {
        if (!DebugConsole.IsEnabled) return;
        Reaction.On(lifetime, getSaved, variable.SetSilently);
        variable.Edited += value =>
        {
            variable.SetSilently(getSaved());
            save(value);
        };
        DebugConsole.AddVariable(lifetime, variable);
    }
}

public static class CheatButtonRegistryExtensions
{
    /// <summary>A button that executes a command, made anew for each press.</summary>
    public static void RegisterCommand<TCommand>(this ICheatButtonsRegistry registry, string name, Func<TCommand> makeCommand) where TCommand : struct, ICommand =>
        registry.RegisterAction(name, () => World.Default.Execute(makeCommand()));

    /// <summary>A button that gives the player a reward.</summary>
    public static void RegisterDrop(this ICheatButtonsRegistry registry, string name, Func<Drop> makeDrop) =>
        registry.RegisterCommand(name, () => new AddDropCheatCommand(makeDrop()));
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
        await resolver.Register<ICheatButtonsRegistry>().ToAsync<DebugConsoleCheatButtonsRegistry>();
        await resolver.Register<ICheatGamePropertiesRegistry>().ToAsync<DebugConsoleCheatGamePropertiesRegistry>();
    }
}
