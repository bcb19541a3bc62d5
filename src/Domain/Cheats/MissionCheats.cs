/*
 * Sets daily missions and ascend ranks to a chosen state by writing straight into the models'
 * data. Each command is an empty record whose handler gets its models injected and changes them in
 * place. The two daily handlers stop when there is no programme, while the ascend handlers run
 * without such a check. No handler here sends another command, so they do not depend on each
 * other's order.
 */
namespace Grellix.Domain;

/// <summary>Nothing of the running card is done.</summary>
public readonly record struct ResetDailyMissionTasksCommand : ICommand;

public sealed class ResetDailyMissionTasksCommandHandler(DailyMissionsModels programmes, DailyMissionTasksModels tasks) : ICommandHandler<ResetDailyMissionTasksCommand>
{
    public void Execute(CommandContext context, ResetDailyMissionTasksCommand command)
    {
        // Without a programme the tasks are left alone too, so tasks and last-finished keys are
        // reset together or not at all.
        if (!programmes.TryGet(out var programme)) return;
        foreach (var task in tasks.GetAllDailies()) task.Data.Reset();
        programme.Data.LastFinishedTaskKey.Value = programme.Data.LastFinishedTaskIconKey.Value = "";
    }
}

/// <summary>The card has no Stamps, and its chests are closed.</summary>
public readonly record struct ResetDailyMissionMilestonesCommand : ICommand;

public sealed class ResetDailyMissionMilestonesCommandHandler(DailyMissionsModels programmes, DailyMissionTasksModels tasks) : ICommandHandler<ResetDailyMissionMilestonesCommand>
{
    public void Execute(CommandContext context, ResetDailyMissionMilestonesCommand command)
    {
        if (!programmes.TryGet(out var programme)) return;
        // Without a Stamp currency just this write is skipped; the milestones below are still
        // cleared.
        tasks.StampCurrency?.Data.Amount.Value = BigDouble.Zero;
        programme.Data.Milestones.Clear();
    }
}

/// <summary>All tasks of the present rank are done.</summary>
public readonly record struct AscendCompleteCurrentTasksCommand : ICommand;

public sealed class AscendCompleteCurrentTasksCommandHandler(AscendsModel ascends) : ICommandHandler<AscendCompleteCurrentTasksCommand>
{
    public void Execute(CommandContext context, AscendCompleteCurrentTasksCommand command)
    {
        // Progress is raised exactly to the target, and no command is sent here to finish or claim
        // the task.
        foreach (var task in ascends.GetAllActiveTasks) task.Data.Progress.Value = task.Def.TaskTarget;
    }
}

/// <summary>The present rank begins anew.</summary>
public readonly record struct ResetActiveAscendProgressCommand : ICommand;

public sealed class ResetActiveAscendProgressCommandHandler(AscendsModel ascends, AscendTiersModel tiers) : ICommandHandler<ResetActiveAscendProgressCommand>
{
    public void Execute(CommandContext context, ResetActiveAscendProgressCommand command)
    {
        // Read once, before the balance changes, so that the balance and both loops work on the
        // same rank.
        var rank = tiers.CurrentTier;
        // The balance goes to the amount the tier model gives for this rank, not to zero as in the
        // full reset.
        tiers.AscendCurrencyModel.Data.Amount.Value = tiers.GetRequiredCurrencyForTier(rank);
        foreach (var row in tiers.AllValues)
            if (row.Tier == rank) row.Data.Claimed.Value = false;
        foreach (var task in ascends.AllValues)
            if (task.Def.Tier == rank) task.Data.Reset();
    }
}

/// <summary>All ranks begin anew.</summary>
public readonly record struct ResetFullAscendProgressCommand : ICommand;

public sealed class ResetFullAscendProgressCommandHandler(AscendsModel ascends, AscendTiersModel tiers) : ICommandHandler<ResetFullAscendProgressCommand>
{
    public void Execute(CommandContext context, ResetFullAscendProgressCommand command)
    {
        tiers.AscendCurrencyModel.Data.Amount.Value = BigDouble.Zero;
        foreach (var row in tiers.AllValues) row.Data.Claimed.Value = false;
        foreach (var task in ascends.AllValues) task.Data.Reset();
    }
}
