namespace Grellix.Game;

/// <summary>Takes all that lies ready for the player in buildings, missions, ranks, chests and the shop. It is queued, and nothing of it is shown.</summary>
public sealed class WaitingRewards(
    DailyMissionsModels programmes, DailyMissionTasksModels tasks, AscendsModel ranks, AscendTiersModel tiers, TimedChestsModel chests, StoreGiftsModel gifts, NewButtons buttons,
    MinesModel mines, UdPlaytimeRepo playtime, ITimeService time)
{
    /// <summary>So long the player was away before this start. 0: nobody knows.</summary>
    public double SecondsAway { get; } = playtime.LastPlayed.Value == default ? 0 : time.SecondsSince(playtime.LastPlayed.Value);

    /// <summary>Each step is a transaction of its own, which claims something and queues it. Whoever is stopped in between finds the rest at the next start.</summary>
    public void Take(FlowContext context)
    {
        foreach (var mine in mines.Values)
            if (mine is { AutoCollect: false, CanCollect: true } && mine.CurrentAmount >= 1) TakeMine(context, mine);
        if (programmes.TryGet(out var programme) && programme is { DidFeatureOpen: true, ShouldFinish: false }) TakeMissions(context, programme);
        if (ranks.AscendUnlocked) TakeStars(context);
        foreach (var chest in chests.LocationValues)
            if (chest.HasRewards) context.Execute(new OpenTimedChestCommand(chest.Key));
        if (!buttons.HasCome(HudButton.Shop)) return;
        foreach (var gift in gifts.Values)
            if (gift is { IsReady: true, IsAvailable: true }) context.Execute(new CollectStoreGiftCommand(gift.Key));
    }

    /// <summary>Nobody counts for the ranks yet.</summary>
    void TakeMine(FlowContext context, MineModel mine)
    {
        var (currency, amount) = (mine.MinesCurrencyKey!, mine.CurrentAmount);
        context.Execute(new CollectMinesCommand(mine.Key, Multiplier: 1)); // with one it is a reward
        if (!ranks.AscendUnlocked) return;
        foreach (var task in ranks.Open.FindAll(task => task.Def.TaskType == AscendTaskType.GetCurrencyFarm && !task.IsCompleted && task.TaskKeys.Contains(currency)))
            context.Execute(new AscendIncrementProgressCommand(task, amount));
    }

    void TakeMissions(FlowContext context, DailyMissionsModel programme)
    {
        if (programme.DayIndexChanged) context.Execute(new UpdateDailyMissionsDayCommand(programme));
        foreach (var task in tasks.Reached.ToList()) context.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
        context.Execute(default(TakeMissionRewardsCommand));
        context.Execute(default(TakeMissionChestsCommand));
    }

    /// <summary>A new rank has a page of its own, which gives its reward.</summary>
    void TakeStars(FlowContext context)
    {
        foreach (var task in ranks.Behind.ToList()) context.Execute(new AscendSetProgressCommand(task, task.Reached));
        foreach (var task in ranks.Open.FindAll(static task => task.CanClaim)) context.Execute(new AscendClaimTaskCommand(task));
        foreach (var row in tiers.Claimable.TakeWhile(row => !tiers.IsLastTierModel(row)).ToList()) context.Execute(new AscendTierClaimRewardCommand(row));
    }
}
