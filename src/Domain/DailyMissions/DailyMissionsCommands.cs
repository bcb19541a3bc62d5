/*
 * Carries a programme of daily missions from its first record to its end by writing saved data
 * that the models turn into open days, goals and the bar. Records must exist before a programme
 * starts. Starting lays out the tasks by day, updates open further days, and progress leads to a
 * claim whose Stamps bring the chests within reach. The handlers for starting, claiming and
 * opening a chest check the state first and throw if it doesn't allow the step.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new programmes and tasks.</summary>
public readonly record struct ConfigureDailyMissionsCommand : ICommand;

public sealed class ConfigureDailyMissionsCommandHandler(GameData gameData, GameDef gameDef) : ICommandHandler<ConfigureDailyMissionsCommand>
{
    public void Execute(CommandContext context, ConfigureDailyMissionsCommand command)
    {
        // A record that exists is kept with its progress, so this can run again whenever the
        // tables have grown.
        foreach (var (key, _) in gameDef.DailyMissions) gameData.DailyMissionsData.Lookup.GetOrCreate(key, out _);
        foreach (var (key, _) in gameDef.DailyMissionTasksDef) gameData.DailyMissionTasksData.Lookup.GetOrCreate(key, out _);
    }
}

public readonly record struct OnLoginEventData;

/// <summary>Notes the day on which the player is here.</summary>
public readonly record struct UpdateLastLoginDateCommand : ICommand;

public sealed class UpdateLastLoginDateCommandHandler(ITimeService time, GameData gameData, World world) : ICommandHandler<UpdateLastLoginDateCommand>
{
    public void Execute(CommandContext context, UpdateLastLoginDateCommand command)
    {
        // Whole days are compared, so a second login on the same day publishes nothing. This has
        // to be read before the next line overwrites the old date.
        var isFirstOfDay = time.TotalDays(gameData.LastLoginDate.Value) < time.TotalDays(time.Now);
        gameData.LastLoginDate.Value = time.Now; // also one in the future, or no login would count until then
        if (isFirstOfDay) world.PublishNextFrame(new OnLoginEventData());
    }
}

/// <summary>Begins a programme with an empty card.</summary>
public readonly record struct StartDailyMissionsCommand(DailyMissionsModel Programme) : ICommand;

public sealed class StartDailyMissionsCommandHandler(DailyMissionTasksModels tasks, CurrenciesModel currencies, ITimeService time) : ICommandHandler<StartDailyMissionsCommand>
{
    public void Execute(CommandContext context, StartDailyMissionsCommand command)
    {
        var programme = command.Programme;
        // Starting again would wipe the progress of the tasks and the Stamps.
        if (programme.DidFeatureOpen) throw new InvalidOperationException($"The missions '{programme.Key}' have begun already");

        // A task's day is the place of its connector in the programme's key list: with keys "a"
        // and "b", a task connected to "b" gets day 1. GetTasks returns only tasks whose connector
        // is in that list, so the index is never -1.
        foreach (var day in tasks.GetTasks(programme).GroupBy(task => programme.DailyMissionTasksKeys.IndexOf(task.Def.connectorKey)))
        {
            foreach (var (id, task) in day.Index())
            {
                (task.Data.DayIndex.Value, task.Data.Id.Value) = (day.Key, id);
                task.Data.Reset();
                // Later days get a goal now too, because some tasks count ahead of their day. It
                // is set anew when their day opens.
                tasks.SetGoalByIncome(task);
                // The bar is the balance of this currency divided by all Stamps, so a remainder
                // from before would fill it at once.
                if (currencies.TryGet(task.Stamps.currency, out var stamps)) stamps.Data.Amount.Value = BigDouble.Zero;
            }
        }

        // Without an introduction in the table it counts as shown from the start. Day 0 is open
        // immediately.
        var data = programme.Data;
        (data.IsLocalEventFirstOpen.Value, data.IsShownIntro.Value, data.LocalTimeStart.Value, data.CurrentDayIndex.Value) = (true, !programme.Def.showIntroduction, time.Now, 0);
        context.RequestUserDataSave();
    }
}

/// <summary>The player has read what the missions are.</summary>
public readonly record struct IntroduceDailyMissionsCommand(DailyMissionsModel Programme) : ICommand;

public sealed class IntroduceDailyMissionsCommandHandler : ICommandHandler<IntroduceDailyMissionsCommand>
{
    public void Execute(CommandContext context, IntroduceDailyMissionsCommand command) => command.Programme.Data.IsShownIntro.Value = true;
}

/// <summary>Opens the days that have come.</summary>
public readonly record struct UpdateDailyMissionsDayCommand(DailyMissionsModel Programme) : ICommand;

public sealed class UpdateDailyMissionsDayCommandHandler(DailyMissionTasksModels tasks, ITimeService time) : ICommandHandler<UpdateDailyMissionsDayCommand>
{
    public void Execute(CommandContext context, UpdateDailyMissionsDayCommand command)
    {
        var (programme, day) = (command.Programme, command.Programme.CurrentDayIndex);
        // With day 3 saved and only 1 day passed, the start moves to three days ago, so 3 days
        // have passed again and midnight makes it 4.
        if (programme.IsClockBehind) programme.Data.LocalTimeStart.Value = time.Now.Add(-TimeSpan.FromDays(day)); // so the next day comes at the next midnight
        // This must come before the new day is saved, as it picks the days in between: going from
        // 1 to 3 it sets the goals of days 2 and 3 and leaves day 1 alone.
        foreach (var task in tasks.GetTasks(programme))
            if (task.DayIndex > programme.CurrentSavedDayIndex && task.DayIndex <= day) tasks.SetGoalByIncome(task);
        programme.Data.CurrentDayIndex.Value = day;
        context.RequestUserDataSave();
    }
}

/// <summary>
/// Ends a programme for good. The handler doesn't look at ShouldFinish, so the moment is up to the
/// caller.
/// </summary>
public readonly record struct FinishDailyMissionsCommand(DailyMissionsModel Programme) : ICommand;

public sealed class FinishDailyMissionsCommandHandler : ICommandHandler<FinishDailyMissionsCommand>
{
    public void Execute(CommandContext context, FinishDailyMissionsCommand command)
    {
        // This turns IsEnabled off, which lets the next programme of the table become the active
        // one.
        command.Programme.Data.IsFinished.Value = true;
        context.RequestUserDataSave();
    }
}

/// <summary>Something was done for a task. At its goal it is achieved, and nothing more counts.</summary>
public readonly record struct ProgressDailyMissionTaskCommand(DailyMissionTasksModel Task, int Amount) : ICommand;

public sealed class ProgressDailyMissionTaskCommandHandler(DailyMissionsModels programmes, DailyMissionTasksModels tasks, IAnalytics analytics)
    : ICommandHandler<ProgressDailyMissionTaskCommand>
{
    public void Execute(CommandContext context, ProgressDailyMissionTaskCommand command)
    {
        var task = command.Task;
        if (task.IsGoalAchieved || command.Amount <= 0) return;
        // The amount is cut to what is missing before it is added, so a huge one can't overflow:
        // at 8 of 10, an amount of 5 adds 2.
        task.Data.CurrentGoalAmount.Value = task.CurrentGoalAmount + Math.Min(command.Amount, task.Goal - task.CurrentGoalAmount);
        if (task.CurrentGoalAmount < task.Goal || !programmes.TryGet(out var programme)) return;

        task.Data.IsGoalAchieved.Value = true;
        // Days and tasks are stored from 0 but reported from 1.
        var day = task.DayIndex + 1;
        analytics.Send(new DailyMissionsFeatureMissionCompleteAnalyticsEvent(
            $"daily_missions_list_{day}", $"task_{task.Id + 1}", task.TaskGoal.ToString(), task.Id + 1, day, programme.CurrentSavedDayIndex + 1));
        // A purchase may achieve a task before its day. It isn't noted as the last finished one
        // then, since it can't be claimed yet.
        if (tasks.IsUnlocked(task)) (programme.Data.LastFinishedTaskKey.Value, programme.Data.LastFinishedTaskIconKey.Value) = (task.Key, task.Def.taskImageKey);
        context.RequestUserDataSave();
    }
}

/// <summary>Stamps a task that is done. Its other rewards are queued in the same transaction by who claims it.</summary>
public readonly record struct ClaimDailyMissionTaskCommand(DailyMissionTasksModel Task) : ICommand;

public sealed class ClaimDailyMissionTaskCommandHandler(DailyMissionsModels programmes, DailyMissionTasksModels tasks, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<ClaimDailyMissionTaskCommand>
{
    public void Execute(CommandContext context, ClaimDailyMissionTaskCommand command)
    {
        var task = command.Task;
        if (!task.IsReadyToBeClaimed || !tasks.IsUnlocked(task) || !programmes.TryGet(out var programme))
            throw new InvalidOperationException($"The task '{task.Key}' can't be claimed now");

        task.Data.IsClaimed.Value = true;
        var (day, name, stamps) = (task.DayIndex + 1, $"task_{task.Id + 1}", currencies.Get(task.Stamps.currency));
        var amount = task.Stamps.amount!.Value;
        stamps.Data.AddAmount(amount);
        // The amount is sent as positive because it is a gain; spending sends it negated.
        analytics.Send(new TransactionEvent(
            TransactionEvent.NewId(), $"daily_missions_list_{day}_milestone_rewards", AnalyticsNumbers.ToLong(amount), stamps, $"currency {stamps.Key} transacted", name));
        analytics.Send(new DailyMissionsFeatureMissionRewardClaimedAnalyticsEvent(
            $"daily_missions_list_{day}", name, task.TaskGoal.ToString(), task.Id + 1, day, programme.CurrentSavedDayIndex + 1));
        // Only the claim of the noted task clears the note. Claiming another one leaves it.
        if (programme.LastFinishedTaskKey == task.Key) (programme.Data.LastFinishedTaskKey.Value, programme.Data.LastFinishedTaskIconKey.Value) = ("", "");
        context.RequestUserDataSave();
    }
}

/// <summary>Marks a chest of the bar as opened.</summary>
public readonly record struct DailyMissionsSetMilestoneCommand(DailyMissionsModel Programme, int Milestone) : ICommand;

public sealed class DailyMissionsSetMilestoneCommandHandler(DailyMissionTasksModels tasks) : ICommandHandler<DailyMissionsSetMilestoneCommand>
{
    public void Execute(CommandContext context, DailyMissionsSetMilestoneCommand command)
    {
        var (programme, milestone) = command;
        // The real balance counts here, including Stamps that still fly on the screen. An opened
        // chest isn't ready, so it can't be opened twice.
        if (!tasks.IsReady(programme, milestone)) throw new InvalidOperationException($"Chest {milestone} of '{programme.Key}' can't be opened now");
        // The key joins the programme's key and the chest's store item, so a chest given another
        // item in the table counts as unopened. The rewards aren't paid here.
        programme.Data.Milestones[programme.GetMilestoneDataKeyById(milestone)] = 1;
        context.RequestUserDataSave();
    }
}
