/*
 * Plans the reminders of a player who leaves, cancels them, and reports the one that was opened.
 * ScheduleAllActiveNotificationsCommand leads: it sends commands for the events, for one mine and
 * for the return reminders, and calls SchedulePendingNotifications last. The catch-time reminder
 * is not in that round and needs its own command. Times are reckoned from the local clock.
 */
namespace Grellix.Domain;

/// <summary>The player leaves: he is reminded of all that will happen meanwhile.</summary>
public readonly record struct ScheduleAllActiveNotificationsCommand : ICommand;

/// <summary>Reminds of a mine when it is full.</summary>
public readonly record struct ScheduleMineFullNotificationCommand(string MineKey) : ICommand;

/// <summary>Reminds when all units have come back.</summary>
public readonly record struct ScheduleCatchTimeNotificationCommand : ICommand;

/// <summary>Reminds of the game itself, ever more rarely.</summary>
public readonly record struct ScheduleReturnNotificationsCommand : ICommand;

/// <summary>The player is here and needs no reminders.</summary>
public readonly record struct ClearNotificationsCommand : ICommand;

/// <summary>Reports the reminder that has brought the player back, if one has.</summary>
public readonly record struct SendPushOpenedEventCommand : ICommand;

public sealed class NotificationCommandsHandler(IGameNotifications notifications, MinesModel mines, UnitZonesModel zones, TimedEventsModel events, LocationsModel locations, IAnalytics analytics) :
    ICommandHandler<ScheduleAllActiveNotificationsCommand>,
    ICommandHandler<ScheduleMineFullNotificationCommand>,
    ICommandHandler<ScheduleCatchTimeNotificationCommand>,
    ICommandHandler<ScheduleReturnNotificationsCommand>,
    ICommandHandler<ClearNotificationsCommand>,
    ICommandHandler<SendPushOpenedEventCommand>
{
    /// <summary>
    /// Thirty days. A mine that needs longer gets no reminder.
    /// </summary>
    const double MAX_SECONDS_TO_SCHEDULE = 30 * 24 * 3600;
    const string FARM_IS_FULL = "Farm_Is_Full";

    /// <summary>
    /// The least wait, used as it is when no zone takes longer to come back.
    /// </summary>
    static readonly TimeSpan leastCatchTime = TimeSpan.FromHours(2);

    static DateTime Now => Clock.UtcNow.ToLocalTime();

    public void Execute(CommandContext context, ScheduleAllActiveNotificationsCommand command)
    {
        foreach (var timedEvent in events.Values)
        {
            // A main location exactly at MinLevel is high enough.
            if (timedEvent.IsFinished || !timedEvent.IsEnabled || timedEvent.FinishedCurrentEvent || locations.Main.Level < timedEvent.MinLevel) continue;
            context.Execute(new ScheduleEventNotificationsCommand(timedEvent));
            // Begin and end are planned ahead, but the prize only while the event runs.
            if (timedEvent is { HasLeaderboard: true, IsActive: true }) context.Execute(new ScheduleLeaderboardRewardNotificationCommand(timedEvent));
        }

        if (mines.Values.Count > 0) notifications.CancelNotificationByKey(FARM_IS_FULL); // what he was told to expect last time may have been collected since
        // Only the mine that is full first gets a reminder: of two with 40 and 90 minutes left,
        // the one with 40. If none is filling, no command is sent.
        if (mines.Values.Where(IsFilling).MinBy(static mine => mine.TimeLeft) is { } next) context.Execute(new ScheduleMineFullNotificationCommand(next.Key));
        context.Execute(new ScheduleReturnNotificationsCommand());
        notifications.SchedulePendingNotifications();
    }

    public void Execute(CommandContext context, ScheduleMineFullNotificationCommand command)
    {
        // The command carries only a key, so the mine is looked up and judged again; an unknown or
        // idle one ends this without an error.
        if (!mines.TryGet(command.MineKey, out var mine) || !IsFilling(mine)) return;
        var seconds = mine.TimeLeft.ToDoubleUnsafe();
        // Written as a negation so that NaN, which fails each comparison, is turned away together
        // with waits that are too long.
        if (!(seconds <= MAX_SECONDS_TO_SCHEDULE)) return;
        notifications.ScheduleNotification(
            FARM_IS_FULL, Now.AddSeconds(seconds), null, $"{FARM_IS_FULL}_{mine.Key}", notifications.Localize($"Mines_{mine.TitleKey}"));
    }

    public void Execute(CommandContext context, ScheduleCatchTimeNotificationCommand command)
    {
        var wait = leastCatchTime;
        // The longest respawn counts, since the reminder is for all units: zones with 1 and 5
        // hours left give 5 hours, and one with 1 hour alone gives the least wait of 2.
        foreach (var zone in zones.MainLocationValues)
            if (zone is { HasGlobalCooldown: true, IsGlobalCleared: true } && TimeSpan.FromSeconds(zone.SecondsToGlobalRespawn) is var left && left > wait)
                wait = left;
        notifications.ScheduleNotification("Catch_Time", Now + wait);
    }

    /// <summary>After one day, two more, four more …</summary>
    public void Execute(CommandContext context, ScheduleReturnNotificationsCommand command)
    {
        // The time adds up while the wait doubles, so four keys fall 1, 3, 7 and 15 days from now.
        var (time, wait) = (Now, TimeSpan.FromDays(1));
        foreach (var key in notifications.EnumerateAllNotifications(includeDisabled: false))
        {
            // Other keys are skipped before the time moves on, so they leave no gap in the series.
            if (!key.StartsWith("Return", StringComparison.Ordinal)) continue;
            time += wait;
            wait *= 2;
            notifications.ScheduleNotification(key, time);
        }
    }

    public void Execute(CommandContext context, ClearNotificationsCommand command) => notifications.CancelAllNotifications();

    public void Execute(CommandContext context, SendPushOpenedEventCommand command)
    {
        if (notifications.GetLastNotification() is not { } last) return;
        // Minutes are cut to whole ones, so 90 seconds count as 1. An unknown delivery time is
        // sent as 0.
        analytics.Send(new PushOpenedAnalyticsEvent(last.Data, last.DeliveryTime is { } time ? (long)(Now - time).TotalMinutes : 0));
    }

    /// <summary>
    /// Used both to choose a mine and to check it again. Without production above zero it would not
    /// become full, so there would be no time to announce.
    /// </summary>
    static bool IsFilling(MineModel mine) =>
        mine is { IsActive: true, IsFull: false, IsIdle: false } && mine.ProductionRate > BigDouble.Zero && mine.CurrentProductionAmount < mine.ProductionCapacity;
}
