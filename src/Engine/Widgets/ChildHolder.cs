namespace Grellix.Engine;

/// <summary>Holds the state of one child, and builds it anew when something that its builder read has changed.</summary>
public sealed class ChildHolder
{
    readonly WidgetState owner;
    readonly Func<Widget?> build;
    readonly Computed<WidgetState> computed;
    WidgetState? current;

    internal ChildHolder(WidgetState owner, Func<Widget?> build)
    {
        this.owner = owner;
        this.build = build;
        computed = new Computed<WidgetState>(owner.Lifetime, Update, name: owner.GetType().Name);
        owner.Lifetime.Register(() => current?.End());
    }

    public WidgetState State => computed.Value;

    /// <summary>What is drawn for the child, as the interface that its view knows.</summary>
    public T As<T>() where T : class, IViewState =>
        State.Drawn as T ?? throw new InvalidOperationException($"{State.Drawn.GetType().Name} is no {typeof(T).Name}");

    WidgetState Update()
    {
        Widget? widget;
        try
        {
            widget = build();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{owner.GetType().Name} can't build its widget");
            widget = current?.CurrentWidget;
        }

        using (Reactive.Untracked()) return current = WidgetTree.Take(owner, current, widget ?? new EmptyWidget());
    }
}

/// <summary>Holds the states of a list of children. Each keeps its state while its type and key, or without a key its place, stay the same.</summary>
public sealed class ChildrenHolder
{
    readonly WidgetState owner;
    readonly Func<IEnumerable<Widget>> build;
    readonly Computed<WidgetState[]> computed;
    WidgetState[] current = [];

    internal ChildrenHolder(WidgetState owner, Func<IEnumerable<Widget>> build)
    {
        this.owner = owner;
        this.build = build;
        computed = new Computed<WidgetState[]>(owner.Lifetime, Update, name: owner.GetType().Name);
        owner.Lifetime.Register(() => Array.ForEach(current, static state => state.End()));
    }

    public IReadOnlyList<WidgetState> States => computed.Value;

    WidgetState[] Update()
    {
        Widget[] widgets;
        try
        {
            widgets = [.. build()];
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{owner.GetType().Name} can't build its widgets");
            return current;
        }

        using (Reactive.Untracked())
        {
            var next = WidgetTree.Take(owner, current, widgets);
            return current = next.AsSpan().SequenceEqual(current) ? current : next;
        }
    }
}
