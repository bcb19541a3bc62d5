/*
 * Picks a pointer that no layer owns, follows it by its number and turns its phase into a finger
 * state. The call that reports its end also forgets it, so ask once per frame.
 */
using System.Numerics;

namespace Grellix.Engine;

public enum FingerState
{
    None,
    Down,
    Pressed,
    Up,
}

/// <summary>Follows one of several fingers that touch the world.</summary>
/// <param name="touchNum">Which: 0 for the first.</param>
public sealed class FingerInput(int touchNum)
{
    int? fingerId;

    public FingerState GetFingerState(out Vector3 position)
    {
        position = default;
        var count = 0;
        foreach (var pointer in Input.Pointers)
        {
            var isFollowed = pointer.Number == fingerId;
            // Only free fingers that are down are counted: touchNum 1 takes the second, and keeps
            // it when the first lifts.
            if (!isFollowed && (pointer.Owner is not null || !pointer.IsDown || count++ != touchNum)) continue;
            position = new Vector3(pointer.Position, 0);
            fingerId = pointer.IsDown ? pointer.Number : null;
            return pointer.Phase switch
            {
                PointerPhase.Pressed => FingerState.Down,
                PointerPhase.Released => FingerState.Up,
                PointerPhase.Cancelled => FingerState.None,
                _ => FingerState.Pressed,
            };
        }

        fingerId = null;
        return FingerState.None;
    }
}
