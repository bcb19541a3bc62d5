using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Paints the interface: panels, pictures and text, in canvas units.</summary>
public sealed partial class Painter
{
    /// <summary>For what this class has no operation for.</summary>
    public SKCanvas Canvas { get; internal set; } = null!;
}
