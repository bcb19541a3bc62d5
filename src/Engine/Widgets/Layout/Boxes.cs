/*
 * Layout widgets that size and colour a child, keep empty room, or pad a child. The state of each
 * tells its least and greatest size and makes the element that is measured in the layout. The
 * action given to Follow copies the widget's settings to that element and asks for a new layout,
 * so a new setting has to be copied there to have an effect.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>Gives its child a size, a place in it and a colour behind it.</summary>
public sealed record ContainerWidget : Widget
{
    public Widget? Child { get; set; }

    /// <summary>In units; infinite takes all there is, nothing is by content.</summary>
    public float? Width { get; set; }

    /// <summary>In units; infinite takes all there is, nothing is by content.</summary>
    public float? Height { get; set; }

    public Vector2 LeastSize { get; set; }

    public Vector2 GreatestSize { get; set; } = new(float.PositiveInfinity);

    public Anchor Alignment { get; set; } = Anchor.Center;

    public Color BackgroundColor { get; set; } = Color.Clear;

    protected internal override WidgetState MakeState() => new ContainerState();
}

sealed class ContainerState : LayoutState<ContainerWidget>
{
    /// <summary>
    /// Has a state even if Child is null, as ChildHolder then builds an EmptyWidget.
    /// </summary>
    readonly ChildHolder child;

    public ContainerState() => child = Child(() => Widget.Child);

    public override WidgetSize Size
    {
        get
        {
            var inner = child.State.Size;
            // A width of 200 gives 200 for both least and greatest. An infinite one gives 0 and
            // infinity, as it can shrink to nothing and take everything. Without a width, both
            // come from the child.
            var least = new Vector2(Fixed(Widget.Width) ?? inner.Least.X, Fixed(Widget.Height) ?? inner.Least.Y);
            var greatest = new Vector2(Widget.Width ?? inner.Greatest.X, Widget.Height ?? inner.Greatest.Y);
            return new WidgetSize(Clamp(least), Clamp(greatest));
        }
    }

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new ContainerElement();
        var slot = Hold(scope, () => child.State);
        scope.Follow(() =>
        {
            (element.width, element.height) = (ExtentOf(Widget.Width), ExtentOf(Widget.Height));
            (element.Least, element.Greatest, element.Background) = (Widget.LeastSize, Widget.GreatestSize, Widget.BackgroundColor);
            slot.anchor = Widget.Alignment;
            element.ChangeLayout();
        });
        element.Add(slot);
        return element;
    }

    static float? Fixed(float? length) => length is { } units && float.IsInfinity(units) ? 0 : length;

    static Extent? ExtentOf(float? length) => length is not { } units ? null : float.IsInfinity(units) ? Extent.Fill : new Extent(units);

    /// <summary>
    /// The upper limit is applied last and wins if the two contradict each other: at least 50 and
    /// at most 40 gives 40.
    /// </summary>
    Vector2 Clamp(Vector2 size) => Vector2.Min(Vector2.Max(size, Widget.LeastSize), Widget.GreatestSize);
}

sealed class ContainerElement : LayerElement
{
    public Vector2 Least, Greatest = new(float.PositiveInfinity);

    public Color Background;

    /// <summary>
    /// Any alpha above 0 is enough, also a half transparent one; OnPaint draws the background under
    /// the same condition.
    /// </summary>
    public override bool IsSolid => Background.A > 0;

    /// <summary>
    /// The child is measured in no more room than Greatest allows, then the result is brought
    /// between the limits. With 500 units of room, a greatest width of 300 and a child that wants
    /// 120, a least width of 150 gives 150.
    /// </summary>
    protected override Vector2 MeasureContent(Vector2 room) => Vector2.Min(Vector2.Max(base.MeasureContent(Vector2.Min(room, Greatest)), Least), Greatest);

    protected override void OnPaint(Painter painter, SkiaSharp.SKRect box)
    {
        if (Background.A > 0) painter.Box(box, Background);
    }
}

/// <summary>Room in which nothing is.</summary>
public sealed record SpacerWidget(float Width, float Height) : Widget
{
    protected internal override WidgetState MakeState() => new SpacerState();
}

sealed class SpacerState : LayoutState<SpacerWidget>
{
    public override WidgetSize Size => WidgetSize.Fixed(Widget.Width, Widget.Height);

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new SpacerElement();
        scope.Follow(() =>
        {
            element.Room = new Vector2(Widget.Width, Widget.Height);
            element.ChangeLayout();
        });
        return element;
    }
}

sealed class SpacerElement : Box
{
    public Vector2 Room;

    /// <summary>
    /// The room offered doesn't matter: a spacer keeps its size even where there is less.
    /// </summary>
    protected override Vector2 MeasureContent(Vector2 room) => Room;
}

/// <summary>Keeps a distance around its child.</summary>
public sealed record PaddingWidget(Sides Padding, Widget? Child) : Widget
{
    /// <summary>Also stays off what device or window covers.</summary>
    public bool IsSafe { get; set; }

    protected internal override WidgetState MakeState() => new PaddingState();
}

sealed class PaddingState : LayoutState<PaddingWidget>
{
    readonly ChildHolder child;

    public PaddingState() => child = Child(() => Widget.Child);

    public override WidgetSize Size
    {
        get
        {
            // The padding is added to both limits, so an infinite greatest size stays infinite.
            // IsSafe plays no part in this size; only the element gets it.
            var (inner, around) = (child.State.Size, new Vector2(Widget.Padding.Width, Widget.Padding.Height));
            return new WidgetSize(inner.Least + around, inner.Greatest + around);
        }
    }

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new LayerElement();
        scope.Follow(() =>
        {
            element.padding = Widget.Padding;
            element.safe = Widget.IsSafe;
            element.ChangeLayout();
        });
        element.Add(Hold(scope, () => child.State));
        return element;
    }
}
