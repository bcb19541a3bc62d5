/*
 * Paints the moving picture behind the loading bar and chooses which one a start gets. Next reads
 * a saved index, stores the following one and returns a painting method, which the caller then
 * runs with the current progress. The pictures keep no state between calls: movement comes from
 * the unscaled clock and from progress, so each call paints everything anew, from back to front.
 * Places are mostly shares of the screen, while radii and offsets are fixed numbers.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>What is painted behind the loading bar: another picture at each start, in this order.</summary>
static class LoadingPictures
{
    const string NEXT_BACKGROUND_INDEX_KEY = "GameDomain.LoadingScreen.NextBackgroundIndex";

    static readonly Color sky = Of("#a5dcf5"), highSky = Of("#7cc0ec"), cloud = Of("#ffffff").WithAlpha(0.85f), sun = Of("#fff3b8"), water = Of("#6fcbe4"), sand = Of("#f4e3b5");
    static readonly Color glass = Of("#dff9ff").WithAlpha(0.5f), brew = Of("#8ff5b0").WithAlpha(0.75f), lid = Of("#c98d62"), fire = Of("#ffb347"), ember = Of("#ff7b54");
    static readonly Color snow = Of("#eef7ff"), snowShade = Of("#d3e6f7"), snowBlue = Of("#bcd8f0"), fir = Of("#3f8f8a"), firLight = Of("#5fae9f"), trunk = Of("#8a5a44");

    // Patches on the ground: place as a share of the screen, radius, light or dark.
    static readonly (float X, float Y, float Radius, bool IsLight)[] patches =
    [
        (0.12f, 0.06f, 210, true), (0.78f, 0.1f, 260, false), (0.4f, 0.22f, 170, true), (0.95f, 0.33f, 230, true), (0.08f, 0.38f, 250, false),
        (0.62f, 0.46f, 150, false), (0.2f, 0.62f, 190, true), (0.9f, 0.68f, 240, false), (0.5f, 0.8f, 280, true), (0.05f, 0.9f, 240, false), (0.85f, 0.95f, 200, true),
    ];

    /// <summary>
    /// The saved index points into this array, so its order is the order across starts. An entry
    /// can be added without touching Next, which goes by the length.
    /// </summary>
    static readonly LoadingPicture[] all = [PaintFall, PaintMeadow, PaintSnow];

    /// <param name="painter">Paints.</param>
    /// <param name="size">Of the screen.</param>
    /// <param name="seat">The middle of a creature that sits on the bar.</param>
    /// <param name="progress">From 0 to 1.</param>
    /// <param name="watched">Where the bar ends now.</param>
    public delegate void LoadingPicture(Painter painter, Vector2 size, Vector2 seat, float progress, Vector2 watched);

    /// <summary>The one of this start.</summary>
    public static LoadingPicture Next()
    {
        var next = Preferences.Get(NEXT_BACKGROUND_INDEX_KEY, 0);
        // A saved index may lie outside the array, for example after a picture has been removed;
        // then the round begins again.
        if (next < 0 || next >= all.Length) next = 0;
        // Stored before anything is painted, so a start that is broken off still moves on. With
        // three pictures the index runs 0, 1, 2, 0.
        Preferences.Set(NEXT_BACKGROUND_INDEX_KEY, (next + 1) % all.Length);
        Preferences.Save();
        return all[next];
    }

    /// <summary>How it came: in a jar, out of the sky.</summary>
    static void PaintFall(Painter painter, Vector2 size, Vector2 seat, float progress, Vector2 watched)
    {
        var time = (float)Clock.UnscaledTime;
        painter.Box(new SKRect(0, 0, size.X, size.Y), highSky);
        painter.Circle(new Vector2(size.X * 0.5f, size.Y * 1.02f), size.Y * 0.78f, sky);
        painter.Circle(new Vector2(size.X * 0.14f, size.Y * 0.1f), 150, sun.WithAlpha(0.45f));
        painter.Circle(new Vector2(size.X * 0.14f, size.Y * 0.1f), 100, sun);
        // The remainder brings a cloud back: on a screen 1000 wide its middle drifts from -100 to
        // 1300 and then starts at -100 again.
        foreach (var (x, y, speed) in (ReadOnlySpan<(float, float, float)>)[(0.2f, 0.38f, 14), (0.86f, 0.16f, 9), (0.7f, 0.56f, 20)])
            Cloud(painter, new Vector2((x * size.X + time * speed) % (size.X + 400) - 100, y * size.Y));

        var sea = size.Y * 0.87f;
        painter.Box(new SKRect(0, sea, size.X, size.Y), water);
        // The middles lie below the edge of the sea and the circles are flattened. The sand
        // reaches 520 * 0.36, about 187, upwards from 150 below the edge, so it stands about 37
        // above the water.
        Mound(painter, new Vector2(size.X * 0.5f, sea + 150), 520, 0.36f, sand);
        Mound(painter, new Vector2(size.X * 0.5f, sea + 130), 460, 0.36f, PaintedFigures.Grass);
        Mound(painter, new Vector2(size.X * 0.4f, sea + 100), 190, 0.3f, PaintedFigures.LightGrass);

        // Progress moves the jar, not time: at 0 it is 260 right of the middle at 31% of the
        // height, at 1 it is 40 left of it at half the height. The next line only adds a tremble
        // of up to 5 each way.
        var jar = Vector2.Lerp(new Vector2(size.X * 0.5f + 260, size.Y * 0.31f), new Vector2(size.X * 0.5f - 40, size.Y * 0.5f), progress);
        jar += new Vector2(MathF.Sin(time * 7) * 5, MathF.Sin(time * 9) * 5);
        // Counts down so that the far end of the trail is painted first and the jar's end lies on
        // top. At i = 16 the share is 1, with radius 24 and no opacity; at i = 1 the radius is 114
        // and the opacity about 0.47.
        for (var i = 16; i > 0; i--)
        {
            var share = i / 16f;
            var flicker = MathF.Sin(time * 13 + i * 1.7f) * 10;
            painter.Circle(jar + new Vector2(340 * share + flicker * share, -430 * share + flicker * share), 120 * (1 - share * 0.8f), Color.Lerp(fire, ember, share).WithAlpha(0.5f * (1 - share)));
        }

        // Holds until the method ends, so brew, head, glass and lid all tilt together around the
        // jar. The angle swings between 19 and 29.
        using var turned = painter.Place(default, jar, 24 + MathF.Sin(time * 3) * 5);
        var inside = SKRect.Create(jar.X - 160, jar.Y - 170, 320, 370);
        // Brew and head come before the half transparent glass, so that they are seen through it;
        // frame, shine and lid go on top.
        painter.Box(SKRect.Create(inside.Left + 18, inside.MidY, 284, inside.Height / 2 - 16), brew, 60);
        using (painter.Place(default, jar + new Vector2(0, 40), 0, 0.86f, 0.86f)) PaintedFigures.Head(painter, jar + new Vector2(0, 50), watched, time, joy: 0.8f);
        painter.Box(inside, glass, 90);
        painter.Frame(inside, Color.White.WithAlpha(0.8f), 9, 90);
        painter.Line(new Vector2(inside.Left + 44, inside.Top + 90), new Vector2(inside.Left + 44, inside.Bottom - 130), Color.White.WithAlpha(0.8f), 16);
        painter.Box(SKRect.Create(jar.X - 130, inside.Top - 48, 260, 74), lid.Shaded(-0.2f), 24);
        painter.Box(SKRect.Create(jar.X - 130, inside.Top - 54, 260, 62), lid, 24);
    }

    static void PaintMeadow(Painter painter, Vector2 size, Vector2 seat, float progress, Vector2 watched)
    {
        PaintGround(painter, size, PaintedFigures.Grass, PaintedFigures.LightGrass, PaintedFigures.DarkGrass);
        // Ninety-one overlapping circles make a winding path. It swings up to 190 to each side,
        // widens from radius 120 to 190, and runs from 42% of the height to 107%, past the lower
        // edge.
        for (var i = 0; i <= 90; i++)
        {
            var share = i / 90f;
            painter.Circle(new Vector2(size.X * 0.5f + MathF.Sin(share * 5) * 190, size.Y * (0.42f + share * 0.65f)), 120 + share * 70, PaintedFigures.Path);
        }

        PaintedFigures.Creature(painter, seat, watched, (float)Clock.UnscaledTime);
    }

    static void PaintSnow(Painter painter, Vector2 size, Vector2 seat, float progress, Vector2 watched)
    {
        var time = (float)Clock.UnscaledTime;
        PaintGround(painter, size, snow, Color.White, snowShade);
        foreach (var (x, y, tall) in (ReadOnlySpan<(float, float, float)>)[(0.13f, 0.38f, 1.1f), (0.9f, 0.4f, 1.3f), (0.78f, 0.47f, 0.9f), (0.08f, 0.78f, 1.5f), (0.93f, 0.86f, 1.4f)])
            Fir(painter, new Vector2(x * size.X, y * size.Y), tall);
        PaintedFigures.Creature(painter, seat, watched, time);
        // The flakes come after the creature, so they fall in front of it. Nothing is stored for
        // them: place, speed and size follow from i and the time. Flake 3 falls at 70 + 111 % 90 =
        // 91 units a second and starts again at the top once it has passed the height.
        for (var i = 0; i < 70; i++)
        {
            // Steps of these lengths spread evenly.
            var place = new Vector2(i * 0.7549f % 1 * size.X + MathF.Sin(time * 0.8f + i) * 46, (i * 0.5698f % 1 * size.Y + time * (70 + i * 37 % 90)) % size.Y);
            // The radius is 5, 8, 11 or 14, in turn.
            painter.Circle(place, 5 + i % 4 * 3, i % 3 == 0 ? snowBlue : Color.White);
        }
    }

    static void PaintGround(Painter painter, Vector2 size, Color ground, Color light, Color dark)
    {
        painter.Box(new SKRect(0, 0, size.X, size.Y), ground);
        foreach (var (x, y, radius, isLight) in patches) painter.Circle(new Vector2(x * size.X, y * size.Y), radius, isLight ? light : dark);
    }

    static void Cloud(Painter painter, Vector2 at)
    {
        painter.Circle(at + new Vector2(-90, 20), 58, cloud);
        painter.Circle(at, 86, cloud);
        painter.Circle(at + new Vector2(96, 16), 64, cloud);
    }

    static void Mound(Painter painter, Vector2 at, float radius, float flat, Color color)
    {
        // Squeezes around the middle, so the mound keeps its place and width, and its height
        // becomes radius times flat on each side.
        using var squeezed = painter.Place(default, at, 0, 1, flat);
        painter.Circle(at, radius, color);
    }

    static void Fir(Painter painter, Vector2 foot, float tall)
    {
        // Scaled around the foot, so a taller tree grows upwards and stays where it stands.
        using var sized = painter.Place(default, foot, 0, tall, tall);
        Mound(painter, foot, 92, 0.3f, snowBlue);
        painter.Box(SKRect.Create(foot.X - 14, foot.Y - 60, 28, 62), trunk, 10);
        // From bottom to top, each tier overlapping the one before: the middles lie 84, 146 and
        // 208 above the foot, with radii 88, 66 and 44. The snow on each shrinks likewise, 58, 42
        // and 26.
        for (var i = 0; i < 3; i++)
        {
            var middle = foot - new Vector2(0, 84 + i * 62);
            Mound(painter, middle, 88 - i * 22, 0.72f, i % 2 == 0 ? fir : firLight);
            Mound(painter, middle - new Vector2(0, 26 - i * 4), 58 - i * 16, 0.5f, Color.White);
        }
    }

    /// <summary>
    /// The static fields above call this, so a colour that can't be parsed fails the type's
    /// initialization at first use instead of painting something wrong.
    /// </summary>
    static Color Of(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException(text);
}
