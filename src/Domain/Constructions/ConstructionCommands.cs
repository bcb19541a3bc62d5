namespace Grellix.Domain;

/// <summary>Sets a construction to any level, also a lower one. For the debug console.</summary>
public readonly record struct SetConstructionLevelCommand(string ConstructionKey, int Level) : ICommand;

/// <summary>Counts a roll at the computer of a construction.</summary>
public readonly record struct SetRollCountConstructionCommand(string ConstructionKey) : ICommand;

public sealed class SetConstructionLevelCommandHandler(ConstructionsModel constructions) : ICommandHandler<SetConstructionLevelCommand>
{
    public void Execute(CommandContext context, SetConstructionLevelCommand command)
    {
        if (!constructions.TryGet(command.ConstructionKey, out var construction)) return;
        construction.Data.Lvl.Value = command.Level;
        context.Execute(new SyncGamePropertiesCommand());
        context.RequestUserDataSave();
    }
}

public sealed class SetRollCountConstructionCommandHandler(ConstructionsModel constructions) : ICommandHandler<SetRollCountConstructionCommand>
{
    public void Execute(CommandContext context, SetRollCountConstructionCommand command) => constructions.Get(command.ConstructionKey).Data.RollCount.Value += 1;
}
