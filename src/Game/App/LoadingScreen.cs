using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>A meadow where the creature waits beside the bar and watches it fill. It is painted without content files: they aren't open yet.</summary>
sealed class LoadingScreen : PreloaderUI
{
    static readonly Color grass = Of("#8ed081"), darkGrass = Of("#7ec876"), lightGrass = Of("#9ed98c"), path = Of("#f0dcae");
    static readonly Color skin = Of("#6c5ce7"), lightSkin = Of("#8577f2"), darkSkin = Of("#5a4bd1"), tips = Of("#8f7bff"), spots = Of("#a99bff"), cheeks = Of("#ff9ecb");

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

        painter.Box(new SKRect(0, 0, size.X, size.Y), grass);
        foreach (var (x, y, radius, isLight) in patches) painter.Circle(new Vector2(x * size.X, y * size.Y), radius, isLight ? lightGrass : darkGrass);
        for (var i = 0; i <= 90; i++)
        {
            var share = i / 90f;
            painter.Circle(new Vector2(size.X * 0.5f + MathF.Sin(share * 5) * 190, size.Y * (0.42f + share * 0.65f)), 120 + share * 70, path);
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
        PaintCreature(painter, creature, barEnd);
    }

    static void PaintCreature(Painter painter, Vector2 at, Vector2 watched)
    {
        var time = (float)Clock.UnscaledTime;
        var breath = MathF.Sin(time * 2.4f);

        using (painter.Place(default, at + new Vector2(0, 128), 0, 1, 0.32f)) painter.Circle(at + new Vector2(0, 128), 190, Of("#264646").WithAlpha(0.25f));
        for (var i = 0; i < 6; i++)
        {
            var side = (i - 2.5f) / 2.5f;
            var sway = MathF.Sin(time * 1.7f + i * 1.3f) * 12;
            PaintTentacle(painter, at + new Vector2(side * 70, 50), at + new Vector2(side * 190, 60 + sway), at + new Vector2(side * 205 + sway, 150 - MathF.Abs(side) * 34), darkSkin, tips);
        }

        using var body = painter.Place(default, at + new Vector2(0, 110), 0, 1 + breath * 0.015f, 1 - breath * 0.025f);
        painter.Circle(at, 124, skin);
        painter.Circle(at + new Vector2(-4, -62), 92, lightSkin);
        painter.Circle(at + new Vector2(-38, -92), 24, spots);
        painter.Circle(at + new Vector2(34, -112), 17, spots);
        painter.Circle(at + new Vector2(2, -128), 12, spots);

        var look = Vector2.Normalize(watched - at) * 13;
        var blinks = time % 3.7f < 0.13f;
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            var eye = at + new Vector2(side * 47, 4);
            painter.Circle(at + new Vector2(side * 88, 48), 18, cheeks);
            using var lid = painter.Place(default, eye, 0, 1, blinks ? 0.12f : 1);
            painter.Circle(eye, 36, Color.White);
            painter.Circle(eye + look, 19, InterfaceColors.Ink);
            painter.Circle(eye + look + new Vector2(-6, -7), 6, Color.White);
        }

        painter.Arc(at + new Vector2(0, 46), 17, 0.3f, 0.7f, InterfaceColors.Ink, 8);
    }

    /// <summary>Tapers along a curve that leaves towards the second point.</summary>
    static void PaintTentacle(Painter painter, Vector2 from, Vector2 over, Vector2 to, Color color, Color tip)
    {
        const int steps = 22;
        for (var i = 0; i <= steps; i++)
        {
            var share = i / (float)steps;
            var point = Vector2.Lerp(Vector2.Lerp(from, over, share), Vector2.Lerp(over, to, share), share);
            painter.Circle(point, 31 - 20 * share, Color.Lerp(color, tip, share * share));
        }
    }

    static Color Of(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException(text);
}
