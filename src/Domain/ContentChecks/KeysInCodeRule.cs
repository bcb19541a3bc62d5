using System.Reflection;

namespace Grellix.Domain;

/// <summary>Constants of the code that are keys of a table: one field, or all fields of a class.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class)]
public sealed class KeysOfAttribute(Type definition) : Attribute
{
    public Type Definition { get; } = definition;
}

/// <summary>A key that the code asks for must have a row, as soon as its table has any.</summary>
sealed class KeysInCodeRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var (row, message) in FindMissing(tables)) tables.Report(row, null, message);
    }

    /// <summary>What is missing, each with the first row of its table.</summary>
    public static IEnumerable<(object Row, string Message)> FindMissing(CheckedTables tables)
    {
        foreach (var type in CodeAssemblies.All.SelectMany(static assembly => assembly.GetTypes()).Where(static type => !type.ContainsGenericParameters))
        {
            foreach (var field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                if (field.FieldType != typeof(string) && field.FieldType != typeof(FeatureToggleName)) continue;
                if ((field.GetCustomAttribute<KeysOfAttribute>() ?? type.GetCustomAttribute<KeysOfAttribute>()) is not { } keys) continue;

                var key = field.GetValue(null) is FeatureToggleName feature ? feature.Name : (string)field.GetValue(null)!;
                var rows = tables.Tables[keys.Definition].Table.AllItems;
                if (rows.FirstOrDefault().Item is { } first && !rows.Any(row => row.Key == key))
                    yield return (first, $"{tables.Tables[keys.Definition].Name} has no row '{key}', which {type.Name}.{field.Name} asks for");
            }
        }
    }
}
