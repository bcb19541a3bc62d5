/*
 * Shows modal panels one at a time, and short lines at the upper edge that leave by themselves.
 * Show queues a panel with the completion of its asker, and OpenNext takes the front one and
 * builds its buttons. A button, Escape or the elapsed time ends it through Answer, which opens the
 * next panel before it completes the asker. Update advances what depends on time, and Paint draws
 * that state and ends the closing fade. HasChanged has to stay true while anything moves, and
 * Arrange must have placed the buttons before a pointer can hit them.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

sealed class ProgramPanelLayer : ScreenLayer
{
    const float Width = 880, Margin = 50, Inner = Width - 2 * Margin, ButtonHeight = 124, OpeningSeconds = 0.28f, ClosingSeconds = 0.12f, LineHeight = 132;
    const int MostLines = 3;

    /// <summary>The second tap of two was meant for what stood there before.</summary>
    const float DoubleTapSeconds = 0.5f;

    static readonly TextLook titleLook = new() { Size = 56 };
    static readonly TextLook textLook = new() { Size = 42, Wraps = true, Outline = Color.Clear, LineHeight = 1.3f };
    static readonly TextLook numberLook = new() { Size = 40 };
    static readonly TextLook lineTitleLook = new() { Size = 38, Align = TextAlign.Left };
    static readonly TextLook lineTextLook = new() { Size = 32, Align = TextAlign.Left, Outline = Color.Clear };
    static readonly PanelLook tab = PanelLook.Pill with { Fill = InterfaceColors.Violet, Edge = InterfaceColors.Violet.Shaded(-0.35f), Rim = 0.2f };
    static readonly PanelLook yesLook = PanelLook.Button(InterfaceColors.Progress.Shaded(-0.12f));
    static readonly PanelLook noLook = PanelLook.Button(InterfaceColors.Gray.Shaded(-0.1f));

    /// <summary>
    /// The front opens next. Each entry keeps its completion, so a panel pushed back by an urgent
    /// one can still answer its asker later.
    /// </summary>
    readonly LinkedList<(ProgramPanel Panel, Completion<PanelAnswer> Answer)> waiting = new();
    /// <summary>
    /// They stay after an answer until the next panel opens, because the closing panel is still
    /// painted with them.
    /// </summary>
    readonly List<PanelButton> buttons = [];
    readonly List<Line> lines = [];
    readonly TextBlock title = new(titleLook), text = new(textLook);
    Completion<PanelAnswer>? answer;
    ProgramPanel? closing;
    double openedAt, closedAt;
    /// <summary>
    /// Set by events that need a new picture and cleared at the start of Paint. Fades, countdowns
    /// and sliding lines are found by HasChanged itself.
    /// </summary>
    bool hasChanged;

    public ProgramPanelLayer()
    {
        ScreenLayers.Add(this, ProgramPanels.LayerOrder, Lifetime.Eternal);
        Frame.On(FrameStep.Interface, Lifetime.Eternal, Update);
    }

    public ProgramPanel? Panel { get; private set; }

    public override bool HasChanged
    {
        get
        {
            // A closing panel counts even when its time is over: Paint is what clears it, so one
            // more painting is needed to remove its last trace.
            if (hasChanged || closing is not null) return true;
            if (Panel is not null && (Age < OpeningSeconds || Panel.Seconds > 0 || Panel.Picture is not null)) return true;
            foreach (var line in lines)
                if (line.IsMoving)
                    return true;
            return false;
        }
    }

    public override bool TakesKeys => Panel is not null;

    float Age => (float)(Clock.UnscaledTime - openedAt);

    public void Show(ProgramPanel panel, Completion<PanelAnswer> answer)
    {
        if (panel.IsUrgent)
        {
            // The open panel goes back to the front before the urgent one is put ahead of it:
            // urgent, displaced, then the rest. On its return openedAt is set anew, so its
            // countdown starts again. If the open panel is urgent itself it stays, and the new one
            // comes right after it.
            if (Panel is { IsUrgent: false }) waiting.AddFirst((Panel, this.answer!));
            if (Panel is not { IsUrgent: true }) (Panel, this.answer) = (null, null);
            waiting.AddFirst((panel, answer));
        }
        else
        {
            waiting.AddLast((panel, answer));
        }

        OpenNext();
    }

    public void Tell(string title, string text, float seconds)
    {
        // Place is the index the line is about to get. With three lines there it starts at 3; the
        // oldest is then dropped, and the others slide from 1, 2, 3 to 0, 1, 2 in Update.
        lines.Add(new Line(title, text, Clock.UnscaledTime, seconds) { Place = lines.Count });
        if (lines.Count > MostLines) lines.RemoveAt(0);
        hasChanged = true;
    }

    public override bool Takes(Vector2 point) => Panel is not null || LineAt(point) is not null;

    public override void OnPointer(in Pointer pointer)
    {
        if (Panel is null)
        {
            if (pointer.Phase == PointerPhase.Released) LineAt(pointer.Position)?.Leave();
            return;
        }

        // The whole event is dropped, so a press at 0.4 s with its release at 0.6 s does nothing:
        // the button never saw the press.
        if ((Panel.Seconds > 0 || Panel.IgnoresSecondPress) && Age < DoubleTapSeconds) return;
        // By index, since a button that acts runs Answer, which may clear and refill this list; a
        // foreach would throw. A new button reached by the same release ignores it, as it wasn't
        // held.
        for (var i = 0; i < buttons.Count; i++) hasChanged |= buttons[i].OnPointer(pointer);
    }

    public override void OnKey(KeyCode key)
    {
        // Escape refuses even if there is just a Yes button. A panel without buttons ignores it.
        if (key == KeyCode.Escape && buttons.Count > 0) Answer(PanelAnswer.No);
    }

    public override SKRect? Find(string text)
    {
        if (Panel is not null)
        {
            // Before the first painting the new buttons have no boxes yet.
            Arrange(Panel);
            foreach (var button in buttons)
                if (button.Caption == text)
                    return button.Box;
        }

        foreach (var line in lines)
            if (line.Title == text)
                return BoxOf(line);
        return null;
    }

    void Update()
    {
        if (Panel is { Seconds: > 0 } && Age >= Panel.Seconds) Answer(PanelAnswer.TimeIsUp);
        if (Panel is not null)
            foreach (var line in lines)
                line.Stay(Clock.UnscaledDeltaTime); // nobody reads them under a panel
        // This comes after Stay, which moves the end of a line as far as the clock went, so that
        // it doesn't run out under a panel.
        if (lines.RemoveAll(static line => line.IsOver) > 0) hasChanged = true;
        for (var i = 0; i < lines.Count; i++) hasChanged |= lines[i].MoveUpTo(i);
    }

    void OpenNext()
    {
        if (Panel is not null || waiting.First is not { } next) return;
        waiting.RemoveFirst();
        (Panel, answer) = next.Value;
        openedAt = Clock.UnscaledTime;
        hasChanged = true;
        buttons.Clear();
        // The advice swaps the looks alone; the order of the buttons and their answers stay.
        if (Panel.Yes is { } yes) buttons.Add(new PanelButton(yes, Panel.IsNoAdvised ? noLook : yesLook, () => Answer(PanelAnswer.Yes)));
        if (Panel.No is { } no) buttons.Add(new PanelButton(no, Panel.IsNoAdvised ? yesLook : noLook, () => Answer(PanelAnswer.No)));
    }

    void Answer(PanelAnswer with)
    {
        // Taken out first, because OpenNext overwrites the field. The asker hears last: if it
        // shows another panel in response, that one finds the next already open and has to queue.
        var ended = answer;
        closing = Panel;
        closedAt = Clock.UnscaledTime;
        (Panel, answer) = (null, null);
        OpenNext();
        ended?.TrySetResult(with);
    }

    public override void Paint(Painter painter)
    {
        hasChanged = false;
        foreach (var line in lines) PaintLine(painter, line);
        // Falls from 1 to 0 within ClosingSeconds: 0.03 s after the answer it is 0.75. If another
        // panel is open already, that one is painted at full presence instead.
        var left = closing is null ? 0 : 1 - (float)(Clock.UnscaledTime - closedAt) / ClosingSeconds;
        if (left <= 0) closing = null;
        var shown = Panel ?? closing;
        if (shown is not null) PaintPanel(painter, shown, Panel is null ? left : 1);
    }

    void PaintPanel(Painter painter, ProgramPanel panel, float presence)
    {
        var size = ScreenLayers.Size;
        var opening = Math.Clamp(Age / OpeningSeconds, 0, 1);
        // The dimming is complete after half the opening, at 0.14 s. While a panel is still
        // closing it doesn't start from nothing for the next one.
        painter.Box(new SKRect(0, 0, size.X, size.Y), InterfaceColors.Ink.WithAlpha(0.62f * presence * (closing is null ? Math.Min(opening * 2, 1) : 1)));

        // Needed before the painting below: it also fills and fits the shared text block and
        // places the buttons.
        var (box, picture, words) = Arrange(panel);
        using var group = painter.Group(box, presence);
        var scale = panel == Panel ? Overshoot(opening) : 1;
        using var place = painter.Place(default, new Vector2(box.MidX, box.MidY), 0, scale, scale);
        painter.Panel(box, PanelLook.Card);

        var y = box.Top + 100;
        if (panel.Title.Length > 0)
        {
            title.Set(panel.Title);
            var width = Math.Clamp(title.Measure().X + 130, 320, Width - 60);
            var inside = painter.Panel(SKRect.Create(box.MidX - width / 2, box.Top - 56, width, 120), tab);
            inside.Inflate(-30, 0);
            painter.Text(title, inside);
        }

        if (panel.Picture is not null)
        {
            var frame = SKRect.Create(box.Left + Margin, y, Inner, picture);
            using (painter.Clip(frame, 30)) panel.Picture(painter, frame, Age);
            painter.Frame(frame, InterfaceColors.Ink, 6, 30);
            y += picture + 40;
        }

        if (panel.Seconds > 0) PaintCountdown(painter, new Vector2(box.Right - 96, box.Top + 96), Math.Clamp(Age / panel.Seconds, 0, 1), panel.Seconds);
        if (words > 0) text.Paint(painter, box.Left + Margin, y);
        foreach (var button in buttons) button.Paint(painter);
    }

    /// <summary>Places the panel and its buttons. They can be pressed before anything was painted.</summary>
    /// <returns>The panel, and the heights of its picture and text.</returns>
    (SKRect Box, float Picture, float Words) Arrange(ProgramPanel panel)
    {
        var size = ScreenLayers.Size;
        var picture = panel.Picture is null ? 0 : panel.PictureHeight;
        text.Set(panel.Text);
        // Apart from picture and text the box needs up to 100 + 40 + 50 + 180 = 370. Keeping 500
        // free leaves 65 above and below, enough for the title tab, which stands out by 56.
        text.Fit(new Vector2(Inner, size.Y - 500 - picture));
        var words = panel.Text.Length == 0 ? 0 : text.Size.Y;
        var height = 100 + picture + (picture > 0 ? 40 : 0) + words + (words > 0 ? 50 : 0) + (buttons.Count > 0 ? ButtonHeight + 56 : 0);
        var box = SKRect.Create((size.X - Width) / 2, (size.Y - height) / 2, Width, height);

        // Two buttons get (780 - 30) / 2 = 375 each and fill the inner width. Max avoids a
        // division by zero without buttons.
        var buttonWidth = buttons.Count == 1 ? 460 : (Inner - 30 * (buttons.Count - 1)) / Math.Max(buttons.Count, 1);
        var x = box.MidX - (buttonWidth * buttons.Count + 30 * (buttons.Count - 1)) / 2;
        foreach (var button in buttons)
        {
            button.Box = SKRect.Create(x, box.Bottom - ButtonHeight - 56, buttonWidth, ButtonHeight);
            x += buttonWidth + 30;
        }

        return (box, picture, words);
    }

    static void PaintCountdown(Painter painter, Vector2 center, float share, float seconds)
    {
        painter.Circle(center, 56, InterfaceColors.Ink);
        painter.Arc(center, 42, 0, 1, InterfaceColors.Panel, 14);
        painter.Arc(center, 42, 0, share, InterfaceColors.Progress, 14);
        // Rounded up, so 10 seconds at a share of 0.25 show 8, and 0 appears only at the very end.
        var left = (int)MathF.Ceiling(seconds * (1 - share));
        painter.Text(Digits.Of(left), SKRect.Create(center.X - 30, center.Y - 30, 60, 60), numberLook);
    }

    static SKRect BoxOf(Line line) => SKRect.Create((ScreenLayers.Size.X - 980) / 2, 30 + line.Place * (LineHeight + 20), 980, LineHeight);

    static void PaintLine(Painter painter, Line line)
    {
        var box = BoxOf(line);
        // At presence 0 the box is moved up until its lower edge is 30 above the screen, whatever
        // its place.
        box.Offset(0, -(1 - line.Presence) * (box.Bottom + 30));
        var inside = painter.Panel(box, PanelLook.Card);
        painter.Circle(new Vector2(inside.Left + 62, inside.MidY), 34, InterfaceColors.Coin);
        painter.Text("!", SKRect.Create(inside.Left + 28, inside.Top, 68, inside.Height), numberLook);
        var words = new SKRect(inside.Left + 120, inside.Top + 14, inside.Right - 30, inside.Bottom - 14);
        if (line.Text.Length == 0)
        {
            painter.Text(line.Title, words, lineTitleLook);
            return;
        }

        painter.Text(line.Title, words with { Bottom = words.MidY + 2 }, lineTitleLook);
        painter.Text(line.Text, words with { Top = words.MidY + 2 }, lineTextLook);
    }

    Line? LineAt(Vector2 point)
    {
        foreach (var line in lines)
            if (BoxOf(line).Contains(point.X, point.Y))
                return line;
        return null;
    }

    /// <summary>From small to full size, a little beyond on the way.</summary>
    static float Overshoot(float share)
    {
        // Runs from 0.6 at share 0 to 1 at share 1. Halfway, back is -0.5 and the result 0.6 + 0.4
        // * 1.0875 = 1.035.
        var back = share - 1;
        return 0.6f + 0.4f * (1 + back * back * (2.7f * back + 1.7f));
    }

    sealed class Line(string title, string text, double shownAt, float seconds)
    {
        const float MovingSeconds = 0.25f;

        double until = shownAt + seconds;

        public string Title { get; } = title;

        public string Text { get; } = text;

        /// <summary>0 at the upper edge, 1 below that, and between them on the way up.</summary>
        public float Place { get; set; }

        public bool IsOver => Clock.UnscaledTime >= until;

        public bool IsMoving => Presence < 1;

        public float Presence
        {
            get
            {
                var now = Clock.UnscaledTime;
                // The nearer of start and end counts, so one formula serves coming and leaving.
                // 0.0625 s from either the share is 0.25, and the eased presence 0.25 * 1.75 =
                // 0.4375.
                var share = Math.Clamp((float)Math.Min(now - shownAt, until - now) / MovingSeconds, 0, 1);
                return share * (2 - share);
            }
        }

        /// <summary>Whether it is still on its way.</summary>
        public bool MoveUpTo(int place)
        {
            if (Place <= place) return false;
            // One place takes MovingSeconds; Max keeps a long frame from carrying the line past
            // its goal.
            Place = Math.Max(Place - Clock.UnscaledDeltaTime / MovingSeconds, place);
            return true;
        }

        public void Stay(float longer) => until += longer;

        /// <summary>
        /// Leaves just the time for sliding out. Min keeps a second tap from prolonging a line that
        /// is already leaving.
        /// </summary>
        public void Leave() => until = Math.Min(until, Clock.UnscaledTime + MovingSeconds);
    }
}

/// <summary>Small numbers as texts that exist already.</summary>
static class Digits
{
    static readonly string[] known = [.. Enumerable.Range(0, 100).Select(static number => number.ToString(System.Globalization.CultureInfo.InvariantCulture))];

    /// <summary>
    /// Numbers outside 0 to 99 show the nearest of these, so a countdown of 120 seconds stays at 99
    /// until fewer are left.
    /// </summary>
    public static string Of(int number) => known[Math.Clamp(number, 0, known.Length - 1)];
}
