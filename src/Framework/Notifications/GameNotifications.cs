using System.Globalization;

namespace Grellix.Framework;

/// <summary>Reminds the player of the game while he is away. What kinds of reminders there are stands in the configuration.</summary>
public interface IGameNotifications
{
    /// <param name="key">The kind of reminder.</param>
    /// <param name="deliveryTime">In local time.</param>
    /// <param name="id">In place of the kind's own, if several of a kind may wait.</param>
    /// <param name="extraData">What it is about, for reports. Without it the key.</param>
    /// <param name="args">Fill the places in its texts.</param>
    void ScheduleNotification(string key, DateTime deliveryTime, int? id = null, string? extraData = null, params object[] args);

    /// <summary>The player leaves.</summary>
    void SchedulePendingNotifications();

    void CancelNotificationByKey(string key);

    void CancelNotificationById(int id);

    void CancelAllNotifications();

    /// <summary>The keys of all kinds, in the order of the configuration.</summary>
    IEnumerable<string> EnumerateAllNotifications(bool includeDisabled);

    /// <summary>The one that has brought the player back, if any.</summary>
    GameNotification? GetLastNotification();

    string Localize(string key);

    bool HasNotificationPermission();
}

public sealed class GameNotifications(GameNotificationsManager manager, LookupCollection<GameNotificationDef> defs) : IGameNotifications
{
    public void ScheduleNotification(string key, DateTime deliveryTime, int? id = null, string? extraData = null, params object[] args)
    {
        if (!defs.TryGet(key, out var def))
        {
            Log.Error($"Failed to schedule {key} notification: def not found");
            return;
        }

        if (!def.enabled) return;
        manager.ScheduleNotification(new GameNotification
        {
            Id = id ?? def.id,
            Data = extraData ?? key,
            Group = def.channel,
            Title = Format($"NOTIFICATION_TITLE_{key}", args),
            Body = Format($"NOTIFICATION_BODY_{key}", args),
            DeliveryTime = deliveryTime,
            ShouldAutoCancel = true,
            SmallIcon = def.smallIcon ?? "",
            LargeIcon = def.largeIcon ?? "",
        });
    }

    public void SchedulePendingNotifications() => manager.SchedulePendingNotifications();

    public void CancelNotificationByKey(string key)
    {
        if (defs.TryGet(key, out var def)) manager.CancelNotification(def.id);
        else Log.Error($"Failed to cancel {key} notification: def not found");
    }

    public void CancelNotificationById(int id) => manager.CancelNotification(id);

    public void CancelAllNotifications() => manager.CancelAllNotifications();

    public IEnumerable<string> EnumerateAllNotifications(bool includeDisabled) =>
        defs.Items.Where(def => def.enabled || includeDisabled).Select(static def => def.key);

    public GameNotification? GetLastNotification() => manager.GetLastNotification();

    public string Localize(string key) => LocalizationService.Localize(key);

    public bool HasNotificationPermission() => manager.HasNotificationPermission();

    string Format(string key, object[] args) => args.Length == 0 ? Localize(key) : string.Format(CultureInfo.CurrentCulture, Localize(key), args);
}

/// <param name="makePlatform">Makes what delivers the reminders, for the channels of the configuration.</param>
public sealed class GameNotificationsModule(Func<IReadOnlyList<GameNotificationChannel>, IGameNotificationsPlatform> makePlatform) : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<IGameNotifications>();

    public override async Task Install(Resolver resolver)
    {
        var lifetime = await resolver.Get<Lifetime>();
        var properties = await resolver.Get<GamePropertiesModel>();
        var defs = await resolver.Get<LookupCollection<GameNotificationDef>>();
        var channels = defs.Items.Select(static def => def.channel).Distinct().Select(static key => new GameNotificationChannel(
            key, LocalizationService.Localize($"NOTIFICATION_CHANNEL_NAME_{key}"), LocalizationService.Localize($"NOTIFICATION_CHANNEL_DESC_{key}")));
        var manager = new GameNotificationsManager(lifetime, makePlatform([.. channels]));
        await manager.RequestAuthorization();
        resolver.Register<IGameNotifications>().To(new GameNotifications(manager, defs));
        Reaction.On(lifetime, () => properties.Get(SettingsGameProperties.PushNotifications), isOn =>
        {
            manager.NotificationsEnabled = isOn;
            if (isOn) manager.RequestAuthorization().Forget();
        });
    }
}
