namespace Grellix.Engine;

/// <summary>Where a state stands among the others.</summary>
public sealed class BuildContext(WidgetState state, BuildContext? around)
{
    /// <summary>The nearest navigator around.</summary>
    public NavigatorState Navigator => Find<NavigatorState>() ?? throw new InvalidOperationException($"There is no navigator around {state.GetType().Name}");

    /// <summary>The page that this is part of, if any.</summary>
    public PageRoute? Route => Find<PageState>()?.Route;

    /// <summary>The nearest state of this kind around, or none.</summary>
    public T? Find<T>() where T : class
    {
        for (var context = around; context is not null; context = context.Around)
            if (context.State is T found)
                return found;
        return null;
    }

    /// <summary>The states between this one and its page, from the inside out.</summary>
    public IEnumerable<WidgetState> WithinPage
    {
        get
        {
            for (var context = around; context is { State: not PageState }; context = context.Around) yield return context.State;
        }
    }

    internal WidgetState State => state;

    internal BuildContext? Around => around;
}
