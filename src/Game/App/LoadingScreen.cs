using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>A meadow where the creature waits beside the bar and watches it fill. It is painted without content files: they aren't open yet.</summary>
sealed class LoadingScreen : PreloaderUI
{
    static readonly TextLook title = new() { Size = 190 };

    // Patches of other greens: place as a share of the screen, radius, light or dark.
    static readonly (float X, float Y, float Radius, bool IsLight)[] patches =
    [
        (0.12f, 0.06f, 210, true), (0.78f, 0.1f, 260, false), (0.4f, 0.22f, 170, true), (0.95f, 0.33f, 230, true), (0.08f, 0.38f, 250, false),
        (0.62f, 0.46f, 150, false), (0.2f, 0.62f, 190, true), (0.9f, 0.68f, 240, false), (0.5f, 0.8f, 280, true), (0.05f, 0.9f, 240, false), (0.85f, 0.95f, 200, true),
    ];

    public override void Paint(Painter painter)
    {
        var size = ScreenLayers.Size;
        using var fading = painter.Group(new SKRect(0, 0, size.X, size.Y), Opacity);

        painter.Box(new SKRect(0, 0, size.X, size.Y), PaintedFigures.Grass);
        foreach (var (x, y, radius, isLight) in patches) painter.Circle(new Vector2(x * size.X, y * size.Y), radius, isLight ? PaintedFigures.LightGrass : PaintedFigures.DarkGrass);
        for (var i = 0; i <= 90; i++)
        {
            var share = i / 90f;
            painter.Circle(new Vector2(size.X * 0.5f + MathF.Sin(share * 5) * 190, size.Y * (0.42f + share * 0.65f)), 120 + share * 70, PaintedFigures.Path);
        }

        painter.Text(Host.Product, SKRect.Create(0, size.Y * 0.16f, size.X, 240), title);

        var bar = SKRect.Create(size.X / 2 - 150, size.Y * 0.62f, 590, 88);
        var barEnd = new Vector2(bar.Left + bar.Width * Progress, bar.MidY);
        painter.Panel(bar, PanelLook.Pill);
        bar.Inflate(-18, -18);
        bar.Bottom -= 6;
        painter.Bar(bar, Progress, InterfaceColors.Progress);

        var creature = new Vector2(size.X / 2 - 300, size.Y * 0.62f - 10);
        using var larger = painter.Place(default, creature + new Vector2(0, 130), 0, 1.12f, 1.12f);
        PaintedFigures.Creature(painter, creature, barEnd, (float)Clock.UnscaledTime);
    }
}
