/*
 * Gives pages their ways to come and go: each route hands PageRoute a function that takes an
 * animation and the page, and wraps the page in a widget whose opacity, position or scale follows
 * that animation. The overlay routes put this widget inside an OverlayWidget that gets the same
 * animation. What a transition needs is fixed when its route is made.
 */
using System.Numerics;

namespace Grellix.Framework;

/// <summary>Fades in and out.</summary>
public sealed class FadeRoute(RouteSettings settings, Func<PageRoute, Widget> page, float transitionDuration, float reverseTransitionDuration)
    : PageRoute(settings, page, Fade, transitionDuration, reverseTransitionDuration)
{
    public static PageTransition Fade { get; } = static (animation, page) => new CompositeTransitionWidget(page) { Opacity = animation.Follow() };
}

/// <summary>Comes in from the right.</summary>
public sealed class SlideRightRoute(RouteSettings settings, Func<PageRoute, Widget> page, float transitionDuration, float reverseTransitionDuration)
    : PageRoute(settings, page, SlideRight, transitionDuration, reverseTransitionDuration)
{
    public static PageTransition SlideRight { get; } =
        static (animation, page) => new CompositeTransitionWidget(page) { Position = animation.Between(new Vector2(1, 0), Vector2.Zero) };
}

/// <summary>Rises a little into its place while it fades in: so little that a tap hits what one has seen.</summary>
public sealed class SlideDownRoute(RouteSettings settings, Func<PageRoute, Widget> page) : PageRoute(settings, page, Slide, 0.15f, 0.15f)
{
    /// <summary>
    /// Shared with SlideDownOverlayRoute, so a change here alters the slide with and without an
    /// overlay.
    /// </summary>
    internal static Widget Slide(IAnimation animation, Widget page) =>
        new CompositeTransitionWidget(page) { Opacity = animation.Follow(), Position = animation.Between(new Vector2(0, -0.04f), Vector2.Zero) };
}

/// <summary>The same over an overlay.</summary>
public sealed class SlideDownOverlayRoute(string overlayView, RouteSettings settings, Func<PageRoute, Widget> page, bool disableCamera = false)
    : PageRoute(settings, page, BuildSlideOverlayTransition(overlayView, disableCamera), 0.15f, 0.15f)
{
    /// <summary>
    /// The function is built for each route because it captures the view and the camera switch.
    /// Static, since it runs while the base constructor's arguments are made, before the instance
    /// can be used.
    /// </summary>
    static PageTransition BuildSlideOverlayTransition(string overlayView, bool disableCamera) =>
        (animation, page) => new OverlayWidget(animation, overlayView) { DisableCamera = disableCamera, Child = SlideDownRoute.Slide(animation, page) };
}

/// <summary>Grows into its place over an overlay, a little too far at first.</summary>
public sealed class ScaleOutOverlayRoute(string overlayView, RouteSettings settings, Func<PageRoute, Widget> page, bool disableCamera = false)
    : PageRoute(settings, page, BuildSlideOverlayTransition(overlayView, disableCamera), 0.25f, 0.15f)
{
    static readonly Curve back = static time => Curves.OutBack(time, 3.5f);

    /// <summary>
    /// This one scales, whatever its name says. Only the scale goes through the curve; opacity
    /// follows the plain animation, so the overshoot doesn't reach it.
    /// </summary>
    static PageTransition BuildSlideOverlayTransition(string overlayView, bool disableCamera) => (animation, page) => new OverlayWidget(animation, overlayView)
    {
        DisableCamera = disableCamera,
        Child = new CompositeTransitionWidget(page)
        {
            Opacity = animation.Follow(),
            Scale = new CurvedAnimation(animation, back).Between(new Vector3(0.8f), Vector3.One),
        },
    };
}
