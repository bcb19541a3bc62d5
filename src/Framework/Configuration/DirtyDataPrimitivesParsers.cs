/*
 * Reads values from the buffer's position onwards and leaves the buffer behind them. ParseValue is
 * the way in for each value: it runs the type's parser and then checks that the value really
 * ended. Parsers of lists, dictionaries and records come back to ParseList, ParseDict and
 * ParseObject, which call ParseValue for what they hold, so nesting is plain recursion. Failures
 * are thrown, and each enclosing record puts its column in front of the message.
 */
using System.Globalization;
using System.Text;

namespace Grellix.Framework;

/// <summary>Reads single values, inline records, lists and dictionaries.</summary>
public static class DirtyDataPrimitivesParsers
{
    /// <summary>
    /// Reused by all escaped texts of a thread; ReadText copies the result out before the next one
    /// clears it.
    /// </summary>
    [ThreadStatic] static StringBuilder? escapedText;

    public static bool IsValidKeyChar(char c) => char.IsAsciiLetterOrDigit(c) || c == '_';

    public static T ParseValue<T>(ref DirtyDataStringBuffer buffer, DirtyDataParserBase<T> parser)
    {
        var value = parser.Parse(ref buffer);
        buffer.SkipWhiteSpaces();
        // Catches leftovers: of "12abc" the number parser takes 12, and the "a" is refused here.
        // The comma or bracket isn't consumed, since the enclosing list or record needs it.
        return buffer.AtEnd || buffer.Peek is ',' or ']' or '}' ? value : throw new DirtyDataParseException("Invalid property value", buffer.Ptr);
    }

    public static object ParseObject(ref DirtyDataStringBuffer buffer, DirtyDataTypeDefinition type)
    {
        // For a family of classes this is the base definition until the type column has selected
        // the real one.
        var current = type;
        var record = type.IsPolymorphic ? null : type.CreateInstance();
        Span<bool> filled = stackalloc bool[DirtyDataTypeDefinition.MOST_COLUMNS];

        buffer.SkipWhiteSpaces();
        var start = buffer.Ptr;
        buffer.ReadChar('{');
        while (true)
        {
            buffer.SkipWhiteSpaces();
            // Checked before each key, so {} and a comma behind the last column are both allowed.
            if (buffer.Peek == '}') break;

            var keyStart = buffer.Ptr;
            var key = ReadKey(ref buffer);
            var column = current.FindProperty(DirtyDataUtils.GetHash(key));
            if (column < 0) throw new DirtyDataParseException($"Unknown property '{key}' in '{current.Name}'", keyStart);

            var property = current.Properties[column];
            // Until the type column is read there is no record to put other columns into.
            if (record is null && property.NameHash != type.PolymorphicFieldHash)
                throw new DirtyDataParseException($"Property '{type.PolymorphicField}' must be first in '{type.Name}'", keyStart);
            try
            {
                if (record is null)
                {
                    // Reads the type from a copy, so the buffer itself stays in front of the value
                    // and Read below can store the same value in the record's field.
                    var value = buffer;
                    record = type.CreatePolymorphicInstance(property.ReadText(ref value), out current);
                    // The selected class has its own list of columns, in which this one may have
                    // another index.
                    column = current.FindProperty(property.NameHash);
                }

                current.Properties[column].Read(ref buffer, ref current.Locate(record, column));
            }
            catch (Exception exception)
            {
                throw new DirtyDataParseException(
                    $"Failed to parse '{key}({DirtyDataUtils.GetNiceName(property.Type)})' property of '{type.Name}'", exception, buffer.Ptr);
            }

            filled[column] = true;
            DirtyDataParser.Origins?.NoteColumn(record, property.Name, keyStart);
            buffer.SkipWhiteSpaces();
            if (buffer.Peek == '}') break;
            buffer.ReadChar(',');
        }

        buffer.ReadChar('}');
        // Reached by {} for a family of classes: no column was read, so no class was chosen.
        if (record is null) throw new DirtyDataParseException($"'{type.PolymorphicField}' property must be set for polymorphic '{type.Name}'", start);
        // Takes the selected class's definition, so that its own columns get their defaults as
        // well.
        DirtyDataParser.FinishInstance(record, current, filled, start);
        return record;
    }

    public static void ParseList<T>(ref DirtyDataStringBuffer buffer, List<T> list, DirtyDataParserBase<T> element)
    {
        buffer.SkipWhiteSpaces();
        buffer.ReadChar('[');
        while (true)
        {
            buffer.SkipWhiteSpaces();
            if (buffer.Peek == ']') break;
            list.Add(ParseValue(ref buffer, element));
            // ParseValue has already skipped white space, so the buffer stands at the comma or the
            // bracket. Any other closing sign fails at ReadChar.
            if (buffer.Peek == ']') break;
            buffer.ReadChar(',');
        }

        buffer.ReadChar(']');
    }

    public static void ParseDict<T>(ref DirtyDataStringBuffer buffer, Dictionary<string, T> dictionary, DirtyDataParserBase<T> element)
    {
        buffer.SkipWhiteSpaces();
        buffer.ReadChar('{');
        while (true)
        {
            buffer.SkipWhiteSpaces();
            if (buffer.Peek == '}') break;
            var start = buffer.Ptr;
            var key = ReadKey(ref buffer).ToString();
            // A repeated key is an error here, while a repeated column in ParseObject replaces the
            // earlier value. The position is that of the key, not of the value just read.
            if (!dictionary.TryAdd(key, ParseValue(ref buffer, element)))
                throw new DirtyDataParseException($"The key '{key}' stands twice in a dictionary", start);
            if (buffer.Peek == '}') break;
            buffer.ReadChar(',');
        }

        buffer.ReadChar('}');
    }

    /// <summary>A key, bare or quoted, with the colon behind it.</summary>
    static ReadOnlySpan<char> ReadKey(ref DirtyDataStringBuffer buffer)
    {
        ReadOnlySpan<char> key;
        // Quotes allow dictionary keys with characters that a bare key can't have. Escapes aren't
        // resolved in them: the key ends at the next quote.
        if (buffer.Peek == '"')
        {
            buffer.ReadChar('"');
            key = buffer.ReadUntil('"');
            buffer.ReadChar('"');
        }
        else key = buffer.ReadKey();

        buffer.SkipWhiteSpaces();
        buffer.ReadChar(':');
        buffer.SkipWhiteSpaces();
        return key;
    }

    /// <summary>A quoted text. At the end of a line the closing quote may be missing.</summary>
    public static string ParseString(ref DirtyDataStringBuffer buffer) => ReadText(ref buffer).ToString();

    /// <summary>The same for whoever doesn't keep the text.</summary>
    public static ReadOnlySpan<char> ReadText(ref DirtyDataStringBuffer buffer)
    {
        buffer.ReadChar('"');
        var start = buffer.Ptr;
        while (!buffer.AtEnd && buffer.Peek is not ('"' or '\\')) buffer.ReadAnyChar();
        if (buffer.AtEnd || buffer.Peek == '"')
        {
            // Without a backslash the result is a piece of the source itself and nothing is
            // allocated.
            var plain = buffer.Since(start);
            if (!buffer.AtEnd) buffer.ReadAnyChar();
            return plain;
        }

        // Takes over what stands before the first backslash; the loop goes on from that backslash.
        var text = (escapedText ??= new StringBuilder()).Clear().Append(buffer.Since(start));
        while (!buffer.AtEnd)
        {
            var c = buffer.ReadAnyChar();
            if (c == '"') break;
            if (c != '\\') text.Append(c);
            else AppendEscaped(ref buffer, text);
        }

        return text.ToString();
    }

    static void AppendEscaped(ref DirtyDataStringBuffer buffer, StringBuilder text)
    {
        if (buffer.AtEnd) throw new DirtyDataParseException(@"Invalid \ symbol at end");
        switch (buffer.ReadAnyChar())
        {
            case '"': text.Append('"'); break;
            case '/': text.Append('/'); break;
            case '\\': text.Append('\\'); break;
            case 'b': text.Append('\b'); break;
            case 'f': text.Append('\f'); break;
            case 'n': text.Append('\n'); break;
            case 'r': text.Append('\r'); break;
            case 't': text.Append('\t'); break;
            case 'u':
                var code = 0;
                for (var i = 0; i < 4; i++)
                {
                    var digit = buffer.ReadAnyChar();
                    if (!char.IsAsciiHexDigit(digit)) throw new DirtyDataParseException(@"Invalid \u escaped symbol");
                    code = code * 16 + Convert.ToInt32(digit.ToString(), 16);
                }

                text.Append((char)code);
                break;
        }
    }

    /// <summary>
    /// Stops at the first character that isn't a digit, so 12.5 in a whole-number column gives 12
    /// here and then fails in ParseValue at the dot. Numbers beyond 64 bits throw an
    /// OverflowException.
    /// </summary>
    public static long ParseLong(ref DirtyDataStringBuffer buffer)
    {
        var start = buffer.Ptr;
        if (buffer.IsAt('-')) buffer.ReadAnyChar();
        buffer.ReadDigits();
        return long.Parse(NumberSince(start, buffer), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture);
    }

    public static double ParseDouble(ref DirtyDataStringBuffer buffer)
    {
        var start = buffer.Ptr;
        if (buffer.IsAt('-')) buffer.ReadAnyChar();
        buffer.ReadDigits();
        if (buffer.IsAt('.'))
        {
            buffer.ReadAnyChar();
            buffer.ReadDigits();
        }

        // An exponent needs a capital E and a sign: 1E+5 and 1E-5 are read, 1E5 fails at ReadChar.
        if (buffer.IsAt('E'))
        {
            buffer.ReadAnyChar();
            if (buffer.IsAt('+')) buffer.ReadAnyChar();
            else buffer.ReadChar('-');
            buffer.ReadDigits();
        }

        var value = double.Parse(NumberSince(start, buffer), NumberStyles.Float, CultureInfo.InvariantCulture);
        // double.Parse returns infinity for a number that is too large, so it has to be caught
        // here.
        return double.IsFinite(value) ? value : throw new OverflowException("The number is too large");
    }

    /// <summary>
    /// An empty span means that not even a sign was there; a lone minus gets through and fails in
    /// the Parse of the caller.
    /// </summary>
    static ReadOnlySpan<char> NumberSince(int start, in DirtyDataStringBuffer buffer) =>
        buffer.Since(start) is { Length: > 0 } number ? number : throw new DirtyDataParseException("Expected a number", start);

    public static bool ParseBool(ref DirtyDataStringBuffer buffer)
    {
        // The first letter decides which word is expected, so anything that doesn't begin with a
        // small t has to be "false".
        var isTrue = buffer.IsAt('t');
        buffer.ReadString(isTrue ? "true" : "false");
        return isTrue;
    }
}
