namespace Grellix.Engine;

/// <summary>Where a list stands: dragged, thrown, turned by the wheel, and never far beyond its ends.</summary>
public sealed class Scroller
{
    /// <summary>A press that has moved farther than this scrolls and presses nothing.</summary>
    public const float DragThreshold = 14;

    const float WheelStep = 150, Friction = 4, Return = 14;

    float speed, wheelGoal = float.NaN;

    /// <summary>How far the list is scrolled, in canvas units.</summary>
    public float Offset { get; private set; }

    /// <summary>The farthest offset: what the list is longer than its window.</summary>
    public float Range { get; private set; }

    public bool IsDragged { get; private set; }

    public bool IsMoving => IsDragged || speed != 0 || !float.IsNaN(wheelGoal) || Offset < 0 || Offset > Range;

    public void SetRange(float range)
    {
        Range = Math.Max(range, 0);
        if (!IsMoving || !IsDragged && speed == 0) Offset = Math.Clamp(Offset, 0, Range);
    }

    public void JumpTo(float offset)
    {
        Offset = Math.Clamp(offset, 0, Range);
        speed = 0;
        wheelGoal = float.NaN;
    }

    /// <summary>The finger moves the list; beyond its ends it follows ever less.</summary>
    public void Drag(float movement)
    {
        IsDragged = true;
        wheelGoal = float.NaN;
        var isBeyond = Offset < 0 && movement > 0 || Offset > Range && movement < 0;
        Offset -= isBeyond ? movement * 0.35f : movement;
        var seconds = Math.Max(Clock.UnscaledDeltaTime, 0.001f);
        speed = speed * 0.4f - movement / seconds * 0.6f;
    }

    public void Release() => IsDragged = false;

    /// <summary>Stops a list that is still rolling. Returns whether it was.</summary>
    public bool Catch()
    {
        var wasRolling = Math.Abs(speed) > 40;
        speed = 0;
        wheelGoal = float.NaN;
        return wasRolling;
    }

    public void Turn(float wheel)
    {
        speed = 0;
        wheelGoal = Math.Clamp((float.IsNaN(wheelGoal) ? Offset : wheelGoal) - wheel * WheelStep, 0, Range);
    }

    /// <summary>Once per frame. Returns whether the list has moved.</summary>
    public bool Update()
    {
        if (!IsMoving) return false;
        var seconds = Math.Min(Clock.UnscaledDeltaTime, 0.1f);
        if (IsDragged)
        {
            speed *= MathF.Exp(-seconds * 6); // a finger that rests throws nothing
            return true;
        }

        if (!float.IsNaN(wheelGoal))
        {
            Offset += (wheelGoal - Offset) * (1 - MathF.Exp(-seconds * 18));
            if (Math.Abs(wheelGoal - Offset) < 0.5f) JumpTo(wheelGoal);
            return true;
        }

        Offset += speed * seconds;
        speed *= MathF.Exp(-seconds * Friction);
        if (Math.Abs(speed) < 8) speed = 0;

        var end = Math.Clamp(Offset, 0, Range);
        if (end == Offset) return true;
        speed *= MathF.Exp(-seconds * 20);
        Offset = end + (Offset - end) * MathF.Exp(-seconds * Return);
        if (Math.Abs(Offset - end) < 0.5f) JumpTo(end);
        return true;
    }
}
