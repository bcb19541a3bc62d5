using System.Collections.Concurrent;
using System.Reflection;

namespace Grellix.Engine;

/// <summary>Gives a scene object shape or behaviour. Its public fields can be set by the content files.</summary>
public abstract class Script
{
    static readonly Lifetime over = Ended();

    CancellationTokenSource? whileAlive, whileEnabled;
    LifetimeController? lifetime, enabledLifetime;
    bool enabled = true;

    internal bool IsCreated, IsOn, IsStarted, IsRemoved;

    /// <summary>What it was made as a part of.</summary>
    internal Instantiation? Whole;

    /// <summary>Where it stands in the list of scripts that have something to do each frame, or -1.</summary>
    internal int RunningPlace = -1;

    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    /// <summary>Its own switch. It works only while its object is active, too.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (IsCreated) Refresh();
        }
    }

    /// <summary>Enabled, on an active object.</summary>
    public bool IsWorking => IsOn;

    public bool IsAlive => !IsRemoved;

    /// <summary>Ends when the script is destroyed.</summary>
    public Lifetime Lifetime => IsRemoved ? over : (lifetime ??= new()).Lifetime;

    /// <summary>Ends when the script or its object is switched off. The next time begins a new one.</summary>
    public Lifetime EnabledLifetime => IsOn ? (enabledLifetime ??= new()).Lifetime : over;

    public CancellationToken WhileAlive => Token(ref whileAlive, Lifetime);

    public CancellationToken WhileEnabled => Token(ref whileEnabled, EnabledLifetime);

    /// <summary>Destroys the script, not its object.</summary>
    public void Remove()
    {
        if (IsRemoved) return;
        Object.Forget(this);
        TurnOff();
        End();
    }

    /// <summary>Once, when the object is active for the first time, before whoever made it reads on.</summary>
    protected virtual void OnCreated()
    {
    }

    protected virtual void OnEnabled()
    {
    }

    /// <summary>Once, before the first frame, when all that was made together has been created.</summary>
    protected virtual void OnStarted()
    {
    }

    protected virtual void OnFrame()
    {
    }

    protected virtual void OnDisabled()
    {
    }

    /// <summary>Only if it has ever been created.</summary>
    protected virtual void OnDestroyed()
    {
    }

    /// <summary>The window was minimised or came back.</summary>
    protected virtual void OnPaused(bool paused)
    {
    }

    protected virtual void OnQuitting()
    {
    }

    /// <summary>The object was put back to the state of its template, and so were this script's fields. What follows from them is to do again.</summary>
    protected virtual void OnRestored()
    {
    }

    internal void CreateAndRefresh()
    {
        Create();
        Refresh();
    }

    internal void Create()
    {
        if (IsCreated || IsRemoved || !Object.IsActiveInScene) return;
        IsCreated = true;
        Guard(static script => script.OnCreated());
    }

    /// <summary>Switches on or off, as its own switch and its object say.</summary>
    internal void Refresh()
    {
        var shouldBeOn = enabled && IsCreated && !IsRemoved && Object.IsActiveInScene;
        if (shouldBeOn == IsOn) return;
        if (!shouldBeOn)
        {
            TurnOff();
            return;
        }

        IsOn = true;
        SceneLoop.Current.Add(this);
        Guard(static script => script.OnEnabled());
    }

    internal void TurnOff()
    {
        if (!IsOn) return;
        IsOn = false;
        SceneLoop.Current.Remove(this);
        Guard(static script => script.OnDisabled());
        var (controller, source) = (enabledLifetime, whileEnabled);
        (enabledLifetime, whileEnabled) = (null, null);
        controller?.End();
        source?.Dispose();
    }

    internal void End()
    {
        if (IsRemoved) return;
        IsRemoved = true;
        Guard(static script => script.OnDestroyed());
        lifetime?.End();
        whileAlive?.Dispose();
    }

    internal void Start()
    {
        if (IsStarted || !IsOn) return;
        IsStarted = true;
        Guard(static script => script.OnStarted());
    }

    internal void DoFrame() => Guard(static script => script.OnFrame());

    internal void Pause(bool paused) => Guard(paused ? static script => script.OnPaused(true) : static script => script.OnPaused(false));

    internal void Quit() => Guard(static script => script.OnQuitting());

    internal void Restored() => Guard(static script => script.OnRestored());

    void Guard(Action<Script> step)
    {
        if (!IsCreated) return;
        try
        {
            step(this);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{GetType().Name} of '{Object.Path}' failed");
        }
    }

    static Lifetime Ended()
    {
        var controller = new LifetimeController();
        controller.End();
        return controller.Lifetime;
    }

    static CancellationToken Token(ref CancellationTokenSource? source, Lifetime lifetime)
    {
        if (lifetime.IsEnded) return new CancellationToken(true);
        if (source is not null) return source.Token;

        var created = source = new CancellationTokenSource();
        lifetime.Register(created.Cancel);
        return created.Token;
    }
}

/// <summary>Which frame steps a class of scripts really has, so that the others cost nothing.</summary>
static class ScriptKind
{
    static readonly ConcurrentDictionary<Type, bool> withFrame = new();

    public static bool HasFrame(Type type) => withFrame.GetOrAdd(type, static type =>
        type.GetMethod("OnFrame", BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(Script));
}
