using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>Sinks while it is pressed, and acts if the pointer is still on it at the release. If it slides away below a finger that rests, it is still meant.</summary>
public class Button : Element
{
    const double SecondsToRepeat = 0.5;

    /// <summary>So long after something has gone nobody has seen what came to its place, and a tap there is still meant for it.</summary>
    internal const double SecondsToSee = 0.5;

    /// <summary>The same for a page, behind which he knows what lies.</summary>
    const double SecondsOfPage = 0.35;

    /// <summary>A page that closes so soon after a press was closed by it.</summary>
    const double SecondsToClose = 0.5;

    /// <summary>Held down, it clicks faster and faster.</summary>
    const double FirstPause = 0.16, LeastPause = 0.05, Quicker = 0.94;

    /// <summary>Two taps so near to each other are meant for the same thing.</summary>
    const float SamePlace = 80;

    /// <summary>The event that it raises.</summary>
    public string click = "";

    /// <summary>The sound effect of a click, or nothing.</summary>
    public string sound = "Button";

    /// <summary>Greyed out, and does nothing when it is pressed.</summary>
    public Bound<bool> disabled;

    /// <summary>Held down, it clicks on as long as this holds.</summary>
    public Bound<bool> repeats;

    /// <summary>It costs something.</summary>
    public bool pays;

    /// <summary>No key presses it: it plays a film or spends Gems.</summary>
    public Bound<bool> byHand;

    ViewEvent? clicked;
    Vector2 pressed;
    float sunk;
    double nextRepeat, pause, coveredUntil;
    bool isDone;

    /// <summary>Hears every click, as for its sound.</summary>
    [field: ThreadStatic]
    public static Action<Button>? AnyClicked { get; set; }

    /// <summary>When the last page was closed, by the unscaled time.</summary>
    [ThreadStatic]
    static double? pageClosed;

    /// <summary>Where the press before this one was, on the canvas, when, and on which button, if that costs nothing.</summary>
    [field: ThreadStatic]
    internal static (Vector2 Place, double Time, Button? Free) LastPress { get; set; }

    /// <summary>Called on a click, beside the view's event.</summary>
    public event Action? Clicked;

    public override bool IsControl => true;

    public bool IsDown { get; private set; }

    private protected override bool IsGray => base.IsGray || disabled.Value;

    protected internal override void OnPointer(PointerPhase phase, Vector2 place)
    {
        var isOn = phase == PointerPhase.Pressed || place.X >= 0 && place.Y >= 0 && place.X < Bounds.Width && place.Y < Bounds.Height; // a mark at its corner belongs to it
        if (phase == PointerPhase.Pressed) pressed = ToCanvas(place);
        else isOn |= IsDown && Vector2.Distance(ToCanvas(place), pressed) < Scroller.DragThreshold;
        isOn &= !disabled.Value;
        IsDown = isOn && phase < PointerPhase.Released;
        if (phase != PointerPhase.Held) Animate();
        if (phase == PointerPhase.Pressed) (nextRepeat, pause, isDone) = (Clock.UnscaledTime + SecondsToRepeat, FirstPause, IsMeantForOther(place));
        if (isOn && phase == PointerPhase.Released && !isDone) Click();
        if (!IsDown || !repeats.Value || Clock.UnscaledTime < nextRepeat) return;
        (nextRepeat, pause, isDone) = (Clock.UnscaledTime + pause, Math.Max(LeastPause, pause * Quicker), true);
        Click();
    }

    protected internal override bool OnFrame(float seconds)
    {
        var goal = IsDown ? 1 : 0;
        sunk += Math.Clamp(goal - sunk, -seconds * 12, seconds * 25);
        return sunk != goal;
    }

    /// <summary>What it holds stands below each other, except for what is anchored, as a badge.</summary>
    protected override void ArrangeContent(SKRect room)
    {
        if (Look.Panel is { } panel) room.Bottom = Math.Max(room.Bottom - panel.Lip, room.Top);
        var size = MeasureColumn(new Vector2(room.Width, room.Height));
        var y = room.MidY - size.Y / 2;
        foreach (var child in children)
        {
            if (child.anchor is not null) child.ArrangeIn(room, Anchor.Center);
            if (child.anchor is not null || !child.TakesRoom) continue;
            var high = child.Measure(new Vector2(room.Width, room.Height)).Y;
            child.ArrangeIn(room with { Top = y, Bottom = y + high }, Anchor.Center);
            y += high + Look.Gap;
        }
    }

    protected override Vector2 MeasureContent(Vector2 room) => MeasureColumn(room) + new Vector2(0, Look.Panel?.Lip ?? 0);

    /// <summary>A page closes, and is still there.</summary>
    internal static void PageCloses()
    {
        var now = Clock.UnscaledTime;
        pageClosed = now;
        if (now - LastPress.Time is >= 0 and < SecondsToClose || Engine.Input.IsPressed(KeyCode.Escape)) return; // he has closed it himself
        foreach (var layer in ScreenLayers.All.OfType<ElementLayer>())
            foreach (var below in layer.FindCoveredButtons())
                below.coveredUntil = now + SecondsOfPage;
    }

    /// <summary>What has just come below the finger takes no tap that was meant for another kind of button: a price none for what is free, and the other way round. Who pays twice wants both. Nor does it take one that was meant to close a page.</summary>
    bool IsMeantForOther(Vector2 place) => Layer?.WasThere(ToCanvas(place), isPrice: !pays) == true || pays && HasFreeMoved(ToCanvas(place))
        || Clock.UnscaledTime < coveredUntil || Clock.UnscaledTime - pageClosed is >= 0 and < SecondsOfPage && Vector2.Distance(ToCanvas(place), LastPress.Place) < SamePlace;

    /// <summary>The second of two quick taps on a button that costs nothing, such as a tab: the first one has moved it away.</summary>
    static bool HasFreeMoved(Vector2 place) => Clock.UnscaledTime - LastPress.Time is >= 0 and < SecondsToClose && Vector2.Distance(place, LastPress.Place) < SamePlace
        && LastPress.Free is { } free && !ElementLayer.PlaceOf(free).Contains(LastPress.Place.X, LastPress.Place.Y);

    Vector2 MeasureColumn(Vector2 room)
    {
        var (size, count) = (Vector2.Zero, 0);
        foreach (var child in children)
        {
            if (child.anchor is not null || !child.TakesRoom) continue;
            var inner = child.Measure(room);
            size = new Vector2(Math.Max(size.X, inner.X), size.Y + inner.Y + (count++ > 0 ? Look.Gap : 0));
        }

        return size;
    }

    protected override void OnPaint(Painter painter, SKRect box)
    {
        if (Look.Panel is { } panel) painter.Panel(box, panel, sunk);
    }

    protected override void PaintChildren(Painter painter)
    {
        using var moved = painter.Place(new Vector2(0, (Look.Panel?.Lip ?? 6) * sunk));
        base.PaintChildren(painter);
    }

    protected override void OnBind(ViewBinder binder)
    {
        IsDown = false;
        clicked = binder.FindEvent(this, click);
        binder.Follow(this, disabled, now =>
        {
            disabled = disabled with { Value = now };
            ChangeLook();
        });
        binder.Follow(this, repeats, now => repeats = repeats with { Value = now });
        binder.Follow(this, byHand, now => byHand = byHand with { Value = now });
    }

    /// <summary>Does what a click does.</summary>
    public virtual void Click()
    {
        AnyClicked?.Invoke(this);
        clicked?.Raise();
        Clicked?.Invoke();
    }
}

/// <summary>On or off. It raises its event with the new state and shows what the view says then.</summary>
public sealed class Toggle : Button
{
    public Bound<bool> value;

    /// <summary>The event that takes the flag.</summary>
    public string change = "";

    ViewEvent? changed;
    float knob = -1;

    public bool Value
    {
        get => value.Value;
        set
        {
            this.value = this.value with { Value = value };
            Animate();
            ChangeLook();
        }
    }

    public override void Click()
    {
        var wanted = !Value;
        if (value.Expression is null) Value = wanted;
        base.Click();
        if (changed is ViewEvent<bool> typed) typed.Raise(wanted);
        else changed?.Raise();
    }

    protected internal override bool OnFrame(float seconds)
    {
        var goal = Value ? 1 : 0;
        knob = knob < 0 ? goal : knob + Math.Clamp(goal - knob, -seconds * 8, seconds * 8);
        return base.OnFrame(seconds) || knob != goal;
    }

    protected override Vector2 MeasureContent(Vector2 room) => children.Count > 0 ? base.MeasureContent(room) : new Vector2(150, 74);

    protected override void OnPaint(Painter painter, SKRect box)
    {
        var share = knob < 0 ? Value ? 1 : 0 : knob;
        var panel = Value ? Look.PanelOn : Look.Panel;
        var inside = painter.Panel(box, panel ?? PanelLook.Groove);
        if (children.Count > 0) return;
        var radius = inside.Height / 2 - 5;
        painter.Circle(new Vector2(inside.Left + inside.Height / 2 + (inside.Width - inside.Height) * share, inside.MidY), radius, Color.White);
    }

    protected override void OnBind(ViewBinder binder)
    {
        base.OnBind(binder);
        knob = -1;
        changed = binder.FindEvent(this, change);
        binder.Follow(this, value, now => Value = now);
    }
}

/// <summary>A number between two others, set by dragging.</summary>
public sealed class Slider : Element
{
    public Bound<float> value;
    public float least;
    public float most = 1;

    /// <summary>The event that takes the number.</summary>
    public string change = "";

    ViewEvent? changed;
    float pressedAt;
    bool isDragged;

    public override bool IsControl => true;

    public float Value
    {
        get => value.Value;
        set
        {
            this.value = this.value with { Value = value };
            ChangeLook();
        }
    }

    float Share => most > least ? Math.Clamp((Value - least) / (most - least), 0, 1) : 0;

    // A list around it must not take its pointer, unless the finger goes along the list.
    protected internal override bool TakesDrag(Vector2 moved) => Math.Abs(moved.X) >= Math.Abs(moved.Y);

    protected internal override void OnPointer(PointerPhase phase, Vector2 place)
    {
        if (phase == PointerPhase.Pressed) (pressedAt, isDragged) = (place.X, false);
        isDragged |= Math.Abs(place.X - pressedAt) >= Scroller.DragThreshold;
        if (phase == PointerPhase.Cancelled || !isDragged && phase != PointerPhase.Released) return; // the finger may have come to move a list

        var track = Bounds.Width - Bounds.Height;
        var wanted = least + (most - least) * Math.Clamp((place.X - Bounds.Height / 2) / Math.Max(track, 1), 0, 1);
        if (wanted == Value) return;
        Value = wanted;
        if (changed is ViewEvent<float> typed) typed.Raise(wanted);
        else if (changed is ViewEvent<int> whole) whole.Raise((int)MathF.Round(wanted));
        else changed?.Raise();
    }

    protected override Vector2 MeasureContent(Vector2 room) => new(420, 70);

    protected override void OnPaint(Painter painter, SKRect box)
    {
        var groove = new SKRect(box.Left + 8, box.MidY - 15, box.Right - 8, box.MidY + 15);
        var x = box.Left + box.Height / 2 + (box.Width - box.Height) * Share;
        painter.Bar(groove, (x - groove.Left) / groove.Width, Look.accent ?? InterfaceColors.Progress);
        painter.Panel(SKRect.Create(x - box.Height / 2, box.Top, box.Height, box.Height), Look.Panel ?? PanelLook.Button(Color.White) with { Corner = 1000 });
    }

    protected override void OnBind(ViewBinder binder)
    {
        changed = binder.FindEvent(this, change);
        binder.Follow(this, value, now => Value = now);
    }
}

/// <summary>A text that the player types.</summary>
public sealed class Input : Element
{
    /// <summary>Takes several lines. Enter begins a new one.</summary>
    public bool lines;

    public ViewText value = ViewText.Empty;

    /// <summary>Shown while nothing is typed.</summary>
    public ViewText hint = ViewText.Empty;

    /// <summary>The events that take the text: at each change, and at Enter.</summary>
    public string change = "";
    public string submit = "";
    public int most = 100;

    readonly TextEditor editor = new();
    readonly TextBlock block = new(new TextLook()), hintBlock = new(new TextLook());
    ViewEvent? changed, submitted;

    public override bool IsControl => true;

    public ReadOnlySpan<char> Typed => editor.Text;

    bool HasFocus => Layer?.Focused == this;

    protected internal override void OnPointer(PointerPhase phase, Vector2 place)
    {
        if (phase != PointerPhase.Released || Layer is not { } layer) return;
        layer.Focused = this;
        editor.MoveCaret(block.CharacterAt(place - new Vector2(Padding.Left, lines ? Padding.Top : 0)));
        ChangeLook();
    }

    protected internal override void OnKey(KeyCode key)
    {
        var length = editor.Text.Length;
        if (key == KeyCode.Escape) Layer!.Focused = null;
        else if (lines && key == KeyCode.Enter) OnText('\n');
        else if (lines && key is KeyCode.Up or KeyCode.Down) MoveLine(key == KeyCode.Up ? -1 : 1);
        else if (key == KeyCode.Enter)
        {
            Layer!.Focused = null;
            Raise(submitted);
        }
        else if (editor.Press(key))
        {
            ChangeLook();
            if (editor.Text.Length != length) Raise(changed);
        }
    }

    protected internal override void OnText(char letter)
    {
        editor.Type(letter);
        ChangeLook();
        Raise(changed);
    }

    protected override Vector2 MeasureContent(Vector2 room) => new(500, Look.Text.Size * 2);

    protected override void OnPaint(Painter painter, SKRect box)
    {
        var inside = painter.Panel(box, Look.Panel ?? PanelLook.Groove);
        inside.Left = box.Left + Padding.Left;
        inside.Right = box.Right - Padding.Right;
        block.Look = hintBlock.Look = Look.Text;
        block.Set(editor.Text);
        if (lines) (inside.Top, inside.Bottom) = (box.Top + Padding.Top, box.Bottom - Padding.Bottom);
        Show(painter, block, inside);
        if (editor.Text.Length == 0 && !HasFocus)
        {
            using var pale = painter.Group(inside, 0.5f);
            Show(painter, hintBlock, inside);
        }

        if (!HasFocus) return;
        var caret = block.CaretAt(editor.Caret);
        var middle = lines ? inside.Top + caret.MidY : inside.MidY;
        painter.Box(SKRect.Create(inside.Left + caret.Left, middle - Look.Text.Size * 0.6f, 4, Look.Text.Size * 1.2f), Look.accent ?? InterfaceColors.Coin, 2);
    }

    protected override void OnBind(ViewBinder binder)
    {
        (changed, submitted) = (binder.FindEvent(this, change), binder.FindEvent(this, submit));
        (editor.MostCharacters, editor.TakesLines) = (most, lines);
        binder.Follow(this, hint, text =>
        {
            if (hintBlock.Set(text)) ChangeLook();
        });
        binder.Follow(this, value, text =>
        {
            if (text.SequenceEqual(editor.Text)) return;
            editor.Set(text);
            ChangeLook();
        });
    }

    /// <summary>Several lines begin at the top, a single one stands in the middle.</summary>
    void Show(Painter painter, TextBlock text, SKRect room)
    {
        if (!lines)
        {
            painter.Text(text, room);
            return;
        }

        text.Fit(new Vector2(room.Width, room.Height));
        text.Paint(painter, room.Left, room.Top);
    }

    void MoveLine(int by)
    {
        var caret = block.CaretAt(editor.Caret);
        editor.MoveCaret(block.CharacterAt(new Vector2(caret.Left, caret.MidY + by * caret.Height)));
        ChangeLook();
    }

    void Raise(ViewEvent? to)
    {
        if (to is ViewEvent<string> typed) typed.Raise(editor.Text.ToString());
        else to?.Raise();
    }
}
