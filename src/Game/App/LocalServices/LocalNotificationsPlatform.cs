namespace Grellix.Game;

/// <summary>Keeps reminders in a file. What came due while the player was away is told at the upper edge of the window when he returns.</summary>
sealed class LocalNotificationsPlatform(IReadOnlyList<GameNotificationChannel> channels) : IGameNotificationsPlatform
{
    const float SHOWN_SECONDS = 12;

    /// <summary>The channel of those that ask somebody to come back. He has, perhaps too late for what soon ended.</summary>
    const string INVITATIONS = "Return";

    readonly NotificationFile file = new("reminders.bin");
    List<GameNotification>? scheduled;
    GameNotification? last;
    bool isAway = true;

    public event Action<GameNotification>? NotificationReceived
    {
        add { } // nothing is delivered to those who play
        remove { }
    }

    static DateTime Now => Clock.UtcNow.ToLocalTime();

    List<GameNotification> Scheduled => scheduled ??= file.Read();

    public void ScheduleNotification(GameNotification notification)
    {
        if (notification.DeliveryTime is null) throw new ArgumentException("A reminder needs a time", nameof(notification));
        if (notification.Group.Length == 0) notification.Group = channels is [var first, ..] ? first.Id : "default";
        notification.Id ??= Scheduled.Select(static other => other.Id ?? 0).DefaultIfEmpty().Max() + 1;
        notification.Scheduled = true;
        Scheduled.RemoveAll(other => other.Id == notification.Id);
        Scheduled.Add(notification);
        file.Save(Scheduled);
    }

    public void CancelNotification(int id)
    {
        if (Scheduled.RemoveAll(notification => notification.Id == id) > 0) file.Save(Scheduled);
    }

    public void CancelAllScheduledNotifications()
    {
        if (Scheduled.Count == 0) return;
        Scheduled.Clear();
        file.Save(Scheduled);
    }

    public GameNotification? GetLastNotification() => isAway ? FindDue().LastOrDefault() : last;

    public void OnForeground()
    {
        if (!isAway) return;
        var due = FindDue();
        last = due.LastOrDefault();
        isAway = false;
        foreach (var notification in due.Where(static notification => notification.Group != INVITATIONS).TakeLast(3)) ProgramPanels.Tell(notification.Title, notification.Body, SHOWN_SECONDS);
        DropDue();
    }

    public void OnBackground()
    {
        if (!isAway) DropDue(); // he was here when their time came
        isAway = true;
    }

    public Task RequestAuthorization() => Task.CompletedTask;

    public bool HasNotificationPermission() => true;

    /// <summary>The newest at the end.</summary>
    List<GameNotification> FindDue() => [.. Scheduled.Where(static notification => notification.DeliveryTime <= Now).OrderBy(static notification => notification.DeliveryTime)];

    void DropDue()
    {
        if (Scheduled.RemoveAll(static notification => notification.DeliveryTime <= Now) > 0) file.Save(Scheduled);
    }
}
