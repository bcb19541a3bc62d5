using System.Numerics;

namespace Grellix.Engine;

/// <summary>One layer of the interface: pages, message box, debug console … It paints in canvas units, y downwards.</summary>
public abstract class ScreenLayer
{
    /// <summary>Whether it would look different now than at its last painting.</summary>
    public abstract bool HasChanged { get; }

    /// <summary>Paints everything. Afterwards <see cref="HasChanged"/> is false until something changes again.</summary>
    public abstract void Paint(Painter painter);

    /// <summary>Whether a press at this point belongs to this layer. If not, the layers below are asked, at last the world.</summary>
    public virtual bool Takes(Vector2 point) => false;
}
