/*
 * Puts timed events back so that they can run again. The lighter command only forgets that
 * contextual events have finished, while the full one also takes back what a running event gave,
 * removes its stages and carriers and clears its saved state. Levels given by rewards are lowered
 * one by one through DecreaseUpgradeLevelCommand.
 */
namespace Grellix.Domain;

/// <summary>Contextual events may run again.</summary>
public readonly record struct ResetContextualEventsCommand : ICommand;

/// <summary>All events are as they were before their first run.</summary>
public readonly record struct DebugClearEventsCommand : ICommand;

/// <summary>Takes a level away.</summary>
public readonly record struct DecreaseUpgradeLevelCommand(string UpgradeKey) : ICommand;

public sealed class ClearEventsHandler(TimedEventsModel events, TimedEventProgressionsModel tracks, UpgradesModel upgrades) :
    ICommandHandler<ResetContextualEventsCommand>,
    ICommandHandler<DebugClearEventsCommand>
{
    public void Execute(CommandContext context, ResetContextualEventsCommand command)
    {
        foreach (var timedEvent in events.Values)
        {
            // Other events keep their finished state and dates.
            if (!timedEvent.IsContextualEvent) continue;
            timedEvent.Data.WasFinishedOnce.Value = false;
            timedEvent.Data.ForgetFinishedDates();
        }
    }

    public void Execute(CommandContext context, DebugClearEventsCommand command)
    {
        foreach (var timedEvent in events.Values)
        {
            // Has to come before the flags are cleared below: IsActive decides whether there is
            // anything to take back, and it would be false by then.
            if (timedEvent.IsActive) TakeBack(context, timedEvent);
            context.Execute(new ClearEventStagesCommand(timedEvent.Key));
            context.Execute(new RemoveEventCarriersCommand(timedEvent.Key));

            var data = timedEvent.Data;
            (data.IsActive.Value, data.WasFinishedOnce.Value, data.DidShowIntroductoryScreen.Value) = (false, false, false);
            (data.StartDate.Value, data.LastStartedDate.Value, data.MultiprogressSegment.Value) = (default, default, null);
            data.ForgetFinishedDates();
        }
    }

    /// <summary>
    /// Undoes the upgrades of a running event in two parts: one level for each reward of its track
    /// that names an upgrade, and a reset of the upgrades that belong to its construction. A track
    /// that names the same upgrade in two rewards lowers it by 2.
    /// </summary>
    void TakeBack(CommandContext context, TimedEventModel timedEvent)
    {
        // An event without a known track skips the rewards, but its construction is still looked
        // at.
        if (tracks.TryGet(timedEvent.Progression, out var track))
            foreach (var reward in track.Rewards)
                if (reward.upgradeKey is { } upgrade)
                    context.Execute(new DecreaseUpgradeLevelCommand(upgrade));
        if (timedEvent.Construction is { } construction)
            foreach (var upgrade in upgrades.GetUpgradesByConstruction(construction))
                context.Execute(new ResetUpgradeCommand(upgrade.Key, false));
    }
}

public sealed class DecreaseUpgradeLevelCommandHandler(UpgradesModel upgrades) : ICommandHandler<DecreaseUpgradeLevelCommand>
{
    public void Execute(CommandContext context, DecreaseUpgradeLevelCommand command)
    {
        // Level 0 is the floor, so taking back more than was there does no harm, and an unknown
        // key is passed over.
        if (upgrades.TryGet(command.UpgradeKey, out var upgrade) && upgrade.Lvl > 0) upgrade.Data.Lvl.Value -= 1;
    }
}
