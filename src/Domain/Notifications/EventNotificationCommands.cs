/*
 * Plans the local reminders of a timed event: at its begin, shortly before its end, and at its end
 * if a leaderboard prize is due. Both Execute methods reckon a wait from TimeBeforeStart and
 * Length and add it to the local clock. Ids come from a hash of text that contains the event's
 * key, so the same event gets the same ids each time.
 */
namespace Grellix.Domain;

/// <summary>Reminds of an event's begin, and of its last hours.</summary>
public readonly record struct ScheduleEventNotificationsCommand(TimedEventModel TimedEvent) : ICommand;

/// <summary>Reminds of the prize that the leaderboard brings.</summary>
public readonly record struct ScheduleLeaderboardRewardNotificationCommand(TimedEventModel TimedEvent) : ICommand;

public sealed class EventNotificationCommandsHandler(IGameNotifications notifications, TimedEventLeaderboardsModel leaderboards) :
    ICommandHandler<ScheduleEventNotificationsCommand>,
    ICommandHandler<ScheduleLeaderboardRewardNotificationCommand>
{
    const double MAX_DAYS_THRESHOLD = 7;
    const int HOURS_REMAINING = 2;
    const string LEADERBOARD_REWARD = "Leaderboard_Reward_Available";

    static readonly string[] showersWithOwnTexts = ["Demon_Armageddon", "Football_Armageddon"];

    public void Execute(CommandContext context, ScheduleEventNotificationsCommand command)
    {
        var timedEvent = command.TimedEvent;
        var (kind, id) = (KindOf(timedEvent), TextHash.Of(timedEvent.Key));
        Schedule($"{kind}_Start", timedEvent.TimeBeforeStart, id);
        // An event that begins in 10 hours and lasts 48 gets this one in 10 + 48 - 2 = 56 hours.
        // Its id is one higher, to differ from that of the start.
        Schedule($"{kind}_Ending_Soon", timedEvent.TimeBeforeStart + timedEvent.Length - TimeSpan.FromHours(HOURS_REMAINING), id + 1, HOURS_REMAINING);

        void Schedule(string key, TimeSpan wait, int id, params object[] args)
        {
            // Each reminder is judged alone: an event that begins in 6 days and lasts 3 gets the
            // first, but not the second, which is almost 9 days away.
            if (wait > TimeSpan.Zero && wait.TotalDays <= MAX_DAYS_THRESHOLD)
                notifications.ScheduleNotification(key, Clock.UtcNow.ToLocalTime() + wait, id, $"{key}_{timedEvent.Key}", args);
        }
    }

    public void Execute(CommandContext context, ScheduleLeaderboardRewardNotificationCommand command)
    {
        var timedEvent = command.TimedEvent;
        if (!leaderboards.TryGet(timedEvent.Leaderboard, out var leaderboard) || !leaderboard.IsActive || leaderboard.PlayerRating <= BigDouble.Zero || timedEvent.IsFinished) return;
        var data = $"{LEADERBOARD_REWARD}_{timedEvent.Key}";
        notifications.ScheduleNotification(LEADERBOARD_REWARD, Clock.UtcNow.ToLocalTime() + timedEvent.TimeBeforeStart + timedEvent.Length, TextHash.Of(data), data);
    }

    /// <summary>
    /// A type without its own case takes its prefix from the first listed name found in MessageKey,
    /// or "Meteor" if none is.
    /// </summary>
    static string KindOf(TimedEventModel timedEvent) => timedEvent.Type switch
    {
        TimedEventType.Normal => "Currency_Event",
        TimedEventType.GalaxySkirmora => "Galaxy_Skirmora",
        _ => $"{Array.Find(showersWithOwnTexts, key => timedEvent.MessageKey.Contains(key, StringComparison.Ordinal)) ?? "Meteor"}_Event",
    };
}
