/*
 * Carries rank tasks and tier rewards from progress to payment. Increments are turned into a new
 * total and go through the set command, which caps it and reports the start and the end of a task.
 * A claimed task adds its reward to the ascend currency, and the balance of that currency decides
 * which tier rewards can be claimed. Those are built into drops and queued for the player. The
 * unlock command marks what lies below the starting tier as claimed and raises the balance to go
 * with it.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new tasks and rewards.</summary>
public readonly record struct InitialConfigureAscendCommand : ICommand;

public sealed class InitialConfigureAscendCommandHandler(GameData gameData, GameDef gameDef) : ICommandHandler<InitialConfigureAscendCommand>
{
    public void Execute(CommandContext context, InitialConfigureAscendCommand command)
    {
        // The result is ignored, because the records just have to exist; their values are written
        // by the other commands.
        foreach (var (key, _) in gameDef.Ascends) gameData.Ascend.Lookup.GetOrCreate(key, out _);
        foreach (var (key, _) in gameDef.AscendTiers) gameData.AscendTier.Lookup.GetOrCreate(key, out _);
    }
}

/// <summary>Something was done for a task. Nothing counts beyond its target.</summary>
public readonly record struct AscendIncrementProgressCommand(AscendModel Task, BigDouble Amount) : ICommand;

public sealed class AscendIncrementProgressCommandHandler(GamePropertiesModel properties) : ICommandHandler<AscendIncrementProgressCommand>
{
    /// <summary>
    /// Turns a gain into a total: progress 10 and amount 5 with a multiplier of 2 ask for 20. Cap,
    /// reports and the rule against falling are left to the set command.
    /// </summary>
    public void Execute(CommandContext context, AscendIncrementProgressCommand command) =>
        context.Execute(new AscendSetProgressCommand(command.Task, command.Task.Progress + command.Amount * properties.Get(GameProperties.Floats.AllAscendMultiplier)));
}

/// <summary>The player has so much already. Progress never falls.</summary>
public readonly record struct AscendSetProgressCommand(AscendModel Task, BigDouble Progress) : ICommand;

public sealed class AscendSetProgressCommandHandler(AscendsModel ascends, AscendTiersModel tiers, IAnalytics analytics) : ICommandHandler<AscendSetProgressCommand>
{
    public void Execute(CommandContext context, AscendSetProgressCommand command)
    {
        var task = command.Task;
        // Also stops repeated reports: a finished task or a total that isn't higher ends here,
        // before anything is sent.
        if (task.IsCompleted || command.Progress <= task.Progress) return;
        // Has to look at the old progress, so it stands before the write. It is reported with the
        // first gain above zero.
        if (task.Progress <= BigDouble.Zero) Report("started");
        // With a target of 100, a total of 120 is stored as 100.
        task.Data.Progress.Value = BigDouble.Min(command.Progress, task.Def.TaskTarget);
        // Asked again after the write. The task wasn't completed on entry, so true means that this
        // step finished it. A jump from zero to the target reports both start and end.
        if (task.IsCompleted) Report("completed");

        void Report(string action) => analytics.Send(new AscensionMission(task.Key, task.AnalyticsMisssionName, action, ascends.GetAscendIndex(task), tiers.CurrentTier));
    }
}

public readonly record struct AscendClaimTaskCommand(AscendModel Task) : ICommand;

public sealed class AscendClaimTaskCommandHandler(AscendTiersModel tiers, IAnalytics analytics) : ICommandHandler<AscendClaimTaskCommand>
{
    public void Execute(CommandContext context, AscendClaimTaskCommand command)
    {
        var (task, laurels) = (command.Task, tiers.AscendCurrencyModel);
        // A claim at the wrong time throws before anything is written, so callers have to check
        // CanClaim first.
        if (!task.CanClaim) throw new InvalidOperationException($"The task '{task.Key}' can't be claimed now");
        task.Data.Claimed.Value = true;
        // This balance is what the tier rewards are measured against, so claiming tasks is what
        // opens them.
        laurels.Data.AddAmount(task.Def.Reward);
        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), "ascension_mission", task.Def.Reward, laurels, "completed_mission", task.AnalyticsMisssionName));
        context.RequestUserDataSave();
    }
}

/// <summary>Pays a reward on the way to the next rank. The last one is seen in the chest of the new rank, and needs no page of its own.</summary>
public readonly record struct AscendTierClaimRewardCommand(AscendTierModel Row) : ICommand;

public sealed class AscendTierClaimRewardCommandHandler(AscendTiersModel tiers, IAnalytics analytics) : ICommandHandler<AscendTierClaimRewardCommand>
{
    public void Execute(CommandContext context, AscendTierClaimRewardCommand command)
    {
        var row = command.Row;
        // The balance is compared with the points and not reduced by them: a tier's points are a
        // threshold, not a price.
        if (row.IsClaimed || tiers.AscendCurrencyModel.Amount < row.PointsRequired) throw new InvalidOperationException($"The reward '{row.Def.Key}' can't be claimed now");
        row.Data.Claimed.Value = true;
        // Built once into an array, because the same drops are kept on the row, queued and
        // reported. A lazy query would run the build command again for each use.
        Drop[] drops = [.. row.Def.drops.Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];
        row.Paid = drops;
        var isSeen = tiers.IsLastTierModel(row);
        context.Execute(new QueueDropCommand(
            Drop.LootBox("lootbox", "ascend", drops), DropSourceType.InGame, isSeen ? "ascend" : DropSources.Ranks, "ascend", false, isSeen ? ScreenType.NoScreen : ScreenType.General));
        // One currency event for each drop, so a reward of three drops sends three, followed by a
        // single milestone event.
        foreach (var drop in drops)
            analytics.Send(new IAPCurrencyTransactionEvent("ascension_milestone", drop.ItemKey, drop.ReportedAmount(), "completed_milestone", row.Def.Key));
        analytics.Send(new AscensionMilestone(row.Def.Key, "claimed", tiers.MilestoneNumber, row.Tier));
        context.RequestUserDataSave();
    }
}

/// <summary>The player has seen this rank-up.</summary>
public readonly record struct SaveLastAscendRankClaimedCommand(AscendTierModel Row) : ICommand;

public sealed class SaveLastAscendRankClaimedCommandHandler(GameData gameData) : ICommandHandler<SaveLastAscendRankClaimedCommand>
{
    public void Execute(CommandContext context, SaveLastAscendRankClaimedCommand command)
    {
        // Takes the tier from the row as it is, without comparing it to the stored one. The unlock
        // command sets the first value.
        gameData.LastAscendTierClaimed.Value = command.Row.Tier;
        context.RequestUserDataSave();
    }
}

/// <summary>Ranks begin. What lies below the first one is done with.</summary>
public readonly record struct AscendUnlockCommand(int Tier) : ICommand;

public sealed class AscendUnlockCommandHandler(AscendsModel ascends, AscendTiersModel tiers, GameData gameData) : ICommandHandler<AscendUnlockCommand>
{
    public void Execute(CommandContext context, AscendUnlockCommand command)
    {
        // Ranks are unlocked once. A second run would add the starting currency again.
        if (gameData.AscendUnlocked.Value) return;
        gameData.AscendUnlocked.Value = true;
        // The starting tier itself stays open: with tier 3, tasks of tiers 1 and 2 are marked and
        // those of tier 3 are not. The flags are set directly, so no reward is paid and no claim
        // is reported.
        foreach (var task in ascends.AllValues)
            if (task.Def.Tier < command.Tier) task.Data.Claimed.Value = true;
        foreach (var row in tiers.AllValues)
            if (row.Tier < command.Tier) row.Data.Claimed.Value = true;
        // Starting at tier 3 stores 2, so the rank-up to the starting tier doesn't count as seen
        // yet.
        gameData.LastAscendTierClaimed.Value = command.Tier - 1;
        // The tasks marked above paid nothing, so the currency that the starting tier requires is
        // added in one sum.
        tiers.AscendCurrencyModel.Data.AddAmount(tiers.GetRequiredCurrencyForTier(command.Tier));
        context.RequestUserDataSave();
    }
}
