namespace Grellix.Framework;

/// <summary>Takes events from any thread.</summary>
public interface IAnalytics
{
    void Send(IAnalyticsEvent evt);

    void Send(string name, params AnalyticsArg[] args);

    /// <summary>Delivers at once what waits, and lets all back ends write out what they hold. On the main thread only.</summary>
    void Flush();
}

public interface IAnalyticsRegistration
{
    void RegisterAdapter(IAnalyticsAdapter adapter);

    /// <summary>Every event gets this argument, built when it is delivered.</summary>
    void RegisterGlobalArgument(Func<AnalyticsArg> argBuilder);
}

/// <summary>A back end. It is called on the main thread.</summary>
public interface IAnalyticsAdapter
{
    string Name { get; }

    void Send(BakedAnalyticsEvent evt);

    void Flush();
}

/// <summary>Hands each event to all back ends, in the order of sending.</summary>
public sealed class Analytics : IAnalytics, IAnalyticsRegistration
{
    readonly List<IAnalyticsAdapter> adapters = [];
    readonly List<Func<AnalyticsArg>> globalArgBuilders = [];
    readonly HashSet<Func<AnalyticsArg>> failedArgBuilders = [];
    readonly Lock gate = new();
    List<BakedAnalyticsEvent> pendingEvents = [], spareEvents = [];
    bool scheduled, isHeld;

    public void RegisterAdapter(IAnalyticsAdapter adapter)
    {
        ArgumentNullException.ThrowIfNull(adapter);
        adapters.Add(adapter);
    }

    public void RegisterGlobalArgument(Func<AnalyticsArg> argBuilder)
    {
        ArgumentNullException.ThrowIfNull(argBuilder);
        globalArgBuilders.Add(argBuilder);
    }

    public void Send(string name, params AnalyticsArg[] args) => Send(new AnalyticsUntypedEvent(name, new AnalyticsArgCollection(args)));

    public void Send(IAnalyticsEvent evt)
    {
        ArgumentNullException.ThrowIfNull(evt);
        var name = evt.Name;
        var args = evt.Args ?? throw new ArgumentException($"{nameof(BakedAnalyticsEvent)}.Args is null");
        if (string.IsNullOrEmpty(name))
        {
            Log.Error($"{nameof(BakedAnalyticsEvent)}.Name is null or empty");
            return;
        }

        // A copy: the event may be sent again, and the global arguments mustn't pile up in it.
        var copy = new AnalyticsArgCollection([.. args]);
        foreach (var arg in copy)
        {
            if (arg.Key is not null) continue;
            Log.Error($"{nameof(BakedAnalyticsEvent)}.Args[N].key is null");
            return;
        }

        lock (gate)
        {
            pendingEvents.Add(new BakedAnalyticsEvent(name, copy, evt));
            if (scheduled) return;
            scheduled = true;
            Frame.Post(SendPendingEvents);
        }
    }

    /// <summary>Until the next <see cref="Flush"/> all events wait: back ends may still be missing.</summary>
    public void Hold() => isHeld = true;

    public void Flush()
    {
        isHeld = false;
        SendPendingEvents();
        foreach (var adapter in adapters) adapter.Flush();
    }

    void SendPendingEvents()
    {
        List<BakedAnalyticsEvent> events;
        lock (gate)
        {
            scheduled = false;
            if (isHeld) return;
            events = pendingEvents;
            (pendingEvents, spareEvents) = (spareEvents, []);
        }

        foreach (var evt in events)
        {
            AddGlobalArgs(evt);
            foreach (var adapter in adapters)
            {
                try
                {
                    adapter.Send(evt);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, $"{adapter.Name} failed on the event '{evt.Name}'");
                }
            }
        }

        events.Clear();
        lock (gate) spareEvents = events;
    }

    void AddGlobalArgs(BakedAnalyticsEvent evt)
    {
        foreach (var builder in globalArgBuilders)
        {
            try
            {
                var arg = builder();
                evt.GlobalArgs.Add(arg);
                if (!evt.Args.Any(own => own.Key == arg.Key)) evt.Args.Add(arg);
            }
            catch (Exception exception)
            {
                if (failedArgBuilders.Add(builder)) Log.Exception(exception, "A global argument failed. Events go without it");
            }
        }
    }
}

public sealed class AnalyticsModule : IScriptableModule
{
    public string Name => "Analytics";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
        module.Provides<IAnalytics>();
        module.Provides<IAnalyticsRegistration>();
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var analytics = await resolver.Register<IAnalytics>().ToAsync<Analytics>();
        analytics.Hold();
        resolver.Register<IAnalyticsRegistration>().To(analytics);
    }
}
