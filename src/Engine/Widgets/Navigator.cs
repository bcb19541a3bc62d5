using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>Shows pages over each other.</summary>
public sealed record NavigatorWidget(PageRoute First) : Widget
{
    protected internal override WidgetState MakeState() => new NavigatorState();
}

/// <summary>The open pages. What lies below stays visible and alive.</summary>
public sealed class NavigatorState : BuildState<NavigatorWidget>
{
    readonly ReactiveList<PageRoute> open = [], visible = [];

    /// <summary>How many pages are open.</summary>
    public int Count => open.Count;

    /// <summary>The topmost page. Who reads it hears of every change.</summary>
    public PageRoute Top => open[^1];

    /// <summary>All open pages, the topmost last.</summary>
    public IReadOnlyList<PageRoute> Routes => open;

    public PageRoute Push(PageRoute route)
    {
        route.Open(this);
        open.Add(route);
        visible.Add(route);
        return route;
    }

    /// <summary>Opens a page and waits for its answer.</summary>
    public Task<T?> Push<T>(PageRoute route) => Push(route).Answer<T>();

    /// <summary>Closes the topmost page.</summary>
    public void Pop(object? result = null) => Close(Top, result);

    /// <summary>Closes a page wherever it stands. The last one stays.</summary>
    public void Close(PageRoute route, object? result = null)
    {
        if (open.Count < 2 || !open.Remove(route)) return;
        Button.PageCloses();
        route.End(result, () => visible.Remove(route));
    }

    /// <summary>Takes the place of all pages. They end without an answer.</summary>
    public PageRoute NewRoot(PageRoute route)
    {
        var former = open.ToArray();
        open.Clear();
        visible.Clear();
        Push(route);
        foreach (var old in former) old.End(null, null);
        return route;
    }

    public void PopToFirst()
    {
        while (open.Count > 1) Pop();
    }

    /// <summary>What the back key does. False if the topmost page doesn't care for it. The first one can't be closed, but something on it may.</summary>
    public bool Back()
    {
        if (open.Count < 2 ? !Top.AnswersBack : !Top.ClosesOnBack) return false;
        Top.GoBack();
        return true;
    }

    protected override void InitState() => Push(Widget.First);

    protected override Widget Build(BuildContext context) =>
        new ZStackWidget { Children = [.. visible.Select(static route => new PageWidget(route) { Key = new WidgetKey(route) })] };
}
