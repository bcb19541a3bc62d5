namespace Grellix.Engine;

/// <summary>One thing that is set on each new object of an element.</summary>
abstract class Setting(ContentField field)
{
    public ContentField Field { get; } = field;

    /// <param name="target">The object.</param>
    /// <param name="made">All that was made from the file, by the number of its element.</param>
    public abstract void Apply(object target, object?[] made);
}

/// <summary>What a text says, read once where possible.</summary>
readonly struct TextValue<T>(ValueKind<T> kind, string text)
{
    readonly T value = kind.Read(text);
    readonly bool isLate = kind.IsLate(text);

    public T Get() => isLate ? kind.Read(text) : kind.Copy(value);
}

sealed class ValueSetting<T>(ContentField<T> field, string text) : Setting(field)
{
    readonly TextValue<T> value = new(field.Kind!, text);

    public override void Apply(object target, object?[] made) => field.Set(target, value.Get());
}

sealed class KeptSetting<T>(ContentField<T> field, T value) : Setting(field)
{
    public override void Apply(object target, object?[] made) => field.Set(target, field.Kind is { } kind && value is not null ? kind.Copy(value) : value);
}

sealed class MadeSetting<T>(ContentField<T> field, Source source) : Setting(field)
{
    public override void Apply(object target, object?[] made) => field.Set(target, source.Get(made) is T fitting ? fitting : default!);
}

/// <summary>Finds or makes what other elements of the file stand for.</summary>
abstract class Source
{
    public abstract object? Get(object?[] made);
}

/// <summary>An element, or nothing if it was left out.</summary>
sealed class ElementSource(ElementPlan element, bool asTransform = false) : Source
{
    public override object? Get(object?[] made) =>
        element.Index < 0 ? null : asTransform ? ((SceneObject)made[element.Index]!).Transform : made[element.Index];
}

/// <summary>A child element that is a record: it is filled before it is handed on.</summary>
sealed class RecordSource(ElementPlan element) : Source
{
    public override object? Get(object?[] made)
    {
        var record = made[element.Index]!;
        element.Fill(record, made);
        return record;
    }
}

sealed class ArraySource<T>(Source[] items) : Source
{
    public override object Get(object?[] made) => Array.ConvertAll(items, item => item.Get(made) is T fitting ? fitting : default!);
}

sealed class ListSource<T>(Source[] items) : Source
{
    public override object Get(object?[] made)
    {
        var list = new List<T>(items.Length);
        foreach (var item in items) list.Add(item.Get(made) is T fitting ? fitting : default!);
        return list;
    }
}

sealed class HeldSource(List<HeldValue> values) : Source
{
    public override object Get(object?[] made)
    {
        var present = new List<AttributeValue>(values.Count);
        foreach (var value in values)
            if (value.Make(made) is { } held) present.Add(held);
        return present.ToArray();
    }
}

/// <summary>The value that a key of an animation has for an attribute of another element.</summary>
abstract class HeldValue
{
    /// <summary>Nothing, if the other element was left out.</summary>
    public abstract AttributeValue? Make(object?[] made);
}

sealed class HeldValue<T>(ContentField<T> field, ElementPlan target, string text, string? originalText) : HeldValue
{
    readonly TextValue<T> value = new(field.Kind ?? throw new FormatException("this can't be animated"), text);
    readonly TextValue<T>? original = originalText is null ? null : new(field.Kind!, originalText);

    public override AttributeValue? Make(object?[] made)
    {
        if (target.Index < 0) return null;

        // Without a text of its own, the other element has what a new object has.
        var owner = made[target.Index]!;
        var before = new AttributeValue<T>(field, owner, original is { } own ? own.Get() : field.Get(owner));
        return new AttributeValue<T>(field, owner, value.Get(), before);
    }
}
