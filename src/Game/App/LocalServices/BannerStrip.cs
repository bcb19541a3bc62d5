using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>A small sign at the lower edge of the window, on which Grellix naps. It fits between the button in the corner and the load.</summary>
sealed class BannerStrip : ScreenLayer
{
    const float Left = 148, Width = 184, Height = 100, Below = 20, Edge = 5;

    static readonly TextLook look = new() { Size = 36 };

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
        var sign = SKRect.Create(Left, ScreenLayers.Size.Y - Height, Width, Height - Below);
        painter.Box(sign, InterfaceColors.Ink, sign.Height / 2);
        sign.Inflate(-Edge, -Edge);
        painter.Box(sign, InterfaceColors.Panel, sign.Height / 2);
        painter.Picture("nap", SKRect.Create(sign.Left + 8, sign.Top + 1, 92, 68));
        painter.Text("Zzz", sign with { Left = sign.Left + 100 }, look);
    }
}
