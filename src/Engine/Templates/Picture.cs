/*
 * Sizes and paints one picture, found by its key. Bindings write key, tint and share; a new key
 * reports changed content, the other two a changed look. Measuring and painting both read
 * ShownKey, so they agree on the picture.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>A picture by its key. Without a size it is as high as the letters around it.</summary>
public sealed class Picture : Element
{
    public ViewText key = ViewText.Empty;
    public Bound<Color> tint = Color.White;

    /// <summary>How much of it is seen, 0 to 1.</summary>
    public Bound<float> share = 1;
    public PictureFill from = PictureFill.FromBottom;

    string shownKey = "";

    public string Key
    {
        get => shownKey;
        set
        {
            if (shownKey == value) return;
            shownKey = value;
            ChangeContent();
        }
    }

    public Color Tint
    {
        get => tint.Value;
        set
        {
            if (tint.Value == value) return;
            tint = tint with { Value = value };
            ChangeLook();
        }
    }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        var usual = Look.Text.Size * 1.5f;
        // Width over height, or 1 without a key or a picture found for it.
        var ratio = ShownKey.Length > 0 && Pictures.Find(ShownKey) is { } picture ? picture.Bounds.Width / picture.Bounds.Height : 1;
        // A width in units decides alone, even beside a height: 300 at ratio 2 gives 300 by 150.
        if (Width.Units > 0) return new Vector2(Width.Units, Width.Units / ratio);
        var high = Height.Units > 0 ? Height.Units : usual;
        return new Vector2(high * ratio, high);
    }

    protected override void OnPaint(Painter painter, SKRect box)
    {
        base.OnPaint(painter, box);
        if (ShownKey.Length > 0) painter.Picture(ShownKey, box, tint.Value, share.Value, from);
    }

    protected override void OnBind(ViewBinder binder)
    {
        binder.Follow(this, key, name =>
        {
            // Compared as letters first, so an unchanged key makes no new string.
            if (!name.SequenceEqual(shownKey)) Key = name.ToString();
        });
        binder.Follow(this, tint, value => Tint = value);
        binder.Follow(this, share, value =>
        {
            share = share with { Value = value };
            ChangeLook();
        });
    }

    /// <summary>
    /// While shownKey is empty the constant in key counts, so Key can return "" though a picture is
    /// painted.
    /// </summary>
    string ShownKey => shownKey.Length == 0 ? key.Constant ?? "" : shownKey;
}
