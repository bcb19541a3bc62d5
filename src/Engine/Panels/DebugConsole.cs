namespace Grellix.Engine;

/// <summary>The developers' panel: buttons and variables, opened and closed with F1. While it isn't enabled, registrations do nothing.</summary>
public static class DebugConsole
{
    [ThreadStatic] static DebugConsoleLayer? layer;

    [field: ThreadStatic]
    public static bool IsEnabled { get; set; }

    /// <summary>Buttons of equal names stay side by side; each goes with its own lifetime.</summary>
    public static void AddButton(Lifetime lifetime, string name, Action action)
    {
        if (IsEnabled) (layer ??= new DebugConsoleLayer()).Add(lifetime, new DebugButton(name, action));
    }

    /// <summary>Shows a variable until the lifetime ends.</summary>
    public static void AddVariable<T>(Lifetime lifetime, DebugVariable<T> variable) where T : struct, IParsable<T>
    {
        if (IsEnabled) (layer ??= new DebugConsoleLayer()).Add(lifetime, variable);
    }

    internal static void ShowChange() => layer?.ShowChange();
}

/// <summary>What stands in the list of the debug console.</summary>
public abstract class DebugEntry(string name)
{
    public string Name { get; } = name;
}

sealed class DebugButton(string name, Action action) : DebugEntry(name)
{
    public Action Action { get; } = action;
}

public abstract class DebugVariable(string name) : DebugEntry(name)
{
    internal abstract string Text { get; }

    internal abstract bool? Flag { get; }

    /// <summary>What the developer has entered. Whether it is a value.</summary>
    internal abstract bool TryEnter(ReadOnlySpan<char> text);
}

/// <summary>A flag, whole number or number in the debug console. The console stores nothing.</summary>
public sealed class DebugVariable<T>(string name, T defaultValue = default) : DebugVariable(name) where T : struct, IParsable<T>
{
    string? text;

    public T DefaultValue { get; } = defaultValue;

    public T Value { get; private set; } = defaultValue;

    /// <summary>The developer has entered this value.</summary>
    public event Action<T>? Edited;

    internal override string Text => text ??= string.Create(System.Globalization.CultureInfo.InvariantCulture, $"{Value}");

    internal override bool? Flag => Value as bool?;

    /// <summary>Shows another value without raising <see cref="Edited"/>.</summary>
    public void SetSilently(T value)
    {
        Value = value;
        text = null;
        DebugConsole.ShowChange();
    }

    internal override bool TryEnter(ReadOnlySpan<char> entered)
    {
        if (!T.TryParse(entered.ToString(), System.Globalization.CultureInfo.InvariantCulture, out var value)) return false;
        SetSilently(value);
        Edited?.Invoke(value);
        return true;
    }
}
