namespace Grellix.Engine;

/// <summary>The developers' panel: buttons and variables, opened and closed with F1. While it isn't enabled, registrations do nothing.</summary>
public static class DebugConsole
{
    public static bool IsEnabled { get; set; }

    /// <summary>Buttons of equal names stay side by side; each goes with its own lifetime.</summary>
    public static void AddButton(Lifetime lifetime, string name, Action action) => throw new NotImplementedException();

    public static void AddVariable<T>(Lifetime lifetime, DebugVariable<T> variable) where T : struct => throw new NotImplementedException();
}

/// <summary>A flag, whole number or number in the debug console. The console stores nothing.</summary>
public sealed class DebugVariable<T>(string name, T defaultValue = default) where T : struct
{
    public string Name { get; } = name;

    public T DefaultValue { get; } = defaultValue;

    public T Value { get; private set; } = defaultValue;

    /// <summary>The developer has entered another value.</summary>
    public event Action<T>? Edited;

    /// <summary>Shows another value without raising <see cref="Edited"/>.</summary>
    public void SetSilently(T value) => Value = value;

    internal void Edit(T value)
    {
        Value = value;
        Edited?.Invoke(value);
    }
}
