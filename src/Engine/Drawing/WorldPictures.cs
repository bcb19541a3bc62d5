using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>A piece of the sheet: its corners from 0 to 1, y downwards.</summary>
public readonly record struct SheetPiece(Vector2 Min, Vector2 Max, Vector2 Pixels, int Generation)
{
    public Vector2 At(float x, float y) => Min + (Max - Min) * new Vector2(x, y);

    /// <summary>Adds it as a rectangle in the x-y plane of an object, seen from where z is negative.</summary>
    public void AddTo(Mesh mesh, in Matrix4x4 matrix, Vector2 size, Color color)
    {
        var origin = matrix.Translation;
        var across = new Vector3(matrix.M11, matrix.M12, matrix.M13) * size.X / 2;
        var up = new Vector3(matrix.M21, matrix.M22, matrix.M23) * size.Y / 2;
        AddTo(mesh, origin, across, up, color.Packed);
    }

    /// <param name="mesh">Takes it.</param>
    /// <param name="middle">Where it is.</param>
    /// <param name="across">From the middle to its right edge.</param>
    /// <param name="up">From the middle to its upper edge.</param>
    /// <param name="color">Its tint.</param>
    public void AddTo(Mesh mesh, Vector3 middle, Vector3 across, Vector3 up, uint color)
    {
        var first = mesh.Add(middle - across - up, Vector3.UnitY, color, At(0, 1));
        mesh.Add(middle - across + up, Vector3.UnitY, color, At(0, 0));
        mesh.Add(middle + across + up, Vector3.UnitY, color, At(1, 0));
        mesh.Add(middle + across - up, Vector3.UnitY, color, At(1, 1));
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}

/// <summary>
/// Small pictures and texts in the world, painted on one sheet so that all are drawn in one call. When the sheet is full
/// it begins anew: whoever holds a piece of an older generation asks again.
/// </summary>
public static class WorldPictures
{
    public const int Size = 2048;

    const int PictureSize = 160;

    [ThreadStatic] static State? state;

    static State Current => state ??= new State();

    /// <summary>Rises with each painting.</summary>
    public static int Version => Current.Version;

    public static int Generation => Current.Generation;

    public static SKBitmap Sheet => Current.Bitmap;

    /// <summary>Rows of the sheet that changed since the last call.</summary>
    public static (int First, int End) TakeChangedRows()
    {
        var rows = Current.Changed;
        Current.Changed = (Size, 0);
        return rows;
    }

    /// <summary>A place on the sheet for plain colours.</summary>
    public static Vector2 White => new(2f / Size);

    /// <summary>A white dot with a soft edge.</summary>
    public static SheetPiece Dot => Piece("(dot)", new Vector2(64, 64), static (canvas, _) =>
    {
        using var paint = new SKPaint { IsAntialias = true };
        paint.Shader = SKShader.CreateRadialGradient(new SKPoint(32, 32), 31, [SKColors.White, SKColors.White, SKColors.White.WithAlpha(0)], [0, 0.45f, 1], SKShaderTileMode.Clamp);
        canvas.DrawCircle(32, 32, 32, paint);
    });

    /// <summary>A white arrowhead that points upwards, so slim that one sees from any side where to. Its dark edge shows it on snow, too.</summary>
    public static SheetPiece Arrow => Piece("(arrow)", new Vector2(64, 64), static (canvas, _) =>
    {
        using var lines = new SKPathBuilder();
        lines.MoveTo(32, 10);
        lines.LineTo(50, 50);
        lines.LineTo(32, 41);
        lines.LineTo(14, 50);
        lines.Close();
        using var path = lines.Detach();
        foreach (var (color, edge) in new[] { (new SKColor(0x1d, 0x24, 0x40, 0x90), 13), (SKColors.White, 5) })
        {
            using var paint = new SKPaint { IsAntialias = true, Color = color, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = edge, StrokeJoin = SKStrokeJoin.Round };
            canvas.DrawPath(path, paint);
        }
    });

    /// <summary>A picture of the content.</summary>
    public static SheetPiece Of(string picture) => Piece(picture, new Vector2(PictureSize), static (canvas, key) =>
        new Painter(canvas).Picture(key, SKRect.Create(PictureSize, PictureSize)));

    /// <summary>The piece of this name; painted on the sheet unless it is there.</summary>
    /// <param name="key">Equal keys share a piece.</param>
    /// <param name="pixels">Its size.</param>
    /// <param name="paint">Paints it, with the origin at the upper left.</param>
    public static SheetPiece Piece<TKey>(TKey key, Vector2 pixels, Action<SKCanvas, TKey> paint) where TKey : notnull =>
        Current.Pieces.TryGetValue(key, out var piece) ? piece : Current.Add(key, pixels, paint);

    sealed class State
    {
        public readonly Dictionary<object, SheetPiece> Pieces = [];
        public readonly SKBitmap Bitmap = new(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Premul));
        public int Version, Generation;
        public (int First, int End) Changed;
        int x, y, rowHeight;

        public State() => Begin();

        public SheetPiece Add<TKey>(TKey key, Vector2 pixels, Action<SKCanvas, TKey> paint) where TKey : notnull
        {
            // One pixel stays free on each side, or neighbours would shine through.
            var (width, height) = (Math.Min((int)MathF.Ceiling(pixels.X) + 2, Size), Math.Min((int)MathF.Ceiling(pixels.Y) + 2, Size - 8));
            if (x + width > Size) (x, y, rowHeight) = (0, y + rowHeight, 0);
            if (y + height > Size)
            {
                Bitmap.Erase(SKColors.Transparent);
                Begin();
            }

            using (var canvas = new SKCanvas(Bitmap))
            {
                canvas.ClipRect(SKRect.Create(x + 1, y + 1, width - 2, height - 2));
                canvas.Translate(x + 1, y + 1);
                paint(canvas, key);
            }

            var min = new Vector2(x + 1, y + 1);
            var piece = new SheetPiece(min / Size, (min + pixels) / Size, pixels, Generation);
            Pieces[key] = piece;
            Changed = (Math.Min(Changed.First, y), Math.Max(Changed.End, y + height));
            x += width;
            rowHeight = Math.Max(rowHeight, height);
            Version++;
            return piece;
        }

        void Begin()
        {
            Generation++;
            Pieces.Clear();
            Bitmap.Erase(SKColors.White, new SKRectI(0, 0, 4, 4));
            Changed = (0, 4); // further rows aren't seen before something is painted there
            (x, y, rowHeight) = (4, 0, 4);
        }
    }
}
