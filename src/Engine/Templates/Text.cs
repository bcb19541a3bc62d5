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

    /// <summary>Somebody outside has written it: what looks like markup is shown as it stands.</summary>
    public bool plain;

    /// <summary>A number alone is seen counting to its new value. One with which the player reckons holds at once.</summary>
    public bool counts = true;

    /// <summary>How many characters are seen, as if they were being written.</summary>
    public Bound<float> visible = float.PositiveInfinity;

    readonly TextBuilder builder = new();
    readonly TextBlock block = new(new TextLook());
    Counter? counter;
    ViewText? prepared;

    public ReadOnlySpan<char> Characters => block.Characters;

    internal bool Says(string text) => block.Says(text);

    /// <summary>Whether only its beginning is painted, and dots for the rest.</summary>
    public bool IsCut => block.IsCut;

    /// <summary>As it is painted: what is too long shrinks first.</summary>
    public float LetterSize => block.LetterSize;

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
        if (!key.IsEmpty) BindKey(binder);
        else if (counts && text.Parts is [{ Value: { Format: null } value }] && binder.Bind(this, value)?.MakeCounter() is { } counting)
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

    protected override void OnReset() => counter?.IsNew = true;

    void ShowCount()
    {
        builder.Clear();
        counter!.Write(builder);
        Show(builder.Text);
        if (counter.IsMoving) Animate();
    }

    void BindKey(ViewBinder binder)
    {
        var values = Array.ConvertAll(key.Parts, part => part.Value is null ? null : binder.Bind(this, part.Value));
        var given = Array.ConvertAll(args, arg => Array.ConvertAll(arg.Parts, part => part.Value is null ? null : binder.Bind(this, part.Value)));
        var result = new TextBuilder();
        binder.Watch(this, () =>
        {
            builder.Clear();
            ViewBinder.Write(key, values, builder);
            ReadOnlySpan<char> pattern = ViewTexts.Localize is { } localize && builder.Length > 0 ? localize(builder.Text) : builder.ToString();
            result.Clear();
            for (var i = 0; i < pattern.Length; i++)
            {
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
            if (text.Constant is { Length: > 0 } constant) block.Set(constant);
        }

        block.Look = block.HasTags && !plain ? Look.Markup : Look.Text;
    }
}
