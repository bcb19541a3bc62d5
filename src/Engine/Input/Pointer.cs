using System.Numerics;

namespace Grellix.Engine;

public enum PointerPhase
{
    Pressed,
    Moved,
    Held,
    Released,
    Cancelled,
}

/// <summary>A finger on the screen in this frame, or the mouse with its button down (number 0). Places are in canvas units.</summary>
/// <param name="Number">The same from press to release.</param>
/// <param name="Position">Where it is, y downwards.</param>
/// <param name="Movement">How far it has come since the last frame.</param>
/// <param name="Phase">What it did in this frame.</param>
/// <param name="Owner">The layer that took the press. None: it belongs to the world.</param>
public readonly record struct Pointer(int Number, Vector2 Position, Vector2 Movement, PointerPhase Phase, ScreenLayer? Owner)
{
    public bool IsDown => Phase < PointerPhase.Released;
}
