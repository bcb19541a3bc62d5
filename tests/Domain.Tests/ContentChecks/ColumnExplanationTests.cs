/*
 * Compares the columns used in the default YAML files with the source of their record types, and
 * fails if a used column has no summary above its field. GameDef.cs tells which record reads which
 * table; the *Def.cs files supply the text that is searched.
 */
using System.Reflection;
using System.Text.RegularExpressions;

namespace Grellix.Domain.Tests;

public sealed partial class ColumnExplanationTests
{
    /// <summary>The same in every table. The documents explain them.</summary>
    static readonly string[] everywhere = ["key", "template", "location", "location_zone", "condition_expression"];

    [Fact]
    public void Whoever_first_uses_a_column_explains_it()
    {
        // Keyed by file name alone, so two files of the same name in different folders would throw
        // here.
        var source = Directory.GetFiles(Path.Combine(SourceFolder.Root, "src", "Domain"), "*Def.cs", SearchOption.AllDirectories)
            .ToDictionary(static file => Path.GetFileNameWithoutExtension(file), File.ReadAllText);
        var tables = Table().Matches(File.ReadAllText(Path.Combine(SourceFolder.Root, "src", "Domain", "GameDef.cs")))
            .ToDictionary(static match => match.Groups[2].Value, static match => typeof(GameDef).Assembly.GetType($"{typeof(GameDef).Namespace}.{match.Groups[1].Value}"));
        var unexplained = new SortedSet<string>();
        foreach (var file in Directory.GetFiles(Path.Combine(SourceFolder.Root, "content", "configs", "default"), "*.yaml"))
        {
            // Parts of a table share its record: currencies$event counts as currencies.
            var name = Path.GetFileNameWithoutExtension(file).Split('$')[0];
            if (!tables.TryGetValue(name, out var record) || record is null) continue;
            // Only names at the very start of a line count, so indented and inline keys are passed
            // over.
            var used = Column().Matches(File.ReadAllText(file)).Select(static match => match.Value).ToHashSet();
            // Inherited fields are looked up in the file of the type that declares them. The
            // summary must end directly before the attribute, with nothing but white space
            // between.
            foreach (var field in record.GetFields())
                if (field.GetCustomAttribute<DDEAttribute>()?.Key is { } column && used.Contains(column) && !everywhere.Contains(column) && !column.EndsWith("_z", StringComparison.Ordinal)
                    && column != "pos_x" && source.TryGetValue(field.DeclaringType!.Name, out var code) && !Regex.IsMatch(code, $"""</summary>\s+\[DDE\("{column}"[,)]"""))
                    unexplained.Add($"{name}.{column}");
        }

        Assert.True(unexplained.Count == 0, $"Explain these columns above their fields: {string.Join(", ", unexplained)}");
    }

    [GeneratedRegex("^[A-Za-z_]+(?=:)", RegexOptions.Multiline)]
    private static partial Regex Column();

    /// <summary>
    /// Group 1 is the record type, group 2 the table. A call spelled differently in GameDef.cs
    /// isn't matched, and its table goes unchecked.
    /// </summary>
    [GeneratedRegex("""<(\w+)>\(cache, "Configs/\*/(\w+)""")]
    private static partial Regex Table();
}
