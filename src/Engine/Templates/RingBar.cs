using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>Time that is left, as a ring around something. It runs down a little step at a time, so most frames needn't paint it.</summary>
public sealed class RingBar : Element
{
    const int Steps = 180;

    /// <summary>0 to 1.</summary>
    public Bound<float> value;

    public Color color = Color.White;
    public float thickness = 10;

    public override bool IsSolid => false;

    protected override Vector2 MeasureContent(Vector2 room) => new(112, 112);

    protected override void OnPaint(Painter painter, SKRect box)
    {
        var share = Math.Clamp(value.Value, 0, 1);
        if (share > 0) painter.Arc(new Vector2(box.MidX, box.MidY), (Math.Min(box.Width, box.Height) - thickness) / 2, 1 - share, 1, color, thickness);
    }

    protected override void OnBind(ViewBinder binder) => binder.Follow(this, value, now =>
    {
        var isSameStep = (int)(now * Steps) == (int)(value.Value * Steps);
        value = value with { Value = now };
        if (!isSameStep) ChangeLook();
    });
}
