using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>A narrow advert at the lower edge of the window.</summary>
sealed class BannerStrip : ScreenLayer
{
    const float Height = 100;

    static readonly TextLook look = new() { Size = 40 };

    LifetimeController? shown;

    public override bool HasChanged => false;

    public int PixelHeight => shown is null ? 0 : (int)MathF.Ceiling(Height * ScreenLayers.Scale);

    public bool Show()
    {
        if (shown is not null) return true;
        shown = new LifetimeController();
        ScreenLayers.Add(this, ProgramPanels.LayerOrder - 2, shown.Lifetime);
        return true;
    }

    /// <summary>Whether there was one.</summary>
    public bool Hide()
    {
        if (shown is null) return false;
        shown.End();
        shown = null;
        return true;
    }

    public override bool Takes(Vector2 point) => point.Y > ScreenLayers.Size.Y - Height;

    public override void Paint(Painter painter)
    {
        var size = ScreenLayers.Size;
        var strip = new SKRect(0, size.Y - Height, size.X, size.Y);
        painter.Box(strip, PaintedFigures.DarkGrass);
        painter.Box(strip with { Bottom = strip.Top + 6 }, InterfaceColors.Ink);
        for (var i = 0; i < PaintedFigures.Units.Length; i++)
        {
            var x = size.X * (i + 0.5f) / PaintedFigures.Units.Length;
            using var small = painter.Place(default, new Vector2(x, strip.MidY + 16), 0, 0.5f, 0.5f);
            PaintedFigures.Unit(painter, new Vector2(x, strip.MidY + 16), PaintedFigures.Units[i], strip.MidY + 70);
        }

        painter.Text(Host.Product, strip, look);
    }
}
