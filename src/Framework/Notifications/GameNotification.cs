namespace Grellix.Framework;

/// <summary>A reminder for a player who isn't there.</summary>
public sealed class GameNotification
{
    /// <summary>A later one of the same id takes its place.</summary>
    public int? Id { get; set; }

    public string Title { get; set; } = "";

    public string Body { get; set; } = "";

    public string Subtitle { get; set; } = "";

    /// <summary>What it is about, for reports.</summary>
    public string Data { get; set; } = "";

    /// <summary>Its channel. Without one the platform chooses.</summary>
    public string Group { get; set; } = "";

    public int? BadgeNumber { get; set; }

    public bool ShouldAutoCancel { get; set; }

    /// <summary>In local time.</summary>
    public DateTime? DeliveryTime { get; set; }

    public string SmallIcon { get; set; } = "";

    public string LargeIcon { get; set; } = "";

    /// <summary>The platform has it and will deliver it.</summary>
    public bool Scheduled { get; set; }
}

/// <summary>A group of reminders that belong together for the player.</summary>
public sealed record GameNotificationChannel(string Id, string Name, string Description);

/// <summary>Delivers reminders, also while the game is closed.</summary>
public interface IGameNotificationsPlatform
{
    /// <summary>One was delivered while the game runs.</summary>
    event Action<GameNotification>? NotificationReceived;

    /// <summary>Takes the reminder, in place of an earlier one with its id. Gives it an id if it has none.</summary>
    void ScheduleNotification(GameNotification notification);

    void CancelNotification(int id);

    void CancelAllScheduledNotifications();

    /// <summary>The one that has brought the player back, if any.</summary>
    GameNotification? GetLastNotification();

    /// <summary>The player is here.</summary>
    void OnForeground();

    /// <summary>The player leaves.</summary>
    void OnBackground();

    Task RequestAuthorization();

    bool HasNotificationPermission();
}

/// <summary>Delivers nothing.</summary>
public sealed class DummyNotificationsPlatform : IGameNotificationsPlatform
{
    public event Action<GameNotification>? NotificationReceived
    {
        add { }
        remove { }
    }

    public void ScheduleNotification(GameNotification notification)
    {
    }

    public void CancelNotification(int id)
    {
    }

    public void CancelAllScheduledNotifications()
    {
    }

    public GameNotification? GetLastNotification() => null;

    public void OnForeground()
    {
    }

    public void OnBackground()
    {
    }

    public Task RequestAuthorization() => Task.CompletedTask;

    public bool HasNotificationPermission() => true;
}
