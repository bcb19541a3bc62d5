using System.Collections;

namespace Grellix.Domain.Tests;

/// <summary>Writes each column of each record type in every form that it may have, and reads the same values back.</summary>
public sealed class RecordTypesTests
{
    /// <summary>Enough for the value types with the most ways to be written.</summary>
    const int Forms = 4;

    public static TheoryData<Type> RecordTypes => [.. typeof(GameDef).Assembly.GetTypes().Concat(typeof(FeatureDef).Assembly.GetTypes())
        .Where(static type => type.IsDefined(typeof(DDEObjectAttribute), false) && !type.IsDefined(typeof(DDEBaseAttribute), false))];

    public RecordTypesTests() => DirtyDataParser.Errors.Clear();

    [Theory]
    [MemberData(nameof(RecordTypes))]
    public void What_is_written_is_read(Type type)
    {
        var family = FamilyOf(type).BaseType;
        for (var form = 0; form < Forms; form++)
        {
            var columns = SampleColumns(type, form, 2);
            var shown = Show(columns);

            Assert.Equal([shown], Read(family ?? type, $"[{{ {Write(columns, ",\n  ")}, }}]"));
            if (family is null) Assert.Equal([shown, shown], Read(type, $"---\n{Write(columns, "\r\n")}\n--- second\n# again\n{Write(columns, "\n")}"));
        }

        Assert.Empty(DirtyDataParser.Errors);

        Read(family ?? type, family is null ? "---" : $"[{{ type: \"{FamilyOf(type).FieldValue}\" }}]"); // every default must fit its column
    }

    static IEnumerable<string> Read(Type type, string text) =>
        ((IEnumerable)typeof(DirtyDataParser).GetMethod(nameof(DirtyDataParser.ParseList))!.MakeGenericMethod(type).Invoke(null, [text, "file"])!)
        .Cast<object>().Select(RecordText.Of);

    static PolymorphicTypeInfo FamilyOf(Type type) => DirtyDataTypeModel.PolymorphicTypes.SingleOrDefault(info => info.SelfType == type);

    /// <summary>The type column must be written first, wherever it stands among the columns.</summary>
    static string Write(List<Column> columns, string separator) =>
        string.Join(separator, columns.OrderBy(static column => column.Name != "type").Select(static column => $"{column.Name}: {column.Value.Text}"));

    static string Show(List<Column> columns) => $"({string.Join(", ", columns.Select(static column => column.Value.Shown))})";

    static List<Column> SampleColumns(Type type, int form, int depth)
    {
        var definition = DirtyDataTypeModel.GetTypeDefinitionCached(type);
        var kind = FamilyOf(type).FieldValue;
        return [.. definition.Properties.Select(column => new Column(column.Name,
            kind is not null && column.Name == definition.PolymorphicField ? new Sample($"\"{kind}\"", $"'{kind}'") : SampleOf(column.Type, form, depth)))];
    }

    static Sample SampleOf(Type type, int form, int depth)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner) return SampleOf(inner, form, depth);
        if (type.IsEnum)
        {
            var name = Enum.GetNames(type)[form % Enum.GetNames(type).Length];
            return new Sample($"\"{name}\"", name);
        }

        if (type.IsGenericType)
        {
            var element = type.GetGenericArguments()[^1];
            var (first, second) = (SampleOf(element, form, depth), SampleOf(element, form + 1, depth));
            return type.GetGenericTypeDefinition() == typeof(List<>)
                ? new Sample($"[{first.Text}, {second.Text} ]", $"[{first.Shown}, {second.Shown}]")
                : new Sample($"{{ one: {first.Text}, \"the other\": {second.Text} }}", $"{{one: {first.Shown}, the other: {second.Shown}}}");
        }

        if (type.IsDefined(typeof(DDEObjectAttribute), false)) return SampleRecord(type, form, depth);
        Sample[] forms = type.Name switch
        {
            nameof(Boolean) => [new("true", "True"), new("false", "False")],
            nameof(Int32) or nameof(ProtectedInt) => [new("0", "0"), new("-12", "-12"), new("2147483647", "2147483647")],
            nameof(Single) => [new("0.1", "0.1"), new("-3", "-3"), new(".5", "0.5"), new("2.5E-1", "0.25")],
            nameof(String) => [new("\"a b\"", "'a b'"), new("\"\"", "''"), new("\"\\u0041\\\"\\\\\\/\"", "'A\"\\/'"), new("\"[,]{:}#\"", "'[,]{:}#'")],
            nameof(BigDouble) or nameof(ProtectedBigDouble) => [new("12.5", "12.5"), new("1E+3", "1000"), new("\"1,25E3\"", "1250"), new("\"2E400\"", "2E+400")],
            nameof(GameTime) => [new("\"2024-03-01 09:30\"", "03/01/2024 09:30:00")],
            nameof(FormulaBigDoubleList) => [new("\"n * 2\"", "['n * 2']"), new("[\"1\", \"n + 1\"]", "['1', 'n + 1']")],
            nameof(FormulaBigDouble) or nameof(FormulaPredicate) or nameof(BoostTag) => [new("\"Level > 3\"", "Level > 3")],
            _ => throw new NotSupportedException($"Nobody has written a {type.Name} yet"),
        };
        return forms[form % forms.Length];
    }

    static Sample SampleRecord(Type type, int form, int depth)
    {
        var kinds = DirtyDataTypeModel.PolymorphicTypes.Where(info => info.BaseType == type && (depth > 0 || info.SelfType != typeof(LootboxDropDef))).ToList();
        var columns = SampleColumns(kinds.Count > 0 ? kinds[form % kinds.Count].SelfType : type, form, depth - 1);
        return new Sample($"{{ {Write(columns, ", ")} }}", Show(columns));
    }

    /// <param name="Text">A value as it is written.</param>
    /// <param name="Shown">The same as a test shows it once it is read.</param>
    readonly record struct Sample(string Text, string Shown);

    readonly record struct Column(string Name, Sample Value);
}
