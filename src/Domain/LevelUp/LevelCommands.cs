namespace Grellix.Domain;

/// <summary>Adds experience in the location that is played. Whoever shows level-ups raises the level.</summary>
public readonly record struct AddExpCommand(BigDouble ExpToAdd) : ICommand;

public sealed class AddExpCommandHandler(LocationsModel locations) : ICommandHandler<AddExpCommand>
{
    public void Execute(CommandContext context, AddExpCommand command)
    {
        var location = locations.Current;
        if (location.IsMaxed) return;
        location.Data.Exp.Value += command.ExpToAdd;
        context.Execute(new ExpGainedTriggerCommand((float)location.Exp.ToDoubleUnsafe()));
    }
}

/// <summary>Spends the experience of the location that is played for its next level.</summary>
public readonly record struct IncrementLevelCommand : ICommand;

/// <param name="levelIndex">From 0.</param>
/// <param name="level">As the player counts.</param>
public readonly record struct LevelUpEvent(int levelIndex, int level);

public sealed class IncrementLevelCommandHandler(LocationsModel locations) : ICommandHandler<IncrementLevelCommand>
{
    public void Execute(CommandContext context, IncrementLevelCommand command)
    {
        var location = locations.Current;
        if (location.IsMaxed) throw new InvalidOperationException("At max level");
        var exp = location.CurrentLevelExp;
        if (location.Exp < exp) throw new InvalidOperationException("No enough exp");

        location.Data.Exp.Value -= exp;
        if (location.HasNewLevelSystem)
        {
            location.Data.NewLevelIndex.Value++;
            location.Data.LevelIndex.Value = Math.Max(location.LevelIndex, location.ComputeAlignedOldLevelIndex());
        }
        else location.Data.LevelIndex.Value++;

        context.PublishEvent(new LevelUpEvent(location.CurrentLevelIndex, location.CurrentLevel));
        context.Execute(new SyncGamePropertiesCommand());
    }
}

/// <summary>Gives a level of the old system for nothing. The experience gathered for it is lost.</summary>
public readonly record struct IncrementLevelToNextCommand : ICommand;

public sealed class IncrementLevelToNextCommandHandler(LocationsModel locations, IPylonGameProgression progression) : ICommandHandler<IncrementLevelToNextCommand>
{
    public void Execute(CommandContext context, IncrementLevelToNextCommand command)
    {
        var location = locations.Current;
        if (location.AtMaxLevel) throw new InvalidOperationException("At max level");

        location.Data.Exp.Value = BigDouble.Zero;
        location.Data.LevelIndex.Value++;
        progression.LevelUp(location.Level);
        context.Execute(new SyncGamePropertiesCommand());
    }
}
