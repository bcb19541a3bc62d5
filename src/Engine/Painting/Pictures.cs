/*
 * Turns a key into a picture and hands it out as pixels in the size a painter asks for. Find looks
 * in its cache, then in the assets, then among the defined SVG texts, and at last draws a token.
 * Each PictureFile holds one source and renders it by InPixels, which keeps a few sizes. The
 * lookup tables are per thread, so a picture defined on one thread is unknown to the others.
 */
using SkiaSharp;
using Svg.Skia;

namespace Grellix.Engine;

/// <summary>The pictures of the interface, by key: the content's, and those that come with the code.</summary>
public static class Pictures
{
    [ThreadStatic] static Dictionary<string, PictureFile>? defined;
    /// <summary>
    /// Null is kept too, for a picture that couldn't be read: it is neither tried nor logged again
    /// until the entry goes.
    /// </summary>
    [ThreadStatic] static Dictionary<string, PictureFile?>? known;
    [ThreadStatic] static int version;

    /// <summary>A picture without a file. The content's own of that key comes before it.</summary>
    public static void Define(string key, string svg)
    {
        (defined ??= [])[key] = PictureFile.FromSvg(svg);
        // Otherwise a token that Find has already kept for this key would hide the new picture.
        known?.Remove(key);
    }

    /// <summary>
    /// False for a key that Find would answer with a token.
    /// </summary>
    public static bool Has(string key) => Assets.Has(AssetKind.Pictures, key) || defined?.ContainsKey(key) == true;

    /// <summary>What isn't drawn yet is a coloured token, always the same for its key. It is named in the log, once.</summary>
    public static PictureFile? Find(string key)
    {
        // New assets may change any answer, so all are looked up afresh; the defined pictures
        // stay.
        if (version != Assets.Version) known?.Clear();
        version = Assets.Version;
        known ??= [];
        if (known.TryGetValue(key, out var picture)) return picture;

        try
        {
            if (Assets.Has(AssetKind.Pictures, key)) picture = Assets.Load<PictureFile>(key);
            else if (defined?.TryGetValue(key, out picture) != true)
            {
                Log.Warning($"There is no picture '{key}'");
                picture = PictureFile.FromSvg(StandInFor(key));
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The picture '{key}' can't be read");
        }

        return known[key] = picture;
    }

    static string StandInFor(string key)
    {
        // The remainder at each step keeps the sum from 0 to 359: "a" gives (7 * 31 + 97) % 360 =
        // 314. Unlike string hash codes, it is the same in each run.
        var hue = key.Aggregate(7, static (sum, letter) => (sum * 31 + letter) % 360);
        return $"""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
              <rect x="8" y="12" width="84" height="84" rx="30" fill="hsl({hue}, 45%, 38%)"/>
              <rect x="8" y="6" width="84" height="84" rx="30" fill="hsl({hue}, 45%, 45%)"/>
              <rect x="16" y="13" width="68" height="68" rx="23" fill="hsl({hue}, 70%, 68%)"/>
              <circle cx="38" cy="32" r="9" fill="hsl({hue}, 90%, 90%)"/>
            </svg>
            """;
    }
}

/// <summary>A picture, with the sizes in which it has been painted ready as pixels.</summary>
public sealed class PictureFile
{
    const int MostSizes = 8;

    readonly SKSvg? svg; // owns the drawing
    /// <summary>
    /// Either this or the photo is set, never both; InPixels chooses by it.
    /// </summary>
    readonly SKPicture? drawing;
    readonly SKImage? photo;
    readonly List<SKImage> sizes = [];

    PictureFile(SKSvg svg)
    {
        this.svg = svg;
        drawing = svg.Picture ?? throw new InvalidDataException("The picture shows nothing");
        Bounds = drawing.CullRect;
    }

    PictureFile(SKImage photo)
    {
        this.photo = photo;
        Bounds = SKRect.Create(photo.Width, photo.Height);
    }

    /// <summary>In the picture's own units.</summary>
    public SKRect Bounds { get; }

    public static PictureFile FromSvg(string text)
    {
        var svg = new SKSvg();
        svg.FromSvg(text);
        return new PictureFile(svg);
    }

    public static PictureFile Load(string path) => path.EndsWith(".svg", StringComparison.OrdinalIgnoreCase)
        ? FromSvg(File.ReadAllText(path))
        : new PictureFile(SKImage.FromEncodedData(path) ?? throw new InvalidDataException("The file is no picture"));

    /// <summary>
    /// Sizes must be at least 1. The image stays owned here and may be disposed when a later call
    /// needs another size, so callers paint it at once and don't dispose it.
    /// </summary>
    public SKImage InPixels(int width, int height)
    {
        for (var i = 0; i < sizes.Count; i++)
        {
            var known = sizes[i];
            if (known.Width != width || known.Height != height) continue;
            if (i > 0) (sizes[i], sizes[i - 1]) = (sizes[i - 1], known); // the most used ones come to the front
            return known;
        }

        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Scale(width / Bounds.Width, height / Bounds.Height);
        // Moves the bounds' corner to pixel 0, 0 before the scaling takes effect: bounds from 10
        // to 110 at width 50 land on 0 to 50.
        surface.Canvas.Translate(-Bounds.Left, -Bounds.Top);
        if (drawing is not null) surface.Canvas.DrawPicture(drawing);
        else surface.Canvas.DrawImage(photo, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        var image = surface.Snapshot();
        if (sizes.Count == MostSizes)
        {
            // A new size joins at the end, so it is the next to go unless a second request moves
            // it forward.
            sizes[^1].Dispose();
            sizes.RemoveAt(MostSizes - 1);
        }

        sizes.Add(image);
        return image;
    }
}

sealed class PictureReader() : AssetReader<PictureFile>(AssetKind.Pictures)
{
    public override PictureFile Read(string address, string path) => PictureFile.Load(path);
}
