/*
 * Binds one field of a record class to its column: reads the column's value into the field or
 * fills in its default. Create closes Column over the field's type, so the typed parser writes
 * straight into the field through a bare reference. That reference must point at this very field
 * of a record, as DirtyDataTypeDefinition.Locate supplies it, because nothing checks the type
 * here.
 */
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Grellix.Framework;

/// <summary>One column of a record type.</summary>
public abstract class DirtyDataEditorPropertyDefinition
{
    private protected DirtyDataEditorPropertyDefinition(FieldInfo field, DDEAttribute declaration)
    {
        Field = field;
        Name = declaration.Key;
        NameHash = DirtyDataUtils.GetHash(declaration.Key);
        Optional = declaration.HasDefaultValue;
        DefaultValue = declaration.DefaultValue;
    }

    public FieldInfo Field { get; }

    public string Name { get; }

    public long NameHash { get; }

    public bool Optional { get; }

    public object? DefaultValue { get; }

    public Type Type => Field.FieldType;

    internal static DirtyDataEditorPropertyDefinition Create(FieldInfo field, DDEAttribute declaration) =>
        (DirtyDataEditorPropertyDefinition)Activator.CreateInstance(typeof(Column<>).MakeGenericType(field.FieldType), field, declaration)!;

    /// <summary>Reads a value into the field.</summary>
    internal abstract void Read(ref DirtyDataStringBuffer buffer, ref byte field);

    /// <summary>Reads a value before there is a record: the type column of a polymorphic one.</summary>
    internal abstract string? ReadText(ref DirtyDataStringBuffer buffer);

    internal abstract void SetDefault(ref byte field);

    sealed class Column<T>(FieldInfo field, DDEAttribute declaration) : DirtyDataEditorPropertyDefinition(field, declaration)
    {
        DirtyDataParserBase<T>? parser;
        T? constant;

        // Found at the first use: a record may hold records of its own type.
        DirtyDataParserBase<T> Parser => parser ??= FindParser();

        /// <summary>
        /// Converts the default once, so that all records share it: a default of 1 on a float
        /// column becomes 1f here. Lists and dictionaries are left out, since each record needs its
        /// own.
        /// </summary>
        DirtyDataParserBase<T> FindParser()
        {
            var found = DirtyDataParsers.Get<T>();
            if (Optional && !found.MakesEmptyCollections) constant = found.CastValue(DefaultValue);
            return found;
        }

        internal override void Read(ref DirtyDataStringBuffer buffer, ref byte field) =>
            Unsafe.As<byte, T>(ref field) = DirtyDataPrimitivesParsers.ParseValue(ref buffer, Parser);

        internal override string? ReadText(ref DirtyDataStringBuffer buffer) => DirtyDataPrimitivesParsers.ParseValue(ref buffer, Parser)?.ToString();

        internal override void SetDefault(ref byte field)
        {
            // Must come before constant is read, because the first use of Parser is what fills it.
            var current = Parser;
            Unsafe.As<byte, T?>(ref field) = current.MakesEmptyCollections ? current.CastValue(DefaultValue) : constant;
        }
    }
}
