using System.Collections;
using System.Reflection;

namespace Grellix.Domain;

/// <summary>A rule of the content check about the configuration. It stands beside the definitions that it is about; the check finds it by itself.</summary>
public abstract class TablesRule : ContentRule
{
    public sealed override void Check(ContentCheck check) => Check(check.Share(static check => new CheckedTables(check)));

    protected abstract void Check(CheckedTables tables);
}

/// <summary>The whole configuration, read to its end in spite of all mistakes.</summary>
public sealed class CheckedTables
{
    readonly ContentCheck check = null!;
    readonly RecordOrigins origins = new();

    /// <summary>To ask a configuration in play. Nothing can be reported of it.</summary>
    internal CheckedTables(GameDef def)
    {
        Def = def;
        Tables = typeof(GameDef).GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Select(field => (field.Name, Table: (ILookupCollection)field.GetValue(Def)!))
            .ToDictionary(static pair => pair.Table.ItemType);
        Columns = [.. Tables.Values.SelectMany(static pair => pair.Table.AllItems).SelectMany(static row => ColumnsOf(row.Item, null))];
    }

    internal CheckedTables(ContentCheck check) : this(Read(check, out var origins)) => (this.check, this.origins) = (check, origins);

    public GameDef Def { get; }

    /// <summary>All tables with their names, by type of definition.</summary>
    public IReadOnlyDictionary<Type, (string Name, ILookupCollection Table)> Tables { get; }

    /// <summary>All columns of all rows and of the records inside them.</summary>
    public IReadOnlyList<CheckedColumn> Columns { get; }

    public void Report(CheckedColumn column, string message) => Report(column.Record, column.Definition.Name, $"{column.Path}: {message}");

    /// <param name="record">A row, or a record inside one.</param>
    /// <param name="column">The name of a column, if the mistake is there.</param>
    /// <param name="message">The mistake.</param>
    public void Report(object record, string? column, string message)
    {
        var (file, line) = origins.Of(record, column);
        check.Report(FileOf(file), line, message);
    }

    /// <summary>A mistake in another file than a table.</summary>
    public void Report(string file, int line, string message) => check.Report(file, line, message);

    /// <inheritdoc cref="ContentCheck.Share"/>
    public T Share<T>(Func<ContentCheck, T> make) where T : class => check.Share(make);

    static GameDef Read(ContentCheck check, out RecordOrigins origins)
    {
        var paths = Assets.Find(AssetKind.Configs.Label);
        GameDef def;
        DirtyDataParser.Errors.Clear();
        DirtyDataParser.Origins = origins = new RecordOrigins();
        try
        {
            def = GameDef.FromCache(new FuncEnumerableCache<string>(Assets.Load<string>, () => paths));
        }
        finally
        {
            DirtyDataParser.Origins = null;
        }

        foreach (var error in DirtyDataParser.Errors) check.Report(FileOf(error.File!), error.Line, error.Message);
        foreach (var path in paths.Except(origins.Files)) check.Report(FileOf(path), 1, "No table reads this file");
        DirtyDataParser.Errors.Clear();
        return def;
    }

    static string FileOf(string path) => Assets.NameOf(AssetKind.Configs, path);

    static IEnumerable<CheckedColumn> ColumnsOf(object record, CheckedColumn? parent)
    {
        foreach (var definition in DirtyDataTypeModel.GetTypeDefinitionCached(record.GetType()).Properties)
        {
            if (definition.Field.GetValue(record) is not { } value) continue;
            var column = new CheckedColumn(record, definition, value, parent);
            yield return column;
            foreach (var inner in RecordsIn(value))
                foreach (var innerColumn in ColumnsOf(inner, column))
                    yield return innerColumn;
        }
    }

    static IEnumerable<object> RecordsIn(object? value) => value switch
    {
        string or null => [],
        IDictionary pairs => pairs.Values.Cast<object?>().SelectMany(RecordsIn),
        IEnumerable items => items.Cast<object?>().SelectMany(RecordsIn),
        _ => value.GetType().IsDefined(typeof(DDEObjectAttribute), false) ? [value] : [],
    };
}

/// <summary>One column of one record.</summary>
/// <param name="Record">The record.</param>
/// <param name="Definition">What is known of the column.</param>
/// <param name="Value">What stands in it.</param>
/// <param name="Parent">Where the record stands, if it is inside another one.</param>
public sealed record CheckedColumn(object Record, DirtyDataEditorPropertyDefinition Definition, object Value, CheckedColumn? Parent)
{
    /// <summary>"hopper.drop.currency": the row's key and the columns that lead here.</summary>
    public string Path => $"{Parent?.Path ?? KeyOf(Record)}.{Definition.Name}";

    /// <summary>The row of a table that the record is, or is inside of.</summary>
    public object Row => Parent?.Row ?? Record;

    /// <summary>The texts in a column: itself, the elements of a list or the keys of a dictionary.</summary>
    public IEnumerable<string> Texts => TextsIn(Value);

    /// <summary>The column that makes a row findable.</summary>
    public static DirtyDataEditorPropertyDefinition KeyColumnOf(Type row) =>
        DirtyDataTypeModel.GetTypeDefinitionCached(row).Properties.First(static column => column.Name == "key");

    static string? KeyOf(object row) => KeyColumnOf(row.GetType()).Field.GetValue(row) as string;

    static IEnumerable<string> TextsIn(object? value) => value switch
    {
        string text => [text],
        IDictionary pairs => pairs.Keys.Cast<string>(),
        IEnumerable items => items.Cast<object?>().SelectMany(TextsIn),
        _ => [],
    };
}

/// <summary>Each row needs a key, and a key of its own.</summary>
sealed class RowKeysRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var (name, table) in tables.Tables.Values)
        {
            var seen = new HashSet<string>();
            var isOptional = CheckedColumn.KeyColumnOf(table.ItemType).Optional; // a required one that is left out is reported already
            foreach (var (key, row) in table.AllItems)
            {
                if (key == "" || key is null && isOptional) tables.Report(row, null, $"A row of {name} has no key");
                else if (key is not null && !seen.Add(key)) tables.Report(row, null, $"{name} has the key '{key}' twice");
            }
        }
    }
}
