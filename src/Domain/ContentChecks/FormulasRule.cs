using System.Collections;
using System.IO.Enumeration;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>Every formula must be correct and may only read names that have a value in play. Any other name would be 0 there.</summary>
public sealed partial class FormulasRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var shared = SharedFormulaNames.Of(tables).ToHashSet();
        foreach (var column in tables.Columns)
        {
            foreach (var formula in FormulasIn(column))
            {
                try
                {
                    foreach (var name in formula.Names)
                        if (!IsReadable(name, column, shared))
                            tables.Report(column, $"A formula can't read '{name}' here");
                }
                catch (ExpressionException exception)
                {
                    tables.Report(column, exception.Message);
                }
            }
        }
    }

    /// <summary>What is wrong with a condition that stands elsewhere than in a table.</summary>
    public static string? FindMistake(string condition, CheckedTables tables)
    {
        try
        {
            var shared = SharedFormulaNames.Of(tables).ToHashSet();
            return new FormulaPredicate(condition).Names.FirstOrDefault(name => !shared.Contains(name)) is { } unknown ? $"A formula can't read '{unknown}' here" : null;
        }
        catch (ExpressionException exception)
        {
            return exception.Message;
        }
    }

    /// <summary>The names that the formulas of a column read. A formula with a mistake reads none.</summary>
    internal static IEnumerable<string> NamesIn(CheckedColumn column)
    {
        foreach (var formula in FormulasIn(column))
        {
            string[] names;
            try
            {
                names = [.. formula.Names];
            }
            catch (ExpressionException)
            {
                continue;
            }

            foreach (var name in names) yield return name;
        }
    }

    internal static bool IsReadable(string name, CheckedColumn column, HashSet<string> shared)
    {
        var declaration = DeclarationOf(column);
        if (declaration is null or { IsShared: true } && shared.Contains(name)) return true;
        return declaration?.Names.Any(known => FileSystemName.MatchesSimpleExpression(Fill(known, column), name, ignoreCase: false)) == true;
    }

    static DDEFormulaAttribute? DeclarationOf(CheckedColumn? column) => column is null ? null
        : column.Definition.Field.GetCustomAttribute<DDEFormulaAttribute>()
            ?? column.Record.GetType().GetCustomAttribute<DDEFormulaAttribute>()
            ?? DeclarationOf(column.Parent);

    /// <summary>Puts in what the row has in the columns that stand in braces.</summary>
    static string Fill(string name, CheckedColumn column) => Placeholder().Replace(name, match => DirtyDataTypeModel.GetTypeDefinitionCached(column.Row.GetType()).Properties
        .First(one => one.Name == match.Groups[1].Value).Field.GetValue(column.Row) as string ?? "");

    /// <summary>Lists of formulas by level aren't among them: they are worked out, and so checked, when they are read.</summary>
    static IEnumerable<Formula<BigDouble>> FormulasIn(CheckedColumn column) =>
        column.Value is string { Length: > 0 } text && column.Definition.Field.IsDefined(typeof(DDEFormulaAttribute))
            ? [new FormulaPredicate(text)]
            : FormulasIn(column.Value);

    static IEnumerable<Formula<BigDouble>> FormulasIn(object? value) => value switch
    {
        FormulaBigDouble { IsValid: false } or string or null => [],
        Formula<BigDouble> formula => [formula],
        IDictionary pairs => pairs.Values.Cast<object?>().SelectMany(FormulasIn),
        IEnumerable items => items.Cast<object?>().SelectMany(FormulasIn),
        _ => [],
    };

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Placeholder();
}
