/*
 * Keeps the list of reminders still to come and carries it over a pause or a restart through a
 * file. While notifications are on, a new reminder goes to the platform at once; on pause or quit
 * the platform gets the rest, and the dated ones it has taken are saved. On start and after a
 * resume, TakeOver rebuilds the list from that file, not from memory. While the player is here, a
 * frame step drops what has come due, and deliveries are matched to the list by id.
 */
using System.Globalization;

namespace Grellix.Framework;

/// <summary>Knows all reminders that are still to come, and hands them to the platform when the player leaves.</summary>
public sealed class GameNotificationsManager
{
    /// <summary>What is due so soon after the player has left isn't worth a reminder.</summary>
    static readonly TimeSpan MinimumNotificationTime = TimeSpan.FromSeconds(2);

    readonly IGameNotificationsPlatform platform;
    readonly NotificationFile file = new("notifications2.bin");
    readonly List<GameNotification> pending = [];
    bool notificationsEnabled = true, inForeground = true;

    public GameNotificationsManager(Lifetime lifetime, IGameNotificationsPlatform platform)
    {
        this.platform = platform;
        platform.NotificationReceived += OnNotificationReceived;
        WindowEvents.OnPaused(lifetime, OnPaused);
        WindowEvents.OnQuitting(lifetime, SchedulePendingNotifications);
        Frame.On(FrameStep.Scripts, lifetime, DropExpired);
        TakeOver();
    }

    /// <summary>One reached the player while he plays.</summary>
    public event Action<GameNotification>? LocalNotificationDelivered;

    /// <summary>The time of one has come while he plays.</summary>
    public event Action<GameNotification>? LocalNotificationExpired;

    public IReadOnlyList<GameNotification> PendingNotifications => pending;

    /// <summary>While off, reminders are only noted. Switching off takes back those that the platform has.</summary>
    public bool NotificationsEnabled
    {
        get => notificationsEnabled;
        set
        {
            notificationsEnabled = value;
            // Switching on sends nothing by itself: what isn't marked Scheduled goes out at the
            // next SchedulePendingNotifications.
            if (value) return;
            platform.CancelAllScheduledNotifications();
            foreach (var notification in pending) notification.Scheduled = false;
        }
    }

    /// <summary>
    /// Local, as the delivery times are: comparing DateTimes ignores their Kind, so universal time
    /// here would shift each due time by the zone's offset.
    /// </summary>
    static DateTime Now => Clock.UtcNow.ToLocalTime();

    public Task RequestAuthorization() => platform.RequestAuthorization();

    public bool HasNotificationPermission() => platform.HasNotificationPermission();

    public GameNotification? GetLastNotification() => platform.GetLastNotification();

    public void ScheduleNotification(GameNotification notification)
    {
        // Each dated reminder needs an id, because SchedulePendingNotifications cancels those due
        // too soon by theirs.
        if (notification.DeliveryTime is not null) notification.Id ??= NewId();
        pending.RemoveAll(other => other.Id == notification.Id);
        if (NotificationsEnabled) platform.ScheduleNotification(notification);
        pending.Add(notification);
    }

    public void CancelNotification(int id)
    {
        pending.RemoveAll(notification => notification.Id == id);
        platform.CancelNotification(id);
    }

    public void CancelAllNotifications()
    {
        pending.Clear();
        platform.CancelAllScheduledNotifications();
    }

    /// <summary>The player leaves: from here on the platform reminds him.</summary>
    public void SchedulePendingNotifications()
    {
        platform.OnBackground();
        // On a quit after a pause this is already false, and reminders handed over earlier aren't
        // cancelled for being near.
        if (inForeground)
        {
            var soon = Now + MinimumNotificationTime;
            // A missing delivery time compares as false, so undated reminders stay. The copy is
            // needed because CancelNotification removes from the list being searched.
            foreach (var notification in pending.Where(notification => notification.DeliveryTime < soon).ToList()) CancelNotification(notification.Id!.Value);
        }

        if (NotificationsEnabled)
            foreach (var notification in pending)
                if (!notification.Scheduled)
                    platform.ScheduleNotification(notification);
        // This class only ever clears Scheduled, so the mark has to come from outside it.
        file.Save([.. pending.Where(static notification => notification is { Scheduled: true, DeliveryTime: not null })]);
    }

    /// <summary>The player is here. What is still to come is ours again.</summary>
    void TakeOver()
    {
        pending.Clear();
        platform.OnForeground();
        var saved = file.Read();
        // Emptied before the future ones go in again, so that none waits twice. What came due
        // while the player was away is left out and raises no LocalNotificationExpired.
        platform.CancelAllScheduledNotifications();
        foreach (var notification in saved)
            if (notification.DeliveryTime > Now)
                ScheduleNotification(notification);
    }

    void OnPaused(bool isPaused)
    {
        if (isPaused) SchedulePendingNotifications();
        else Frame.Post(TakeOver);
        // Set last, because SchedulePendingNotifications must still see the old value to drop what
        // is nearly due.
        inForeground = !isPaused;
    }

    void DropExpired()
    {
        if (pending.Count == 0) return;
        var now = Now;
        // Backwards, so that a removal doesn't move the entries still to be checked.
        for (var i = pending.Count - 1; i >= 0; i--)
        {
            // Not the same as ">=": with a missing delivery time both comparisons are false, and
            // an undated reminder would expire at once.
            if (!(pending[i].DeliveryTime < now)) continue;
            var expired = pending[i];
            pending.RemoveAt(i);
            LocalNotificationExpired?.Invoke(expired);
        }
    }

    void OnNotificationReceived(GameNotification received)
    {
        if (!inForeground || pending.Find(notification => notification.Id == received.Id) is not { } delivered) return;
        LocalNotificationDelivered?.Invoke(delivered);
        pending.Remove(delivered);
    }

    /// <summary>Never negative.</summary>
    static int NewId() => Now.ToString("yyMMddHHmmssffffff", CultureInfo.InvariantCulture).GetHashCode() & int.MaxValue;
}
