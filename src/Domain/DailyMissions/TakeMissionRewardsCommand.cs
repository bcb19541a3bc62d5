namespace Grellix.Domain;

/// <summary>Claims together all missions that are done, and queues what they pay. Their Stamps may reach a chest, so whoever wants those as well takes them afterwards.</summary>
public readonly record struct TakeMissionRewardsCommand : ICommand;

public sealed class TakeMissionRewardsCommandHandler(DailyMissionTasksModels tasks, CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<TakeMissionRewardsCommand>
{
    public void Execute(CommandContext context, TakeMissionRewardsCommand command)
    {
        foreach (var task in tasks.GetAllDailies().FindAll(task => task.IsReadyToBeClaimed && tasks.IsUnlocked(task)))
        {
            context.Execute(new ClaimDailyMissionTaskCommand(task));
            context.QueueRewards(task.Def.drops[1..], currencies, analytics, $"task_{task.Id + 1}", "DailyMission", "daily_mission");
        }
    }
}

/// <summary>Opens the chests at the bar that the Stamps have reached. Before the last one comes a summary, so the player opens it himself.</summary>
public readonly record struct TakeMissionChestsCommand : ICommand;

public sealed class TakeMissionChestsCommandHandler(DailyMissionsModels programmes, DailyMissionTasksModels tasks, CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<TakeMissionChestsCommand>
{
    public void Execute(CommandContext context, TakeMissionChestsCommand command)
    {
        if (!programmes.TryGet(out var programme)) return;
        for (var chest = 1; chest < programme.TotalMilestones - 1; chest++)
        {
            if (!tasks.IsReady(programme, chest)) continue;
            context.Execute(new DailyMissionsSetMilestoneCommand(programme, chest));
            context.QueueRewards(programme.GetMilestoneRewards(chest), currencies, analytics, $"chest_{chest}", "DailyMission", "daily_mission_chest");
        }
    }
}
