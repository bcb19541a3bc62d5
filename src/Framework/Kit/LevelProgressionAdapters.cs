/*
 * Forwards level progression events to Firebase and Adjust through one adapter class. Each module,
 * when installed, builds an adapter from a service key and a send function and registers it with
 * the analytics. For each event the adapter looks up the name under its key and passes on that
 * name alone.
 */
namespace Grellix.Framework;

/// <summary>Sends level progression events to one service of the publisher's kit, under the names that they have there.</summary>
/// <param name="name">Of the adapter.</param>
/// <param name="key">Of the service in <see cref="LevelProgressionEvent.Adapters"/>.</param>
/// <param name="send">Takes the event's name there.</param>
public sealed class PylonLevelProgressionAdapter(string name, string key, Action<string> send) : IAnalyticsAdapter
{
    public string Name => name;

    public void Send(BakedAnalyticsEvent evt)
    {
        // Events of other kinds, and those without an entry for this key, are passed over
        // silently. One that lists only "Adjust" never reaches the Firebase adapter.
        if (evt.SourceEvent is not LevelProgressionEvent progression || !progression.Adapters.TryGetValue(key, out var eventName)) return;
        send(eventName);
        Log.Information($"[Level Progression Analytics - {key}] {eventName}");
    }

    /// <summary>
    /// Nothing to do, as Send keeps nothing back.
    /// </summary>
    public void Flush()
    {
    }
}

public sealed class FirebaseNativeLevelProgressionAnalyticsAdapterModule : ScriptableModule, IScriptableModuleWithPriority
{
    public int Priority => ScriptableModulePriority.EARLY;

    public override void Setup(ModuleSetup module)
    {
    }

    /// <summary>
    /// "boot_initialized" is sent after the registration, so that this adapter is already there to
    /// receive it.
    /// </summary>
    public override async Task Install(Resolver resolver)
    {
        var pylon = await resolver.Get<PylonAnalytics>();
        (await resolver.Get<IAnalyticsRegistration>()).RegisterAdapter(new PylonLevelProgressionAdapter(
            "Level Progression.FirebaseNative", "Firebase", name => pylon.LogEvent(name, new Dictionary<string, object>())));
        (await resolver.Get<IAnalytics>()).Send("boot_initialized");
    }
}

public sealed class AdjustLevelProgressionAnalyticsAdapterModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        // PylonModule registers this only after its wait for remote values and its search for the
        // attribution id, so the adapter can't be registered earlier.
        var adjust = await resolver.Get<IPylonAdjust>();
        (await resolver.Get<IAnalyticsRegistration>()).RegisterAdapter(new PylonLevelProgressionAdapter("LevelProgression.Adjust", "Adjust", adjust.LogEvent));
    }
}
