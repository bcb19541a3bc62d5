namespace Grellix.Framework;

/// <summary>Something that happened, as the back ends hear of it.</summary>
public interface IAnalyticsEvent
{
    /// <summary>In lower snake case.</summary>
    string Name { get; }

    AnalyticsArgCollection Args { get; }
}

/// <summary>An event without a class of its own.</summary>
public sealed class AnalyticsUntypedEvent(string name, AnalyticsArgCollection args) : IAnalyticsEvent
{
    public string Name { get; } = name;

    public AnalyticsArgCollection Args { get; } = args;
}

/// <summary>An event as it was when it was sent.</summary>
public readonly struct BakedAnalyticsEvent(string name, AnalyticsArgCollection args, IAnalyticsEvent sourceEvent)
{
    public string Name { get; } = name;

    /// <summary>The event's own arguments, then the global ones that it doesn't name itself.</summary>
    public AnalyticsArgCollection Args { get; } = args;

    /// <summary>The event itself, so that a back end can tell what it is.</summary>
    public IAnalyticsEvent SourceEvent { get; } = sourceEvent;

    public AnalyticsArgCollection GlobalArgs { get; } = new();
}
