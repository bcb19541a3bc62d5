using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>Its children lie over each other, each where it is anchored.</summary>
public class Box : Element;

/// <summary>Children one after the other. Those that fill share what the others leave.</summary>
public abstract class Stack : Element
{
    public Alignment along;
    public Alignment across = Alignment.Center;

    /// <summary>Between two children; otherwise the style says it.</summary>
    public float? gap;

    private protected abstract bool IsRow { get; }

    float Gap => gap ?? Look.Gap;

    protected override Vector2 MeasureContent(Vector2 room)
    {
        var (used, breadth, count) = (0f, 0f, 0);
        var (length, width) = Split(room);
        var fills = 0;
        foreach (var child in children)
            if (child.TakesRoom && Fills(child))
                fills++;
        for (var pass = 0; pass < (fills > 0 ? 2 : 1); pass++) // those that fill have what all others leave, also those behind them
        {
            if (pass == 1) used += Gap * (fills - (count > 0 ? 0 : 1));
            var share = Math.Max(length - used, 0) / (IsRow ? fills : 1);
            foreach (var child in children)
            {
                if (!child.TakesRoom || Fills(child) != (pass == 1)) continue;
                if (pass == 0 && count++ > 0) used += Gap;
                var (size, wide) = Split(child.Measure(Join(pass == 1 ? share : Math.Max(length - used, 0), width)));
                used += size;
                breadth = Math.Max(breadth, wide);
            }
        }

        return Join(used, breadth);
    }

    protected override void ArrangeContent(SKRect room)
    {
        var whole = new Vector2(room.Width, room.Height);
        var (length, breadth) = Split(whole);
        var (used, texts, fills, count) = (0f, 0f, 0, 0);
        foreach (var child in children)
        {
            if (!child.TakesRoom) continue;
            if (count++ > 0) used += Gap;
            if (Fills(child))
            {
                fills++;
                continue;
            }

            var size = Split(child.Measure(whole)).Along;
            used += size;
            if (child is Text) texts += size;
        }

        // In a row that is too long the longest texts give way: they shrink or are cut.
        var rest = length - used;
        var longest = rest < 0 && texts > 0 && IsRow ? LongestText(whole, Math.Max(texts + rest, 0)) : float.PositiveInfinity;
        var place = fills > 0 || rest < 0 ? 0 : along switch { Alignment.Center => rest / 2, Alignment.End => rest, _ => 0 };
        var between = Gap + (along == Alignment.Stretch && fills == 0 && count > 1 ? Math.Max(rest, 0) / (count - 1) : 0);
        foreach (var child in children)
        {
            if (!child.TakesRoom) continue;
            var share = Math.Max(rest, 0) / Math.Max(fills, 1);
            var (size, width) = Split(child.Measure(IsRow && Fills(child) ? Join(share, breadth) : whole)); // a text that breaks is higher there
            if (Fills(child)) size = share;
            else if (child is Text) size = Math.Min(size, longest);
            width = across == Alignment.Stretch || FillsAcross(child) ? breadth : Math.Min(width, breadth);
            var side = across switch { Alignment.Center => (breadth - width) / 2, Alignment.End => breadth - width, _ => 0 };
            var (corner, box) = (Join(place, side), Join(size, width));
            child.Arrange(SKRect.Create(room.Left + corner.X, room.Top + corner.Y, box.X, box.Y));
            place += size + between;
        }
    }

    /// <summary>How long texts can be so that all of them fit into the room for them.</summary>
    float LongestText(Vector2 whole, float room)
    {
        for (var longest = 0f; ;)
        {
            var (rest, count) = (room, 0);
            foreach (var child in children)
            {
                if (child is not Text || !child.TakesRoom || Fills(child)) continue;
                var size = child.Measure(whole).X;
                if (size <= longest) rest -= size;
                else count++;
            }

            if (count == 0 || rest / count <= longest) return longest;
            longest = rest / count;
        }
    }

    bool Fills(Element child) => IsRow ? child.Width.Fills : child.Height.Fills;

    bool FillsAcross(Element child) => IsRow ? child.Height.Fills : child.Width.Fills;

    (float Along, float Across) Split(Vector2 size) => IsRow ? (size.X, size.Y) : (size.Y, size.X);

    Vector2 Join(float along, float across) => IsRow ? new Vector2(along, across) : new Vector2(across, along);
}

/// <summary>Side by side.</summary>
public class Row : Stack
{
    private protected override bool IsRow => true;
}

/// <summary>Below each other.</summary>
public class Column : Stack
{
    private protected override bool IsRow => false;
}

/// <summary>A column, or a row, that is moved behind its edges by dragging and by the wheel. Where it goes on, its edge is soft.</summary>
public class Scroll : Stack
{
    /// <summary>The first row of a list that opens farther down can be read whole.</summary>
    const float SoftStart = 16;

    const float SoftEnd = 80;

    /// <summary>Scrolls sideways.</summary>
    public bool sideways;

    /// <summary>Cuts off what lies beyond its edges.</summary>
    public bool mask = true;

    /// <summary>Not what stands so far to the left of its rows: names beside buttons.</summary>
    public float beside;

    readonly Scroller scroller = new();
    Vector2 last;

    /// <summary>Where it stands. To move it from code, ask it to jump and call <see cref="Element.ChangeLook"/>.</summary>
    public Scroller Scroller => scroller;

    /// <summary>Beside what it holds one drags it, if there is anything to be scrolled.</summary>
    public override bool IsSolid => scroller.Range > 0 || base.IsSolid;

    protected override bool Clips => mask;

    private protected override float SeenBeside => beside;

    private protected override bool IsRow => sideways;

    /// <summary>Moves just so far that something in it is seen.</summary>
    /// <param name="inner">What is to be seen.</param>
    /// <param name="below">So much behind it is seen as well.</param>
    public void Reveal(Element inner, float below = 0)
    {
        var (first, last) = (FromCanvas(inner.ToCanvas(default)), FromCanvas(inner.ToCanvas(new Vector2(inner.Bounds.Width, inner.Bounds.Height))));
        var (start, end, window) = sideways ? (first.X, last.X, Bounds.Width) : (first.Y, last.Y, Bounds.Height);
        var missing = start < 0 ? start : Math.Max(end + below - window, 0);
        if (Math.Abs(missing) < 1) return;
        scroller.JumpTo(scroller.Offset + missing);
        ChangeLook();
    }

    protected internal override bool TakesWheel => scroller.Range > 0;

    protected internal override bool TakesDrag(Vector2 moved) => scroller.Range > 0 && Math.Abs(sideways ? moved.X : moved.Y) > Math.Abs(sideways ? moved.Y : moved.X);

    protected internal override void OnWheel(float amount)
    {
        scroller.Turn(amount);
        Animate();
    }

    protected internal override void OnPointer(PointerPhase phase, Vector2 place)
    {
        if (phase == PointerPhase.Pressed) scroller.Catch();
        else if (phase < PointerPhase.Released) scroller.Drag(sideways ? place.X - last.X : place.Y - last.Y);
        else scroller.Release();
        last = place;
        Animate();
    }

    protected internal override bool OnFrame(float seconds)
    {
        scroller.Update();
        return scroller.IsMoving;
    }

    // What doesn't fit is scrolled.
    protected override Vector2 MeasureContent(Vector2 room) => Vector2.Min(base.MeasureContent(room), room);

    protected override void ArrangeContent(SKRect room)
    {
        var endless = sideways ? new Vector2(float.PositiveInfinity, room.Height) : new Vector2(room.Width, float.PositiveInfinity);
        var size = MeasureContent(endless);
        var inner = sideways ? room with { Right = room.Left + Math.Max(size.X, room.Width) } : room with { Bottom = room.Top + Math.Max(size.Y, room.Height) };
        base.ArrangeContent(inner);
        scroller.SetRange(sideways ? inner.Width - room.Width : inner.Height - room.Height);
    }

    protected override void PaintChildren(Painter painter)
    {
        var window = new SKRect(-beside, 0, Bounds.Width, Bounds.Height);
        var (before, after) = mask ? (SoftAt(scroller.Offset, SoftStart), SoftAt(scroller.Range - scroller.Offset, SoftEnd)) : (0, 0);
        using var picture = before + after > 0 ? painter.Layer(window) : default;
        using (painter.Place(-Offset))
        {
            foreach (var child in children)
            {
                var box = child.Bounds;
                box.Offset(child.at.X, child.at.Y);
                if (!painter.IsHidden(box)) child.Paint(painter);
            }
        }

        if (before > 0) Soften(painter, window, before, 0);
        if (after > 0) Soften(painter, window, (sideways ? window.Width : window.Height) - after, sideways ? window.Width : window.Height);
    }

    /// <summary>How much of an edge is soft, if so much lies behind it.</summary>
    static float SoftAt(float hidden, float most) => Math.Clamp(hidden, 0, most);

    void Soften(Painter painter, SKRect window, float inner, float outer)
    {
        var (first, last) = (Math.Min(inner, outer), Math.Max(inner, outer));
        painter.Soften(
            sideways ? window with { Left = first, Right = last } : window with { Top = first, Bottom = last },
            sideways ? new Vector2(inner, 0) : new Vector2(0, inner),
            sideways ? new Vector2(outer, 0) : new Vector2(0, outer));
    }

    private protected override Element? HitChild(Element child, Vector2 point) => child.Hit(point + Offset);

    private protected override Vector2 ContentOffset => -Offset;

    Vector2 Offset => sideways ? new Vector2(scroller.Offset, 0) : new Vector2(0, scroller.Offset);
}

/// <summary>A place for the view of a child. What stands in it is the child's template.</summary>
public sealed class Slot : Box
{
    /// <summary>While what it holds is hidden, a row or column keeps no place for it.</summary>
    public bool yields;

    /// <summary>What it holds is as large as it is itself. Otherwise that keeps its own size.</summary>
    public bool stretches;

    /// <summary>The key of the widget that it holds, if it stands in a list.</summary>
    internal WidgetKey? Key { get; set; }

    protected override bool HoldsOtherViews => true;

    /// <summary>An empty one takes no room, unless it has a size of its own.</summary>
    internal override bool TakesRoom => IsShown && (yields ? children.Exists(static child => child.TakesRoom) : children.Count > 0 || width is not null || height is not null);

    internal override bool Yields => yields;

    // Without a size of its own it is as large as what it holds, also where that fills the room.
    internal override Extent Width => width ?? (children is [{ Width: var inner }] ? inner : default);

    internal override Extent Height => height ?? (children is [{ Height: var inner }] ? inner : default);

    protected override void ArrangeContent(SKRect room)
    {
        if (stretches && children is [{ wide: false, safe: false, anchor: null, IsShown: true } child]) child.Arrange(room);
        else base.ArrangeContent(room);
    }
}
