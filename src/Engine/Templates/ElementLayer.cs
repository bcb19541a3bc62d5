using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>Lays out, paints and operates a tree of elements: all pages of the game, or one view in a test.</summary>
public sealed class ElementLayer : ScreenLayer
{
    /// <summary>Who moves his finger so far doesn't mean the sign or the button on which it began.</summary>
    const float SteerThreshold = 50;

    /// <summary>Where the thumb steers, that is true of who moves it so far, or holds it for so long.</summary>
    public const float ThumbThreshold = 24;
    public const double SecondsOfTap = 0.5;

    /// <summary>What is higher than this part of the screen is a page.</summary>
    const float PartOfPage = 0.9f;

    readonly List<Element> moving = [];
    readonly List<Press> presses = [];
    readonly List<(SKRect Place, double Time, bool WasPrice)> freed = [];
    Vector2 size;
    Sides covered;
    int styles;
    bool hasChanged = true, needsLayout = true;
    Element? focused;

    public ElementLayer(int order, Lifetime lifetime)
    {
        Root = new Canvas { Layer = this };
        ScreenLayers.Add(this, order, lifetime);
        Frame.On(FrameStep.Interface, lifetime, Update);
    }

    /// <summary>What device or window covers at the edges. Elements marked as safe stay off it.</summary>
    [field: ThreadStatic]
    public static Sides Covered { get; set; }

    /// <summary>As large as the canvas. Its children stand in the middle 1080 units, unless they are wide.</summary>
    public Element Root { get; }

    /// <summary>The element that has the keyboard, or none.</summary>
    public Element? Focused
    {
        get => focused;
        set
        {
            if (focused == value) return;
            focused?.ChangeLook();
            focused = value;
            focused?.ChangeLook();
        }
    }

    public override bool HasChanged => hasChanged;

    public override bool TakesKeys => focused is not null;

    /// <summary>Moves what moves and lays out what has changed. Each frame does this by itself.</summary>
    public void Update()
    {
        var seconds = Clock.UnscaledDeltaTime;
        for (var i = moving.Count - 1; i >= 0; i--)
            if (i < moving.Count && moving[i] is var element && !element.Step(seconds))
                moving.Remove(element); // its step may have taken others away
        if (moving.Count > 0) hasChanged = true;

        if (styles != Assets.Version || size != ScreenLayers.Size || covered != Covered)
        {
            Root.ForgetLook(); // also what keeps its size may hold something that is as wide as the canvas
            styles = Assets.Version;
            size = ScreenLayers.Size;
            covered = Covered;
            Root.ChangeLayout();
        }

        if (!needsLayout) return;
        needsLayout = false;
        Root.Measure(size);
        Root.Arrange(SKRect.Create(size.X, size.Y));
    }

    public override void Paint(Painter painter)
    {
        if (needsLayout) Update();
        hasChanged = false;
        Root.Paint(painter);
    }

    public override bool Takes(Vector2 point) => Root.Hit(point) is not null;

    public override void OnPointer(in Pointer pointer)
    {
        var number = pointer.Number;
        if (pointer.Phase == PointerPhase.Pressed)
        {
            var hit = Root.Hit(pointer.Position);
            var control = ControlOf(hit);
            if (control != focused) Focused = null;
            var press = new Press { Number = number, Hit = hit, Target = control, Start = pointer.Position, Time = Clock.UnscaledTime, IsOfThumb = IsIn(hit, static element => element.underThumb) };
            if (IsIn(hit, static element => element.IsSurprising)) press.Target = control = FindBelow(hit, press.Start);
            presses.Add(press);
            control?.OnPointer(PointerPhase.Pressed, control.FromCanvas(pointer.Position));
            Button.LastPress = (pointer.Position, Clock.UnscaledTime, control is Button { pays: false } free ? free : null);
            return;
        }

        if (presses.Find(press => press.Number == number) is not { } current) return;
        if (current.Target is null && pointer.IsDown) FindHeir(current, pointer.Position);
        if (!current.IsDrag) FindDrag(current, pointer.Position);
        if (IsResting(current)) LetGo(current, pointer.Position);
        current.Target?.OnPointer(pointer.Phase, current.Target.FromCanvas(pointer.Position));
        if (!pointer.IsDown) presses.Remove(current);
    }

    public override void OnWheel(Vector2 point, float amount)
    {
        var element = Root.Hit(point);
        while (element is { TakesWheel: false }) element = element.Parent;
        element?.OnWheel(amount);
    }

    public override void OnKey(KeyCode key) => focused?.OnKey(key);

    public override void OnText(char letter) => focused?.OnText(letter);

    public override SKRect? Find(string text) => Find(Root, text) is { } found ? PlaceOf(found) : null;

    internal void ShowChange(bool ofLayout = false)
    {
        hasChanged = true;
        needsLayout |= ofLayout;
    }

    internal void Animate(Element element)
    {
        hasChanged = true;
        if (!moving.Contains(element)) moving.Add(element);
    }

    /// <summary>Those that lie below others. Below one that fills the screen only what costs nothing: whoever stands at a price pays at once.</summary>
    internal IEnumerable<Button> FindCoveredButtons()
    {
        var buttons = new List<(Button Button, SKRect Place)>();
        Collect(Root);
        foreach (var above in buttons)
            if (ControlOf(Root.Hit(new Vector2(above.Place.MidX, above.Place.MidY))) == above.Button)
                foreach (var below in buttons)
                    if (!(above.Button.Height.Fills && below.Button.pays) && below.Place.IntersectsWith(above.Place) && !IsWithin(above.Button, below.Button) && !IsWithin(below.Button, above.Button))
                        yield return below.Button;

        void Collect(Element element)
        {
            if (!element.IsShown) return;
            if (element is Button button) buttons.Add((button, PlaceOf(button)));
            foreach (var child in element.children) Collect(child);
        }
    }

    /// <summary>Whether a button was at this point just now that costs something, or nothing: then a tap is still meant for it.</summary>
    public bool WasThere(Vector2 point, bool isPrice) =>
        freed.Exists(one => one.WasPrice == isPrice && one.Place.Contains(point.X, point.Y) && Clock.UnscaledTime - one.Time is >= 0 and < Button.SecondsToSee);

    /// <summary>An element goes or hides, with all in it. What covers the screen is a page: whoever closes it wants what lies below.</summary>
    internal void NoteFree(Element element)
    {
        if (element.Bounds.Height >= size.Y * PartOfPage) return;
        if (element is Button button && button.Bounds.Width > 0)
        {
            freed.RemoveAll(static one => Clock.UnscaledTime - one.Time is < 0 or >= Button.SecondsToSee);
            freed.Add((PlaceOf(button), Clock.UnscaledTime, button.pays));
        }

        foreach (var child in element.children)
            if (child.IsShown) NoteFree(child);
    }

    /// <summary>An element goes, with all in it.</summary>
    internal void Forget(Element element)
    {
        if (element.IsShown) NoteFree(element);
        moving.RemoveAll(one => IsWithin(one, element));
        if (focused is not null && IsWithin(focused, element)) focused = null;
        foreach (var press in presses)
            if (press.Target is not null && IsWithin(press.Target, element))
                press.Target = null;
    }

    /// <summary>What was pressed has gone, and the finger is still there: whoever steers by it goes on.</summary>
    void FindHeir(Press press, Vector2 position)
    {
        var hit = Root.Hit(press.Start);
        if ((ControlOf(hit) is { TakesHeldPointer: true } stick ? stick : press.IsDrag ? FindBelow(hit, press.Start) : null) is { } heir) HandOver(press, heir, position);
    }

    /// <summary>A list around a pressed button takes the pointer over once it has moved: then the button isn't pressed any more. So does the stick below a sign.</summary>
    void FindDrag(Press press, Vector2 position)
    {
        var moved = position - press.Start;
        if (moved.Length() < Scroller.DragThreshold) return;
        for (var element = press.Hit; element is not null; element = element.Parent)
        {
            if (!element.TakesDrag(moved)) continue;
            press.IsDrag = true;
            if (element != press.Target) HandOver(press, element, position, from: position);
            return;
        }

        if (moved.Length() < (press.IsOfThumb ? ThumbThreshold : SteerThreshold)) return;
        press.IsDrag = true;
        if (press.Target is not { TakesHeldPointer: true } && FindBelow(press.Hit, press.Start) is { } stick) HandOver(press, stick, position);
        else if (press.Target is Button) LetGo(press, position);
    }

    /// <summary>A thumb that lies there to steer has pressed nothing.</summary>
    bool IsResting(Press press) => press is { IsOfThumb: true, IsDrag: false, Target: not (null or Button { repeats.Value: true } or { TakesHeldPointer: true }) }
        && Clock.UnscaledTime > press.Time + SecondsOfTap && FindBelow(press.Hit, press.Start) is not null;

    static void LetGo(Press press, Vector2 position)
    {
        press.Target?.OnPointer(PointerPhase.Cancelled, press.Target.FromCanvas(position));
        press.Target = null;
    }

    /// <summary>The stick that lies below what was pressed, with no page in between: pages cover all of the screen.</summary>
    Element? FindBelow(Element? hit, Vector2 start)
    {
        for (var above = hit; above is not null && above.Bounds.Height < size.Y * PartOfPage; above = above.Parent)
        {
            above.IsInert = true;
            var below = ControlOf(Root.Hit(start));
            above.IsInert = false;
            if (below is { TakesHeldPointer: true }) return below;
        }

        return null;
    }

    static void HandOver(Press press, Element heir, Vector2 position, Vector2? from = null)
    {
        LetGo(press, position);
        press.Target = heir;
        heir.OnPointer(PointerPhase.Pressed, heir.FromCanvas(from ?? press.Start));
        if (from is null) heir.OnPointer(PointerPhase.Moved, heir.FromCanvas(position));
    }

    static bool IsIn(Element? element, Func<Element, bool> whole)
    {
        while (element is not null && !whole(element)) element = element.Parent;
        return element is not null;
    }

    static bool IsWithin(Element? element, Element whole)
    {
        while (element is not null && element != whole) element = element.Parent;
        return element is not null;
    }

    static Element? Find(Element element, string text)
    {
        if (!element.IsShown || element.Opacity <= 0) return null;
        for (var i = element.children.Count - 1; i >= 0; i--)
            if (Find(element.children[i], text) is { } found)
                return found;
        if (element.name == text) return element;
        return element is Text shown && shown.Says(text) ? ControlOf(element) ?? element : null;
    }

    static Element? ControlOf(Element? element)
    {
        while (element is { IsControl: false }) element = element.Parent;
        return element;
    }

    internal static SKRect PlaceOf(Element element)
    {
        var (from, to) = (element.ToCanvas(default), element.ToCanvas(new Vector2(element.Bounds.Width, element.Bounds.Height)));
        return new SKRect(Math.Min(from.X, to.X), Math.Min(from.Y, to.Y), Math.Max(from.X, to.X), Math.Max(from.Y, to.Y));
    }

    sealed class Press
    {
        public required int Number { get; init; }

        public required Element? Hit { get; init; }

        public required Vector2 Start { get; init; }

        public required double Time { get; init; }

        public required bool IsOfThumb { get; init; }

        public Element? Target { get; set; }

        public bool IsDrag { get; set; }
    }

    /// <summary>The root of a layer.</summary>
    internal sealed class Canvas : Element
    {
        public new required ElementLayer Layer { get; init; }

        protected override void ArrangeContent(SKRect room)
        {
            var middle = SKRect.Create(room.MidX - ScreenLayers.LeastWidth / 2, room.Top, ScreenLayers.LeastWidth, room.Height);
            foreach (var child in children) child.ArrangeIn(middle, Anchor.Center);
        }
    }
}
