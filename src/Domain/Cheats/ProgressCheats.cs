namespace Grellix.Domain;

/// <param name="PlayTime">In minutes.</param>
public readonly record struct AddPlaytimeCheatCommand(int PlayTime) : ICommand;

/// <summary>Starts a booster from its beginning.</summary>
public readonly record struct ActivateTimeLimitedBoosterCheatCommand(LimitedTimedBoosterParameter Key) : ICommand;

/// <summary>Fills all jars that run up to their brim, or sets them to their milestone.</summary>
public readonly record struct SetPiggyBankToStateCheatCommand(bool ToFull) : ICommand;

/// <summary>Shows the areas in which boosters show up.</summary>
public readonly record struct SetLimitedBoosterDebugAreaCheatCommand(bool Enable) : ICommand;

/// <summary>Sets the level of the current location.</summary>
/// <param name="TargetLevel">As the player counts. What there isn't becomes the nearest that there is.</param>
/// <param name="SkipPresentation">Otherwise nothing happens: <c>SetPlayerLevelCheatFlow</c> shows each level on the way.</param>
public readonly record struct SetPlayerLevelCheatCommand(int TargetLevel, bool SkipPresentation) : ICommand;

public sealed class AddPlaytimeCheatCommandHandler(UdPlaytimeRepo playtime) : ICommandHandler<AddPlaytimeCheatCommand>
{
    public void Execute(CommandContext context, AddPlaytimeCheatCommand command)
    {
        playtime.Minutes.Value += command.PlayTime;
        playtime.Seconds.Value += command.PlayTime * 60;
    }
}

public sealed class ActivateTimeLimitedBoosterCheatCommandHandler(TimedLimitedBoostersModel boosters) : ICommandHandler<ActivateTimeLimitedBoosterCheatCommand>
{
    public void Execute(CommandContext context, ActivateTimeLimitedBoosterCheatCommand command) => boosters.ActivateBooster(command.Key);
}

public sealed class SetPiggyBankToStateCheatCommandHandler(PiggyBanksModel banks) : ICommandHandler<SetPiggyBankToStateCheatCommand>
{
    public void Execute(CommandContext context, SetPiggyBankToStateCheatCommand command)
    {
        foreach (var bank in banks.GetActivesPiggyBankModel()) bank.Data.CurrentCapacity.Value = command.ToFull ? bank.Capacity : bank.Milestone;
    }
}

public sealed class SetLimitedBoosterDebugAreaCheatCommanddHandler(BoostersSpawnsModel spawns) : ICommandHandler<SetLimitedBoosterDebugAreaCheatCommand>
{
    public void Execute(CommandContext context, SetLimitedBoosterDebugAreaCheatCommand command)
    {
        foreach (var spawn in spawns.Values) spawn.Data.ShowDebugRadius.Value = command.Enable;
    }
}

public sealed class SetPlayerLevelCheatCommandHandler(LocationsModel locations, IPylonGameProgression progression) : ICommandHandler<SetPlayerLevelCheatCommand>
{
    /// <summary>The nearest level that the location has.</summary>
    public static int Clamp(LocationModel location, int level) => Math.Max(1, Math.Min(level, (location.HasNewLevelSystem ? location.NewMaxLevelIndex : location.MaxLevelIndex) + 1));

    public void Execute(CommandContext context, SetPlayerLevelCheatCommand command)
    {
        var location = locations.Current;
        var level = Clamp(location, command.TargetLevel);
        if (!command.SkipPresentation || level == location.CurrentLevel) return;

        if (location.HasNewLevelSystem)
        {
            location.Data.NewLevelIndex.Value = level - 1;
            location.Data.LevelIndex.Value = location.ComputeAlignedOldLevelIndex();
        }
        else location.Data.LevelIndex.Value = level - 1;

        location.Data.Exp.Value = BigDouble.Zero;
        progression.SetLevel(level);
        context.Execute(new SyncGamePropertiesCommand());
        context.Execute(new LevelUpTriggerCommand());
    }
}

/// <summary>Sets the level of the first location.</summary>
/// <param name="Level">As the player counts.</param>
public readonly record struct SetLocationLevelCommand(int Level) : ICommand;

public sealed class SetLocationLevelCommandHandler(LocationsModel locations) : ICommandHandler<SetLocationLevelCommand>
{
    public void Execute(CommandContext context, SetLocationLevelCommand command)
    {
        var location = locations.Main.Data;
        location.LevelIndex.Value = command.Level - 1;
        location.Exp.Value = BigDouble.Zero;
    }
}
