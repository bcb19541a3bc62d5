using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>
/// One element of the interface. Its fields are its attributes in template files. Whoever changes them from code calls
/// <see cref="ChangeLook"/>, or <see cref="ChangeLayout"/> where sizes depend on them.
/// </summary>
public abstract class Element : ITweened
{
    const float PopSeconds = 0.28f;
    const float SecondsToRest = 0.5f;

    /// <summary>The share of its room that a steady page which grows is content with.</summary>
    const float LeastBelow = 0.8f;

    public string name = "";

    /// <summary>On the root of a template: the views whose names it uses. The content check compares them.</summary>
    public string[] @for = [];

    /// <summary>On the root of a template: what it shows when it is looked at alone, such as "max_lvl=12; name=Nest".</summary>
    public string[] preview = [];
    public StyleNames style;

    /// <summary>Chooses a variant of the styles.</summary>
    public ViewText variant = ViewText.Empty;
    public Bound<bool> shown = true;

    /// <summary>Greyed out. It can still be pressed: the view decides what that means.</summary>
    public Bound<bool> dimmed;
    public Bound<float> opacity = 1;

    /// <summary>By content, if they aren't given here or by a style.</summary>
    public Extent? width, height;
    public Sides? padding;
    public Anchor? anchor;

    /// <summary>How far it stands from where its layout puts it, y downwards.</summary>
    public Vector2 at;

    /// <summary>In degrees, clockwise.</summary>
    public float turn;
    public Vector2 scale = Vector2.One;

    /// <summary>The point about which it turns and scales, in parts of its size.</summary>
    public Vector2 pivot = new(0.5f);

    /// <summary>Stays within the part of the window that nothing covers.</summary>
    public bool safe;

    /// <summary>Takes the whole width of the canvas, not only its middle.</summary>
    public bool wide;

    /// <summary>It shows itself unasked, perhaps right under a finger that steers. So in its first half second a press isn't meant for it.</summary>
    public bool unasked;

    /// <summary>How long that lasts. Where cards fly in, they first have to stand.</summary>
    public float unaskedSeconds = 0.5f;

    /// <summary>It lies where the thumb steers: only a short tap is meant for it, or a finger that holds a button which clicks on.</summary>
    public bool underThumb;

    /// <summary>Once it has come to rest its upper edge stays where it is, however high it becomes, as long as it fits there, or nearly so and has a list that scrolls. It never gets lower again: what fills it keeps its height, too.</summary>
    public bool steady;

    public List<Element> children = [];
    public List<Clip> clips = [];
    public List<ViewPart> parts = [];

    Animator? animator;
    (Vector2 At, float Turn, Vector2 Scale, float Opacity)? first;
    Element[] resized = [];
    int restingFrames;
    float popped = 1;
    double shownSince;
    Look? look;
    string? variantName;
    bool isArranged, hasUnarranged = true;
    SKRect steadyRoom;
    Measurement measured, measuredBefore; // a layout asks for the size in more than one room

    public Element? Parent { get; private set; }

    /// <summary>Its place in the parent, before it is moved, turned and scaled.</summary>
    public SKRect Bounds { get; private set; }

    public bool IsShown
    {
        get => shown.Value;
        set
        {
            if (shown.Value == value) return;
            if (!value) Layer?.NoteFree(this);
            shown = shown with { Value = value };
            shownSince = Clock.UnscaledTime;
            ChangeLayout();
        }
    }

    public float Opacity
    {
        get => opacity.Value;
        set
        {
            if (opacity.Value == value) return;
            opacity = opacity with { Value = value };
            ChangeLook();
        }
    }

    /// <summary>The same of all that is in it and no text: its words stay readable.</summary>
    public float OpacityBesideWords
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ChangeLook();
        }
    } = 1;

    /// <summary>So much of its height it takes. Of 0 nothing is left, not even a gap.</summary>
    public float Unfolded
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ChangeLayout();
        }
    } = 1;

    /// <summary>The layer that it is part of, or none.</summary>
    public ElementLayer? Layer
    {
        get
        {
            var element = this;
            while (element.Parent is { } parent) element = parent;
            return element is ElementLayer.Canvas canvas ? canvas.Layer : null;
        }
    }

    /// <summary>Its motions end when it leaves the screen.</summary>
    bool ITweened.IsAlive => Layer is not null;

    ITweened? ITweened.Above => Parent;

    /// <summary>Whether it has only just shown itself, see <see cref="unasked"/>.</summary>
    internal bool IsSurprising => unasked && Clock.UnscaledTime - shownSince < unaskedSeconds;

    internal Look Look => look ??= Styles.Current.Resolve(Parent?.Look, GetType().Name, style.ToString(), variantName ?? variant.Constant ?? "");

    /// <summary>Whether a press on it belongs to it or to what stands around it. Otherwise it goes through to what lies behind.</summary>
    public virtual bool IsSolid => Look.Panel is { Fill.A: > 0 };

    /// <summary>Whether it does something when it is pressed.</summary>
    public virtual bool IsControl => false;

    /// <summary>Whether it takes over a finger that is down already, when what was pressed has gone.</summary>
    public virtual bool TakesHeldPointer => false;

    /// <summary>Whether its edges cut off what it holds.</summary>
    protected virtual bool Clips => false;

    /// <summary>So much to its left is seen nevertheless.</summary>
    private protected virtual float SeenBeside => 0;

    /// <summary>Whether its content belongs to another view.</summary>
    protected virtual bool HoldsOtherViews => false;

    public void Add(Element child) => Insert(children.Count, child);

    public void Insert(int place, Element child)
    {
        var isOwn = child.Parent == this;
        var stays = child.Layer is { } layer && layer == Layer; // motions and presses go on
        child.Parent?.Remove(child, !stays);
        children.Insert(Math.Min(place, children.Count), child);
        child.Parent = this;
        child.Adopt();
        if (!isOwn) child.ForgetLook();
        ChangeLayout();
        if (!stays) child.WakeAll();
    }

    public void Remove(Element child) => Remove(child, true);

    void Remove(Element child, bool leaves)
    {
        if (!children.Remove(child)) return;
        if (leaves) Layer?.Forget(child);
        child.Parent = null;
        ChangeLayout();
    }

    /// <summary>The element of this name in the same template, this one included.</summary>
    public Element? Find(string name)
    {
        if (this.name == name) return this;
        if (HoldsOtherViews) return null;
        foreach (var child in children)
            if (child.Find(name) is { } found)
                return found;
        return null;
    }

    /// <summary>All elements of this name in the same template, in their order.</summary>
    public IEnumerable<Element> FindAll(string name)
    {
        if (this.name == name) yield return this;
        if (HoldsOtherViews) yield break;
        foreach (var child in children)
            foreach (var found in child.FindAll(name))
                yield return found;
    }

    /// <summary>It looks different now, in the same place.</summary>
    public void ChangeLook() => Layer?.ShowChange();

    /// <summary>Its size may be another one now.</summary>
    public void ChangeLayout()
    {
        ForgetSize();
        var depends = true;
        for (var element = this; element.Parent is { } parent; element = parent)
        {
            // A parent whose own size is given isn't measured again, it only arranges anew.
            if (depends)
            {
                parent.ForgetSize();
                depends = parent.Yields || !(parent.Width is { IsByContent: false, Fills: false } && parent.Height is { IsByContent: false, Fills: false });
            }
            else if (parent.hasUnarranged) break;
            parent.hasUnarranged = true;
        }

        Layer?.ShowChange(true);
    }

    /// <summary>Follows a view until the lifetime ends. Elements of other views in it have views of their own.</summary>
    public void Bind(IViewSource source, Lifetime lifetime) => Bind(source, new ViewScope(lifetime, 0));

    public void Bind(IViewSource source, ViewScope scope) => BindAll(new ViewBinder(source, scope));

    /// <summary>Its content is another one now. If that doesn't change its size, nothing else is laid out.</summary>
    protected void ChangeContent()
    {
        var (last, other) = (measured, measuredBefore);
        measured = measuredBefore = default;
        if (last.IsKnown && (!other.IsKnown || Measure(other.Room) == other.Size) && Measure(last.Room) == last.Size) ChangeLook();
        else ChangeLayout();
    }

    /// <summary>What this kind of element follows beyond what all do.</summary>
    protected virtual void OnBind(ViewBinder binder)
    {
    }

    /// <summary>The size that it wants in this room, its padding not counted.</summary>
    protected virtual Vector2 MeasureContent(Vector2 room)
    {
        var size = Vector2.Zero;
        foreach (var child in children) size = Vector2.Max(size, child.Measure(room));
        return size;
    }

    /// <summary>Places its children in the room within its padding.</summary>
    protected virtual void ArrangeContent(SKRect room)
    {
        foreach (var child in children) child.ArrangeIn(room, Anchor.Center);
    }

    /// <summary>Paints it in its own units: its upper left corner is 0, 0. The children follow.</summary>
    protected virtual void OnPaint(Painter painter, SKRect box)
    {
        if (Look.Panel is { } panel) painter.Panel(box, panel);
    }

    /// <summary>A pointer that was pressed on it moves, or leaves it again. The place is in its own units.</summary>
    protected internal virtual void OnPointer(PointerPhase phase, Vector2 place)
    {
    }

    /// <summary>Whether it takes over a pointer that was pressed on something in it and has moved so far, as a list does.</summary>
    protected internal virtual bool TakesDrag(Vector2 moved) => false;

    protected internal virtual void OnWheel(float amount)
    {
    }

    /// <summary>Whether the wheel moves it.</summary>
    protected internal virtual bool TakesWheel => false;

    /// <summary>Called while it has the keyboard, see <see cref="ElementLayer.Focused"/>.</summary>
    protected internal virtual void OnKey(KeyCode key)
    {
    }

    protected internal virtual void OnText(char letter)
    {
    }

    /// <summary>Moves on by itself. Called each frame after <see cref="Animate"/>, until it returns false.</summary>
    protected internal virtual bool OnFrame(float seconds) => false;

    protected void Animate()
    {
        restingFrames = 0;
        Layer?.Animate(this);
    }

    /// <summary>Plays its clips.</summary>
    public Animator Animator
    {
        get
        {
            if (animator is not null) return animator;
            var moved = clips.SelectMany(static clip => clip.keys).SelectMany(static key => key.values);
            resized = [.. moved.Where(static value => value.Name is not ("at" or "turn" or "scale" or "opacity" or "tint" or "share")).Select(static value => value.Target).OfType<Element>().Distinct()];
            return animator = new Animator { clips = clips };
        }
    }

    /// <summary>Says where it can be touched, if not everywhere.</summary>
    internal ImageAlphaHitThreshold? HitShape { get; set; }

    /// <summary>For clips that run while something holds.</summary>
    public void SetFlag(string flag, bool value) => SetNumber(flag, value ? 1 : 0);

    public void SetNumber(string number, float value)
    {
        Animator.SetNumber(number, value);
        Animate();
    }

    /// <summary>Plays a clip from its beginning, whatever it waits for.</summary>
    public void PlayClip(string clip)
    {
        Animator.Play(clip);
        Animate();
    }

    /// <summary>Starts the clip that waits for this, here or further in.</summary>
    public void SetTrigger(string trigger)
    {
        if (clips.Exists(clip => clip.on == trigger))
        {
            Animator.SetTrigger(trigger);
            Animate();
        }

        if (HoldsOtherViews) return;
        foreach (var child in children) child.SetTrigger(trigger);
    }

    /// <summary>Stops all motions. It and all in it stand as they did at the first call: for a view that is used again.</summary>
    public void Reset()
    {
        Unfolded = 1;
        if (first is null) first = (at, turn, scale, Opacity);
        else
        {
            Tween.StopAll(this);
            animator?.Rewind();
            (at, turn, scale, var shade) = first.Value;
            if (opacity.Expression is null) opacity = shade;
            if (clips.Count > 0) Animate();
            ChangeLook();
        }

        OnReset();
        if (HoldsOtherViews) return;
        foreach (var child in children) child.Reset();
    }

    protected virtual void OnReset()
    {
    }

    /// <summary>Grows from small to its size, a little beyond on the way: for what is new on the screen.</summary>
    public void PopIn()
    {
        popped = 0;
        Animate();
    }

    /// <summary>It was there, but nobody saw it until now, see <see cref="unasked"/>.</summary>
    public void Surprise() => shownSince = Clock.UnscaledTime;

    /// <summary>It is about to move out of sight: a tap that was meant for it means nothing that lies behind it.</summary>
    public void Vanish() => Layer?.NoteFree(this);

    internal bool Step(float seconds)
    {
        var goesOn = OnFrame(seconds) || popped < 1;
        popped = Math.Min(popped + seconds / PopSeconds, 1);
        return clips.Count > 0 && MoveClips(seconds) || goesOn;
    }

    private protected virtual bool IsGray => dimmed.Value;

    private protected Sides Padding => padding ?? Look.Padding;

    internal virtual Extent Width => width ?? Look.width ?? default;

    internal virtual Extent Height => height ?? Look.height ?? default;

    /// <summary>Whether a row or column keeps a place for it.</summary>
    internal virtual bool TakesRoom => IsShown && Unfolded > 0;

    /// <summary>What it holds decides whether it takes any room.</summary>
    internal virtual bool Yields => false;

    /// <summary>What holds nothing else, as the transition of a page, is as steady as that.</summary>
    bool IsSteady => steady || children is [{ IsSteady: true }];

    /// <summary>Takes no touch, with all in it, and lets it through to what lies behind.</summary>
    public bool IsInert { get; set; }

    /// <summary>Stands before its neighbours, whatever their order.</summary>
    public bool IsInFront { get; set; }

    internal Vector2 Measure(Vector2 room)
    {
        if (!IsShown) return default;
        if (measured.Holds(room)) return measured.Size;
        if (measuredBefore.Holds(room)) return measuredBefore.Size;

        var (across, along) = (Width, Height);
        var padding = Padding;
        var inner = new Vector2(across.Units > 0 ? across.Units : MathF.Min(room.X, Look.mostWidth ?? float.PositiveInfinity), along.Units > 0 ? along.Units : room.Y) - new Vector2(padding.Width, padding.Height);
        var content = MeasureContent(Vector2.Max(inner, default)) + new Vector2(padding.Width, padding.Height);
        measuredBefore = measured;
        measured = new Measurement(room, new Vector2(across.Units > 0 ? across.Units : content.X, (along.Units > 0 ? along.Units : content.Y) * Unfolded), true);
        return measured.Size;
    }

    /// <summary>Takes as much of the room as it wants, where it is anchored.</summary>
    internal void ArrangeIn(SKRect room, Anchor usual)
    {
        if (!IsShown) return;
        if (wide || safe) room = Adjust(room);
        var size = Measure(new Vector2(room.Width, room.Height));
        var (x, y) = ((int)(anchor ?? usual) % 3 / 2f, (int)(anchor ?? usual) / 3 / 2f);
        var taken = new Vector2(Width.Fills ? room.Width : Math.Min(size.X, Width.Units > 0 ? size.X : room.Width), Height.Fills ? room.Height : size.Y);
        var top = room.Top + (room.Height - taken.Y) * y;
        if (IsSteady)
        {
            var highest = Math.Min(top, room.Top); // one that is too high for its room stands over both edges
            if (steadyRoom == room && Clock.UnscaledTime - shownSince > SecondsToRest)
            {
                taken.Y = Math.Max(taken.Y, Bounds.Height);
                var below = room.Bottom - Bounds.Top;
                if (taken.Y > below && below > room.Height * LeastBelow && Measure(new Vector2(room.Width, below)).Y <= below) taken.Y = below; // its lists scroll a little sooner
                top = Math.Clamp(Bounds.Top, highest, Math.Max(room.Bottom - taken.Y, highest));
            }

            steadyRoom = room;
        }

        Arrange(SKRect.Create(room.Left + (room.Width - taken.X) * x, top, taken.X, taken.Y));
    }

    internal void Arrange(SKRect bounds)
    {
        var sameSize = isArranged && bounds.Width == Bounds.Width && bounds.Height == Bounds.Height;
        Bounds = bounds;
        if (!sameSize)
        {
            isArranged = true;
            var padding = Padding;
            ArrangeContent(new SKRect(padding.Left, padding.Top, Math.Max(bounds.Width - padding.Right, padding.Left), Math.Max(bounds.Height - padding.Bottom, padding.Top)));
        }
        else if (hasUnarranged)
        {
            foreach (var child in children)
                if (child.IsShown)
                    child.Arrange(child.Bounds);
        }

        hasUnarranged = false;
    }

    internal void Paint(Painter painter)
    {
        if (!IsShown || Opacity <= 0 || Bounds.Width <= 0 && children.Count == 0) return;

        var box = SKRect.Create(Bounds.Width, Bounds.Height);
        // In steps, so that letters of the same sizes are needed again and again.
        var size = popped < 1 ? scale * MathF.Round((0.6f + 0.4f * Curves.OutBack(popped)) * 32) / 32 : scale;
        using var place = painter.Place(new Vector2(Bounds.Left, Bounds.Top) + at, new Vector2(box.Width, box.Height) * pivot, turn, size.X, size.Y);
        if ((children.Count == 0 || Clips) && painter.IsHidden(box)) return;

        if (Opacity < 1 || IsGray)
        {
            using var group = painter.Group(HasWide() ? box with { Left = FromCanvas(default).X, Right = FromCanvas(ScreenLayers.Size).X } : box, Opacity, IsGray);
            PaintAll(painter, box);
        }
        else PaintAll(painter, box);
    }

    /// <summary>Something in it is as wide as the canvas. It has to fade as a whole.</summary>
    bool HasWide()
    {
        foreach (var child in children)
            if (child.IsShown && (child.wide || child.HasWide()))
                return true;
        return false;
    }

    void PaintAll(Painter painter, SKRect box)
    {
        var around = painter.OpacityBesideWords;
        painter.OpacityBesideWords *= OpacityBesideWords;
        if (painter.OpacityBesideWords < 1 && this is not Text)
        {
            using var group = painter.Group(box, painter.OpacityBesideWords);
            OnPaint(painter, box);
        }
        else OnPaint(painter, box);

        if (children.Count > 0 && Clips)
        {
            using var clip = painter.Clip(box with { Left = -SeenBeside }, Look.Panel?.Corner ?? 0);
            PaintChildren(painter);
        }
        else if (children.Count > 0) PaintChildren(painter);

        painter.OpacityBesideWords = around;
    }

    protected virtual void PaintChildren(Painter painter)
    {
        var hasFront = false;
        for (var i = 0; i < children.Count; i++)
        {
            if (children[i].IsInFront) hasFront = true;
            else children[i].Paint(painter);
        }

        for (var i = 0; hasFront && i < children.Count; i++)
            if (children[i].IsInFront)
                children[i].Paint(painter);
    }

    /// <summary>From the parent's units to its own.</summary>
    internal Vector2 ToLocal(Vector2 point)
    {
        var center = new Vector2(Bounds.Width, Bounds.Height) * pivot;
        point -= new Vector2(Bounds.Left, Bounds.Top) + at + center;
        if (turn != 0) point = Vector2.Transform(point, Matrix3x2.CreateRotation(-turn * MathF.PI / 180));
        if (scale != Vector2.One) point /= new Vector2(scale.X == 0 ? 1e-6f : scale.X, scale.Y == 0 ? 1e-6f : scale.Y);
        return point + center;
    }

    internal Vector2 ToParent(Vector2 point)
    {
        var center = new Vector2(Bounds.Width, Bounds.Height) * pivot;
        point = (point - center) * scale;
        if (turn != 0) point = Vector2.Transform(point, Matrix3x2.CreateRotation(turn * MathF.PI / 180));
        return point + new Vector2(Bounds.Left, Bounds.Top) + at + center;
    }

    /// <summary>A point of it on the canvas.</summary>
    public Vector2 ToCanvas(Vector2 point)
    {
        for (var element = this; element is not null; element = element.Parent) point = element.ToParent(point) + (element.Parent?.ContentOffset ?? default);
        return point;
    }

    public Vector2 FromCanvas(Vector2 point) => ToLocal(Parent is { } parent ? parent.FromCanvas(point) - parent.ContentOffset : point);

    /// <summary>The button in it at a place on the canvas, also while all of it has faded away.</summary>
    public Button? FindButton(Vector2 place)
    {
        place = FromCanvas(place) - ContentOffset;
        Element? hit = null;
        for (var i = children.Count - 1; i >= 0 && hit is null; i--) hit = HitChild(children[i], place);
        while (hit is not (null or Button)) hit = hit.Parent;
        return hit as Button;
    }

    /// <summary>Something solid in it lies so near a point of the canvas.</summary>
    public bool IsSolidNear(Vector2 place, float reach)
    {
        for (var angle = 0; angle < 360; angle += 45)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
            var point = FromCanvas(place + reach * new Vector2(cos, sin)) - ContentOffset;
            foreach (var child in children)
                if (HitChild(child, point) is not null) return true;
        }

        return false;
    }

    /// <summary>The topmost solid element at a point in the parent's units.</summary>
    internal Element? Hit(Vector2 point)
    {
        if (!IsShown || IsInert || Opacity <= 0) return null;
        point = ToLocal(point);
        var isInside = point.X >= 0 && point.Y >= 0 && point.X < Bounds.Width && point.Y < Bounds.Height;
        if (Clips && !(isInside || point.X < 0 && point.X >= -SeenBeside && point.Y >= 0 && point.Y < Bounds.Height)) return null;
        for (var i = children.Count - 1; i >= 0; i--)
            if (children[i].IsInFront && HitChild(children[i], point) is { } front)
                return front;
        for (var i = children.Count - 1; i >= 0; i--)
            if (HitChild(children[i], point) is { } found)
                return found;
        return isInside && (IsSolid || IsControl) && HitShape?.Covers(ToCanvas(point)) != false ? this : null;
    }

    /// <summary>How far its children are moved together.</summary>
    private protected virtual Vector2 ContentOffset => default;

    private protected virtual Element? HitChild(Element child, Vector2 point) => child.Hit(point);

    void BindAll(ViewBinder binder)
    {
        for (var i = 0; i < parts.Count; i++) parts[i].Bind(this, binder);
        binder.Follow(this, variant, SetVariant);
        binder.Follow(this, shown, value => IsShown = value);
        binder.Follow(this, dimmed, value =>
        {
            dimmed = dimmed with { Value = value };
            ChangeLook();
        });
        binder.Follow(this, opacity, value => Opacity = value);
        OnBind(binder);
        if (clips.Count > 0) BindClips(binder);
        if (HoldsOtherViews) return;
        for (var i = 0; i < children.Count; i++) children[i].BindAll(binder);
    }

    /// <summary>A clip starts on an event of the view or on a trigger from code, and runs while values of the view hold.</summary>
    void BindClips(ViewBinder binder)
    {
        Animator.Rewind();
        void Notify(string name) => binder.FindEvent(this, name)?.Raise();
        Animator.Notified += Notify;
        binder.Lifetime.Register(() => Animator.Notified -= Notify);
        foreach (var clip in clips)
        {
            if (clip.on.Length > 0) binder.Listen(clip.on, () => SetTrigger(clip.on));
            foreach (var name in clip.@while?.Names ?? [])
            {
                if (ViewExpression.Find(binder.Variables, name) is not { } variable) continue;
                var value = 0f;
                binder.Watch(this, () => value = variable.Number, () =>
                {
                    Animator.SetNumber(name, value);
                    Animate();
                }, () => value = 0);
            }
        }
    }

    bool MoveClips(float seconds)
    {
        Animator.Move(seconds);
        foreach (var element in resized) element.ChangeLayout();
        restingFrames = Animator.IsAtRest ? restingFrames + 1 : 0;
        return restingFrames < 3; // a clip that is over may hand on to another one
    }

    void SetVariant(ReadOnlySpan<char> name)
    {
        if (name.SequenceEqual(variantName)) return;
        variantName = name.ToString();
        ForgetLook();
        ChangeLayout();
    }

    internal void ForgetLook()
    {
        look = null;
        ForgetSize();
        foreach (var child in children)
            child.ForgetLook();
    }

    void ForgetSize()
    {
        measured = measuredBefore = default;
        isArranged = false;
    }

    /// <summary>Elements from a file know their children, but not yet their parents.</summary>
    internal void Adopt()
    {
        foreach (var child in children)
        {
            child.Parent = this;
            child.Adopt();
        }
    }

    void WakeAll()
    {
        if (Layer is null) return;
        shownSince = Clock.UnscaledTime;
        if (clips.Count > 0) Animate();
        foreach (var child in children) child.WakeAll();
    }

    SKRect Adjust(SKRect room)
    {
        var canvas = ScreenLayers.Size;
        var corner = Parent!.FromCanvas(default);
        var end = Parent.FromCanvas(canvas);
        if (wide) (room.Left, room.Right) = (corner.X, end.X);
        if (!safe) return room;
        var covered = ElementLayer.Covered;
        return new SKRect(Math.Max(room.Left, corner.X + covered.Left), Math.Max(room.Top, corner.Y + covered.Top),
            Math.Min(room.Right, end.X - covered.Right), Math.Min(room.Bottom, end.Y - covered.Bottom));
    }

    readonly record struct Measurement(Vector2 Room, Vector2 Size, bool IsKnown)
    {
        /// <summary>In a smaller room that is still large enough it takes the same size.</summary>
        public bool Holds(Vector2 room) => IsKnown && (room == Room || (room.X <= Room.X && room.Y <= Room.Y && Size.X <= room.X && Size.Y <= room.Y));
    }
}
