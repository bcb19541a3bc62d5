namespace Grellix.Engine;

/// <summary>What a widget does and remembers. It lives as long as the widget is on the screen, whatever new records it gets.</summary>
public abstract class WidgetState
{
    readonly LifetimeController lifetimeController = new();
    readonly Atom<Widget?> widget = new(null);
    BuildContext? context;

    /// <summary>Ends when the widget leaves the screen.</summary>
    public Lifetime Lifetime => lifetimeController.Lifetime;

    /// <summary>Where it stands. It isn't there yet in the constructor.</summary>
    public BuildContext Context => context ?? throw new InvalidOperationException($"{GetType().Name} has no place yet");

    /// <summary>The state that is drawn for this one: itself, or what it builds.</summary>
    public abstract IViewState Drawn { get; }

    /// <summary>How much room it asks for.</summary>
    public abstract WidgetSize Size { get; }

    internal Widget CurrentWidget => widget.Value!;

    /// <summary>Once, before the first build. What it reads isn't followed; it may execute commands and go on asynchronously.</summary>
    protected virtual void InitState()
    {
    }

    /// <summary>Once, when the widget has left the screen.</summary>
    protected virtual void Dispose()
    {
    }

    /// <summary>A place for one widget. Make it in the constructor or in <see cref="InitState"/>.</summary>
    /// <param name="build">Returns the widget, or nothing. It runs again when something that it read has changed.</param>
    protected ChildHolder Child(Func<Widget?> build) => new(this, build);

    /// <summary>A place for a list of widgets.</summary>
    protected ChildrenHolder Children(Func<IEnumerable<Widget>> build) => new(this, build);

    internal void Mount(BuildContext place, Widget first)
    {
        context = place;
        widget.Value = first;
        WidgetTree.Current.Enter(this, first.Key);
        try
        {
            InitState();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{GetType().Name} can't begin");
        }
    }

    /// <summary>Whether a widget may take over this state.</summary>
    internal bool Fits(Widget next) => CurrentWidget is var current && current.GetType() == next.GetType() && Equals(current.Key, next.Key);

    internal void Replace(Widget next)
    {
        var old = CurrentWidget;
        widget.Value = next; // an equal one changes nothing
        if (!ReferenceEquals(old, CurrentWidget)) OnWidgetChanged(old);
    }

    private protected abstract void OnWidgetChanged(Widget old);

    internal void End()
    {
        if (Lifetime.IsEnded) return;
        WidgetTree.Current.Leave(this, CurrentWidget.Key);
        try
        {
            Dispose();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{GetType().Name} failed at its end");
        }

        lifetimeController.End();
    }
}

/// <summary>What a view needs of the state that it draws. The states' own interfaces derive from it.</summary>
public interface IViewState
{
    /// <summary>The address of the template, or nothing: then nothing is drawn.</summary>
    string? View { get; }

    WidgetSize Size { get; }

    void ViewMounted()
    {
    }

    void ViewUnmounted()
    {
    }
}

/// <summary>The state of a widget that is drawn with a template of its own.</summary>
public abstract class ViewState<TWidget> : WidgetState, IViewState where TWidget : Widget
{
    /// <summary>The record of now. Who reads it is asked again when it is replaced.</summary>
    public TWidget Widget => (TWidget)CurrentWidget;

    /// <summary>When it changes, the template is exchanged and the state lives on.</summary>
    public abstract string? View { get; }

    public override WidgetSize Size => TemplateSizes.Of(View);

    public sealed override IViewState Drawn => this;

    public virtual void ViewMounted()
    {
    }

    public virtual void ViewUnmounted()
    {
    }

    protected virtual void WidgetChanged(TWidget old)
    {
    }

    private protected sealed override void OnWidgetChanged(Widget old) => WidgetChanged((TWidget)old);
}

/// <summary>The state of a widget that is made of other widgets.</summary>
public abstract class BuildState<TWidget> : WidgetState where TWidget : Widget
{
    readonly ChildHolder built;

    protected BuildState() => built = Child(() => Build(Context));

    /// <summary>The record of now. Who reads it is asked again when it is replaced.</summary>
    public TWidget Widget => (TWidget)CurrentWidget;

    public sealed override IViewState Drawn => built.State.Drawn;

    public override WidgetSize Size => built.State.Size;

    /// <summary>Runs again when something that it read has changed.</summary>
    protected abstract Widget? Build(BuildContext context);

    protected virtual void WidgetChanged(TWidget old)
    {
    }

    private protected sealed override void OnWidgetChanged(Widget old) => WidgetChanged((TWidget)old);
}

sealed class EmptyState : ViewState<EmptyWidget>
{
    public override string? View => null;

    public override WidgetSize Size => WidgetSize.Zero;
}
