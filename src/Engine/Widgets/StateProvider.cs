namespace Grellix.Engine;

/// <summary>Makes the states of widgets. The start finds the classes and registers them.</summary>
public sealed class StateProvider
{
    readonly Dictionary<Type, Func<WidgetState>> makers = [];

    [field: ThreadStatic]
    public static StateProvider Shared => field ??= new StateProvider();

    /// <exception cref="ArgumentException">The widget has a state already.</exception>
    public void Register(Type widget, Func<WidgetState> make)
    {
        if (!makers.TryAdd(widget, make)) throw new ArgumentException($"{widget.Name} has two states");
    }

    /// <summary>For the next start on the same thread.</summary>
    public void Clear() => makers.Clear();

    internal WidgetState Make(Type widget) =>
        makers.TryGetValue(widget, out var make) ? make() : throw new InvalidOperationException($"There is no state for {widget.Name}");
}
