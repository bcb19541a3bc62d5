/*
 * Turns a whole configuration text into records, written either as rows opened by "---" or as one
 * bracketed list; the first character that isn't white space decides. BeginFile has to run before
 * any reading, since Note and WithPlace count lines in the text it stores for the thread. Without
 * Origins the first unreadable value ends the reading with an exception that names its place. With
 * Origins set, lists note the failure in Errors and keep what they have. Rows and inline records
 * both end in FinishInstance, which fills in defaults.
 */
namespace Grellix.Framework;

/// <summary>Something in a configuration text that doesn't keep it from being read.</summary>
public readonly record struct DirtyDataFinding(string? File, int Line, string Message)
{
    public override string ToString() => $"{File}({Line}): {Message}";
}

/// <summary>Reads configuration texts into records.</summary>
public static class DirtyDataParser
{
    /// <summary>
    /// Kept for each thread, so texts can be read on several threads at once without mixing their
    /// places. The list is made on demand because an initializer of a thread-static field runs on
    /// one thread only.
    /// </summary>
    [ThreadStatic] static List<DirtyDataFinding>? errors;
    [ThreadStatic] static string? file;
    [ThreadStatic] static string? source;

    /// <summary>What was found wrong while reading went on: unknown columns in rows, required ones left out.</summary>
    public static List<DirtyDataFinding> Errors => errors ??= [];

    /// <summary>Set by the content check. Then reading goes on after every mistake, which becomes one of <see cref="Errors"/>.</summary>
    [field: ThreadStatic] public static RecordOrigins? Origins { get; set; }

    public static List<T> ParseList<T>(string text, string? context = null) where T : class
    {
        var list = new List<T>();
        ParseListAppend(list, text, context);
        return list;
    }

    /// <summary>Appends the records of a whole file, whose path is named in messages.</summary>
    public static void ParseListAppend<T>(List<T> list, string text, string? context = null) where T : class
    {
        ArgumentNullException.ThrowIfNull(list);
        ArgumentNullException.ThrowIfNull(text, "input");

        var buffer = new DirtyDataStringBuffer(text);
        BeginFile(text, context);
        try
        {
            buffer.SkipWhiteSpaces();
            // An empty text is a table without rows, not a mistake.
            if (buffer.AtEnd) return;
            if (buffer.Peek == '-') ParseYamlList(list, ref buffer);
            else DirtyDataPrimitivesParsers.ParseList(ref buffer, list, DirtyDataParsers.Get<T>());
        }
        catch (Exception exception)
        {
            // The position inside the exception is nearer to the mistake; the buffer's own is the
            // fallback for exceptions without one, such as a FormatException.
            if (Origins is null) throw WithPlace(exception, buffer.Ptr);
            Note((exception as DirtyDataParseException)?.Position ?? buffer.Ptr, exception.Message);
        }
    }

    public static T Parse<T>(string text, string? context = null)
    {
        ArgumentNullException.ThrowIfNull(text, "input");

        var buffer = new DirtyDataStringBuffer(text);
        BeginFile(text, context);
        try
        {
            buffer.SkipWhiteSpaces();
            return DirtyDataPrimitivesParsers.ParseValue(ref buffer, DirtyDataParsers.Get<T>());
        }
        catch (Exception exception)
        {
            // Thrown even during the content check, because there is no value to return.
            throw WithPlace(exception, buffer.Ptr);
        }
    }

    /// <summary>Sets one column of a record from text. A value that can't be read is logged and changes nothing.</summary>
    public static void ParseListModify(string fieldName, string fieldValue, object record)
    {
        // The value itself becomes the source, since records inside it may note missing columns,
        // which needs a text to count lines in.
        BeginFile(fieldValue, fieldName);
        var definition = DirtyDataTypeModel.GetTypeDefinitionCached(record.GetType());
        var name = new DirtyDataStringBuffer(fieldName);
        var column = definition.FindProperty(DirtyDataUtils.GetHash(name.ReadKey()));
        if (column < 0) return;

        var property = definition.Properties[column];
        var value = new DirtyDataStringBuffer(fieldValue);
        try
        {
            // The field is assigned only after the whole value was read, so a failure leaves the
            // old one in place.
            property.Read(ref value, ref definition.Locate(record, column));
        }
        catch (Exception exception)
        {
            Log.Error($"Wrong Format, cannot parse {property.Type} with value {fieldValue}: {exception.Message}");
        }
    }

    static void ParseYamlList<T>(List<T> list, ref DirtyDataStringBuffer buffer) where T : class
    {
        // The record is made before its first line is read, so the class can't depend on a column.
        // Families of classes have to be written as an inline list.
        var definition = DirtyDataTypeModel.GetTypeDefinitionCached(typeof(T));
        if (definition.IsPolymorphic)
            throw new DirtyDataParseException($"Yaml must not contains root level polymorphic types '{definition.Name}'");

        while (true)
        {
            buffer.SkipWhiteSpaces();
            if (buffer.AtEnd) return;
            var opening = buffer.ReadLine();
            // Taken before the dashes are read, so that a missing column is reported at the line
            // that opens the row.
            var start = opening.Ptr;
            opening.ReadString("---");
            list.Add((T)ParseYamlObject(definition, ref buffer, start));
        }
    }

    static object ParseYamlObject(DirtyDataTypeDefinition definition, ref DirtyDataStringBuffer buffer, int start)
    {
        var record = definition.CreateInstance();
        // One flag for each column, at the same index as in definition.Properties.
        Span<bool> filled = stackalloc bool[DirtyDataTypeDefinition.MOST_COLUMNS];
        // A row has no closing mark: it ends at the next line that begins with a dash, or with the
        // text.
        while (!buffer.AtEnd && buffer.Peek != '-')
        {
            var line = buffer.ReadLine();
            try
            {
                ParseYamlObjectProperty(record, definition, ref line, filled);
            }
            catch (DirtyDataParseException exception)
            {
                // The key is known only after its own column was read, so mistakes above it in the
                // row are reported without it. In the content check one bad line costs just its
                // column, and the next line is read as usual.
                var failure = definition.GetKey(record) is { } key ? new DirtyDataParseException($"{definition.Name}.{key}", exception, line.Ptr) : exception;
                if (Origins is null) throw failure;
                Note(failure.Position ?? line.Ptr, failure.Message);
            }
        }

        FinishInstance(record, definition, filled, start);
        return record;
    }

    static void ParseYamlObjectProperty(object record, DirtyDataTypeDefinition definition, ref DirtyDataStringBuffer line, scoped Span<bool> filled)
    {
        line.SkipWhiteSpaces();
        var start = line.Ptr;
        var key = line.ReadKey();
        // Blank lines and comment lines hold no column.
        if (line.AtEnd || line.Peek == '#') return;

        line.ReadChar(':');
        line.SkipWhiteSpaces();
        var column = definition.FindProperty(DirtyDataUtils.GetHash(key));
        // An unknown column can be skipped because the value ends with its line. ParseObject has
        // no such border and throws.
        if (column < 0)
        {
            Note(start, $"{definition.Name}.{definition.GetKey(record)}: Unknown property '{key}' in '{definition.Name}'");
            return;
        }

        if (filled[column] && Origins is not null)
        {
            Note(start, $"{definition.Name}.{definition.GetKey(record)}: '{key}' stands twice in this row. Is a --- missing before it?");
            // Without a --- all columns of the second row would repeat; from here the flags count
            // for that row.
            filled.Clear(); // one message is enough
        }

        // Set before reading, so that a value that fails isn't reported a second time as missing.
        // FinishInstance then passes it over, which is why the handler below sets the default
        // itself.
        filled[column] = true;
        var property = definition.Properties[column];
        try
        {
            property.Read(ref line, ref definition.Locate(record, column));
        }
        catch (Exception exception)
        {
            if (property.Optional) property.SetDefault(ref definition.Locate(record, column)); // the content check goes on with it
            throw new DirtyDataParseException(
                $"Failed to parse '{key}({DirtyDataUtils.GetNiceName(property.Type)})' property of '{definition.Name}'", exception, line.Ptr);
        }

        Origins?.NoteColumn(record, property.Name, start);
    }

    /// <summary>Gives the columns that were left out their defaults and notes required ones.</summary>
    internal static void FinishInstance(object record, DirtyDataTypeDefinition definition, scoped ReadOnlySpan<bool> filled, int position)
    {
        // A missing required column is only noted, in both modes, and its field stays as the new
        // record had it.
        for (var i = 0; i < definition.Properties.Count; i++)
        {
            if (filled[i]) continue;
            var property = definition.Properties[i];
            if (property.Optional) property.SetDefault(ref definition.Locate(record, i));
            else Note(position, $"Missing required property: {definition.Name}.{definition.GetKey(record)}.{property.Name}");
        }

        Origins?.NoteRecord(record, position);
    }

    static void BeginFile(string text, string? context)
    {
        (source, file) = (text, context);
        if (context is not null) Origins?.BeginFile(text, context);
    }

    /// <summary>
    /// Needs a preceding BeginFile on the same thread, or there is no source to count in.
    /// </summary>
    static void Note(int position, string message) => Errors.Add(new DirtyDataFinding(file, LineAndColumn(source!, position).Line, message));

    static DirtyDataParseException WithPlace(Exception exception, int position)
    {
        var (line, column) = LineAndColumn(source!, (exception as DirtyDataParseException)?.Position ?? position);
        return new DirtyDataParseException($"{file ?? "text"}({line},{column})", exception, position);
    }

    internal static (int Line, int Column) LineAndColumn(string text, int position)
    {
        var before = text.AsSpan(0, Math.Min(position, text.Length));
        return (before.Count('\n') + 1, before.Length - before.LastIndexOf('\n'));
    }
}
