using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>Knows the states that live on this thread, and ends those that have been replaced once their views are gone.</summary>
sealed class WidgetTree
{
    readonly ConditionalWeakTable<WidgetKey, ReactiveList<WidgetState>> global = []; // some keys are made for one page only
    readonly List<WidgetState> replaced = [];

    [field: ThreadStatic]
    public static WidgetTree Current => field ??= new WidgetTree();

    /// <summary>Gives a widget to the state that it belongs to, or to a new one.</summary>
    public static WidgetState Take(WidgetState owner, WidgetState? old, Widget widget)
    {
        if (old is not null && old.Fits(widget))
        {
            old.Replace(widget);
            return old;
        }

        if (old is not null) Current.replaced.Add(old);
        return Make(owner, widget);
    }

    public static WidgetState[] Take(WidgetState owner, WidgetState[] old, Widget[] widgets)
    {
        var next = new WidgetState[widgets.Length];
        Dictionary<WidgetKey, WidgetState>? byKey = null;
        foreach (var state in old)
            if (state.CurrentWidget.Key is { } key)
                (byKey ??= []).TryAdd(key, state);

        for (var i = 0; i < next.Length; i++)
        {
            var widget = widgets[i];
            WidgetState? state = null;
            if (widget.Key is null) state = i < old.Length ? old[i] : null;
            else if (byKey?.Remove(widget.Key, out state) == true && !state!.Fits(widget)) state = null;
            if (state is null || !state.Fits(widget)) continue;
            state.Replace(widget);
            next[i] = state;
        }

        var kept = next.ToHashSet();
        foreach (var state in old)
            if (!kept.Contains(state))
                Current.replaced.Add(state);
        for (var i = 0; i < next.Length; i++) next[i] ??= Make(owner, widgets[i]);
        return next;
    }

    static WidgetState Make(WidgetState? owner, Widget widget)
    {
        WidgetState state;
        var hasFailed = false;
        try
        {
            state = widget.MakeState();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{widget.GetType().Name} can't be shown");
            (state, hasFailed) = (new EmptyState(), true);
        }

        var place = new BuildContext(state, owner?.Context);
        state.Mount(place, widget);
        if (hasFailed && place.Route is { } route && route.Content == widget) route.Close(); // nothing on it could do so
        return state;
    }

    /// <summary>The first state of a tree.</summary>
    public static WidgetState MakeRoot(Widget widget) => Make(null, widget);

    public WidgetState? Find(WidgetKey key) => StatesOf(key) is { Count: > 0 } states ? states[^1] : null;

    public void Enter(WidgetState state, WidgetKey? key)
    {
        if (key is not null && key.GetType() != typeof(WidgetKey)) StatesOf(key).Add(state);
    }

    public void Leave(WidgetState state, WidgetKey? key)
    {
        if (key is not null && global.TryGetValue(key, out var states)) states.Remove(state);
    }

    /// <summary>After the views have turned to the new states.</summary>
    public void EndReplaced()
    {
        for (var i = 0; i < replaced.Count; i++) replaced[i].End(); // one may replace others at its end
        replaced.Clear();
    }

    ReactiveList<WidgetState> StatesOf(WidgetKey key) => global.GetValue(key, static _ => []);
}
