/*
 * Maps record classes to their columns by reflection and makes the records to be filled.
 * DirtyDataTypeModel scans the code assemblies for marked types and caches a
 * DirtyDataTypeDefinition for each type asked for. To fill a field, FindProperty turns the hash of
 * a name into a column number, and Locate turns that number into a reference into the record. For
 * a polymorphic type, CreatePolymorphicInstance picks the class by the value of the type field and
 * also returns its definition, from which the column numbers must then come.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Grellix.Framework;

/// <summary>The record types of the configuration: which columns they have and which field each fills.</summary>
public static class DirtyDataTypeModel
{
    /// <summary>
    /// The scan runs at the first use of Value. If it throws, Lazy keeps the exception and throws
    /// it again at each later use.
    /// </summary>
    static readonly Lazy<Families> families = new(CollectFamilies);
    static readonly ConcurrentDictionary<Type, DirtyDataTypeDefinition> definitions = new();

    public static IReadOnlyList<PolymorphicTypeInfo> PolymorphicTypes => families.Value.Polymorphic;

    /// <summary>Builds the model of all record types, so that a wrong declaration stops the start and not a later read.</summary>
    public static void Initialize()
    {
        foreach (var type in families.Value.Records) GetTypeDefinitionCached(type);
    }

    /// <summary>
    /// The attribute must stand on the type itself, an inherited one doesn't count. If building the
    /// definition throws, nothing is cached and the next call tries again.
    /// </summary>
    public static DirtyDataTypeDefinition GetTypeDefinitionCached(Type type) => definitions.GetOrAdd(type, static type =>
        type.IsDefined(typeof(DDEObjectAttribute), false)
            ? new DirtyDataTypeDefinition(type)
            : throw new DirtyDataParseException($"Type '{type}' not marked as [DDEObject]"));

    public static Type GetPolymorphicTypeCached(Type baseType, string? typeFieldValue)
    {
        // The base must be exactly the type asked for. If two implementations share base and
        // value, the first one scanned wins.
        foreach (var info in PolymorphicTypes)
            if (info.BaseType == baseType && info.FieldValue == typeFieldValue)
                return info.SelfType;
        throw new DirtyDataParseException($"Polymorphic type not found: baseType = {baseType}, name={typeFieldValue}");
    }

    static Families CollectFamilies()
    {
        var records = new List<Type>();
        var polymorphic = new List<PolymorphicTypeInfo>();
        foreach (var type in CodeAssemblies.All.SelectMany(assembly => assembly.GetTypes()))
        {
            if (type.GetCustomAttribute<DDEImplAttribute>(false) is { } impl) polymorphic.Add(new(impl.BaseType, type, impl.TypeFieldValue));
            if (type.IsDefined(typeof(DDEObjectAttribute), false)) records.Add(type);
        }

        return new Families(records, polymorphic);
    }

    sealed record Families(List<Type> Records, List<PolymorphicTypeInfo> Polymorphic);
}

public readonly record struct PolymorphicTypeInfo(Type BaseType, Type SelfType, string FieldValue);

/// <summary>One record type: its columns in order, and how a new record is made.</summary>
public sealed class DirtyDataTypeDefinition
{
    internal const int MOST_COLUMNS = 128;

    /// <summary>
    /// The reference is typed as byte whatever the field holds, so the caller must reinterpret it
    /// as the type of that column's field. The record isn't cast or checked, so it must be an
    /// instance of this type.
    /// </summary>
    delegate ref byte FieldLocator(object record, int column);

    readonly Type type;
    /// <summary>
    /// Compiled at the first Locate, so building the definition alone doesn't pay for it.
    /// </summary>
    readonly Lazy<FieldLocator> locate;
    readonly FieldInfo? keyField;

    internal DirtyDataTypeDefinition(Type type)
    {
        this.type = type;
        Properties = CollectColumns(type);
        // The search includes base classes, so with an inheritable attribute an implementation
        // counts as polymorphic too. That is why CreatePolymorphicInstance calls Create directly:
        // CreateInstance would throw.
        PolymorphicField = type.GetCustomAttribute<DDEBaseAttribute>(true)?.TypeField;
        if (PolymorphicField is not null) PolymorphicFieldHash = DirtyDataUtils.GetHash(PolymorphicField);
        keyField = type.GetField("key");
        locate = new(CompileLocator);
    }

    public string Name => type.Name;

    public IReadOnlyList<DirtyDataEditorPropertyDefinition> Properties { get; }

    public bool IsPolymorphic => PolymorphicField is not null;

    public string? PolymorphicField { get; }

    /// <summary>
    /// Stays 0 for other types, which no key can match: GetHash gives 7 for an empty key, and
    /// otherwise a number whose lowest two bits are 10.
    /// </summary>
    public long PolymorphicFieldHash { get; }

    /// <summary>The number of the column in <see cref="Properties"/>, or -1.</summary>
    public int FindProperty(long hash)
    {
        // The index is also the column number for Locate, because CompileLocator lays out its
        // labels in the same order.
        for (var i = 0; i < Properties.Count; i++)
            if (Properties[i].NameHash == hash)
                return i;
        return -1;
    }

    public object CreateInstance() =>
        IsPolymorphic ? throw new InvalidOperationException("Must not call CreateInstance for polymorphic type") : Create();

    public object CreatePolymorphicInstance(string? typeFieldValue, out DirtyDataTypeDefinition instanceType)
    {
        if (!IsPolymorphic) throw new InvalidOperationException("Must not call CreateInstance for non-polymorphic type");
        // Throws if no implementation has this value, or if the one found isn't marked as
        // [DDEObject] itself.
        instanceType = DirtyDataTypeModel.GetTypeDefinitionCached(DirtyDataTypeModel.GetPolymorphicTypeCached(type, typeFieldValue));
        return instanceType.Create();
    }

    /// <summary>The value of the record's key column as text, if it has one by now.</summary>
    internal string? GetKey(object record) => keyField?.GetValue(record)?.ToString();

    /// <summary>The record's field for this column, to be written in place.</summary>
    internal ref byte Locate(object record, int column) => ref locate.Value(record, column);

    internal static DirtyDataEditorPropertyDefinition[] CollectColumns(Type type)
    {
        var columns = new List<DirtyDataEditorPropertyDefinition>();
        // Goes from the type up to its bases, so its own columns come before inherited ones.
        // DeclaredOnly keeps an inherited field from turning up twice.
        for (var owner = type; owner is not null && owner != typeof(object); owner = owner.BaseType)
        {
            foreach (var field in owner.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                // Private fields count only in the type itself. Those of a base class are left out
                // even if they are marked.
                if (owner != type && field.IsPrivate || field.GetCustomAttribute<DDEAttribute>() is not { } declaration) continue;

                var column = DirtyDataEditorPropertyDefinition.Create(field, declaration);
                // Compares hashes, so different names can collide as well: "aa" and "bm" both give
                // 1942. Without this check FindProperty would reach only the first of the two.
                if (columns.Find(other => other.NameHash == column.NameHash) is { } same)
                    throw new DirtyDataParseException(
                        $"Name collision found between '{column.Name}' and '{same.Name}' in type '{type}'. Please rename one of this properties");
                columns.Add(column);
            }
        }

        return columns.Count <= MOST_COLUMNS ? [.. columns] : throw new DirtyDataParseException($"'{type}' has more than {MOST_COLUMNS} columns");
    }

    /// <summary>
    /// Needs a class that isn't abstract and has a public constructor without parameters, else
    /// Activator throws.
    /// </summary>
    object Create() => Activator.CreateInstance(type)!;

    // One small method for the whole type: making one for each column would cost more than reading most tables.
    FieldLocator CompileLocator()
    {
        // The last argument skips visibility checks, so that the method can reach private fields.
        var method = new DynamicMethod($"Field of {type.Name}", typeof(byte).MakeByRefType(), [typeof(object), typeof(int)], type, true);
        var code = method.GetILGenerator();
        var labels = Properties.Select(_ => code.DefineLabel()).ToArray();
        // Jumps to the label with the number of the column. A number outside the range falls
        // through to the throw of null, which arrives as a NullReferenceException.
        code.Emit(OpCodes.Ldarg_1);
        code.Emit(OpCodes.Switch, labels);
        code.Emit(OpCodes.Ldnull);
        code.Emit(OpCodes.Throw);
        for (var i = 0; i < labels.Length; i++)
        {
            code.MarkLabel(labels[i]);
            code.Emit(OpCodes.Ldarg_0);
            code.Emit(OpCodes.Ldflda, Properties[i].Field);
            code.Emit(OpCodes.Ret);
        }

        return method.CreateDelegate<FieldLocator>();
    }
}
