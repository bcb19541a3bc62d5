namespace Grellix.Framework;

/// <summary>Remembers in which file and line each record and column began, and which files were read.</summary>
public sealed class RecordOrigins
{
    readonly Dictionary<object, (string File, int Line)> records = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<(object Record, string Column), int> columns = [];
    readonly HashSet<string> files = [];
    string text = "", file = "";

    public IReadOnlySet<string> Files => files;

    /// <summary>The line of the column if it is written, else that of the record.</summary>
    public (string File, int Line) Of(object record, string? column = null)
    {
        var origin = records[record];
        return column is not null && columns.TryGetValue((record, column), out var line) ? (origin.File, line) : origin;
    }

    internal void BeginFile(string newText, string newFile)
    {
        (text, file) = (newText, newFile);
        files.Add(newFile);
    }

    internal void NoteRecord(object record, int position) => records[record] = (file, DirtyDataParser.LineAndColumn(text, position).Line);

    internal void NoteColumn(object record, string column, int position) =>
        columns[(record, column)] = DirtyDataParser.LineAndColumn(text, position).Line;
}
