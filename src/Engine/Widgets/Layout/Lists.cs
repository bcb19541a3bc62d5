using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Moves a list, and tells where it stands.</summary>
public sealed class ScrollController
{
    readonly Atom<float> position = new(1);

    /// <summary>1 at the top, 0 at the bottom.</summary>
    public float Position => position.Value;

    internal ListElement? List { get; set; }

    /// <summary>Brings an item to rest below the upper edge, as far as the list reaches.</summary>
    /// <param name="item">The item's key.</param>
    /// <param name="seconds">How long it takes.</param>
    /// <param name="offset">Units between the edge and the item.</param>
    /// <param name="easing">How it moves.</param>
    /// <returns>False if there is no such item, or it isn't laid out yet.</returns>
    public bool ScrollTo(WidgetKey item, float seconds = 0, float offset = 0, Curve? easing = null) => List?.ScrollTo(item, seconds, offset, easing) == true;

    internal void Show(float offset, float range) => position.Value = range > 0 ? Math.Clamp(1 - offset / range, 0, 1) : 1;
}

/// <summary>What lists and grids that scroll have in common.</summary>
public interface IScrollWidget
{
    ScrollController? Controller { get; }

    /// <summary>Cuts off what lies beyond the edges.</summary>
    bool HasMask { get; }

    /// <summary>Lies behind the items and is as long as all of them.</summary>
    Widget? Behind { get; }

    /// <summary>The item that stays at the edge beyond which it would be.</summary>
    WidgetKey? Pinned { get; }

    /// <summary>One of these items is in sight from the beginning: the first one, if the list has to move for that.</summary>
    IReadOnlyList<WidgetKey> OpensAt { get; }
}

/// <summary>Children below each other, moved by dragging and by the wheel.</summary>
public sealed record ScrollListWidget : StackWidget, IScrollWidget
{
    public ScrollController? Controller { get; set; }

    public bool HasMask { get; set; } = true;

    public Widget? Behind { get; set; }

    public WidgetKey? Pinned { get; set; }

    public IReadOnlyList<WidgetKey> OpensAt { get; set; } = [];

    protected internal override WidgetState MakeState() => new ScrollState<ScrollListWidget>(static widget => new ColumnWidget
    {
        Children = widget.Children,
        Source = widget.Source,
        MainAlignment = widget.MainAlignment,
        CrossAlignment = widget.CrossAlignment,
        CrossSize = AxisSize.Greatest,
        Gap = widget.Gap,
    });
}

/// <summary>A <see cref="GridFlowWidget"/> that scrolls.</summary>
public sealed record ScrollGridWidget : GridFlowWidget, IScrollWidget
{
    public ScrollController? Controller { get; set; }

    public bool HasMask { get; set; } = true;

    public Widget? Behind { get; set; }

    public WidgetKey? Pinned { get; set; }

    public IReadOnlyList<WidgetKey> OpensAt { get; set; } = [];

    protected internal override WidgetState MakeState() => new ScrollState<ScrollGridWidget>(static widget => new GridFlowWidget
    {
        Children = widget.Children,
        Source = widget.Source,
        MostPerLine = widget.MostPerLine,
        MostLineLength = widget.MostLineLength,
        MainAlignment = widget.MainAlignment,
        CrossAlignment = widget.CrossAlignment,
        CrossSize = AxisSize.Greatest,
        Gap = widget.Gap,
    });
}

/// <summary>The state of both, for keys that reach it.</summary>
public sealed class ScrollState<TWidget> : LayoutState<TWidget> where TWidget : ChildrenWidget, IScrollWidget
{
    readonly ChildHolder items, behind;

    internal ScrollState(Func<TWidget, Widget> items)
    {
        this.items = Child(() => items(Widget));
        behind = Child(() => Widget.Behind);
    }

    public override WidgetSize Size => items.State.Size.Stretch(true, true) with { Least = Vector2.Zero };

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new ListElement { width = Extent.Fill, height = Extent.Fill, gap = 0, across = Alignment.Stretch };
        var content = new Box { width = Extent.Fill };
        var back = Hold(scope, () => behind.State);
        back.width = back.height = Extent.Fill;
        content.Add(back);
        content.Add(Hold(scope, () => items.State));
        element.Add(content);

        scope.Follow(() =>
        {
            element.mask = Widget.HasMask;
            element.PinnedKey = Widget.Pinned;
            element.OpensAt = Widget.OpensAt;
            if (element.Controller is { } former && former.List == element) former.List = null;
            element.Controller = Widget.Controller;
            if (element.Controller is { } controller) controller.List = element;
            element.ChangeLayout();
        });
        scope.Lifetime.Register(() =>
        {
            if (element.Controller is { } last && last.List == element) last.List = null;
        });
        return element;
    }
}

/// <summary>A list that can be moved from code and keeps one item in sight.</summary>
sealed class ListElement : Scroll
{
    public ScrollController? Controller;
    public WidgetKey? PinnedKey;
    public IReadOnlyList<WidgetKey> OpensAt = [];

    (float From, float To, float Seconds, float Passed, Curve Easing)? motion;
    float shownOffset = float.NaN;
    bool isOpen;

    /// <summary>So much room lies behind the last item, as the list has opened there.</summary>
    float roomBehind;

    public bool ScrollTo(WidgetKey item, float seconds, float offset, Curve? easing)
    {
        if (Find(item) is not { Bounds.Height: > 0 } found) return false;
        var goal = Math.Clamp(PlaceOf(found) - offset, 0, Scroller.Range);
        motion = null;
        if (seconds > 0) motion = (Scroller.Offset, goal, seconds, 0, easing ?? Curves.OutQuad);
        else Scroller.JumpTo(goal);
        Animate();
        ChangeLook();
        return true;
    }

    protected internal override void OnPointer(PointerPhase phase, Vector2 place)
    {
        motion = null;
        base.OnPointer(phase, place);
    }

    protected internal override void OnWheel(float amount)
    {
        motion = null;
        base.OnWheel(amount);
    }

    protected internal override bool OnFrame(float seconds)
    {
        var goesOn = base.OnFrame(seconds);
        if (motion is { } now)
        {
            var passed = Math.Min(now.Passed + seconds, now.Seconds);
            Scroller.JumpTo(now.From + (now.To - now.From) * now.Easing(passed / now.Seconds));
            motion = passed < now.Seconds ? now with { Passed = passed } : null;
        }

        Follow();
        return goesOn || motion is not null;
    }

    protected override void ArrangeContent(SKRect room)
    {
        var offset = Scroller.Offset;
        base.ArrangeContent(room);
        if (roomBehind > 0)
        {
            var wasBehind = offset > Scroller.Range;
            Scroller.SetRange(Scroller.Range + roomBehind);
            if (wasBehind) Scroller.JumpTo(offset);
        }

        Open();
        shownOffset = float.NaN;
        Follow();
    }

    /// <summary>Once, before anybody sees it. The upper edge cuts no item in two: if the list doesn't reach so far, room is left behind it.</summary>
    void Open()
    {
        if (isOpen || children[0].children[1] is not Slot { children: [var items] } || items.children.Count == 0) return;
        isOpen = true;
        var wanted = OpensAt.Select(Find).OfType<Slot>().Select(item => (Place: PlaceOf(item), Least: PlaceOf(item) + item.Bounds.Height - Bounds.Height)).ToList();
        if (wanted.Count == 0 || wanted.Exists(static item => item.Least <= 0)) return;
        var start = items.children.Select(PlaceOf).Where(other => other >= wanted[0].Least).DefaultIfEmpty(wanted[0].Place).Min();
        roomBehind = Math.Max(start - Scroller.Range, 0);
        Scroller.SetRange(Scroller.Range + roomBehind);
        Scroller.JumpTo(start);
    }

    void Follow()
    {
        if (!isOpen || Scroller.Offset == shownOffset) return;
        shownOffset = Scroller.Offset;
        Controller?.Show(Scroller.Offset, Scroller.Range);
        if (PinnedKey is null || Find(PinnedKey) is not { } pinned) return;
        var place = PlaceOf(pinned);
        pinned.at = new Vector2(0, Math.Clamp(place, Scroller.Offset, Math.Max(Scroller.Offset + Bounds.Height - pinned.Bounds.Height, Scroller.Offset)) - place);
        pinned.IsInFront = true;
    }

    /// <summary>How far an item stands below the beginning of the list.</summary>
    float PlaceOf(Element item)
    {
        var place = 0f;
        for (var element = item; element != this; element = element.Parent!) place += element.Bounds.Top;
        return place;
    }

    Slot? Find(WidgetKey key)
    {
        var items = ((Slot)children[0].children[1]).children.FirstOrDefault();
        foreach (var child in items?.children ?? [])
            if (child is Slot slot && key.Equals(slot.Key))
                return slot;
        return null;
    }
}
