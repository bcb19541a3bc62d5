using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>From where a picture fills up.</summary>
public enum PictureFill
{
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,

    /// <summary>Clockwise, from the top.</summary>
    Around,
}

/// <summary>Paints the interface: panels, pictures and text, in canvas units. What it needs is made once and kept.</summary>
public sealed class Painter
{
    const int MostTexts = 400;
    const float SoftMargin = 10;

    static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    readonly SKPaint fill = new() { IsAntialias = true };
    readonly SKPaint line = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round };
    readonly SKPaint blurred = new() { IsAntialias = true };
    readonly SKPaint picture = new() { IsAntialias = true };
    readonly SKPaint layer = new();
    readonly SKPaint softened = new() { BlendMode = SKBlendMode.DstOut };
    readonly SKRoundRect roundRect = new();
    readonly Dictionary<float, SKMaskFilter> blurs = [];
    SKMaskFilter? blurredBy;
    readonly Dictionary<Color, SKColorFilter> tints = [];
    readonly SKColorFilter gray = SKColorFilter.CreateColorMatrix(
    [
        0.35f, 0.35f, 0.12f, 0, 0.02f,
        0.32f, 0.38f, 0.12f, 0, 0.02f,
        0.32f, 0.36f, 0.2f, 0, 0.04f,
        0, 0, 0, 1, 0,
    ]);
    readonly Dictionary<(string Text, TextLook Look, Vector2 Room), TextBlock> texts = [];
    readonly List<(string Text, TextLook Look, Vector2 Room)> oldTexts = [];
    SKCanvas canvas;
    PaintNotes? notes;
    ulong around;

    internal Painter(SKCanvas? canvas = null) => this.canvas = canvas!;

    /// <summary>A picture of its own, apart from the window.</summary>
    public static SKBitmap MakePicture(int width, int height, Action<Painter> paint)
    {
        var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        paint(new Painter(canvas));
        return picture;
    }

    /// <summary>Paints there from now on. With notes, what would be painted is only written down.</summary>
    internal void Begin(SKCanvas to, PaintNotes? into = null)
    {
        (canvas, notes, around) = (to, into, 0);
        notes?.Moved();
    }

    public void Box(SKRect box, Color color, float corner = 0)
    {
        corner = Corner(box, corner);
        if (IsNoted(Kind.Box, box, color, corner)) return;
        fill.ColorF = color.ToSkia();
        canvas.DrawRoundRect(box, corner, corner, fill);
    }

    /// <summary>A line inside the edge of a box.</summary>
    public void Frame(SKRect box, Color color, float width, float corner = 0)
    {
        if (IsNoted(Kind.Frame, box, color, corner, width)) return;
        SetLine(color, width);
        box.Inflate(-width / 2, -width / 2);
        corner = Corner(box, corner - width / 2);
        canvas.DrawRoundRect(box, corner, corner, line);
    }

    public void Circle(Vector2 center, float radius, Color color)
    {
        if (IsNoted(Kind.Circle, SquareAround(center, radius), color)) return;
        fill.ColorF = color.ToSkia();
        canvas.DrawCircle(center.X, center.Y, radius, fill);
    }

    public void Line(Vector2 from, Vector2 to, Color color, float width)
    {
        var box = new SKRect(Math.Min(from.X, to.X), Math.Min(from.Y, to.Y), Math.Max(from.X, to.X), Math.Max(from.Y, to.Y));
        box.Inflate(width / 2, width / 2);
        if (IsNoted(Kind.Line, box, color, width, from.X < to.X == from.Y < to.Y ? 1 : 0)) return;
        SetLine(color, width);
        canvas.DrawLine(from.X, from.Y, to.X, to.Y, line);
    }

    /// <summary>A part of a circle's line, from a share of the whole turn to another, clockwise from the top.</summary>
    public void Arc(Vector2 center, float radius, float from, float to, Color color, float width)
    {
        if (to <= from || IsNoted(Kind.Arc, SquareAround(center, radius + width / 2), color, width, from, to)) return;
        SetLine(color, width);
        var box = SquareAround(center, radius);
        if (to - from >= 1) canvas.DrawOval(box, line);
        else canvas.DrawArc(box, from * 360 - 90, (to - from) * 360, false, line);
    }

    /// <summary>A soft shadow of a box.</summary>
    public void Shadow(SKRect box, Color color, float blur, float corner = 0)
    {
        corner = Corner(box, corner);
        if (notes is not null)
        {
            box.Inflate(blur * 3, blur * 3);
            IsNoted(Kind.Shadow, box, color, blur, corner);
            return;
        }

        if (!blurs.TryGetValue(blur, out var filter)) blurs[blur] = filter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Math.Max(blur, 0.1f));
        if (blurredBy != filter) blurred.MaskFilter = blurredBy = filter;
        blurred.ColorF = color.ToSkia();
        canvas.DrawRoundRect(box, corner, corner, blurred);
    }

    /// <summary>A panel or button. Returns the room inside its edge.</summary>
    /// <param name="box">Its place, edge included.</param>
    /// <param name="look">How it looks.</param>
    /// <param name="sunk">How far it is pressed, 0 to 1.</param>
    public SKRect Panel(SKRect box, PanelLook look, float sunk = 0)
    {
        if (look.Shadow.A > 0)
        {
            var shadow = box;
            shadow.Offset(0, look.ShadowDrop);
            Shadow(shadow, look.Shadow, look.ShadowBlur, look.Corner);
        }

        box.Top += look.Lip * sunk;
        var inside = new SKRect(box.Left + look.EdgeWidth, box.Top + look.EdgeWidth, box.Right - look.EdgeWidth, box.Bottom - look.EdgeWidth - look.Lip * (1 - sunk));
        var corner = Corner(box, look.Corner);
        if (look.EdgeWidth > 0 || look.Lip > 0) Box(box, look.Edge, corner);

        corner = Math.Max(corner - look.EdgeWidth, 0);
        if (look.Rim > 0)
        {
            Box(inside, look.Fill.Shaded(look.Rim), corner);
            Box(new SKRect(inside.Left, inside.Top + 4, inside.Right, inside.Bottom), look.Fill, corner);
        }
        else Box(inside, look.Fill, corner);

        return inside;
    }

    /// <summary>A bar that fills from the left.</summary>
    public void Bar(SKRect box, float share, Color color, PanelLook? groove = null)
    {
        groove ??= PanelLook.Groove;
        var inside = Panel(box, groove);
        inside.Inflate(-4, -4);
        share = Math.Clamp(share, 0, 1);
        if (share <= 0) return;

        // A short piece keeps its round ends: it slides in from the left.
        using var clip = Clip(inside, 1000);
        var right = inside.Left + inside.Width * share;
        var piece = new SKRect(Math.Min(inside.Left, right - inside.Height), inside.Top, right, inside.Bottom);
        Box(piece, color.Shaded(-0.14f), 1000);
        piece.Bottom -= inside.Height * 0.16f;
        Box(piece, color, 1000);
        piece = new SKRect(piece.Left + inside.Height * 0.35f, piece.Top + inside.Height * 0.14f, piece.Right - inside.Height * 0.35f, piece.Top + inside.Height * 0.34f);
        if (piece.Width > 0) Box(piece, color.Shaded(0.35f), 1000);
    }

    /// <summary>A picture as large as the box allows.</summary>
    public void Picture(string key, SKRect box, Color? tint = null, float share = 1, PictureFill from = PictureFill.FromBottom)
    {
        if (share <= 0 || Pictures.Find(key) is not { } found || box.Width <= 0 || box.Height <= 0) return;

        var scale = Math.Min(box.Width / found.Bounds.Width, box.Height / found.Bounds.Height);
        var (width, height) = (found.Bounds.Width * scale, found.Bounds.Height * scale);
        var place = SKRect.Create(box.MidX - width / 2, box.MidY - height / 2, width, height);
        var image = found.InPixels((int)Math.Ceiling(width * ScreenLayers.Scale), (int)Math.Ceiling(height * ScreenLayers.Scale));

        if (IsNoted(Kind.Picture, place, tint ?? Color.White, share, (int)from, id: image.UniqueId)) return;
        if (tint is { } color && color != Color.White)
        {
            if (!tints.TryGetValue(color, out var filter))
            {
                if (tints.Count > 200) tints.Clear(); // a colour that moves
                tints[color] = filter = SKColorFilter.CreateBlendMode(ToBytes(color.WithAlpha(1)), SKBlendMode.Modulate);
            }

            picture.ColorFilter = filter;
            picture.ColorF = new SKColorF(0, 0, 0, color.A);
        }
        else
        {
            picture.ColorFilter = null;
            picture.ColorF = new SKColorF(0, 0, 0, 1);
        }

        using var part = share < 1 ? ClipShare(place, share, from) : default;
        canvas.DrawImage(image, place, smooth, picture);
    }

    /// <summary>An image that fills the box.</summary>
    public void Image(SKImage image, SKRect box)
    {
        if (!IsNoted(Kind.Picture, box, Color.White, id: image.UniqueId)) canvas.DrawImage(image, box, smooth);
    }

    /// <summary>A text in the middle of a box, aligned as its look says. For texts that change each frame keep a <see cref="TextBlock"/>.</summary>
    public void Text(string text, SKRect box, TextLook look) => Text(BlockOf(text, look, new Vector2(box.Width, box.Height)), box);

    public void Text(TextBlock text, SKRect box)
    {
        text.Fit(new Vector2(box.Width, box.Height));
        text.Paint(this, box.Left, box.MidY - text.Size.Y / 2);
    }

    /// <summary>The kept layout of a text in a room of this size.</summary>
    public TextBlock BlockOf(string text, TextLook look, Vector2 room)
    {
        var key = (text, look, room);
        if (texts.TryGetValue(key, out var block)) return block;
        if (texts.Count >= MostTexts) ForgetTexts();

        block = new TextBlock(look);
        block.Set(text);
        block.Fit(room);
        return texts[key] = block;
    }

    /// <summary>What is painted until the scope ends shows only inside the box.</summary>
    public CanvasScope Clip(SKRect box, float corner = 0)
    {
        var scope = new CanvasScope(this);
        corner = Corner(box, corner);
        Surround(box, corner);
        if (corner > 0)
        {
            roundRect.SetRect(box, corner, corner);
            canvas.ClipRoundRect(roundRect, SKClipOperation.Intersect, true);
        }
        else canvas.ClipRect(box, SKClipOperation.Intersect, true);

        notes?.Moved();
        return scope;
    }

    /// <summary>What is painted until the scope ends shows only outside the box, as if it were behind it.</summary>
    public CanvasScope Behind(SKRect box, float corner = 0)
    {
        var scope = new CanvasScope(this);
        Surround(box, corner, 1);
        using var shape = new SKRoundRect(box, corner);
        canvas.ClipRoundRect(shape, SKClipOperation.Difference, true);
        notes?.Moved();
        return scope;
    }

    /// <summary>Of all but texts, where they are painted just now.</summary>
    internal float OpacityBesideWords { get; set; } = 1;

    /// <summary>What is painted until the scope ends fades or greys as one picture. The box is where it stands, shadows aside.</summary>
    public CanvasScope Group(SKRect box, float opacity, bool isGray = false)
    {
        var scope = new CanvasScope(this);
        if (opacity >= 1 && !isGray) return scope;
        if (notes is not null)
        {
            Surround(box, opacity, isGray ? 1 : 0);
            return scope;
        }

        layer.ColorF = new SKColorF(0, 0, 0, Math.Clamp(opacity, 0, 1));
        layer.ColorFilter = isGray ? gray : null;
        box.Inflate(60, 60);
        canvas.SaveLayer(box, layer);
        return scope;
    }

    /// <summary>What is painted until the scope ends is one picture, whose edges <see cref="Soften"/> can take away.</summary>
    public CanvasScope Layer(SKRect box)
    {
        var scope = new CanvasScope(this);
        if (notes is null) canvas.SaveLayer(box, null);
        return scope;
    }

    /// <summary>What the layer holds there fades out along the way between two points.</summary>
    public void Soften(SKRect part, Vector2 from, Vector2 to)
    {
        if (IsNoted(Kind.Soft, part, Color.White, from.X - to.X, from.Y - to.Y)) return;
        using var shader = SKShader.CreateLinearGradient(new SKPoint(from.X, from.Y), new SKPoint(to.X, to.Y), [SKColors.Transparent, SKColors.Black], SKShaderTileMode.Clamp);
        softened.Shader = shader;
        part.Inflate(SoftMargin, SoftMargin); // or single dots would stay at the edge of a turned one
        canvas.DrawRect(part, softened);
        softened.Shader = null;
    }

    /// <summary>What is painted until the scope ends is moved, and turned (degrees, clockwise) and scaled about a point.</summary>
    public CanvasScope Place(Vector2 offset, Vector2 about = default, float turn = 0, float scaleX = 1, float scaleY = 1)
    {
        var scope = new CanvasScope(this);
        canvas.Translate(about.X + offset.X, about.Y + offset.Y);
        if (turn != 0) canvas.RotateDegrees(turn);
        if (scaleX != 1 || scaleY != 1) canvas.Scale(scaleX, scaleY);
        canvas.Translate(-about.X, -about.Y);
        notes?.Moved();
        return scope;
    }

    /// <summary>Whether nothing of a box would be seen, its shadow included.</summary>
    public bool IsHidden(SKRect box)
    {
        box.Inflate(40, 40);
        return canvas.QuickReject(box);
    }

    internal void Glyphs(SKTextBlob blob, float x, float y, Color color)
    {
        if (IsNoted(blob, x, y, color, 0)) return;
        fill.ColorF = color.ToSkia();
        canvas.DrawText(blob, x, y, fill);
    }

    internal void GlyphOutline(SKTextBlob blob, float x, float y, Color color, float width)
    {
        if (IsNoted(blob, x, y, color, width)) return;
        SetLine(color, width);
        canvas.DrawText(blob, x, y, line);
    }

    /// <summary>Whether this is only noted. Everything that paints asks here first, with all that its look depends on.</summary>
    bool IsNoted(Kind kind, SKRect box, Color color, float a = 0, float b = 0, float c = 0, uint id = 0)
    {
        if (notes is null) return false;
        if (color.A > 0) notes.Add(box, PaintNotes.Mix(around, (uint)kind, id, color, a, b, c));
        return true;
    }

    bool IsNoted(SKTextBlob blob, float x, float y, Color color, float width)
    {
        if (notes is null) return false;
        var box = blob.Bounds;
        box.Offset(x, y);
        box.Inflate(width / 2, width / 2);
        return IsNoted(Kind.Glyphs, box, color, width, id: blob.UniqueId);
    }

    /// <summary>Notes something that changes the look of all that is painted until the scope ends.</summary>
    void Surround(SKRect box, float a, float b = 0)
    {
        if (notes is not null) around = PaintNotes.Mix(around ^ notes.Place(box), 0, 0, default, a, b, 0);
    }

    void SetLine(Color color, float width)
    {
        line.ColorF = color.ToSkia();
        line.StrokeWidth = width;
    }

    CanvasScope ClipShare(SKRect box, float share, PictureFill from)
    {
        if (from != PictureFill.Around)
        {
            return Clip(from switch
            {
                PictureFill.FromLeft => box with { Right = box.Left + box.Width * share },
                PictureFill.FromRight => box with { Left = box.Right - box.Width * share },
                PictureFill.FromTop => box with { Bottom = box.Top + box.Height * share },
                _ => box with { Top = box.Bottom - box.Height * share },
            });
        }

        var scope = new CanvasScope(this);
        var reach = box.Width + box.Height;
        using var sector = new SKPathBuilder();
        sector.MoveTo(box.MidX, box.MidY);
        sector.ArcTo(new SKRect(box.MidX - reach, box.MidY - reach, box.MidX + reach, box.MidY + reach), -90, share * 360, false);
        sector.Close();
        using var path = sector.Detach();
        canvas.ClipPath(path, SKClipOperation.Intersect, true);
        return scope;
    }

    void ForgetTexts()
    {
        // Half of them at once, whichever: the ones in use are back with the next painting.
        foreach (var key in texts.Keys)
            if (oldTexts.Count < MostTexts / 2)
                oldTexts.Add(key);
        foreach (var key in oldTexts)
        {
            texts[key].Dispose();
            texts.Remove(key);
        }

        oldTexts.Clear();
    }

    static SKRect SquareAround(Vector2 center, float radius) => new(center.X - radius, center.Y - radius, center.X + radius, center.Y + radius);

    static float Corner(SKRect box, float corner) => Math.Clamp(corner, 0, Math.Max(0, Math.Min(box.Width, box.Height) / 2));

    static SKColor ToBytes(Color color)
    {
        var packed = color.Packed;
        return new SKColor((byte)packed, (byte)(packed >> 8), (byte)(packed >> 16), (byte)(packed >> 24));
    }

    enum Kind : uint
    {
        Box,
        Frame,
        Circle,
        Line,
        Arc,
        Shadow,
        Picture,
        Glyphs,
        Soft,
    }

    /// <summary>Puts the canvas back to what it was before.</summary>
    public readonly ref struct CanvasScope
    {
        readonly Painter? painter;
        readonly ulong around;
        readonly int count;

        internal CanvasScope(Painter painter)
        {
            this.painter = painter;
            around = painter.around;
            count = painter.canvas.Save();
        }

        public void Dispose()
        {
            if (painter is null) return;
            painter.canvas.RestoreToCount(count);
            painter.around = around;
            painter.notes?.Moved();
        }
    }
}
