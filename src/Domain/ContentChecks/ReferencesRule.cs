/*
 * Checks that the values in table columns lead somewhere, guided by the attributes on the fields
 * behind the columns. Check builds a lookup for the kinds of content that have something to look
 * in, reports what FindMissing yields for keys of other tables, and then goes through the columns
 * for constants and content names. TargetsOf keeps the keys it has collected in targets, so an
 * instance of this rule belongs to one set of tables.
 */
using System.Reflection;

namespace Grellix.Domain;

/// <summary>Follows all columns that name a row of another table or a piece of content.</summary>
sealed class ReferencesRule : TablesRule
{
    /// <summary>Where content of a kind is, once there is any.</summary>
    static readonly Dictionary<ContentKind, AssetKind> files = new()
    {
        [ContentKind.WorldTemplate] = AssetKind.Templates,
        [ContentKind.View] = AssetKind.Interface,
        [ContentKind.Picture] = AssetKind.Pictures,
        [ContentKind.Sound] = AssetKind.Sounds,
        [ContentKind.Scene] = AssetKind.Scenes,
    };

    readonly Dictionary<(Type Table, string? Column), HashSet<string?>> targets = [];

    protected override void Check(CheckedTables tables)
    {
        // A kind without a single asset gets no lookup, or all names in its columns would be
        // reported.
        var followed = files.Where(static pair => Assets.Find(pair.Value.Label).Count > 0)
            .ToDictionary(static pair => pair.Key, static pair => (Place: pair.Value.Folder, Has: (Func<string, bool>)(name => Assets.Has(pair.Value, name))));
        if (tables.Share(static check => new CheckedTexts(check)) is { IsEmpty: false } texts)
        {
            followed.Add(ContentKind.Text, (AssetKind.Localizations.Folder, texts.Has));
            // The table has the bare name and the key has the prefix: 'Door' is looked up as
            // FOCUS_Door.
            followed.Add(ContentKind.FocusText, (AssetKind.Localizations.Folder, name => texts.Has($"FOCUS_{name}")));
        }

        foreach (var kind in Enum.GetValues<ContentKind>())
            if (!followed.ContainsKey(kind)) Log.Warning($"The content check doesn't follow names of this kind yet: {kind}");

        // FindMissing is lazy and does its work as this loop takes the results. With a separator a
        // text is split and trimmed, and empty parts are passed over: with a comma, 'a, b,' gives
        // 'a' and 'b'. A field with several references needs its keys in the target of each.
        foreach (var (column, message) in FindMissing(tables)) tables.Report(column, message);
        foreach (var column in tables.Columns)
        {
            if (column.Definition.Field.GetCustomAttribute<DDEConstantAttribute>() is { Constants: var constants }) Follow(constants, column, tables);
            // Skipping the rest of the loop works only while the asset check is the last one in
            // it. A check for another attribute belongs above this line.
            if (column.Definition.Field.GetCustomAttribute<DDEAssetAttribute>() is not { } asset || !followed.TryGetValue(asset.Kind, out var kind)) continue;
            foreach (var name in column.Texts)
                if (name.Length > 0 && !kind.Has(name)) tables.Report(column, $"There is no '{name}' in {kind.Place}");
        }
    }

    static void Follow(Type constants, CheckedColumn column, CheckedTables tables)
    {
        var known = constants.GetFields(BindingFlags.Static | BindingFlags.Public).Select(static field => field.GetValue(null));
        // Except also drops repeats, so an unknown text is reported once for a column, however
        // many rows have it.
        foreach (var text in column.Texts.Except(known))
            if (text is string { Length: > 0 }) tables.Report(column, $"The code knows no '{text}' in {constants.Name}");
    }

    /// <summary>The rows that other rows name and that aren't there.</summary>
    public IEnumerable<(CheckedColumn Column, string Message)> FindMissing(CheckedTables tables) =>
        from column in tables.Columns
        from reference in column.Definition.Field.GetCustomAttributes<DDEExternalKeyAttribute>()
        from text in column.Texts
        where text != reference.None
        from key in reference.Separator is { } separator ? text.Split(separator, StringSplitOptions.TrimEntries) : [text]
        where key.Length > 0 && !TargetsOf(reference, tables).Contains(key)
        select (column, $"There is no '{key}' in {tables.Tables[reference.Collection].Name}{(reference.Column is { } name ? $".{name}" : "")}");

    /// <summary>
    /// Without a column the target is the keys of the table's rows, otherwise the texts in that
    /// column. A column name that matches nothing gives an empty set, and then the keys that refer
    /// to it are reported as missing.
    /// </summary>
    HashSet<string?> TargetsOf(DDEExternalKeyAttribute reference, CheckedTables tables)
    {
        var target = (reference.Collection, reference.Column);
        if (targets.TryGetValue(target, out var known)) return known;
        return targets[target] = reference.Column is null
            ? [.. tables.Tables[reference.Collection].Table.AllItems.Select(static row => row.Key)]
            : [.. tables.Columns.Where(column => column.Record.GetType() == reference.Collection && column.Definition.Name == reference.Column).SelectMany(static column => column.Texts)];
    }
}
