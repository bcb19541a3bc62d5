/*
 * Carries two things over from the old preferences: events that were under way, and rewards
 * already taken from progression tracks. Execute picks each entry that is present and not yet
 * noted. GoOn or Take then changes today's data and notes the entry, so a second run passes it by.
 */
namespace Grellix.Domain;

/// <summary>Events of an old game that had begun, and the rewards that were taken from their tracks. The tables say which entries they had.</summary>
public readonly record struct EventMigrationCommand : ICommand;

public sealed class EventMigrationCommandHandler(
    OldEntries old, TimedEventsModel events, TimedEventLeaderboardsModel leaderboards, TimedEventProgressionsModel tracks, HeroSkinsModel skins) : ICommandHandler<EventMigrationCommand>
{
    public void Execute(CommandContext context, EventMigrationCommand command)
    {
        foreach (var timedEvent in events.Values)
            if (timedEvent.OldPassedKey is { Length: > 0 } entry && old.IsWaiting(entry)) GoOn(context, timedEvent, entry);

        // A flag that reads "False" is not noted, so that reward is looked at again on the next
        // run.
        foreach (var track in tracks.Values)
            foreach (var reward in track.Rewards)
                if (reward.oldKey is { Length: > 0 } key && MigrationConstants.FinishedOf(key) is var entry && old.IsWaiting(entry) && old.TryReadFlag(entry, out var isTaken) && isTaken)
                    Take(context, track, reward, entry);
    }

    void GoOn(CommandContext context, TimedEventModel timedEvent, string entry)
    {
        // Leaving here notes nothing, so an event that is still in the future or has no rating
        // gets another chance later.
        if (timedEvent.StartsInFuture || timedEvent.Data.WasFinishedOnce.Value || !leaderboards.TryGet(timedEvent.Leaderboard, out var board) || board.PlayerRating <= BigDouble.Zero) return;
        if (!old.TryReadText(entry, out var hasPassed)) return;
        // An event that was passed keeps its state, yet its entry is noted below all the same.
        if (hasPassed != MigrationConstants.Values.TRUE) timedEvent.Data.IsActive.Value = board.Data.IsActive.Value = true;
        old.Note(context, entry);
    }

    void Take(CommandContext context, TimedEventProgressionModel track, TimedEventRewardDef reward, string entry)
    {
        track.Data.Claim(reward);
        foreach (var drop in reward.drops) context.GiveOldReward(drop, skins);
        context.Execute(new UpgradeCommand(reward.upgradeKey ?? "", "", false));
        old.Note(context, entry);
    }
}
