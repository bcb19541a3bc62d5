/*
 * Lets a child follow a downward drag and calls OnDismiss if it is let go beyond Distance.
 * DismissibleState hands widget and child to DismissibleElement, which keeps how far it has moved.
 * OnPointer sets this during the drag, and OnFrame shrinks it to 0 after one that fell short.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>Can be dragged down and away.</summary>
public sealed record DismissibleWidget(Widget Child, Action OnDismiss) : Widget
{
    /// <summary>Who drags it farther than this lets it go.</summary>
    public float Distance { get; set; } = 300;

    protected internal override WidgetState MakeState() => new DismissibleState();
}

sealed class DismissibleState : LayoutState<DismissibleWidget>
{
    readonly ChildHolder child;

    public DismissibleState() => child = Child(() => Widget.Child);

    public override WidgetSize Size => child.State.Size;

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new DismissibleElement();
        scope.Follow(() => element.Widget = Widget);
        element.Add(Hold(scope, () => child.State));
        return element;
    }
}

sealed class DismissibleElement : LayerElement
{
    float start, moved;
    bool isDragged;

    public DismissibleWidget? Widget;

    protected internal override bool TakesDrag(Vector2 movement) => movement.Y > Math.Abs(movement.X);

    protected internal override void OnPointer(PointerPhase phase, Vector2 place)
    {
        var y = ToParent(place).Y; // its own units move with it
        // Subtracting the way already moved lets the child be caught while it glides back, without
        // a jump: moved by 40 and pressed at 300, start is 260, and a pointer at 350 gives 90.
        if (phase == PointerPhase.Pressed) (start, isDragged) = (y - moved, true);
        if (isDragged) Move(Math.Max(y - start, 0));
        if (phase < PointerPhase.Released) return;

        isDragged = false;
        if (phase == PointerPhase.Released && moved > Widget!.Distance) Widget.OnDismiss();
        else Animate();
    }

    protected internal override bool OnFrame(float seconds)
    {
        if (isDragged) return false;
        // Shrinks at the same pace at any frame rate: 100 becomes about 79 in a sixtieth of a
        // second. Below half a unit it is set to 0, as the curve alone would go on and on.
        Move(moved < 0.5f ? 0 : moved * MathF.Exp(-seconds * 14));
        return moved > 0;
    }

    void Move(float to)
    {
        moved = to;
        at = new Vector2(0, to);
        ChangeLook();
    }
}
