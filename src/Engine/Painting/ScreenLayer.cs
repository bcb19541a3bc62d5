using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>One layer of the interface: pages, message box, debug console … It paints in canvas units, y downwards.</summary>
public abstract class ScreenLayer
{
    /// <summary>Whether it would look different now than at its last painting.</summary>
    public abstract bool HasChanged { get; }

    /// <summary>Paints everything. Afterwards <see cref="HasChanged"/> is false until something changes again.</summary>
    public abstract void Paint(Painter painter);

    /// <summary>Whether a press or the wheel at this point belongs to this layer. If not, the layers below are asked, at last the world.</summary>
    public virtual bool Takes(Vector2 point) => false;

    /// <summary>Whether all keys go to this layer and to nobody else. The topmost one that wants them gets them.</summary>
    public virtual bool TakesKeys => false;

    /// <summary>Called each frame for each pointer whose press this layer took, until it is released or cancelled.</summary>
    public virtual void OnPointer(in Pointer pointer)
    {
    }

    public virtual void OnWheel(Vector2 point, float amount)
    {
    }

    /// <summary>A key went down or repeats itself.</summary>
    public virtual void OnKey(KeyCode key)
    {
    }

    public virtual void OnText(char letter)
    {
    }

    /// <summary>Where the element with this name or caption stands, for scripts that play the game.</summary>
    public virtual SKRect? Find(string text) => null;
}
