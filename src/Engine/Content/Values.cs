/*
 * Turns the texts of attributes into typed values, and blends and copies these. Values.For picks a
 * ValueKind for a type once and keeps it; arrays, lists and optional types get a kind that wraps
 * the one of their inner type. A kind answers a text it can't read with a FormatException, which
 * PlanReader catches and reports with its place, so other exceptions must not get out of Read.
 * Numbers are read with the invariant culture, so a file means the same on each machine.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;

namespace Grellix.Engine;

/// <summary>What the reader needs of a kind of value without knowing its type.</summary>
public abstract class ValueKind
{
    /// <summary>
    /// Keeps other assemblies from deriving directly; they have to go through ValueKind&lt;T&gt;,
    /// which seals ReadAny.
    /// </summary>
    private protected ValueKind()
    {
    }

    internal abstract object? ReadAny(string text);
}

/// <summary>A kind of value that attributes can hold. Scans find the classes derived from it, so a new kind needs nothing else.</summary>
public abstract class ValueKind<T> : ValueKind
{
    /// <summary>Reads a text, or throws a <see cref="FormatException"/> that says what is wrong with it.</summary>
    public abstract T Read(string text);

    internal sealed override object? ReadAny(string text) => Read(text);

    /// <summary>The text may mean something else in another place, so it is read again for each new object.</summary>
    public virtual bool IsLate(string text) => false;

    /// <summary>What lies between two values. Without an answer of its own a kind jumps at the end.</summary>
    public virtual T Blend(T from, T to, float share) => share < 1 ? from : to;

    /// <summary>For values that their owner may change: each gets its own.</summary>
    public virtual T Copy(T value) => value;
}

/// <summary>All kinds of values. A type that isn't here can have a class of its own derived from <see cref="ValueKind{T}"/>.</summary>
static class Values
{
    /// <summary>
    /// These come before any class found by scans. An int takes a sign but no blanks or fractions,
    /// and its blend rounds halves to the even number: from 0 to 5 at 0.5 is 2.5 and gives 2. The
    /// check for finite doubles is needed because parsing accepts "NaN" and turns numbers that are
    /// too large into infinity.
    /// </summary>
    static readonly Dictionary<Type, ValueKind> plain = new()
    {
        [typeof(string)] = new Kind<string>(static text => text),
        [typeof(bool)] = new Kind<bool>(static text => text switch { "true" => true, "false" => false, _ => throw Misfit(text, "neither true nor false") }),
        [typeof(int)] = new Kind<int>(static text => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : throw Misfit(text, "no whole number"),
            static (from, to, share) => (int)MathF.Round(from + (to - from) * share)),
        [typeof(float)] = new Kind<float>(static text => Number(text), static (from, to, share) => from + (to - from) * share),
        [typeof(double)] = new Kind<double>(static text =>
            double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) && double.IsFinite(value) ? value : throw Misfit(text, "no number"),
            static (from, to, share) => from + (to - from) * share),
        [typeof(Vector2)] = new Kind<Vector2>(static text => Numbers(text, 2).AsVector2(), static (from, to, share) => from + (to - from) * share),
        [typeof(Vector3)] = new Kind<Vector3>(static text => Numbers(text, 3).AsVector3(), static (from, to, share) => from + (to - from) * share),
        [typeof(Vector4)] = new Kind<Vector4>(static text => Numbers(text, 4), static (from, to, share) => from + (to - from) * share),
        [typeof(Quaternion)] = new Kind<Quaternion>(static text => Turns.ToRotation(Numbers(text, 3).AsVector3()), Quaternion.Slerp),
    };

    /// <summary>
    /// Types that can't be read are kept as null, so they are searched only once. For calls itself
    /// while adding, which works because GetOrAdd runs the function outside its locks; two threads
    /// may both make a kind, but only one is kept.
    /// </summary>
    static readonly ConcurrentDictionary<Type, ValueKind?> known = new();

    /// <summary>How a type is read from a text, or nothing if it can't be.</summary>
    public static ValueKind? For(Type type) => known.GetOrAdd(type, static type =>
    {
        if (plain.TryGetValue(type, out var kind)) return kind;
        // Comes before the general rules below, so an enum or a list can have a kind of its own.
        if (ContentClasses.MakeOne(typeof(ValueKind<>).MakeGenericType(type)) is ValueKind own) return own;
        if (type.IsEnum) return Make(typeof(MemberKind<>), type);
        // An optional type or a list is readable only if its inner type is.
        if (Nullable.GetUnderlyingType(type) is { } inner) return For(inner) is { } some ? Make(typeof(OptionalKind<>), inner, some) : null;
        if (ItemOf(type) is { } item) return For(item) is { } items ? Make(type.IsArray ? typeof(ArrayKind<>) : typeof(ListKind<>), item, items) : null;
        if (type.IsClass && ContentClasses.MakeOne(typeof(AssetReader<>).MakeGenericType(type)) is not null) return Make(typeof(AssetValue<>), type);
        // Only types that parse to themselves count, as ParsedKind demands.
        if (type.GetInterfaces().Any(one => one.IsGenericType && one.GetGenericTypeDefinition() == typeof(IParsable<>) && one.GenericTypeArguments[0] == type))
            return Make(typeof(ParsedKind<>), type);
        // PlanReader takes a field without a kind for a reference to other elements.
        return null;
    });

    /// <summary>The type of an array's or list's items.</summary>
    public static Type? ItemOf(Type type) =>
        type.IsArray ? type.GetElementType() : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GenericTypeArguments[0] : null;

    /// <summary>
    /// One empty item at the end is dropped: "a; b;" gives a and b, and an empty text gives no
    /// items. Empty items elsewhere stay, so "a;;b" has three.
    /// </summary>
    public static string[] Split(string list) =>
        list.Split(';', StringSplitOptions.TrimEntries) is var items && items is [.., ""] ? items[..^1] : items;

    public static FormatException Misfit(ReadOnlySpan<char> text, string what) => new($"'{text}' is {what}");

    /// <summary>
    /// Exponents are allowed, but "1e50" is too large for a float, becomes infinity and is refused.
    /// </summary>
    public static float Number(ReadOnlySpan<char> text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) && float.IsFinite(value) ? value : throw Misfit(text, "no number");

    /// <summary>
    /// Reads exactly count numbers, at most four, with blanks between; components beyond count stay
    /// zero.
    /// </summary>
    static Vector4 Numbers(ReadOnlySpan<char> text, int count)
    {
        Vector4 numbers = default;
        var found = 0;
        foreach (var part in text.Split(' '))
        {
            // Several blanks in a row give empty parts, which don't count.
            if (part.Start.Equals(part.End)) continue;
            // Surplus parts are counted but not read: "1 2 3 4" for three numbers ends with found
            // at 4 and is refused, without writing past the count.
            if (found < count) numbers[found] = Number(text[part]);
            found++;
        }

        return found == count ? numbers : throw Misfit(text, $"not {count} numbers");
    }

    static ValueKind Make(Type kind, Type type, params object[] arguments) => (ValueKind)Activator.CreateInstance(kind.MakeGenericType(type), arguments)!;

    /// <summary>
    /// Wraps plain functions. Without a blend the value jumps at the end, as for strings and bools.
    /// </summary>
    sealed class Kind<T>(Func<string, T> read, Func<T, T, float, T>? blend = null) : ValueKind<T>
    {
        public override T Read(string text) => read(text);

        public override T Blend(T from, T to, float share) => blend is null ? base.Blend(from, to, share) : blend(from, to, share);
    }

    sealed class MemberKind<T> : ValueKind<T> where T : struct, Enum
    {
        /// <summary>
        /// Names must match exactly, including case. Numbers and combinations such as "A, B" are
        /// refused, which Enum.Parse would accept.
        /// </summary>
        static readonly Dictionary<string, T> members = Enum.GetNames<T>().Zip(Enum.GetValues<T>()).ToDictionary(static one => one.First, static one => one.Second);

        public override T Read(string text) =>
            members.TryGetValue(text, out var value) ? value : throw Misfit(text, $"none of {string.Join(", ", members.Keys)}");
    }

    sealed class OptionalKind<T>(ValueKind<T> some) : ValueKind<T?> where T : struct
    {
        /// <summary>
        /// An empty text is the missing value, so the inner kind never sees it.
        /// </summary>
        public override T? Read(string text) => text.Length == 0 ? null : some.Read(text);

        public override bool IsLate(string text) => text.Length > 0 && some.IsLate(text);

        /// <summary>
        /// Only two present values can be blended; if one is missing, the result jumps at the end.
        /// </summary>
        public override T? Blend(T? from, T? to, float share) =>
            from is { } one && to is { } other ? some.Blend(one, other, share) : base.Blend(from, to, share);
    }

    sealed class ArrayKind<T>(ValueKind<T> item) : ValueKind<T[]>
    {
        public override T[] Read(string text) => Array.ConvertAll(Split(text), item.Read);

        /// <summary>
        /// One late item makes the whole array late, since the array is read as one text.
        /// </summary>
        public override bool IsLate(string text) => Array.Exists(Split(text), item.IsLate);

        /// <summary>
        /// An empty array has nothing to change and can be shared. Otherwise the array is new, but
        /// its items are the same.
        /// </summary>
        public override T[] Copy(T[] value) => value.Length == 0 ? value : (T[])value.Clone();
    }

    sealed class ListKind<T>(ValueKind<T> item) : ValueKind<List<T>>
    {
        public override List<T> Read(string text) => [.. Array.ConvertAll(Split(text), item.Read)];

        public override bool IsLate(string text) => Array.Exists(Split(text), item.IsLate);

        /// <summary>
        /// Copies even an empty list, unlike the array, because its owner may add to it.
        /// </summary>
        public override List<T> Copy(List<T> value) => [.. value];
    }

    /// <summary>
    /// Copy isn't overridden, so objects that name the same asset through one setting get the same
    /// instance.
    /// </summary>
    sealed class AssetValue<T> : ValueKind<T?> where T : class
    {
        readonly AssetReader<T> reader = Assets.ReaderOf<T>();

        public override T? Read(string text)
        {
            if (text.Length == 0) return null;
            // Asked first, so that a wrong address gets a message naming the folder and not
            // whatever loading would throw.
            if (!Assets.Has(reader.Kind, text)) throw new FormatException($"There is no '{text}' in {reader.Kind.Folder}");
            try
            {
                return Assets.Load<T>(text);
            }
            catch (Exception exception)
            {
                // Loading can fail in many ways. Wrapped like this, a failure is reported at its
                // attribute and doesn't end the reading.
                throw new FormatException($"'{text}' can't be read: {exception.Message}", exception);
            }
        }
    }

    sealed class ParsedKind<T> : ValueKind<T> where T : IParsable<T>
    {
        public override T Read(string text) => T.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : throw Misfit(text, $"no {typeof(T).Name}");
    }
}
