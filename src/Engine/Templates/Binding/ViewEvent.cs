namespace Grellix.Engine;

/// <summary>A named event of a view: raised by its template for the view, or by the view for its template.</summary>
public class ViewEvent(string name)
{
    readonly List<Action> listeners = [];

    public string Name { get; } = name;

    public void Add(Action listener) => listeners.Add(listener);

    public void Remove(Action listener) => listeners.Remove(listener);

    public void Raise()
    {
        foreach (var listener in listeners.ToArray()) listener();
    }
}

/// <summary>An event with a value: a flag, a whole number, a number or a text.</summary>
public sealed class ViewEvent<T>(string name) : ViewEvent(name)
{
    readonly List<Action<T>> listeners = [];

    public void Add(Action<T> listener) => listeners.Add(listener);

    public void Remove(Action<T> listener) => listeners.Remove(listener);

    public void Raise(T value)
    {
        Raise();
        foreach (var listener in listeners.ToArray()) listener(value);
    }
}
