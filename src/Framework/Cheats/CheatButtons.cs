namespace Grellix.Framework;

public static class CheatButtonRegistryExtensions
{
    /// <summary>For buttons below this heading.</summary>
    public static ICheatButtonsRegistry In(this ICheatButtonsRegistry registry, string group) => registry.At(new(group));

    /// <summary>For buttons that share a row.</summary>
    /// <param name="registry">The registry.</param>
    /// <param name="format">Their name, with "{0}" where they differ.</param>
    public static ICheatButtonsRegistry Family(this ICheatButtonsRegistry registry, string format) => registry.At(registry.Place with { Family = format });

    /// <summary>For a button that is also looked for by these words.</summary>
    public static ICheatButtonsRegistry Known(this ICheatButtonsRegistry registry, string? by) => registry.At(registry.Place with { AlsoKnownAs = by });

    /// <summary>A button that executes a command, made anew for each press.</summary>
    public static void RegisterCommand<TCommand>(this ICheatButtonsRegistry registry, string name, Func<TCommand> makeCommand) where TCommand : struct, ICommand =>
        registry.RegisterAction(name, () => World.Default.Execute(makeCommand()));

    /// <summary>A button that gives the player a reward.</summary>
    public static void RegisterDrop(this ICheatButtonsRegistry registry, string name, Func<Drop> makeDrop) =>
        registry.RegisterCommand(name, () => new AddDropCheatCommand(makeDrop()));
}

/// <summary>Queues a reward from the debug console.</summary>
public readonly record struct AddDropCheatCommand(Drop Drop) : ICommand;

public sealed class AddDropCheatCommandHandler : ICommandHandler<AddDropCheatCommand>
{
    public void Execute(CommandContext context, AddDropCheatCommand command) =>
        context.Execute(new QueueDropCommand(command.Drop, DropSourceType.InGame, "cheat", "cheat_console", false, ScreenType.General));
}
