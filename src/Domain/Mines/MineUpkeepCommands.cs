namespace Grellix.Domain;

/// <summary>Saves what a mine has produced so far, because its rate has changed.</summary>
/// <param name="ConstructionKey">The key of the mine, in spite of its name.</param>
public readonly record struct UpdateRateMinesCommand(string ConstructionKey) : ICommand;

/// <summary>Creates the saved mines.</summary>
public readonly record struct InitialConfigureMinesCommand : ICommand;

public sealed class UpdateRateMinesCommandHandler(MinesModel mines) : ICommandHandler<UpdateRateMinesCommand>
{
    public void Execute(CommandContext context, UpdateRateMinesCommand command) => mines.Get(command.ConstructionKey).RecalculateProductionAmount();
}

public sealed class InitialConfigureMinesCommandHandler(LookupCollection<MineDef> defs, GameData gameData, ITimeService time) : ICommandHandler<InitialConfigureMinesCommand>
{
    public void Execute(CommandContext context, InitialConfigureMinesCommand command)
    {
        foreach (var def in defs.Items)
        {
            var mine = gameData.Mines.Lookup.GetOrCreate(def.key, out var created);
            if (created) mine.LastUpdateDate.Value = time.Now;
        }
    }
}
