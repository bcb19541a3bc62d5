/*
 * Three elements that show values of a view: a text, a picture and a bar. OnBind hands each bound
 * value to a callback, which stores it and calls ChangeContent where the measured size can differ,
 * or ChangeLook where only the painting does. Text sends bound, counted and localized content
 * through Show into one TextBlock, while a constant reaches that block in Prepare. Counting texts
 * and bars move in OnFrame, which returns true as long as there is way left to go.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>A text with values of the view, or one in the player's language.</summary>
public sealed class Text : Element
{
    /// <summary>Shown as it is.</summary>
    public ViewText text = ViewText.Empty;

    /// <summary>Names a text in the player's language. Its "{0}" to "{4}" are the values of "args".</summary>
    public ViewText key = ViewText.Empty;
    public ViewText[] args = [];

    /// <summary>How many characters are seen, as if they were being written.</summary>
    public Bound<float> visible = float.PositiveInfinity;

    readonly TextBuilder builder = new();
    readonly TextBlock block = new(new TextLook());
    Counter? counter;
    /// <summary>
    /// The text whose constant Prepare has already dealt with, compared by reference. Show sets it
    /// too, or the next measuring would write the constant over what was just shown.
    /// </summary>
    ViewText? prepared;

    public ReadOnlySpan<char> Characters => block.Characters;

    /// <summary>Shows this from code.</summary>
    public void Show(ReadOnlySpan<char> shown)
    {
        prepared = text;
        if (block.Set(shown)) ChangeContent();
    }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        Prepare();
        return block.Measure(room.X);
    }

    protected override void ArrangeContent(SKRect room)
    {
    }

    protected override void OnPaint(Painter painter, SKRect box)
    {
        base.OnPaint(painter, box);
        Prepare();
        // The default is infinity, which has no int to be cast to, so large values are capped
        // first. Fractions are cut off: 3.7 shows three characters.
        block.VisibleCharacters = visible.Value >= int.MaxValue ? int.MaxValue : (int)visible.Value;
        var padding = Padding;
        painter.Text(block, new SKRect(box.Left + padding.Left, box.Top + padding.Top, box.Right - padding.Right, box.Bottom - padding.Bottom));
    }

    protected override void OnBind(ViewBinder binder)
    {
        binder.Follow(this, visible, value =>
        {
            visible = visible with { Value = value };
            ChangeLook();
        });
        // A key wins over the text. Counting needs a text that is one single value without a
        // format, and a binding that can make a counter; anything else is simply followed.
        if (!key.IsEmpty) BindKey(binder);
        else if (text.Parts is [{ Value: { Format: null } value }] && binder.Bind(this, value)?.MakeCounter() is { } counting)
        {
            counter = counting;
            binder.Watch(this, counting.Take, ShowCount, counting.Forget);
        }
        else binder.Follow(this, text, Show);
    }

    protected internal override bool OnFrame(float seconds)
    {
        if (counter is null) return false;
        counter.Step(seconds);
        ShowCount();
        return counter.IsMoving;
    }

    /// <summary>
    /// Runs for a newly taken value as well as for each frame, so the call of Animate here is what
    /// sets the counting going.
    /// </summary>
    void ShowCount()
    {
        builder.Clear();
        counter!.Write(builder);
        Show(builder.Text);
        if (counter.IsMoving) Animate();
    }

    void BindKey(ViewBinder binder)
    {
        // Both arrays run parallel to the parts they come from, with null where a part holds no
        // value.
        var values = Array.ConvertAll(key.Parts, part => part.Value is null ? null : binder.Bind(this, part.Value));
        var given = Array.ConvertAll(args, arg => Array.ConvertAll(arg.Parts, part => part.Value is null ? null : binder.Bind(this, part.Value)));
        var result = new TextBuilder();
        // The first callback only composes into "result", the second shows it. The pattern may
        // still point into "builder", so the values are written to a separate builder.
        binder.Watch(this, () =>
        {
            builder.Clear();
            ViewBinder.Write(key, values, builder);
            ReadOnlySpan<char> pattern = ViewTexts.Localize is { } localize && builder.Length > 0 ? localize(builder.Text) : builder.ToString();
            result.Clear();
            for (var i = 0; i < pattern.Length; i++)
            {
                // Only one digit between braces counts. With two args, "{1}" writes args[1] and
                // skips to its closing brace; "{7}" and "{10}" are copied as they stand.
                if (pattern[i] == '{' && i + 2 < pattern.Length && pattern[i + 2] == '}' && pattern[i + 1] - '0' is >= 0 and var number && number < args.Length)
                {
                    ViewBinder.Write(args[number], given[number], result);
                    i += 2;
                }
                else result.Append(pattern[i]);
            }
        }, () => Show(result.Text), result.Clear);
    }

    void Prepare()
    {
        if (!ReferenceEquals(prepared, text))
        {
            prepared = text;
            // An empty or missing constant leaves the block as it is.
            if (text.Constant is { Length: > 0 } constant) block.Set(constant);
        }

        block.Look = block.HasTags ? Look.Markup : Look.Text;
    }
}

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
        // Width by height, or 1 while no picture is found. With ratio 2 and letters of size 20 it
        // measures 60 by 30; a width of 50 gives 50 by 25, whatever the height says.
        var ratio = ShownKey.Length > 0 && Pictures.Find(ShownKey) is { } picture ? picture.Bounds.Width / picture.Bounds.Height : 1;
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
            // Compared as characters first, so an unchanged name makes no new string.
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
    /// Until a name that isn't empty has been set, the constant of "key" stands in.
    /// </summary>
    string ShownKey => shownKey.Length == 0 ? key.Constant ?? "" : shownKey;
}

/// <summary>How far something is, 0 to 1. It glides to a new value.</summary>
public sealed class Bar : Element
{
    public Bound<float> value;
    public Bound<Color> color = Color.Clear;

    /// <summary>
    /// Below zero means that nothing has been shown yet: the first value then stands at once
    /// instead of gliding.
    /// </summary>
    float shownValue = -1;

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
        // The share of the way depends on the time passed, so the glide takes equally long at any
        // frame rate. From 0 to 1 at 60 frames a second it reaches about 0.18, then 0.33.
        shownValue += (goal - shownValue) * (1 - MathF.Exp(-seconds * 12));
        if (Math.Abs(goal - shownValue) > 0.001f) return true;
        // The curve alone would only creep closer, so the last thousandth is jumped and the
        // animation can end.
        shownValue = goal;
        return false;
    }

    protected override Vector2 MeasureContent(Vector2 room) => new(300, 34);

    /// <summary>
    /// A colour with no alpha counts as not given; then the style's accent is used, then the common
    /// progress colour.
    /// </summary>
    protected override void OnPaint(Painter painter, SKRect box) =>
        painter.Bar(box, shownValue < 0 ? value.Value : shownValue, color.Value.A > 0 ? color.Value : Look.accent ?? InterfaceColors.Progress, Look.Panel);

    protected override void OnBind(ViewBinder binder)
    {
        // Must come before the value is followed, or a bar bound anew would glide from its former
        // value.
        shownValue = -1;
        binder.Follow(this, value, now => Value = now);
        binder.Follow(this, color, now =>
        {
            color = color with { Value = now };
            ChangeLook();
        });
    }
}
