namespace Grellix.Domain;

/// <summary>Pays for the flight to a planet. Only the next one can be flown to.</summary>
/// <returns>Whether it is paid. Without that nobody starts.</returns>
public readonly record struct BuyMinigameEntranceCommand(MinigameEventModel Model, int PlanetIndex) : ICommand<bool>;

/// <summary>Creates the records of new planets and skies.</summary>
public readonly record struct ConfigureMinigamesCommand : ICommand;

/// <summary>Creates the records of new reward settings.</summary>
public readonly record struct InitialConfigureMinigameRewardSettingsCommand : ICommand;

/// <summary>Moves a run on.</summary>
/// <param name="State">What happens to it.</param>
/// <param name="IsDead">The run is reset because the creature died, so it is at home again.</param>
/// <param name="ForcedMinigameIndex">The planet that is played from now on, or -1.</param>
public readonly record struct HandleMinigameStateCommand(MinigameState State, bool IsDead, int ForcedMinigameIndex) : ICommand
{
    public HandleMinigameStateCommand(MinigameState state, bool isDead = false) : this(state, isDead, -1)
    {
    }

    public HandleMinigameStateCommand(int forcedMinigameIndex, MinigameState state) : this(state, false, forcedMinigameIndex)
    {
    }
}

public enum MinigameState
{
    None = -1,
    IncreaseWaveIndex = 0,
    IncreaseGlobalIndex = 1,
    WaveStart = 2,
    WaveStop = 3,
    Start = 4,
    Finish = 5,
    ResetState = 6,
}

/// <summary>The planet of the run is won.</summary>
public readonly record struct MinigameEventFinishPlanetCommand : ICommand;

/// <summary>A sky whose planets are all won closes at the next midnight: each evening has planets.</summary>
/// <param name="IsToday">The last one was won just now. Else it was on the day on which he last played.</param>
public readonly record struct EndWonSkiesCommand(bool IsToday) : ICommand;

/// <summary>A milestone was claimed. It can't be a second time.</summary>
/// <param name="MinigameEventModel">The sky.</param>
/// <param name="Milestone">From 1.</param>
public readonly record struct MinigameSetMilestoneCommand(MinigameEventModel MinigameEventModel, int Milestone) : ICommand;

/// <summary>The player sees what the planets of a sky pay. From now on they pay no less, whatever he earns meanwhile.</summary>
public readonly record struct PromisePlanetRewardsCommand(MinigameEventModel Sky) : ICommand;

/// <summary>The explanation is there, and won't come again.</summary>
public readonly record struct ShowMinigameTutorialCommand : ICommand;

/// <summary>Pays an amount of one currency.</summary>
/// <returns>Whether it is paid.</returns>
public readonly record struct SpendCurrencyCommand(string CurrencyKey, double Amount, string Reason, string ReasonExtra, string ConstructionKey) : ICommand<bool>
{
    public static SpendCurrencyCommand Tokens(int amount) => new(CurrencyKeys.MinigameReviveToken, amount, "", "", "");
}

public sealed class BuyMinigameEntranceCommandHandler(MinigamesModel minigames, GameData gameData) : ICommandHandler<BuyMinigameEntranceCommand, bool>
{
    public bool Execute(CommandContext context, BuyMinigameEntranceCommand command)
    {
        var sky = command.Model;
        if (gameData.IsPlayingGalaxySkirmora || minigames.OpenSky != sky.TimedEventKey || command.PlanetIndex != sky.PlanetsFinished || sky.NextPlanet is not { } planet) return false;
        return context.Execute(new SpendCurrencyCommand(planet.costCurrency, planet.cost.ToDoubleUnsafe(), $"Planet {sky.Key} started", sky.Key, "minigame"), false);
    }
}

public sealed class ConfigureMinigamesCommandHandler(GameDef gameDef, GameData gameData) : ICommandHandler<ConfigureMinigamesCommand>
{
    public void Execute(CommandContext context, ConfigureMinigamesCommand command)
    {
        foreach (var (key, _) in gameDef.Minigames) gameData.MinigamesData.Lookup.GetOrCreate(key, out _);
        foreach (var (key, _) in gameDef.MinigameEvents) gameData.MinigameEventsData.Lookup.GetOrCreate(key, out _);
    }
}

public sealed class InitialConfigureMinigameRewardSettingsCommandHandler(LookupCollection<MinigameRewardSettingsDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureMinigameRewardSettingsCommand, MinigameRewardSettingsDef, MinigameRewardSettingsData>(defs, gameData.MinigameRewardsSettingsData);

public sealed class HandleMinigameStateCommandHandler(MinigamesModel minigames, GameData gameData) : ICommandHandler<HandleMinigameStateCommand>
{
    public void Execute(CommandContext context, HandleMinigameStateCommand command)
    {
        if (!minigames.HasAvailableGames) return;
        if (command.ForcedMinigameIndex != -1) gameData.GlobalMinigameIndex.Value = command.ForcedMinigameIndex;
        if (minigames.CurrentModel is not { } planet) return;

        var run = planet.Data;
        switch (command.State)
        {
            case MinigameState.IncreaseWaveIndex:
                run.WaveIndex.Value = Math.Clamp(run.WaveIndex.Value + 1, 0, planet.MaxWaves);
                break;
            case MinigameState.IncreaseGlobalIndex when gameData.GlobalMinigameIndex.Value >= minigames.Values.Count:
                gameData.GlobalMinigameIndex.Value = 0;
                foreach (var each in minigames.Values) Clear(each.Data);
                break;
            case MinigameState.WaveStart:
                run.WaveCanStart.Value = true;
                break;
            case MinigameState.WaveStop:
                run.WaveCanStart.Value = false;
                break;
            case MinigameState.Start:
                (run.IsStarted.Value, run.IsFinished.Value) = (true, false);
                run.RanCount.Value++;
                break;
            case MinigameState.Finish:
                (run.IsStarted.Value, run.IsFinished.Value) = (false, true);
                break;
            case MinigameState.ResetState:
                planet.IsDead = false;
                Clear(run);
                if (command.IsDead) gameData.IsPlayingGalaxySkirmora = false;
                break;
        }
    }

    static void Clear(MinigameData run)
    {
        run.WaveIndex.Value = 0;
        run.WaveCanStart.Value = run.IsFinished.Value = run.IsStarted.Value = false;
    }
}

public sealed class MinigameEventCommandsHandler(MinigameEventsModel skies, CurrenciesModel currencies, GameData gameData) :
    ICommandHandler<MinigameEventFinishPlanetCommand>,
    ICommandHandler<MinigameSetMilestoneCommand>,
    ICommandHandler<PromisePlanetRewardsCommand>,
    ICommandHandler<ShowMinigameTutorialCommand>
{
    public void Execute(CommandContext context, MinigameEventFinishPlanetCommand command)
    {
        if (!skies.TryFindActive(out var sky))
        {
            Log.Error("A planet can't be won: there is no sky to which it belongs");
            return;
        }

        sky.Data.PlanetsFinished.Value++;
        context.Execute(new EndWonSkiesCommand(IsToday: true));
        context.RequestUserDataSave();
    }

    /// <summary>The mark never falls, or a reward would be paid twice.</summary>
    public void Execute(CommandContext context, MinigameSetMilestoneCommand command)
    {
        var sky = command.MinigameEventModel;
        if (command.Milestone < 1 || command.Milestone > sky.MilestoneRewards.Count) return;
        if (command.Milestone <= sky.LastMilestoneClaimed) throw new InvalidOperationException($"Milestone {command.Milestone} of '{sky.Key}' was claimed before");
        sky.Data.LastMilestoneClaimed.Value = command.Milestone;
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, PromisePlanetRewardsCommand command)
    {
        var promised = command.Sky.Data.Promised;
        foreach (var drop in command.Sky.Planets.SelectMany((_, index) => command.Sky.GetRewardsForPlanetIndex(index)).OfType<CurrencyDropDef>())
            if (drop.gpsCoefficient is not null && currencies.Get(drop.currency).BestPace is var income && (!promised.TryGetValue(drop.currency, out var before) || income > before))
                promised[drop.currency] = income;
    }

    public void Execute(CommandContext context, ShowMinigameTutorialCommand command) => gameData.HasSeenMinigameTutorial.Value = true;
}

public sealed class EndWonSkiesCommandHandler(MinigameEventsModel skies, TimedEventsModel events, GameData gameData, ITimeService time) : ICommandHandler<EndWonSkiesCommand>
{
    /// <summary>Days. By then each has ended by itself, also if nobody knows when he last played.</summary>
    const int LongestSky = 30;

    public void Execute(CommandContext context, EndWonSkiesCommand command)
    {
        var daysSince = command.IsToday ? 0 : Math.Clamp(time.TotalDays(time.Now) - time.TotalDays(gameData.LastLoginDate.Value), 0, LongestSky);
        var end = time.Tomorrow.Add(-TimeSpan.FromDays(daysSince));
        foreach (var sky in skies.AllValues)
            if (sky.GalaxyConquered && events.TryGet(sky.TimedEventKey, out var run) && run is { IsActive: true, HasFixedDate: false } && run.FinishDate > end)
                run.Data.StartDate.Value = end.Add(-run.Length);
    }
}

public sealed class SpendCurrencyCommandHandler(CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<SpendCurrencyCommand, bool>
{
    public bool Execute(CommandContext context, SpendCurrencyCommand command)
    {
        var currency = currencies.Get(command.CurrencyKey);
        if (!currency.IsEnough(command.Amount))
        {
            Log.Error("Not enough currency!");
            return false;
        }

        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), command.ConstructionKey, AnalyticsNumbers.ToLong(-command.Amount), currency, command.Reason, command.ReasonExtra));
        currency.Data.RemoveAmount(command.Amount);
        context.RequestUserDataSave();
        return true;
    }
}

/// <summary>A sky begins: no planet is won, no milestone claimed. Tickets stay.</summary>
public readonly record struct ClearEventPlanetsCommand(string EventKey) : IEventStep;

/// <summary>A sky is over: milestones that were reached and not yet claimed are given. Its last planet may have been won when its time was up.</summary>
public readonly record struct ClaimEventPlanetsCommand(string EventKey) : IEventStep;

/// <summary>A sky is over: its runs aren't counted any more.</summary>
public readonly record struct ForgetEventPlanetsCommand(string EventKey) : IEventStep;

public sealed class EventPlanetsCommandsHandler(MinigameEventsModel skies, MinigamesModel minigames) :
    ICommandHandler<ClearEventPlanetsCommand>, ICommandHandler<ClaimEventPlanetsCommand>, ICommandHandler<ForgetEventPlanetsCommand>
{
    const string Shop = "galaxy-skirmora-panel", Source = "minigame-milestone-drop";

    public void Execute(CommandContext context, ClearEventPlanetsCommand command)
    {
        if (skies.GetByEventKey(command.EventKey) is not { } sky) return;
        sky.Data.PlanetsFinished.Value = sky.Data.LastMilestoneClaimed.Value = 0;
        sky.Data.Promised.Clear();
    }

    public void Execute(CommandContext context, ClaimEventPlanetsCommand command)
    {
        if (skies.GetByEventKey(command.EventKey) is not { } sky) return;
        var (first, reached) = (sky.LastMilestoneClaimed, Math.Min(sky.PlanetsFinished, sky.MilestoneRewards.Count));
        if (first >= reached) return;
        List<Drop> drops = [.. sky.MilestoneRewards.GetRange(first, reached - first).Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];
        context.Execute(new QueueDropCommand(Drop.LootBox("lootbox", Source, [.. drops]), DropSourceType.InGame, Shop, Source, NewCollectScreen: true, ScreenType.General));
        sky.Data.LastMilestoneClaimed.Value = reached;
    }

    public void Execute(CommandContext context, ForgetEventPlanetsCommand command)
    {
        if (skies.GetByEventKey(command.EventKey) is not { } sky) return;
        sky.LastPlanetsFinished = sky.PlanetsFinished;
        sky.WasVisited = sky.PlanetsFinished > 0 || minigames.Values.Any(static planet => planet.RanCount > 0);
        foreach (var planet in minigames.Values) planet.Data.RanCount.Value = 0;
    }
}
