/*
 * Slides between pages that lie side by side. The controller holds the wanted page; the state
 * follows it and hands it to the element's GoTo, from which OnFrame eases the fractional position
 * towards the goal. A drag moves that position directly, and its release picks a page and sends it
 * back through the controller, so that both ways end in GoTo. Place turns the position into
 * offsets after each step.
 */
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Says which page of a <see cref="TabViewWidget"/> is seen, and hears when the player drags to another one.</summary>
public sealed class TabController(int index = 0)
{
    readonly Atom<int> index = new(index);

    public int Index => index.Value;

    internal bool Jumps { get; private set; }

    /// <param name="page">The page to show.</param>
    /// <param name="jump">Without motion.</param>
    public void GoTo(int page, bool jump = false)
    {
        // Must come before the index: its change sets off the followers, and they read Jumps.
        Jumps = jump;
        index.Value = page;
    }
}

/// <summary>Pages side by side, of which one is seen.</summary>
public sealed record TabViewWidget(TabController Controller) : ChildrenWidget
{
    public float Seconds { get; set; } = 0.25f;

    /// <summary>Whether the player can drag the pages.</summary>
    public bool IsDraggable { get; set; } = true;

    protected internal override WidgetState MakeState() => new TabViewState();
}

sealed class TabViewState : LayoutState<TabViewWidget>
{
    readonly ChildrenHolder children;

    public TabViewState() => children = Children(() => Widget.Current);

    /// <summary>
    /// Covers all pages, not just the seen one, so switching doesn't change the size.
    /// </summary>
    public override WidgetSize Size => children.States.Aggregate(WidgetSize.Zero, static (size, child) => WidgetSize.Cover(size, child.Size));

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new TabsElement();
        scope.Follow(() =>
        {
            (element.Controller, element.Seconds, element.IsDraggable) = (Widget.Controller, Widget.Seconds, Widget.IsDraggable);
            element.GoTo(Widget.Controller.Index, Widget.Controller.Jumps);
        });
        Hold(scope, element, children);
        return element;
    }
}

sealed class TabsElement : Element
{
    public TabController? Controller;
    public float Seconds;
    public bool IsDraggable;

    /// <summary>
    /// The position counts in pages: 1.5 is halfway between the second and the third. A share of 1
    /// means at rest.
    /// </summary>
    float place, from, share = 1, lastX, speed;
    int goal;
    bool isDragged, hasBegun;

    internal override Extent Width => this.Around(base.Width, static child => child.Width);

    internal override Extent Height => this.Around(base.Height, static child => child.Height);

    protected override bool Clips => true;

    public void GoTo(int page, bool jump)
    {
        // The first call never slides. Without a duration it jumps too, which keeps OnFrame from
        // dividing by zero. Otherwise the motion starts from the current place, even in the middle
        // of another.
        var isThere = !hasBegun || jump || Seconds <= 0;
        (from, goal, share, hasBegun) = (place, page, isThere ? 1 : 0, true);
        if (isThere) place = page;
        Animate();
        Place();
    }

    /// <summary>
    /// Only mostly sideways drags: (30, 10) is taken, (10, 30) is left alone.
    /// </summary>
    protected internal override bool TakesDrag(Vector2 moved) => IsDraggable && children.Count > 1 && Math.Abs(moved.X) > Math.Abs(moved.Y);

    protected internal override void OnPointer(PointerPhase phase, Vector2 point)
    {
        if (phase == PointerPhase.Pressed) (isDragged, speed) = (true, 0);
        else if (isDragged && Bounds.Width > 0)
        {
            // Moving 100 to the left at a width of 400 gives 0.25 pages forward.
            var moved = (lastX - point.X) / Bounds.Width;
            speed = speed * 0.5f + moved * 0.5f;
            // Lets the ends give by a fifth of a page: three pages allow -0.2 to 2.2.
            place = Math.Clamp(place + moved, -0.2f, children.Count - 0.8f);
            Place();
        }

        lastX = point.X;
        if (phase < PointerPhase.Released || !isDragged) return;
        isDragged = false;
        // Looks ahead by the smoothed speed: at 0.3 with a speed of 0.05 it rounds 0.9 to page 1,
        // while at rest it falls back to 0.
        var page = Math.Clamp((int)MathF.Round(place + speed * 12), 0, children.Count - 1);
        // A new index comes back to GoTo through the state's follower. The same index would change
        // nothing, so the element slides back by itself.
        if (Controller is not null && Controller.Index != page) Controller.GoTo(page);
        else GoTo(page, false);
    }

    protected internal override bool OnFrame(float seconds)
    {
        if (isDragged || share >= 1) return false;
        share = Math.Min(share + seconds / Seconds, 1);
        place = from + (goal - from) * Curves.OutCubic(share);
        Place();
        return share < 1;
    }

    protected override void ArrangeContent(SKRect room)
    {
        base.ArrangeContent(room);
        // The offsets depend on the width, so a new arrangement needs them again.
        Place();
    }

    void Place()
    {
        for (var i = 0; i < children.Count; i++)
        {
            children[i].at = new Vector2((i - place) * Bounds.Width, 0);
            // Only the goal takes input, already while it is sliding in.
            children[i].IsInert = i != goal;
        }

        ChangeLook();
    }
}
