/*
 * Lays several widgets out beside, below or over each other. Each record makes a state, which
 * holds its children's states, works out a size from theirs and builds one element. That element
 * copies the widget's settings inside a followed action, so a change reaches it without a new
 * element. For lists of children the inherited Hold keeps one slot per child, in order. The
 * element classes at the end widen to the whole room when a shown child fills it, and this passes
 * up through nested containers.
 */
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>How long a row, column or grid is: as its children need, or as there is room.</summary>
public enum AxisSize
{
    /// <summary>
    /// The enum's zero value, so a stack that sets neither MainSize nor CrossSize is only as large
    /// as its children need.
    /// </summary>
    Least,
    Greatest,
}

/// <summary>A widget that holds several others.</summary>
public abstract record ChildrenWidget : Widget
{
    public IReadOnlyList<Widget> Children { get; set; } = [];

    /// <summary>A living list in place of <see cref="Children"/>.</summary>
    public IReactive<IReadOnlyList<Widget>>? Source { get; set; }

    /// <summary>
    /// Source wins whenever it has a list, even an empty one; Children counts only if Source or its
    /// value is null.
    /// </summary>
    internal IEnumerable<Widget> Current => Source?.Value ?? Children;
}

public abstract record StackWidget : ChildrenWidget
{
    public Alignment MainAlignment { get; set; }

    public Alignment CrossAlignment { get; set; } = Alignment.Center;

    /// <summary>
    /// Main is the direction in which the children follow each other: width for a row, height for a
    /// column. Cross is the other one.
    /// </summary>
    public AxisSize MainSize { get; set; }

    public AxisSize CrossSize { get; set; }

    /// <summary>Between two children.</summary>
    public float Gap { get; set; }
}

/// <summary>Children side by side.</summary>
public sealed record RowWidget : StackWidget
{
    protected internal override WidgetState MakeState() => new StackState<RowWidget>(true);
}

/// <summary>Children below each other.</summary>
public sealed record ColumnWidget : StackWidget
{
    protected internal override WidgetState MakeState() => new StackState<ColumnWidget>(false);
}

/// <summary>
/// Serves rows and columns alike; isRow alone decides which axis is main, both in the reported size
/// and in the element.
/// </summary>
sealed class StackState<TWidget> : LayoutState<TWidget> where TWidget : StackWidget
{
    readonly bool isRow;
    readonly ChildrenHolder children;

    public StackState(bool isRow)
    {
        this.isRow = isRow;
        // The lambda reads Widget anew at each call, so a replaced widget brings its own list.
        children = Children(() => Widget.Current);
    }

    public override WidgetSize Size
    {
        get
        {
            var size = WidgetSize.Zero;
            foreach (var child in children.States) size = isRow ? WidgetSize.StackHorizontally(size, child.Size) : WidgetSize.StackVertically(size, child.Size);
            // Three children with a Gap of 10 need 20. Without the Max, an empty stack would get a
            // negative length of one Gap.
            var gaps = Math.Max(children.States.Count - 1, 0) * Widget.Gap;
            size = isRow ? WidgetSize.StackHorizontally(size, WidgetSize.Fixed(gaps, 0)) : WidgetSize.StackVertically(size, WidgetSize.Fixed(0, gaps));
            // Turns main and cross into width and height: a column with MainSize Greatest
            // stretches in height only.
            var (wide, high) = isRow ? (Widget.MainSize, Widget.CrossSize) : (Widget.CrossSize, Widget.MainSize);
            return size.Stretch(wide == AxisSize.Greatest, high == AxisSize.Greatest);
        }
    }

    protected override Element MakeElement(ViewScope scope)
    {
        Stack element = isRow ? new RowElement() : new ColumnElement();
        scope.Follow(() =>
        {
            (element.along, element.across, element.gap) = (Widget.MainAlignment, Widget.CrossAlignment, Widget.Gap);
            // Null sets no extent, so the element goes by its content and may still fill the room
            // through Around.
            Extent? main = Widget.MainSize == AxisSize.Greatest ? Extent.Fill : null;
            Extent? cross = Widget.CrossSize == AxisSize.Greatest ? Extent.Fill : null;
            (element.width, element.height) = isRow ? (main, cross) : (cross, main);
            element.ChangeLayout();
        });
        // Children that join after the first run grow into their places; those present at the
        // start are simply there.
        Hold(scope, element, children, popsIn: true);
        return element;
    }
}

/// <summary>The first child keeps its height, the second takes the rest. Can be nested.</summary>
public sealed record VerticalSplitWidget(Widget Upper, Widget Lower) : Widget
{
    protected internal override WidgetState MakeState() => new VerticalSplitState();
}

sealed class VerticalSplitState : LayoutState<VerticalSplitWidget>
{
    readonly ChildHolder upper, lower;

    public VerticalSplitState() => (upper, lower) = (Child(() => Widget.Upper), Child(() => Widget.Lower));

    /// <summary>
    /// Asks for all the room both ways, however small the two children are.
    /// </summary>
    public override WidgetSize Size => WidgetSize.StackVertically(upper.State.Size, lower.State.Size).Stretch(true, true);

    protected override Element MakeElement(ViewScope scope)
    {
        // Stretch across gives both slots the full width.
        var column = new ColumnElement { across = Alignment.Stretch, width = Extent.Fill, height = Extent.Fill, gap = 0 };
        column.Add(Hold(scope, () => upper.State));
        var rest = Hold(scope, () => lower.State);
        // Set on the slot, not on what it shows, so it outlasts a change of the lower widget. The
        // upper slot gets no such height and keeps its own.
        rest.height = Extent.Fill;
        column.Add(rest);
        return column;
    }
}

/// <summary>Children over each other, the last one in front.</summary>
public sealed record ZStackWidget : ChildrenWidget
{
    protected internal override WidgetState MakeState() => new ZStackState<ZStackWidget>();
}

/// <summary>Children that place themselves, as signs over the world do.</summary>
public sealed record UnpositionedStackWidget : ChildrenWidget
{
    protected internal override WidgetState MakeState() => new ZStackState<UnpositionedStackWidget>();
}

/// <summary>
/// Serves both layered widgets and tells them apart by TWidget. Children that place themselves give
/// no useful sum, so that kind takes all the room, here and in the element.
/// </summary>
sealed class ZStackState<TWidget> : LayoutState<TWidget> where TWidget : ChildrenWidget
{
    readonly ChildrenHolder children;

    public ZStackState() => children = Children(() => Widget.Current);

    /// <summary>
    /// Folds the children's sizes with Cover, starting from Zero, which is also the result for an
    /// empty list.
    /// </summary>
    public override WidgetSize Size =>
        typeof(TWidget) == typeof(UnpositionedStackWidget) ? WidgetSize.Stretched : children.States.Aggregate(WidgetSize.Zero, static (size, child) => WidgetSize.Cover(size, child.Size));

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new LayerElement();
        if (typeof(TWidget) == typeof(UnpositionedStackWidget)) element.width = element.height = Extent.Fill;
        Hold(scope, element, children);
        return element;
    }
}

/// <summary>A row that fills its room if one of its children does.</summary>
sealed class RowElement : Row
{
    internal override Extent Width => this.Around(base.Width, static child => child.Width);

    internal override Extent Height => this.Around(base.Height, static child => child.Height);
}

/// <summary>
/// Fills its room under the same rule as RowElement, for each axis by itself: a child that fills
/// the height leaves the width by content.
/// </summary>
sealed class ColumnElement : Column
{
    internal override Extent Width => this.Around(base.Width, static child => child.Width);

    internal override Extent Height => this.Around(base.Height, static child => child.Height);
}

/// <summary>
/// Left open for inheritance, since MovedElement builds on it.
/// </summary>
class LayerElement : Box
{
    internal override Extent Width => this.Around(base.Width, static child => child.Width);

    internal override Extent Height => this.Around(base.Height, static child => child.Height);
}

static class LayoutExtensions
{
    /// <summary>The extent of an element that is as large as its children: as soon as one of them fills the room, so does it.</summary>
    public static Extent Around(this Element element, Extent own, Func<Element, Extent> extentOf)
    {
        // An extent set on the element itself wins, and its children aren't asked.
        if (!own.IsByContent) return own;
        // Hidden children don't count: a row by content whose only filling child is hidden stays
        // by content.
        foreach (var child in element.children)
            if (child.IsShown && extentOf(child).Fills)
                return Extent.Fill;
        return own;
    }
}
