using SkiaSharp;

namespace Grellix.Engine;

/// <summary>
/// What is painted where, as a number for each tile of the picture. The number is another one as soon as anything in the
/// tile would look different, so nobody has to say what has changed.
/// </summary>
sealed class PaintNotes(int width, int height, int tile) : IDisposable
{
    readonly int columns = (width + tile - 1) / tile, rows = (height + tile - 1) / tile;
    readonly ulong[] tiles = new ulong[(width + tile - 1) / tile * ((height + tile - 1) / tile)];

    SKMatrix matrix;
    SKRectI clip;
    ulong where;
    bool knowsWhere;

    /// <summary>Knows places and clips, and paints nothing.</summary>
    public SKCanvas Canvas { get; } = new SKNoDrawCanvas(width, height);

    public static ulong Mix(ulong seed, uint kind, uint id, Color color, float a, float b, float c)
    {
        seed = Mix(seed, (ulong)kind << 32 | id);
        seed = Mix(seed, Join(color.R, color.G));
        seed = Mix(seed, Join(color.B, color.A));
        return Mix(Mix(seed, Join(a, b)), Join(c, 0));
    }

    public void Clear() => Array.Clear(tiles);

    /// <summary>The canvas has been moved or clipped, or put back.</summary>
    public void Moved() => knowsWhere = false;

    /// <summary>Something is painted in this box.</summary>
    public void Add(SKRect box, ulong what)
    {
        FindWhere();
        var area = matrix is { SkewX: 0, SkewY: 0 }
            ? new SKRect(box.Left * matrix.ScaleX + matrix.TransX, box.Top * matrix.ScaleY + matrix.TransY, box.Right * matrix.ScaleX + matrix.TransX, box.Bottom * matrix.ScaleY + matrix.TransY).Standardized
            : matrix.MapRect(box);
        area.Inflate(1, 1); // smooth edges
        var part = SKRectI.Intersect(SKRectI.Ceiling(area, true), clip);
        if (part.Width <= 0 || part.Height <= 0) return;

        what = Mix(what, Place(box));
        var (first, last) = (part.Left / tile, (part.Right - 1) / tile);
        for (var row = part.Top / tile; row <= (part.Bottom - 1) / tile; row++)
            foreach (ref var one in tiles.AsSpan(row * columns + first, last - first + 1))
                one = Mix(one, what);
    }

    /// <summary>Gathers the parts of the picture in which other notes say something else, in pixels.</summary>
    public void FindDifferences(PaintNotes other, List<SKRectI> parts)
    {
        for (var row = 0; row < rows; row++)
        {
            for (var column = 0; column < columns; column++)
            {
                var start = column;
                while (column < columns && tiles[row * columns + column] != other.tiles[row * columns + column]) column++;
                if (column == start) continue;

                var part = new SKRectI(start * tile, row * tile, Math.Min(column * tile, width), Math.Min((row + 1) * tile, height));
                var above = parts.Count - 1;
                while (above >= 0 && (parts[above].Bottom < part.Top || parts[above].Right <= part.Left || parts[above].Left >= part.Right)) above--;
                if (above < 0) parts.Add(part);
                else parts[above] = SKRectI.Union(parts[above], part);
            }
        }
    }

    /// <summary>A number for a box and its place in the picture.</summary>
    public ulong Place(SKRect box)
    {
        FindWhere();
        return Mix(Mix(where, Join(box.Left, box.Top)), Join(box.Right, box.Bottom));
    }

    public void Dispose() => Canvas.Dispose();

    void FindWhere()
    {
        if (knowsWhere) return;
        knowsWhere = true;
        matrix = Canvas.TotalMatrix;
        clip = Canvas.DeviceClipBounds;
        where = Mix(Mix(Join(matrix.ScaleX, matrix.SkewX), Join(matrix.TransX, matrix.TransY)), Join(matrix.SkewY, matrix.ScaleY));
    }

    static ulong Join(float one, float other) => (ulong)BitConverter.SingleToUInt32Bits(one) << 32 | BitConverter.SingleToUInt32Bits(other);

    static ulong Mix(ulong seed, ulong value)
    {
        seed = (seed ^ value) * 0x9E3779B97F4A7C15;
        return seed ^ seed >> 29;
    }
}
