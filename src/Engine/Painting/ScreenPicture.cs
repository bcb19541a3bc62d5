using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Keeps a picture of the interface up to date. Only the parts that would look different are painted again.</summary>
public sealed class ScreenPicture(SKCanvas canvas, int width, int height) : IDisposable
{
    /// <summary>In pixels. Parts are made of such squares.</summary>
    public const int Tile = 32;

    const int MostParts = 12;

    readonly List<SKRectI> parts = [];
    PaintNotes shown = new(width, height, Tile), next = new(width, height, Tile);

    /// <summary>Paints what has changed, and returns where that was.</summary>
    public IReadOnlyList<SKRectI> Update()
    {
        next.Clear();
        ScreenLayers.Paint(next.Canvas, next);
        parts.Clear();
        next.FindDifferences(shown, parts);
        while (parts.Count > MostParts) JoinNearest();
        foreach (var part in parts)
        {
            canvas.Save();
            canvas.ClipRect(part);
            canvas.Clear(SKColors.Transparent);
            ScreenLayers.Paint(canvas);
            canvas.Restore();
        }

        (shown, next) = (next, shown);
        return parts;
    }

    public void Dispose()
    {
        shown.Dispose();
        next.Dispose();
    }

    /// <summary>Each part costs a look at the whole interface, so there can't be too many.</summary>
    void JoinNearest()
    {
        var (least, one, other) = (long.MaxValue, 0, 0);
        for (var i = 0; i < parts.Count; i++)
        {
            for (var j = i + 1; j < parts.Count; j++)
            {
                var added = AreaOf(SKRectI.Union(parts[i], parts[j])) - AreaOf(parts[i]) - AreaOf(parts[j]);
                if (added < least) (least, one, other) = (added, i, j);
            }
        }

        parts[one] = SKRectI.Union(parts[one], parts[other]);
        parts.RemoveAt(other);
    }

    static long AreaOf(SKRectI part) => (long)part.Width * part.Height;
}
