/*
 * Holds the wanted reminders by key, so scheduling a key again replaces its time and cancelling it
 * removes the entry, while Last is whatever the test has set.
 */
namespace Grellix.Tests;

/// <summary>Notes which reminders are wanted. Every kind exists.</summary>
sealed class TestNotifications : IGameNotifications
{
    /// <summary>The time of each, by key.</summary>
    public Dictionary<string, DateTime> Scheduled { get; } = [];

    public GameNotification? Last { get; set; }

    public void ScheduleNotification(string key, DateTime deliveryTime, int? id, string? extraData, params object[] args) => Scheduled[key] = deliveryTime;

    public void SchedulePendingNotifications()
    {
    }

    public void CancelNotificationByKey(string key) => Scheduled.Remove(key);

    /// <summary>
    /// The id given to ScheduleNotification is not kept, so there is nothing to find by it here.
    /// </summary>
    public void CancelNotificationById(int id)
    {
    }

    public void CancelAllNotifications() => Scheduled.Clear();

    public IEnumerable<string> EnumerateAllNotifications(bool includeDisabled) => ["Catch_Time", "Return_1", "Return_2", "Return_3"];

    public GameNotification? GetLastNotification() => Last;

    public string Localize(string key) => key;

    public bool HasNotificationPermission() => true;
}
