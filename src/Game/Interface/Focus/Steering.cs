namespace Grellix.Game;

/// <summary>What the player's hands say while nothing can be steered, because something is shown.</summary>
static class Steering
{
    static readonly KeyCode[] keys = [KeyCode.W, KeyCode.A, KeyCode.S, KeyCode.D, KeyCode.Up, KeyCode.Left, KeyCode.Down, KeyCode.Right];

    /// <summary>In this frame. A tap counts, too.</summary>
    public static bool Begins => IsKeyPressed || IsTapped;

    /// <summary>In this frame.</summary>
    public static bool IsTapped => Find(PointerPhase.Pressed);

    public static bool IsKeyPressed => Array.Exists(keys, static key => Input.IsPressed(key));

    public static bool IsKeyHeld => Array.Exists(keys, static key => Input.IsHeld(key));

    public static bool IsHeld => IsKeyHeld || IsTapped || IsDragged;

    /// <summary>In this frame.</summary>
    public static bool IsDragged => Find(PointerPhase.Moved);

    static bool Find(PointerPhase phase)
    {
        foreach (ref readonly var pointer in Input.Pointers)
            if (pointer.Phase == phase) return true;
        return false;
    }
}
