using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>The picture that stands for the game in the lists of the system.</summary>
public static class GameIcon
{
    public static SKBitmap Paint(int size) => Painter.MakePicture(size, size, painter =>
    {
        using var place = painter.Place(default, default, 0, size / 330f, size / 330f);
        PaintedFigures.Creature(painter, new Vector2(165, 178), new Vector2(230, 240), time: 1, joy: 1);
    });
}

/// <summary>The game's figures as flat pictures, for panels and screens that can't wait for content files.</summary>
static class PaintedFigures
{
    public static readonly Color Grass = Of("#8ed081"), DarkGrass = Of("#7ec876"), LightGrass = Of("#9ed98c"), Path = Of("#f0dcae"), Leaves = Of("#4fb286"), Trunk = Of("#8a5a44");

    /// <summary>The colours of units.</summary>
    public static readonly Color[] Units = [Of("#ffb347"), Of("#ff8fab"), Of("#74e291"), Of("#7df9ff")];

    static readonly Color skin = Of("#6c5ce7"), lightSkin = Of("#8577f2"), darkSkin = Of("#5a4bd1"), tips = Of("#8f7bff"), spots = Of("#a99bff"), cheeks = Of("#ff9ecb");
    static readonly Color shade = Of("#264646").WithAlpha(0.25f);

    /// <param name="painter">Paints.</param>
    /// <param name="at">The middle of the body. It is about 250 units wide and stands 130 below.</param>
    /// <param name="watched">Where the eyes look.</param>
    /// <param name="time">Moves it, in seconds.</param>
    /// <param name="reach">Where its foremost tentacle is, if it reaches for something.</param>
    /// <param name="jump">How high it is above the ground.</param>
    /// <param name="joy">From 0 to 1: opens the mouth.</param>
    public static void Creature(Painter painter, Vector2 at, Vector2 watched, float time, Vector2? reach = null, float jump = 0, float joy = 0)
    {
        Shadow(painter, at + new Vector2(0, 128), 190 - jump * 0.4f);
        at.Y -= jump;
        var breath = MathF.Sin(time * 2.4f);
        for (var i = 0; i < 6; i++)
        {
            var side = (i - 2.5f) / 2.5f;
            var sway = MathF.Sin(time * 1.7f + i * 1.3f) * 12;
            Tentacle(painter, at + new Vector2(side * 70, 50), at + new Vector2(side * 190, 60 + sway), at + new Vector2(side * 205 + sway, 150 - MathF.Abs(side) * 34 + jump * 0.3f));
        }

        if (reach is { } end)
        {
            var from = at + new Vector2(end.X > at.X ? 80 : -80, 30);
            Tentacle(painter, from, Vector2.Lerp(from, end, 0.5f) + new Vector2(end.X > at.X ? 40 : -40, -110), end);
        }

        using var body = painter.Place(default, at + new Vector2(0, 110), 0, 1 + breath * 0.015f, 1 - breath * 0.025f);
        Head(painter, at, watched, time, joy);
    }

    /// <summary>A small round unit with an antenna.</summary>
    /// <param name="painter">Paints.</param>
    /// <param name="at">Its middle. It is about 110 units wide.</param>
    /// <param name="color">One of <see cref="Units"/>.</param>
    /// <param name="ground">Where its shadow lies, or nothing while it is carried.</param>
    /// <param name="turn">In degrees.</param>
    /// <param name="fear">From 0 to 1: widens the eyes.</param>
    public static void Unit(Painter painter, Vector2 at, Color color, float? ground, float turn = 0, float fear = 0)
    {
        if (ground is { } y) Shadow(painter, at with { Y = y }, 62 - Math.Min((y - at.Y) * 0.1f, 30));
        using var turned = painter.Place(default, at, turn);
        painter.Line(at - new Vector2(0, 40), at - new Vector2(-8, 84), color.Shaded(-0.25f), 8);
        painter.Circle(at - new Vector2(-8, 88), 12, color.Shaded(0.4f));
        painter.Circle(at, 54, color.Shaded(-0.15f));
        painter.Circle(at - new Vector2(3, 6), 47, color);
        painter.Circle(at - new Vector2(18, 26), 13, color.Shaded(0.45f));
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            var eye = at + new Vector2(side * 19, -2);
            painter.Circle(eye, 15 + fear * 4, Color.White);
            painter.Circle(eye, 8 - fear * 2, InterfaceColors.Ink);
        }

        painter.Circle(at + new Vector2(0, 24), 5 + fear * 4, InterfaceColors.Ink);
    }

    /// <summary>The creature without its tentacles.</summary>
    public static void Head(Painter painter, Vector2 at, Vector2 watched, float time, float joy)
    {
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

        if (joy <= 0)
        {
            painter.Arc(at + new Vector2(0, 46), 17, 0.3f, 0.7f, InterfaceColors.Ink, 8);
            return;
        }

        using var mouth = painter.Place(default, at + new Vector2(0, 58), 0, 1, 0.4f + joy * 0.6f);
        painter.Circle(at + new Vector2(0, 58), 26, InterfaceColors.Ink);
        painter.Circle(at + new Vector2(0, 70), 13, cheeks);
    }

    /// <summary>Tapers along a curve that leaves towards the second point.</summary>
    static void Tentacle(Painter painter, Vector2 from, Vector2 over, Vector2 to)
    {
        const int steps = 22;
        for (var i = 0; i <= steps; i++)
        {
            var share = i / (float)steps;
            var point = Vector2.Lerp(Vector2.Lerp(from, over, share), Vector2.Lerp(over, to, share), share);
            painter.Circle(point, 31 - 20 * share, Color.Lerp(darkSkin, tips, share * share));
        }
    }

    static void Shadow(Painter painter, Vector2 at, float radius)
    {
        using var flat = painter.Place(default, at, 0, 1, 0.32f);
        painter.Circle(at, radius, shade);
    }

    static Color Of(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException(text);
}
