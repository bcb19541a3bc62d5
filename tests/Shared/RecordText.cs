/*
 * Turns a value into text by recursion: collections and records hand each of their parts back to
 * the same switch, until plain values are left.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Grellix.Tests;

/// <summary>Values of the configuration as short texts, so that tests can compare whole records.</summary>
public static class RecordText
{
    /// <summary>
    /// The first fitting case wins, so texts and dictionaries must stand before IEnumerable, which
    /// they are too. Dictionary keys must be strings, or the cast throws. A list of 1, null and "a"
    /// gives [1, nothing, 'a'].
    /// </summary>
    public static string Of(object? value) => value switch
    {
        null => "nothing",
        string text => $"'{text}'",
        FormulaBigDoubleList list => Of(list.Expressions),
        FormulaIntList list => Of(list.Expressions),
        FormulaFloatList list => Of(list.Expressions),
        IDictionary pairs => $"{{{string.Join(", ", pairs.Keys.Cast<string>().Select(key => $"{key}: {Of(pairs[key])}"))}}}",
        IEnumerable items => $"[{string.Join(", ", items.Cast<object>().Select(Of))}]",
        GameTime time => time.ToString(),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ when value.GetType().IsDefined(typeof(DDEObjectAttribute)) => OfRecord(value),
        _ => value.ToString()!,
    };

    /// <summary>
    /// The values stand in the order of the cached type definition and without column names: a
    /// record holding 3 and null becomes (3, nothing).
    /// </summary>
    static string OfRecord(object record) =>
        $"({string.Join(", ", DirtyDataTypeModel.GetTypeDefinitionCached(record.GetType()).Properties.Select(column => Of(column.Field.GetValue(record))))})";
}
