/*
 * Flows children into lines from left to right and stacks the lines downwards. GridFlowState tells
 * the size without knowing the room, while GridElement breaks the lines to fit it. FindLines
 * leaves its result in a list that the element keeps, so ArrangeContent calls it again with the
 * final room before it reads the lines.
 */
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Children in lines from left to right, as many in each as fit.</summary>
public record GridFlowWidget : ChildrenWidget
{
    /// <summary>At most so many in a line.</summary>
    public int MostPerLine { get; set; } = int.MaxValue;

    /// <summary>At most so long is a line. Otherwise as long as there is room.</summary>
    public float MostLineLength { get; set; } = float.PositiveInfinity;

    /// <summary>Where the lines stand if there is more room than they need.</summary>
    public Alignment MainAlignment { get; set; }

    /// <summary>Where children stand within their line.</summary>
    public Alignment CrossAlignment { get; set; }

    /// <summary>How high the grid is.</summary>
    public AxisSize MainSize { get; set; }

    /// <summary>How wide the grid is.</summary>
    public AxisSize CrossSize { get; set; }

    /// <summary>Between two children, and between two lines.</summary>
    public Vector2 Gap { get; set; }

    protected internal override WidgetState MakeState() => new GridFlowState();
}

sealed class GridFlowState : LayoutState<GridFlowWidget>
{
    readonly ChildrenHolder children;

    public GridFlowState() => children = Children(() => Widget.Current);

    public override WidgetSize Size
    {
        get
        {
            var size = WidgetSize.Zero;
            // Only MostPerLine breaks lines here. Chunk throws below 1, so 0 or less counts as 1,
            // which is also what FindLines makes of it.
            foreach (var line in children.States.Chunk(Math.Max(Widget.MostPerLine, 1)))
                size = WidgetSize.StackVertically(size, line.Aggregate(WidgetSize.Zero, static (sum, child) => WidgetSize.StackHorizontally(sum, child.Size)));
            return size.Stretch(Widget.CrossSize == AxisSize.Greatest, Widget.MainSize == AxisSize.Greatest);
        }
    }

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new GridElement();
        scope.Follow(() => element.Take(Widget));
        Hold(scope, element, children, popsIn: true);
        return element;
    }
}

sealed class GridElement : Element
{
    readonly List<(int End, Vector2 Size)> lines = [];
    GridFlowWidget settings = new();

    public void Take(GridFlowWidget widget)
    {
        settings = widget;
        width = widget.CrossSize == AxisSize.Greatest ? Extent.Fill : null;
        height = widget.MainSize == AxisSize.Greatest ? Extent.Fill : null;
        ChangeLayout();
    }

    protected override Vector2 MeasureContent(Vector2 room) => FindLines(room);

    protected override void ArrangeContent(SKRect room)
    {
        var whole = new Vector2(room.Width, room.Height);
        var used = FindLines(whole);
        var y = room.Top + Share(settings.MainAlignment) * Math.Max(room.Height - used.Y, 0);
        // Runs on through all lines: each begins at the End of the one before, which is the index
        // after that line's last child.
        var from = 0;
        foreach (var (end, size) in lines)
        {
            // Each line is placed by itself: with 200 of 300 units used, Center starts it 50 in.
            // One that is too long starts at the left edge, not before it.
            var x = room.Left + Share(settings.CrossAlignment) * Math.Max(room.Width - size.X, 0);
            for (; from < end; from++)
            {
                if (!children[from].TakesRoom) continue;
                var box = children[from].Measure(whole);
                // Stretch gives a child the height of its line. Otherwise it stands in the middle:
                // 40 high in a line of 60, it begins 10 lower.
                var high = settings.CrossAlignment == Alignment.Stretch ? size.Y : box.Y;
                children[from].Arrange(SKRect.Create(x, y + (size.Y - high) / 2, box.X, high));
                x += box.X + settings.Gap.X;
            }

            y += size.Y + settings.Gap.Y;
        }
    }

    /// <summary>Breaks the children into lines. Returns the size of all.</summary>
    Vector2 FindLines(Vector2 room)
    {
        lines.Clear();
        var longest = Math.Min(room.X, settings.MostLineLength) + 0.01f;
        var (all, line, count) = (Vector2.Zero, Vector2.Zero, 0);
        for (var i = 0; i < children.Count; i++)
        {
            if (!children[i].TakesRoom) continue;
            var size = children[i].Measure(room);
            // With a room of 320, a gap of 10 and three children of 100, the third ends at exactly
            // 320 and stays, with the added 0.01 to spare for rounding; at 319 it begins a new
            // line. The first child of a line is never sent on, so one wider than the room gets
            // its own line and no line is empty.
            if (count > 0 && (count >= settings.MostPerLine || line.X + settings.Gap.X + size.X > longest)) EndLine(i);
            line = new Vector2(line.X + size.X + (count > 0 ? settings.Gap.X : 0), Math.Max(line.Y, size.Y));
            count++;
        }

        if (count > 0) EndLine(children.Count);
        return all;

        void EndLine(int end)
        {
            // The count is read before this line is added, so gaps come between lines and not
            // above the first.
            all = new Vector2(Math.Max(all.X, line.X), all.Y + line.Y + (lines.Count > 0 ? settings.Gap.Y : 0));
            lines.Add((end, line));
            (line, count) = (Vector2.Zero, 0);
        }
    }

    static float Share(Alignment alignment) => alignment switch { Alignment.Center => 0.5f, Alignment.End => 1, _ => 0 };
}
