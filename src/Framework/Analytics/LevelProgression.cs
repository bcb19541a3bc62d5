namespace Grellix.Framework;

/// <summary>A step of the player's progress. Each back end has a name of its own for it.</summary>
public sealed class LevelProgressionEvent : IAnalyticsEvent
{
    public required string Name { get; set; }

    /// <summary>The event's name by back end: "Firebase", "Adjust".</summary>
    public Dictionary<string, string> Adapters { get; set; } = [];

    public AnalyticsArgCollection Args { get; set; } = new();
}

/// <summary>Recognises level progression events for a back end that this build doesn't have.</summary>
public sealed class FirebaseLevelProgressionAnalyticsAdapter : IAnalyticsAdapter
{
    public const string FIREBASE_NAME = "Firebase";

    public string Name => "LevelProgression.Firebase";

    public void Send(BakedAnalyticsEvent evt)
    {
    }

    public void Flush()
    {
    }
}

/// <summary>Keeps the place of an outside service that this build doesn't have, and says so.</summary>
public sealed class FirebaseModule : ScriptableModule, IScriptableModuleWithPriority
{
    public int Priority { get; init; } = ScriptableModulePriority.EARLY;

    public override void Setup(ModuleSetup module)
    {
    }

    public override Task Install(Resolver resolver)
    {
        Log.Error($"Project does not contains FIREBASE_SDK define. Add it or remove {Name}");
        return Task.CompletedTask;
    }
}

/// <summary>Keeps the place of an outside service that this build doesn't have, and says so.</summary>
public sealed class FirebaseLevelProgressionAnalyticsAdapterModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
    }

    public override Task Install(Resolver resolver)
    {
        Log.Error($"Project does not contains FIREBASE_SDK define. Add it or remove {Name}");
        return Task.CompletedTask;
    }
}
