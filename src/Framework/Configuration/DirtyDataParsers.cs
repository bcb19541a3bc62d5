/*
 * Finds the parser for a value type and turns the defaults in column attributes into values of
 * that type. Simple types and formulas are registered up front; Make builds parsers for
 * enumerations, lists, dictionaries and records when Get first asks for them, and these ask Get or
 * the type model for what they contain. Parsers are shared by all threads and hold nothing about a
 * running read: the position is in the buffer that is passed along. The characters themselves are
 * read by DirtyDataPrimitivesParsers.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using static Grellix.Framework.DirtyDataPrimitivesParsers;

namespace Grellix.Framework;

/// <summary>How values of one type are written, and how a column's default becomes one.</summary>
public abstract class DirtyDataParserBase
{
    public abstract Type ValueType { get; }
}

/// <summary>
/// Parse leaves the buffer right behind the value; whether something allowed follows is checked by
/// ParseValue, not here.
/// </summary>
public abstract class DirtyDataParserBase<T> : DirtyDataParserBase
{
    public override Type ValueType => typeof(T);

    /// <summary>Defaults of lists and dictionaries are made anew for each record, all others are shared.</summary>
    public virtual bool MakesEmptyCollections => false;

    public abstract T Parse(ref DirtyDataStringBuffer buffer);

    /// <summary>
    /// Attributes can hold only constants, so a default often has another type than its field: 1 on
    /// a double column goes through Convert.ChangeType and becomes 1.0. Types that Convert doesn't
    /// know have to override this, or their defaults fail with an InvalidCastException.
    /// </summary>
    public virtual T? CastValue(object? value) => value switch
    {
        null => default,
        T same => same,
        _ => (T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture),
    };

    private protected static InvalidCastException CannotCast(object? value) =>
        new($"Cannot cast from '{value?.GetType().Name}' to '{typeof(T).Name}'");
}

/// <summary>The parsers by value type. Those of enumerations, lists, dictionaries and records are made when first needed.</summary>
public static class DirtyDataParsers
{
    /// <summary>
    /// Each value type may stand here once: a second parser for it would make ToDictionary throw,
    /// and the class couldn't be used at all. A new struct type has to be added here, and once more
    /// as nullable if columns need that.
    /// </summary>
    static readonly ConcurrentDictionary<Type, DirtyDataParserBase> parsers = new(new DirtyDataParserBase[]
    {
        new DirtyDataParserBool(),
        new DirtyDataParserInt(),
        new DirtyDataParserLong(),
        new DirtyDataParserFloat(),
        new DirtyDataParserDouble(),
        new DirtyDataParserString(),
        new DirtyDataParserBigDouble(),
        new DirtyDataParserProtectedBigDouble(),
        new DirtyDataParserProtectedInt(),
        new DirtyDataParserGameTime(),
        new DirtyDataParserBoostTag(),
        new DirtyDataParserFormulaFloat(),
        new DirtyDataParserFormulaBigDouble(),
        new DirtyDataParserFormulaInt(),
        new DirtyDataParserFormulaPredicate(),
        new DirtyDataParserFormulaFloatList(),
        new DirtyDataParserFormulaBigDoubleList(),
        new DirtyDataParserFormulaIntList(),
        new DirtyDataParserNullable<bool>(),
        new DirtyDataParserNullable<int>(),
        new DirtyDataParserNullable<long>(),
        new DirtyDataParserNullable<float>(),
        new DirtyDataParserNullable<double>(),
        new DirtyDataParserNullable<BigDouble>(),
        new DirtyDataParserNullable<ProtectedBigDouble>(),
        new DirtyDataParserNullable<ProtectedInt>(),
        new DirtyDataParserNullable<GameTime>(),
        new DirtyDataParserNullable<BoostTag>(),
    }.ToDictionary(parser => parser.ValueType));

    /// <summary>
    /// Two threads may both run Make for a new type, but only one result is kept and handed out.
    /// Make runs outside the dictionary's locks, so a parser under construction can call Get for
    /// its elements.
    /// </summary>
    public static DirtyDataParserBase<T> Get<T>() => (DirtyDataParserBase<T>)parsers.GetOrAdd(typeof(T), Make);

    static DirtyDataParserBase Make(Type type)
    {
        // The order counts: lists and dictionaries are classes, too, and would be taken for
        // records below. String is a class as well but is registered already. For List<List<int>>
        // this makes a ListParser<List<int>>, which in turn asks for the parser of List<int>.
        // Structs that aren't registered are refused, nullable enumerations among them.
        var (parser, argument) = type switch
        {
            { IsEnum: true } => (typeof(EnumParser<>), type),
            { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(List<>) => (typeof(ListParser<>), type.GetGenericArguments()[0]),
            { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(Dictionary<,>) && type.GetGenericArguments()[0] == typeof(string) =>
                (typeof(DictParser<>), type.GetGenericArguments()[1]),
            { IsClass: true } => (typeof(RecordParser<>), type),
            _ => throw new DirtyDataParseException($"Values of type '{type}' can't be written in the configuration"),
        };
        // A list's constructor may fail because its elements have no parser. Without
        // DoNotWrapExceptions that message would be hidden in a TargetInvocationException.
        return (DirtyDataParserBase)Activator.CreateInstance(
            parser.MakeGenericType(argument), BindingFlags.Instance | BindingFlags.Public | BindingFlags.DoNotWrapExceptions, null, null, null)!;
    }
}

public sealed class DirtyDataParserBool : DirtyDataParserBase<bool>
{
    public override bool Parse(ref DirtyDataStringBuffer buffer) => ParseBool(ref buffer);
}

public sealed class DirtyDataParserInt : DirtyDataParserBase<int>
{
    /// <summary>
    /// Without checked, 3000000000 would silently become -1294967296; so it throws an
    /// OverflowException.
    /// </summary>
    public override int Parse(ref DirtyDataStringBuffer buffer) => checked((int)ParseLong(ref buffer));
}

public sealed class DirtyDataParserLong : DirtyDataParserBase<long>
{
    public override long Parse(ref DirtyDataStringBuffer buffer) => ParseLong(ref buffer);
}

public sealed class DirtyDataParserFloat : DirtyDataParserBase<float>
{
    /// <summary>
    /// ParseDouble accepts 1E+39, but as a float it is infinite, so the range is checked again
    /// after the cast.
    /// </summary>
    public override float Parse(ref DirtyDataStringBuffer buffer) =>
        (float)ParseDouble(ref buffer) is var value && float.IsFinite(value) ? value : throw new OverflowException("The number is too large");
}

public sealed class DirtyDataParserDouble : DirtyDataParserBase<double>
{
    public override double Parse(ref DirtyDataStringBuffer buffer) => ParseDouble(ref buffer);
}

public sealed class DirtyDataParserString : DirtyDataParserBase<string>
{
    public override string Parse(ref DirtyDataStringBuffer buffer) => ParseString(ref buffer);
}

/// <summary>An amount, plain or, beyond the range of a double, quoted.</summary>
public sealed class DirtyDataParserBigDouble : DirtyDataParserBase<BigDouble>
{
    public override BigDouble Parse(ref DirtyDataStringBuffer buffer) => ParseAmount(ref buffer);

    /// <summary>
    /// Only int and float defaults are taken. Unlike in the base class, null is refused instead of
    /// becoming the type's default.
    /// </summary>
    public override BigDouble CastValue(object? value) => CastAmount(value) ?? throw CannotCast(value);

    /// <summary>
    /// Unquoted, 1E+400 fails in ParseDouble as too large; in quotes the text goes to
    /// BigDouble.Parse instead.
    /// </summary>
    internal static BigDouble ParseAmount(ref DirtyDataStringBuffer buffer) =>
        buffer.IsAt('"') ? BigDouble.Parse(ParseString(ref buffer)) : ParseDouble(ref buffer);

    /// <summary>
    /// Returns null instead of throwing, so that each caller can name its own type in the message.
    /// </summary>
    internal static BigDouble? CastAmount(object? value) => value switch
    {
        int whole => whole,
        float number => (double)number,
        _ => null,
    };
}

public sealed class DirtyDataParserProtectedBigDouble : DirtyDataParserBase<ProtectedBigDouble>
{
    public override ProtectedBigDouble Parse(ref DirtyDataStringBuffer buffer) => DirtyDataParserBigDouble.ParseAmount(ref buffer);

    public override ProtectedBigDouble CastValue(object? value) => DirtyDataParserBigDouble.CastAmount(value) ?? throw CannotCast(value);
}

public sealed class DirtyDataParserProtectedInt : DirtyDataParserBase<ProtectedInt>
{
    public override ProtectedInt Parse(ref DirtyDataStringBuffer buffer) => checked((int)ParseLong(ref buffer));

    public override ProtectedInt CastValue(object? value) => value is int whole ? whole : throw CannotCast(value);
}

public sealed class DirtyDataParserGameTime : DirtyDataParserBase<GameTime>
{
    public override GameTime Parse(ref DirtyDataStringBuffer buffer) =>
        GameTime.TryParse(ParseString(ref buffer), out var time) ? time : throw new DirtyDataParseException("Failed to parse GameTime");

    /// <summary>
    /// A column of this type can't have a default. An optional one has to be GameTime?, whose
    /// parser answers null without coming here.
    /// </summary>
    public override GameTime CastValue(object? value) => throw CannotCast(value);
}

public sealed class DirtyDataParserBoostTag : DirtyDataParserBase<BoostTag>
{
    public override BoostTag Parse(ref DirtyDataStringBuffer buffer) => new(ParseString(ref buffer));

    public override BoostTag CastValue(object? value) => value is string text ? new BoostTag(text) : throw CannotCast(value);
}

/// <summary>A formula is only kept as text here. It is compiled when it is first evaluated.</summary>
public abstract class DirtyDataParserFormulaBase<TFormula> : DirtyDataParserBase<TFormula>
{
    public override TFormula Parse(ref DirtyDataStringBuffer buffer) => ParseFormula(ParseString(ref buffer));

    /// <summary>
    /// A default is written as formula text, even for a plain number: "1", not 1, which Convert
    /// can't turn into a formula. Null stays null for formula classes.
    /// </summary>
    public override TFormula? CastValue(object? value) => value is string text ? ParseFormula(text) : base.CastValue(value);

    protected abstract TFormula ParseFormula(string text);
}

public sealed class DirtyDataParserFormulaFloat : DirtyDataParserFormulaBase<FormulaFloat>
{
    protected override FormulaFloat ParseFormula(string text) => new(text);
}

public sealed class DirtyDataParserFormulaBigDouble : DirtyDataParserFormulaBase<FormulaBigDouble>
{
    protected override FormulaBigDouble ParseFormula(string text) => new(text);
}

public sealed class DirtyDataParserFormulaInt : DirtyDataParserFormulaBase<FormulaInt>
{
    protected override FormulaInt ParseFormula(string text) => new(text);
}

public sealed class DirtyDataParserFormulaPredicate : DirtyDataParserFormulaBase<FormulaPredicate>
{
    protected override FormulaPredicate ParseFormula(string text) => new(text);
}

/// <summary>One formula for each level; a single quoted one is a list of one.</summary>
public abstract class DirtyDataParserFormulaBaseList<TFormula> : DirtyDataParserBase<TFormula>
{
    /// <summary>
    /// ["a", "b"] gives two formulas, "a" alone gives one. CastValue isn't overridden, so null is
    /// the only default such a column can have.
    /// </summary>
    public override TFormula Parse(ref DirtyDataStringBuffer buffer) =>
        ParseFormula(buffer.IsAt('[') ? DirtyDataParsers.Get<List<string>>().Parse(ref buffer) : [ParseString(ref buffer)]);

    protected abstract TFormula ParseFormula(List<string> texts);
}

public sealed class DirtyDataParserFormulaFloatList : DirtyDataParserFormulaBaseList<FormulaFloatList>
{
    protected override FormulaFloatList ParseFormula(List<string> texts) => new(texts);
}

public sealed class DirtyDataParserFormulaBigDoubleList : DirtyDataParserFormulaBaseList<FormulaBigDoubleList>
{
    protected override FormulaBigDoubleList ParseFormula(List<string> texts) => new(texts);
}

public sealed class DirtyDataParserFormulaIntList : DirtyDataParserFormulaBaseList<FormulaIntList>
{
    protected override FormulaIntList ParseFormula(List<string> texts) => new(texts);
}

public sealed class DirtyDataParserNullable<T> : DirtyDataParserBase<T?> where T : struct
{
    /// <summary>
    /// The inner parser is looked up at each call and not in a field, because instances are made
    /// while the dictionary of parsers is still being built. There is no way to write null: a
    /// column is null only when it is left out and defaults to it.
    /// </summary>
    public override T? Parse(ref DirtyDataStringBuffer buffer) => DirtyDataParsers.Get<T>().Parse(ref buffer);

    public override T? CastValue(object? value) => value is null ? null : DirtyDataParsers.Get<T>().CastValue(value);
}

/// <summary>A member's exact name, its number, or several names separated by commas.</summary>
sealed class EnumParser<T> : DirtyDataParserBase<T> where T : struct, Enum
{
    /// <summary>
    /// Numbers need quotes, too, since ReadText expects them. Enum.Parse throws for an unknown name
    /// but accepts a number that no member has.
    /// </summary>
    public override T Parse(ref DirtyDataStringBuffer buffer) => Enum.Parse<T>(ReadText(ref buffer));
}

sealed class ListParser<T> : DirtyDataParserBase<List<T>>
{
    /// <summary>
    /// Looked up on construction, so an element type that can't be written fails when the list's
    /// parser is first needed, even if the list in the text is empty.
    /// </summary>
    readonly DirtyDataParserBase<T> element = DirtyDataParsers.Get<T>();

    /// <summary>
    /// Makes the column call CastValue for each record. With a shared list, an entry added to one
    /// record would show up in all others that left the column out.
    /// </summary>
    public override bool MakesEmptyCollections => true;

    public override List<T> Parse(ref DirtyDataStringBuffer buffer)
    {
        var list = new List<T>();
        ParseList(ref buffer, list, element);
        return list;
    }

    /// <summary>
    /// DDE.Empty gives a new empty list, while a default of null leaves the field null.
    /// </summary>
    public override List<T>? CastValue(object? value) => value is DDE.Empty ? [] : base.CastValue(value);
}

sealed class DictParser<T> : DirtyDataParserBase<Dictionary<string, T>>
{
    readonly DirtyDataParserBase<T> element = DirtyDataParsers.Get<T>();

    public override bool MakesEmptyCollections => true;

    public override Dictionary<string, T> Parse(ref DirtyDataStringBuffer buffer)
    {
        var dictionary = new Dictionary<string, T>();
        ParseDict(ref buffer, dictionary, element);
        return dictionary;
    }

    /// <summary>
    /// Works as for lists: DDE.Empty gives a new dictionary each time, null stays null.
    /// </summary>
    public override Dictionary<string, T>? CastValue(object? value) => value is DDE.Empty ? [] : base.CastValue(value);
}

/// <summary>A record inside a value.</summary>
sealed class RecordParser<T> : DirtyDataParserBase<T> where T : class
{
    /// <summary>
    /// Only the definition is fetched here. Its columns look for their parsers when they are first
    /// used, so a type that holds records of itself doesn't ask for this parser while it is being
    /// made.
    /// </summary>
    readonly DirtyDataTypeDefinition definition = DirtyDataTypeModel.GetTypeDefinitionCached(typeof(T));

    public override T Parse(ref DirtyDataStringBuffer buffer) => (T)ParseObject(ref buffer, definition);
}
