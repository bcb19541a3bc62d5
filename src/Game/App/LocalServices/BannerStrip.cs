using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>A narrow strip at the lower edge of the window, on which Grellix naps.</summary>
sealed class BannerStrip : ScreenLayer
{
    const float Height = 100;

    static readonly TextLook look = new() { Size = 48 };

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

    /// <summary>Painted once. A press goes to what lies below, and wakes Grellix.</summary>
    public override void Paint(Painter painter)
    {
        var size = ScreenLayers.Size;
        var strip = new SKRect(0, size.Y - Height, size.X, size.Y);
        painter.Box(strip, InterfaceColors.Panel);
        painter.Box(strip with { Bottom = strip.Top + 6 }, InterfaceColors.Ink);
        painter.Picture("nap", SKRect.Create(strip.MidX - 260, strip.Top - 44, 190, 140));
        painter.Text("Zzz …", strip with { Left = strip.MidX - 40, Right = strip.MidX + 260 }, look);
    }
}
