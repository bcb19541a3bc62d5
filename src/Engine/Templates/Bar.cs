/*
 * Paints a share as a bar whose fill eases towards its goal. Setting Value, by hand or through the
 * binder, stores the goal and calls Animate; OnFrame then moves shownValue towards it, and OnPaint
 * draws shownValue.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>How far something is, 0 to 1. It glides to a new value.</summary>
public sealed class Bar : Element
{
    public Bound<float> value;
    public Bound<Color> color = Color.Clear;

    /// <summary>
    /// Negative while nothing has been shown, so the first value set appears at once instead of
    /// gliding up; OnBind returns to this.
    /// </summary>
    float shownValue = -1;

    public override bool IsSolid => false;

    public float Value
    {
        get => value.Value;
        set
        {
            this.value = this.value with { Value = value };
            if (shownValue < 0) shownValue = value;
            Animate();
            ChangeLook();
        }
    }

    protected internal override bool OnFrame(float seconds)
    {
        var goal = Math.Clamp(value.Value, 0, 1);
        // The step follows the elapsed time, so the glide doesn't depend on the frame rate: 1/60 s
        // covers 1 - e^-0.2, about 18% of the gap.
        shownValue += (goal - shownValue) * (1 - MathF.Exp(-seconds * 12));
        if (Math.Abs(goal - shownValue) > 0.001f) return true;
        shownValue = goal;
        return false;
    }

    protected override Vector2 MeasureContent(Vector2 room) => new(300, 34);

    protected override void OnPaint(Painter painter, SKRect box) =>
        painter.Bar(box, shownValue < 0 ? value.Value : shownValue, color.Value.A > 0 ? color.Value : Look.accent ?? InterfaceColors.Progress, Look.Panel);

    protected override void OnBind(ViewBinder binder)
    {
        shownValue = -1;
        binder.Follow(this, value, now => Value = now);
        binder.Follow(this, color, now =>
        {
            color = color with { Value = now };
            ChangeLook();
        });
    }
}
