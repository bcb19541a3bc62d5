using System.Numerics;

namespace Grellix.Engine;

/// <summary>The least and the greatest size of a widget, known before it is laid out. An infinite one takes the room that there is.</summary>
public readonly record struct WidgetSize(Vector2 Least, Vector2 Greatest)
{
    public static readonly WidgetSize Zero;

    public static readonly WidgetSize Stretched = new(Vector2.Zero, new Vector2(float.PositiveInfinity));

    public static WidgetSize Fixed(float width, float height) => new(new Vector2(width, height), new Vector2(width, height));

    public static WidgetSize FixedHeight(float height) => new(new Vector2(0, height), new Vector2(float.PositiveInfinity, height));

    /// <summary>Of two widgets below each other.</summary>
    public static WidgetSize StackVertically(WidgetSize upper, WidgetSize lower) => new(Stack(upper.Least, lower.Least), Stack(upper.Greatest, lower.Greatest));

    /// <summary>Of two widgets side by side.</summary>
    public static WidgetSize StackHorizontally(WidgetSize left, WidgetSize right) =>
        new(Turn(Stack(Turn(left.Least), Turn(right.Least))), Turn(Stack(Turn(left.Greatest), Turn(right.Greatest))));

    /// <summary>Of two widgets over each other.</summary>
    public static WidgetSize Cover(WidgetSize one, WidgetSize other) => new(Vector2.Max(one.Least, other.Least), Vector2.Max(one.Greatest, other.Greatest));

    /// <summary>The same, but as wide or as high as there is room.</summary>
    public WidgetSize Stretch(bool width, bool height) =>
        this with { Greatest = new Vector2(width ? float.PositiveInfinity : Greatest.X, height ? float.PositiveInfinity : Greatest.Y) };

    static Vector2 Stack(Vector2 upper, Vector2 lower) => new(Math.Max(upper.X, lower.X), upper.Y + lower.Y);

    static Vector2 Turn(Vector2 size) => new(size.Y, size.X);
}
