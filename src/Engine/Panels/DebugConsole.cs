using System.Globalization;

namespace Grellix.Engine;

/// <summary>
/// The developers' panel: buttons and variables, opened and closed with F1. While it isn't enabled, registrations do nothing.
/// A published game has none.
/// </summary>
public static class DebugConsole
{
#if DEVELOPERS
    [ThreadStatic] static DebugConsoleLayer? layer;

    [field: ThreadStatic]
    public static bool IsEnabled { get; set; }
#else
    public static bool IsEnabled => false;
#endif

    /// <summary>The headings in their order. Others follow them.</summary>
    [field: ThreadStatic]
    public static IReadOnlyList<string> Groups { get => field ??= []; set; }

    /// <summary>Of buttons of equal names in a group only the first is shown; each goes with its own lifetime.</summary>
    public static void AddButton(Lifetime lifetime, string name, Action action, DebugPlace place = default) => Add(lifetime, new DebugButton(name, action) { Place = place });

    /// <summary>Shows a variable until the lifetime ends.</summary>
    public static void AddVariable<T>(Lifetime lifetime, DebugVariable<T> variable) where T : struct, IParsable<T> => Add(lifetime, variable);

    /// <summary>All buttons and variables, hidden ones too, for tests.</summary>
    public static IReadOnlyList<DebugEntry> Entries
#if DEVELOPERS
        => layer?.Entries ?? [];
#else
        => [];
#endif

    /// <summary>Makes way for what a button has opened.</summary>
    public static void Close()
    {
#if DEVELOPERS
        layer?.SetOpen(false);
#endif
    }

    /// <summary>Says at the foot of the console what a press has brought.</summary>
    public static void Tell(string text)
    {
#if DEVELOPERS
        layer?.Tell(text);
#endif
    }

    /// <summary>Says that another button has to be pressed first. The next Enter presses it, and then again what is pressed now.</summary>
    public static void AskFirst(string button)
    {
#if DEVELOPERS
        layer?.AskFirst(button);
#endif
    }

    internal static void ShowChange()
    {
#if DEVELOPERS
        layer?.ShowChange();
#endif
    }

    static void Add(Lifetime lifetime, DebugEntry entry)
    {
#if DEVELOPERS
        if (IsEnabled) (layer ??= new DebugConsoleLayer()).Add(lifetime, entry);
#endif
    }
}

/// <summary>Where a button or variable stands, and how it is found.</summary>
/// <param name="Group">The heading above it.</param>
/// <param name="Family">The name that its siblings share, with "{0}" where they differ. They stand in one row.</param>
/// <param name="AlsoKnownAs">What else it is looked for as. It stands small beside the name.</param>
/// <param name="IsHidden">The content has nothing that it could act on.</param>
public readonly record struct DebugPlace(string? Group = null, string? Family = null, string? AlsoKnownAs = null, bool IsHidden = false);

/// <summary>What stands in the list of the debug console.</summary>
public abstract class DebugEntry(string name)
{
    public string Name { get; } = name;

    public DebugPlace Place { get; init; }
}

public sealed class DebugButton(string name, Action action) : DebugEntry(name)
{
    public Action Action { get; } = action;
}

public abstract class DebugVariable(string name) : DebugEntry(name)
{
    public abstract string Text { get; }

    internal abstract bool? Flag { get; }

    /// <summary>What the developer has entered. Whether it is a value that can be used.</summary>
    public abstract bool TryEnter(ReadOnlySpan<char> text);
}

/// <summary>A flag, whole number or number in the debug console. The console stores nothing.</summary>
public sealed class DebugVariable<T>(string name, T defaultValue = default) : DebugVariable(name) where T : struct, IParsable<T>
{
    string? text;

    public T DefaultValue { get; } = defaultValue;

    public T Value { get; private set; } = defaultValue;

    /// <summary>Says why a value can't be used, or nothing.</summary>
    public Func<T, string?>? Refuse { get; init; }

    /// <summary>The developer has entered this value.</summary>
    public event Action<T>? Edited;

    public override string Text => text ??= string.Create(CultureInfo.InvariantCulture, $"{Value}");

    internal override bool? Flag => Value as bool?;

    /// <summary>Shows another value without raising <see cref="Edited"/>.</summary>
    public void SetSilently(T value)
    {
        Value = value;
        text = null;
        DebugConsole.ShowChange();
    }

    public override bool TryEnter(ReadOnlySpan<char> entered)
    {
        var isValue = T.TryParse(entered.ToString(), CultureInfo.InvariantCulture, out var value) && (value is not float number || float.IsFinite(number));
        if ((isValue ? Refuse?.Invoke(value) : $"'{entered}' is no value for it") is { } reason)
        {
            DebugConsole.Tell($"{Name}: {reason}");
            return false;
        }

        SetSilently(value);
        Edited?.Invoke(value);
        DebugConsole.Tell($"{Name} = {Text}");
        return true;
    }
}
