namespace Grellix.Framework;

/// <summary>A record type of the configuration text.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class DDEObjectAttribute : Attribute;

/// <summary>The field is a column. Without a default the column is required.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class DDEAttribute : Attribute
{
    public DDEAttribute(string key) => Key = key;

    public DDEAttribute(string key, object? defaultValue)
    {
        Key = key;
        HasDefaultValue = true;
        DefaultValue = defaultValue;
    }

    public string Key { get; }

    public bool HasDefaultValue { get; }

    public object? DefaultValue { get; }
}

/// <summary>The value of one column selects which class of a family a row is.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DDEBaseAttribute(string typeField) : Attribute
{
    public string TypeField { get; } = typeField;
}

/// <summary>The class that a value of the type column selects.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class DDEImplAttribute(Type baseType, string typeFieldValue) : Attribute
{
    public Type BaseType { get; } = baseType;

    public string TypeFieldValue { get; } = typeFieldValue;
}

/// <summary>The column holds keys of another table: as text, in a list or as keys of a dictionary. The content check follows them; the game doesn't read this.</summary>
[AttributeUsage(AttributeTargets.Field, AllowMultiple = true)]
public sealed class DDEExternalKeyAttribute(Type collection) : Attribute
{
    public Type Collection { get; } = collection;

    /// <summary>Stands between several keys in one text.</summary>
    public string? Separator { get; init; }

    /// <summary>The text isn't a key: some row has it in this column.</summary>
    public string? Column { get; init; }

    /// <summary>Means none, like an empty text.</summary>
    public string? None { get; init; }
}

/// <summary>The column names something that isn't a table row. The content check follows it; the game doesn't read this.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class DDEAssetAttribute(ContentKind kind) : Attribute
{
    public ContentKind Kind { get; } = kind;
}

/// <summary>The column holds constants of a class of the code. The content check follows them; the game doesn't read this.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class DDEConstantAttribute(Type constants) : Attribute
{
    public Type Constants { get; } = constants;
}

/// <summary>
/// Which names the formulas of a column can read besides the shared ones, also those in records inside it. On a record it holds for all its
/// columns; the nearest one counts. The content check refuses all other names; the game doesn't read this.
/// </summary>
/// <param name="names">A column in braces stands for what the row has there ("{biom_key}_adapt"), an asterisk for anything.</param>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class)]
public sealed class DDEFormulaAttribute(params string[] names) : Attribute
{
    public IReadOnlyList<string> Names { get; } = names;

    /// <summary>The shared names can be read, too.</summary>
    public bool IsShared { get; init; } = true;
}

public enum ContentKind
{
    WorldTemplate,
    View,
    Picture,
    Text,

    /// <summary>A text whose name begins with "FOCUS_".</summary>
    FocusText,

    Sound,
    Effect,
    Scene,
}

public static class DDE
{
    /// <summary>The default of a column that starts as an empty list or dictionary.</summary>
    public const string Empty = "__$$$DDE$$$__Empty";
}
