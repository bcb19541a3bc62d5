using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>A colour along the edges that fades towards the middle.</summary>
public sealed class Vignette : Element
{
    const int Layers = 16;

    public Color color = Color.White;

    /// <summary>How far it is seen, in units.</summary>
    public float reach = 160;

    public override bool IsSolid => false;

    protected override void OnPaint(Painter painter, SKRect box)
    {
        box.Inflate(reach, reach); // its round outer corners lie outside
        for (var i = 1; i <= Layers; i++)
        {
            var width = reach * (1 + MathF.Pow((float)i / Layers, 1.5f));
            painter.Frame(box, color.WithAlpha(color.A / Layers), width, width + reach);
        }
    }
}
