using SkiaSharp;
using Svg.Skia;

namespace Grellix.Engine;

/// <summary>The SVG pictures of the interface, by key.</summary>
public static class Pictures
{
    [ThreadStatic] static Dictionary<string, VectorPicture?>? known;

    static Dictionary<string, VectorPicture?> Known => known ??= [];

    /// <summary>A picture that comes with the code, or one for a test.</summary>
    public static void Define(string key, string svg) => Known[key] = Read(key, svg);

    public static bool Has(string key) => Find(key) is not null;

    /// <summary>Files are read anew when they are next needed.</summary>
    public static void Forget() => Known.Clear();

    internal static VectorPicture? Find(string key)
    {
        if (Known.TryGetValue(key, out var picture)) return picture;
        if (Assets.Has(key)) picture = Read(key, File.ReadAllText(Assets.PathOf(key)));
        else Log.Warning($"There is no picture '{key}'");
        return Known[key] = picture;
    }

    static VectorPicture? Read(string key, string svg)
    {
        try
        {
            return new VectorPicture(svg);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The picture '{key}' can't be read");
            return null;
        }
    }
}

/// <summary>A picture with the sizes in which it has been painted, ready as pixels.</summary>
sealed class VectorPicture
{
    const int MostSizes = 8;

    readonly SKSvg svg = new(); // owns the picture
    readonly SKPicture picture;
    readonly List<SKImage> sizes = [];

    public VectorPicture(string text)
    {
        picture = svg.FromSvg(text) ?? throw new InvalidDataException("It shows nothing");
        Bounds = picture.CullRect;
    }

    public SKRect Bounds { get; }

    public SKImage InPixels(int width, int height)
    {
        for (var i = 0; i < sizes.Count; i++)
        {
            var known = sizes[i];
            if (known.Width != width || known.Height != height) continue;
            if (i > 0) (sizes[i], sizes[i - 1]) = (sizes[i - 1], known); // the most used ones come to the front
            return known;
        }

        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.Scale(width / Bounds.Width, height / Bounds.Height);
        surface.Canvas.Translate(-Bounds.Left, -Bounds.Top);
        surface.Canvas.DrawPicture(picture);
        var image = surface.Snapshot();
        if (sizes.Count == MostSizes)
        {
            sizes[^1].Dispose();
            sizes.RemoveAt(MostSizes - 1);
        }

        sizes.Add(image);
        return image;
    }
}
