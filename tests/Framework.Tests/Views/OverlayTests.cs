/*
 * Checks when overlays stop the camera from drawing the world and how the scale of an opening page
 * moves. Both tests turn frames by hand, so lengths of animations decide what is expected at each
 * step.
 */
using System.Numerics;

namespace Grellix.Framework.Tests;

public class OverlayTests
{
    [Fact]
    public void The_world_isnt_drawn_while_an_overlay_covers_it_wholly() => OwnThread.Run(() =>
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        StateProvider.Shared.Register(typeof(OverlayWidget), static () => new OverlayState());
        var key = new GlobalKey<NavigatorState>();
        _ = new WidgetApp(new NavigatorWidget(new PageRoute(new RouteSettings("first"), static _ => new EmptyWidget())) { Key = key }, Lifetime.Eternal);
        Frame.Turn(0.02);
        Assert.Same(camera, Camera.Main);

        var lower = key.Current!.Push(new SlideDownOverlayRoute("", new RouteSettings("shop"), static _ => new EmptyWidget(), disableCamera: true));
        Frame.Turn(0.1);
        // The camera's layers are filled only while the world is hidden; a half-open overlay still
        // shows it.
        Assert.Empty(camera.layers); // still opening
        Turn();
        var upper = key.Current.Push(new ScaleOutOverlayRoute("", new RouteSettings("box"), static _ => new EmptyWidget(), disableCamera: true));
        Turn();
        Assert.NotEmpty(camera.layers);
        Assert.Equal(Color.Black, camera.background);

        lower.Close();
        Turn();
        // The upper overlay still covers everything, so closing the lower one changes nothing.
        Assert.NotEmpty(camera.layers);
        upper.Close();
        Frame.Turn(0.02);
        Assert.Empty(camera.layers); // as soon as it begins to close
        Assert.Null(camera.background);
    });

    [Fact]
    public void A_page_grows_a_little_too_far_and_shrinks_straight()
    {
        var lifetime = new LifetimeController();
        var animation = new AnimationController(lifetime.Lifetime, 0.25f, 0.15f);
        var scale = new CurvedAnimation(animation, static time => Curves.OutBack(time, 3.5f)).Between(new Vector3(0.8f), Vector3.One);
        animation.Forward();
        var largest = 0f;
        // 0.3 seconds, a little more than the 0.25 of the way forward, so the scale has come to
        // rest at exactly 1.
        for (var i = 0; i < 30; i++)
        {
            Frame.Turn(0.01);
            largest = Math.Max(largest, scale.Value.X);
        }

        Assert.InRange(largest, 1.02f, 1.1f);
        Assert.Equal((1, true), (scale.Value.X, animation.IsCompleted));
        animation.Reverse();
        for (var i = 0; i < 5; i++) Frame.Turn(0.015);
        // 5 frames of 0.015 are half of the 0.15 back. Halfway between 1 and 0.8 is 0.9, which
        // holds only if the way back ignores the curve.
        Assert.Equal(0.9f, scale.Value.X, 0.001f);
        lifetime.End();
    }

    static void Turn()
    {
        // 0.4 seconds, enough for an overlay to finish opening or closing.
        for (var i = 0; i < 20; i++) Frame.Turn(0.02);
    }
}
