namespace Grellix.Domain;

/// <summary>Saves the game as soon as the outermost command has ended.</summary>
public readonly record struct ForceUserDataSaveCommand : ICommand;

public sealed class ForceUserDataSaveCommandHandler : ICommandHandler<ForceUserDataSaveCommand>
{
    public void Execute(CommandContext context, ForceUserDataSaveCommand command) => context.RequestUserDataSave();
}

/// <summary>Stops the game's time while something covers it. Twice counts once.</summary>
public readonly record struct PauseCommand : ICommand;

public sealed class PauseCommandHandler : ICommandHandler<PauseCommand>
{
    internal const string Name = "Pause command";

    public void Execute(CommandContext context, PauseCommand command) => TimeScale.Pause(Name);
}

/// <summary>Time runs at its normal speed again, unless somebody else still holds it.</summary>
public readonly record struct ResumeCommand : ICommand;

public sealed class ResumeCommandHandler : ICommandHandler<ResumeCommand>
{
    public void Execute(CommandContext context, ResumeCommand command)
    {
        TimeScale.Resume(PauseCommandHandler.Name);
        if (TimeScale.IsPaused) return;
        TimeScale.StopSlowMotion();
        TimeScale.DeveloperFactor = 1;
    }
}

/// <summary>Notes when the game was played for the first time. As long as no second was played, it is now.</summary>
public readonly record struct RegisterFirstOpenTimeCommand : ICommand;

public sealed class RegisterFirstOpenTimeCommandHandler(GameData gameData, ITimeService time) : ICommandHandler<RegisterFirstOpenTimeCommand>
{
    public void Execute(CommandContext context, RegisterFirstOpenTimeCommand command)
    {
        if (gameData.Playtime.Seconds.Value <= 0) gameData.UserStats.FirstOpenTime.Value = time.Now;
    }
}

/// <summary>The place for changes that an account of an older game needs.</summary>
/// <param name="GameVersion">Of the game that wrote the save.</param>
public readonly record struct MigrateUserAccountCommand(int GameVersion) : ICommand;

public sealed class MigrateUserAccountCommandHandler(GameData gameData) : ICommandHandler<MigrateUserAccountCommand>
{
    /// <summary>With it the boat came to whoever has played before.</summary>
    const string BoatQuest = "Quest_Rocket_2";

    /// <summary>Since then the income is what the player himself earns.</summary>
    const int OwnIncome = 2;

    /// <summary>Of what somebody would earn who does everything right. Until he has hunted again, nobody knows better.</summary>
    const double CarefulShare = 0.1;

    /// <summary>What the crabs' hut sells had fewer and larger levels in the second and third version of the game. For each of them, from none on, the one that is worth at least as much today.</summary>
    static readonly (string Upgrade, int[] OfSecond, int[] OfThird)[] smallerLevels =
    [
        ("Bot_Catchers", [0, 2, 4, 6, 8], [0, 2, 3, 4, 6, 7, 8]),
        ("Bot_Delivers", [0, 3, 4, 6, 7, 8], [0, 2, 3, 4, 5, 6, 7, 8]),
        ("Bot_Catching_speed", [0, 2, 4, 6, 8, 10], []),
        ("Bot_Catchers_Cargo", [0, 2, 4, 6, 8, 10], []),
        ("Bot_Delivers_Cargo", [0, 2, 4, 6, 8, 10], []),
    ];

    public void Execute(CommandContext context, MigrateUserAccountCommand command)
    {
        if (!gameData.Properties.TryGetBool(GameProperties.Booleans.BoatComesLater.Name, out _))
            context.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.BoatComesLater, !(gameData.Quests.Lookup.TryGetValue(BoatQuest, out var quest) && quest.QuestFinished.Value)));
        if (command.GameVersion is 2 or 3) CountSmallerLevels(isSecond: command.GameVersion == 2);
        if (command.GameVersion >= OwnIncome) return;
        foreach (var currency in gameData.Currencies.Lookup)
            if (currency.HuntSeconds.Value == 0) currency.Gps.Value = (BigDouble)currency.Gps.Value * CarefulShare;
    }

    void CountSmallerLevels(bool isSecond)
    {
        foreach (var (upgrade, ofSecond, ofThird) in smallerLevels)
        {
            var levels = isSecond ? ofSecond : ofThird;
            if (gameData.Upgrades.Lookup.TryGetValue(upgrade, out var row) && row.Lvl.Value < levels.Length) row.Lvl.Value = levels[row.Lvl.Value];
        }
    }
}

/// <summary>Tells the publisher's kit the player's level.</summary>
public readonly record struct SyncLevelWithKestrelCommand : ICommand;

public sealed class SyncLevelWithKestrelCommandHandler(LocationsModel locations, IPylonGameProgression progression) : ICommandHandler<SyncLevelWithKestrelCommand>
{
    public void Execute(CommandContext context, SyncLevelWithKestrelCommand command) => progression.SetLevel(locations.Current.Level);
}
