/*
 * Models the named values that an event carries as a tree. An AnalyticsArg holds one text, number
 * or flag and, once Add is called, a list of inner arguments; an AnalyticsArgCollection is the
 * outermost list, filled by chained Add calls before the event is sent. The tree can be read in
 * two ways: AnalyticsArgTraverse flattens it depth first, which EnumerateArgs uses, and BuildArg
 * turns one argument into nested dictionaries.
 */
using System.Collections;
using System.Globalization;

namespace Grellix.Framework;

/// <summary>A named value of an event, with further ones inside it if it groups them.</summary>
public struct AnalyticsArg : IEnumerable<AnalyticsArg>
{
    /// <summary>
    /// Null until the first Add. Copies of this struct share the list once it exists, but a copy
    /// taken before the first Add gets a list of its own and doesn't see what is added here.
    /// </summary>
    List<AnalyticsArg>? args;

    AnalyticsArg(string key, ArgType type)
    {
        // Guards the constructors only: a default AnalyticsArg still has a null key, which is why
        // Analytics.Send checks the keys again.
        ArgumentNullException.ThrowIfNull(key);
        Key = key;
        Type = type;
    }

    /// <summary>
    /// A null text becomes an empty one, so StringValue is null only in arguments of another type
    /// or in a default one.
    /// </summary>
    public AnalyticsArg(string key, string? value) : this(key, ArgType.String) => StringValue = value ?? "";

    public AnalyticsArg(string key, int value) : this(key, ArgType.Int) => IntValue = value;

    public AnalyticsArg(string key, long value) : this(key, ArgType.Long) => LongValue = value;

    public AnalyticsArg(string key, bool value) : this(key, ArgType.Bool) => BoolValue = value;

    public enum ArgType
    {
        String,
        Int,
        Long,
        Bool,
    }

    public string Key { get; }

    public string? StringValue { get; }

    public int IntValue { get; }

    public long LongValue { get; }

    public bool BoolValue { get; }

    public ArgType Type { get; }

    public readonly IReadOnlyList<AnalyticsArg>? InnerArgs => args;

    /// <summary>
    /// Numbers are written in the invariant culture, so the text is the same on every device.
    /// BuildArg uses this text as the dictionary key that leads to the inner arguments.
    /// </summary>
    public readonly string Value => Type switch
    {
        ArgType.String => StringValue ?? "",
        ArgType.Int => IntValue.ToString(CultureInfo.InvariantCulture),
        ArgType.Long => LongValue.ToString(CultureInfo.InvariantCulture),
        _ => BoolValue ? "true" : "false",
    };

    public readonly object ObjectValue => Type switch
    {
        ArgType.String => StringValue ?? "",
        ArgType.Int => IntValue,
        ArgType.Long => LongValue,
        _ => BoolValue,
    };

    /// <summary>
    /// Stricter than the constructors, which let an empty key pass: an inner argument needs a real
    /// name. Together with the enumerator it also permits collection initializers.
    /// </summary>
    public void Add(AnalyticsArg arg)
    {
        if (string.IsNullOrEmpty(arg.Key)) throw new ArgumentException("arg.key is null or empty");
        (args ??= []).Add(arg);
    }

    public readonly IEnumerator<AnalyticsArg> GetEnumerator() => (args ?? Enumerable.Empty<AnalyticsArg>()).GetEnumerator();

    readonly IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>The arguments of an event, in order.</summary>
public sealed class AnalyticsArgCollection : IEnumerable<AnalyticsArg>
{
    readonly List<AnalyticsArg> args;

    public AnalyticsArgCollection() => args = [];

    /// <summary>
    /// The list is copied, so later additions stay out of the source. The copy is shallow: inner
    /// lists are shared with the source's arguments.
    /// </summary>
    public AnalyticsArgCollection(IReadOnlyCollection<AnalyticsArg> arguments) => args = [.. arguments];

    public bool IsEmpty => args.Count == 0;

    /// <summary>
    /// Returns the same collection for chaining. Keys aren't checked here; Analytics.Send logs an
    /// error and drops an event that has a null key.
    /// </summary>
    public AnalyticsArgCollection Add(AnalyticsArg arg)
    {
        args.Add(arg);
        return this;
    }

    public AnalyticsArgCollection Add(string key, string? value) => Add(new AnalyticsArg(key, value));

    public AnalyticsArgCollection Add(string key, int value) => Add(new AnalyticsArg(key, value));

    public AnalyticsArgCollection Add(string key, long value) => Add(new AnalyticsArg(key, value));

    public AnalyticsArgCollection Add(string key, bool value) => Add(new AnalyticsArg(key, value));

    /// <summary>Leaves the argument out if the condition doesn't hold.</summary>
    public AnalyticsArgCollection AddIf(bool condition, string key, string? value) => condition ? Add(key, value) : this;

    /// <summary>Leaves the argument out if the condition doesn't hold.</summary>
    public AnalyticsArgCollection AddIf(bool condition, string key, int value) => condition ? Add(key, value) : this;

    /// <summary>The outermost arguments as texts.</summary>
    public Dictionary<string, string> GetConverted() => args.ToDictionary(arg => arg.Key, arg => arg.Value);

    /// <summary>
    /// Returns the list's struct enumerator, so a plain foreach allocates nothing. As with any
    /// List, adding during the loop makes its next step throw.
    /// </summary>
    public List<AnalyticsArg>.Enumerator GetEnumerator() => args.GetEnumerator();

    IEnumerator<AnalyticsArg> IEnumerable<AnalyticsArg>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

public static class AnalyticsArgTraverse
{
    /// <summary>Each argument, and what is inside it right after it.</summary>
    public static IEnumerable<T> Linear<T>(IEnumerable<AnalyticsArg> args, Func<AnalyticsArg, T> mapper)
    {
        // Runs when the enumeration starts, not at the call, because this is an iterator.
        ArgumentNullException.ThrowIfNull(args);
        foreach (var arg in args)
            foreach (var mapped in Linear(arg, mapper))
                yield return mapped;
    }

    /// <summary>
    /// Depth first, parent before children: for a that holds b and d, where b holds c, the order is
    /// a, b, c, d.
    /// </summary>
    public static IEnumerable<T> Linear<T>(AnalyticsArg arg, Func<AnalyticsArg, T> mapper)
    {
        yield return mapper(arg);
        foreach (var inner in arg.InnerArgs ?? [])
            foreach (var mapped in Linear(inner, mapper))
                yield return mapped;
    }
}

public static class AnalyticsExtensions
{
    /// <summary>Every argument of the event, those inside others too.</summary>
    public static IEnumerable<AnalyticsArg> EnumerateArgs(this BakedAnalyticsEvent evt) => AnalyticsArgTraverse.Linear(evt.Args, arg => arg);

    /// <summary>The argument as nested dictionaries: its value leads to what is inside it.</summary>
    /// <param name="evt">The event's name, for the log.</param>
    /// <param name="arg">The argument.</param>
    public static object BuildArg(string evt, AnalyticsArg arg)
    {
        // The key of the outer argument isn't part of the result. With value "x" and one inner b =
        // 5 the result is { x: 5 }, without the name b; with b = 5 and c = true it is { x: { b: 5,
        // c: "yes" } }.
        switch (arg.InnerArgs)
        {
            // A leaf ends the recursion. Flags become "yes" or "no" here, unlike Value, which
            // gives "true" or "false"; numbers keep their type.
            case null or []: return arg.Type == AnalyticsArg.ArgType.Bool ? arg.BoolValue ? "yes" : "no" : arg.ObjectValue;
            case [var only]: return new Dictionary<string, object> { [arg.Value] = BuildArg(evt, only) };
        }

        var group = new Dictionary<string, object>();
        foreach (var inner in arg.InnerArgs)
        {
            // A repeated key is only logged; the assignment below then replaces the earlier value,
            // so the last one wins.
            if (group.ContainsKey(inner.Key)) Log.Error($"Analytics: Duplicate arg {inner.Key} for {evt}");
            group[inner.Key] = BuildArg(evt, inner);
        }

        return new Dictionary<string, object> { [arg.Value] = group };
    }
}
