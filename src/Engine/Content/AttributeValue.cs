namespace Grellix.Engine;

/// <summary>A value for an attribute of some element, not set but held: a key of an animation.</summary>
public abstract class AttributeValue
{
    private protected AttributeValue(string name, object target) => (Name, Target) = (name, target);

    /// <summary>The attribute's name in the file.</summary>
    public string Name { get; }

    /// <summary>Whose attribute it is: a <see cref="SceneObject"/>, a script or an interface element.</summary>
    public object Target { get; }

    /// <summary>The value that the template gives.</summary>
    public abstract AttributeValue Original { get; }

    public bool IsSameAttribute(AttributeValue other) => ReferenceEquals(Target, other.Target) && Name == other.Name;

    /// <summary>Sets the attribute to what lies between this value and the next one.</summary>
    /// <param name="next">A value for the same attribute.</param>
    /// <param name="share">0 is this value, 1 the next. It may lie beyond both.</param>
    /// <param name="weight">Less than 1 keeps some of the value that the attribute has now.</param>
    public abstract void Apply(AttributeValue next, float share, float weight = 1);

    /// <summary>The same value for another element of the same class. What that one has now counts as its template's.</summary>
    public abstract AttributeValue For(object target);
}

sealed class AttributeValue<T> : AttributeValue
{
    readonly ContentField<T> field;
    readonly T value;

    public AttributeValue(ContentField<T> field, object target, T value, AttributeValue? original = null) : base(field.Name, target)
    {
        this.field = field;
        this.value = value;
        Original = original ?? this;
    }

    public override AttributeValue Original { get; }

    public override void Apply(AttributeValue next, float share, float weight = 1)
    {
        var kind = field.Kind!;
        var between = kind.Blend(value, ((AttributeValue<T>)next).value, share);
        field.Set(Target, weight >= 1 ? between : kind.Blend(field.Get(Target), between, weight));
    }

    public override AttributeValue For(object target) =>
        new AttributeValue<T>(field, target, value, new AttributeValue<T>(field, target, field.Get(target)));
}
