/*
 * Fades, moves and scales widgets, by fixed values or by running animations. An animated value is
 * read inside followed actions, so each step of its source goes straight to the element without
 * building the widget again. The cross-fade drives its own animation and derives both children's
 * opacities from it.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>A value that stays, or one that is driven by an animation.</summary>
public readonly record struct Animated<T>(T Constant, IReactive<T>? Source = null)
{
    /// <summary>
    /// A source wins over the constant, which then goes unread.
    /// </summary>
    public T Value => Source is null ? Constant : Source.Value;

    public static implicit operator Animated<T>(T constant) => new(constant);
}

public static class AnimationExtensions
{
    /// <summary>The animation's own value.</summary>
    public static Animated<float> Follow(this IAnimation animation) => new(0, animation);

    /// <summary>From one value at 0 to another at 1.</summary>
    public static Animated<Vector2> Between(this IAnimation animation, Vector2 from, Vector2 to) => new(from, new Blend<Vector2>(animation, share => from + (to - from) * share));

    public static Animated<Vector3> Between(this IAnimation animation, Vector3 from, Vector3 to) => new(from, new Blend<Vector3>(animation, share => from + (to - from) * share));

    /// <summary>
    /// Stores nothing and computes at each read: from (0, 1) to (0, 0) at a share of 0.25 gives (0,
    /// 0.75).
    /// </summary>
    sealed class Blend<T>(IAnimation animation, Func<float, T> at) : IReactive<T>
    {
        public T Value => at(animation.Value);
    }
}

/// <summary>Fades, moves and scales its child.</summary>
public sealed record CompositeTransitionWidget(Widget? Child) : Widget
{
    public Animated<float> Opacity { get; set; } = 1;

    /// <summary>In parts of its own size, y upwards.</summary>
    public Animated<Vector2> Position { get; set; }

    /// <summary>
    /// Needs its start value: the struct's default would be a scale of zero. For Position that
    /// default is right, as it means no offset.
    /// </summary>
    public Animated<Vector3> Scale { get; set; } = Vector3.One;

    protected internal override WidgetState MakeState() => new CompositeTransitionState();
}

sealed class CompositeTransitionState : LayoutState<CompositeTransitionWidget>
{
    readonly ChildHolder child;

    public CompositeTransitionState() => child = Child(() => Widget.Child);

    /// <summary>
    /// Offset and scale don't count here, so neighbours keep their places during a transition.
    /// </summary>
    public override WidgetSize Size => child.State.Size;

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new MovedElement();
        // Followed apart from offset and scale, so a step of one animated value needn't set the
        // others.
        scope.Follow(() => element.Opacity = Widget.Opacity.Value);
        scope.Follow(() => element.Offset = Widget.Position.Value);
        scope.Follow(() =>
        {
            var size = Widget.Scale.Value;
            // The Z part isn't used.
            element.scale = new Vector2(size.X, size.Y);
            element.ChangeLook();
        });
        element.Add(Hold(scope, () => child.State));
        return element;
    }
}

sealed class MovedElement : LayerElement
{
    Vector2 offset;

    public Vector2 Offset
    {
        set
        {
            offset = value;
            Place();
        }
    }

    protected override void ArrangeContent(SkiaSharp.SKRect room)
    {
        base.ArrangeContent(room);
        // The offset is in parts of the element's size, so it has to be worked out again once that
        // is known or changes.
        Place();
    }

    void Place()
    {
        // For 200 by 100, an offset of (0, 1) gives (0, -100): one height up, as the screen's y
        // points down.
        var moved = offset * new Vector2(Bounds.Width, -Bounds.Height);
        if (at == moved) return;
        at = moved;
        ChangeLook();
    }
}

/// <summary>Shows one of two children and blends between them. Both keep their states.</summary>
public sealed record CrossFadeWidget(Widget First, Widget Second) : Widget
{
    public bool ShowsSecond { get; set; }

    public float Seconds { get; set; } = 0.2f;

    protected internal override WidgetState MakeState() => new CrossFadeState();
}

sealed class CrossFadeState : LayoutState<CrossFadeWidget>
{
    readonly ChildHolder first, second;

    public CrossFadeState() => (first, second) = (Child(() => Widget.First), Child(() => Widget.Second));

    /// <summary>
    /// Covers both children, so the size holds still while they blend.
    /// </summary>
    public override WidgetSize Size => WidgetSize.Cover(first.State.Size, second.State.Size);

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new LayerElement();
        var (one, other) = (Hold(scope, () => first.State), Hold(scope, () => second.State));
        element.Add(one);
        element.Add(other);

        AnimationController? animation = null;
        scope.Follow(() =>
        {
            var (showsSecond, seconds) = (Widget.ShowsSecond, Widget.Seconds);
            // Comes after the widget's values are read, so those are followed but the animation
            // isn't. Otherwise each of its steps would run this again and start another animation.
            using var untracked = Reactive.Untracked();
            // The first run starts at its end value and shows no blend. Later ones go on from
            // where the last animation stands, so turning back at 0.4 doesn't jump.
            var value = animation?.Value ?? (showsSecond ? 1 : 0);
            animation = new AnimationController(scope.Lifetime, seconds);
            animation.Jump(value);
            if (showsSecond) animation.Forward();
            else animation.Reverse();
            (one.IsInert, other.IsInert) = (showsSecond, !showsSecond);
        });
        // Has to be set up after the action above, whose first run makes the animation. At a value
        // of 0.3 the first child has an opacity of 0.7 and the second 0.3.
        scope.Follow(() =>
        {
            _ = Widget; // a new one may have brought a new animation
            (one.Opacity, other.Opacity) = (1 - animation!.Value, animation.Value);
        });
        return element;
    }
}
