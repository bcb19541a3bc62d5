/*
 * Changes constructions, upgrades and reactors directly for testing. Setting a level and the
 * reactor commands write the saved data themselves, past price and conditions, while buying
 * several levels goes through the normal UpgradeCommand and so keeps its rules.
 */
namespace Grellix.Domain;

/// <summary>Sets a construction to any level, also a lower one.</summary>
public readonly record struct SetConstructionLevelCommand(string ConstructionKey, int Level) : ICommand;

/// <summary>Buys several levels, as far as the purse and the cap allow.</summary>
public readonly record struct DebugUpgradeMultipleCommand(string UpgradeKey, int Count, string ConstructionKey) : ICommand;

/// <summary>Forgets all successes and all upgrades of the chances.</summary>
public readonly record struct ResetReactorCommand : ICommand;

/// <summary>Counts every reactor as successful.</summary>
public readonly record struct ActivateReactorCheatCommand : ICommand;

public sealed class SetConstructionLevelCommandHandler(ConstructionsModel constructions) : ICommandHandler<SetConstructionLevelCommand>
{
    public void Execute(CommandContext context, SetConstructionLevelCommand command)
    {
        // An unknown key ends the command without a message or a save.
        if (!constructions.TryGet(command.ConstructionKey, out var construction)) return;
        construction.Data.Lvl.Value = command.Level;
        // Runs after the level is written, so that the sync works with the new one.
        context.Execute(new SyncGamePropertiesCommand());
        context.RequestUserDataSave();
    }
}

public sealed class DebugUpgradeMultipleCommandHandler(UpgradesModel upgrades) : ICommandHandler<DebugUpgradeMultipleCommand>
{
    public void Execute(CommandContext context, DebugUpgradeMultipleCommand command)
    {
        var upgrade = upgrades.Get(command.UpgradeKey);
        // The availability is asked again before each purchase, since the one before may have
        // emptied the purse or reached the cap. With a Count of 10 and money for 3 levels it stops
        // after 3; a Count of 0 buys nothing.
        for (var i = 0; i < command.Count && upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available; i++)
            context.Execute(new UpgradeCommand(command.UpgradeKey, command.ConstructionKey, false));
    }
}

public sealed class ResetReactorCommandHandler(ReactorsModel reactors, UpgradesModel upgrades) : ICommandHandler<ResetReactorCommand>
{
    public void Execute(CommandContext context, ResetReactorCommand command)
    {
        foreach (var reactor in reactors.AllValues) reactor.Data.WasActivated.Value = false;
        // A ProbabilityKey marks the upgrades that raise a chance; those without one keep their
        // level.
        foreach (var upgrade in upgrades.AllValues)
            if (!string.IsNullOrEmpty(upgrade.ProbabilityKey))
                upgrade.Data.Lvl.Value = 0;
        context.RequestUserDataSave();
    }
}

public sealed class ActivateReactorCheatCommandHandler(ReactorsModel reactors) : ICommandHandler<ActivateReactorCheatCommand>
{
    public void Execute(CommandContext context, ActivateReactorCheatCommand command)
    {
        // Sets only the flag of success: the levels of the upgrades stay as they are.
        foreach (var reactor in reactors.AllValues) reactor.Data.WasActivated.Value = true;
    }
}
