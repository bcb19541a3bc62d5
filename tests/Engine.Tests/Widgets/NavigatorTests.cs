/*
 * Checks how a navigator opens, closes and answers for its pages. Each test gets a fresh app whose
 * first page is "first", and reaches the navigator through a global key after one frame. A close
 * takes a page out of Routes at once, while its answer arrives with a later frame and its element
 * may stay on screen until it has faded. Tests therefore look at both sides: navigator.Count for
 * the routes and Pages for the elements.
 */
using System.Numerics;
using Grellix.Tests;

namespace Grellix.Engine.Tests;

public sealed class NavigatorTests
{
    readonly NavigatorState navigator;

    public NavigatorTests()
    {
        var key = new GlobalKey<NavigatorState>();
        _ = new WidgetApp(new NavigatorWidget(Route("first")) { Key = key }, Lifetime.Eternal);
        Frame.Turn(0.02);
        navigator = key.Current!;
    }

    [Fact]
    public void Pages_answer_wherever_they_stand()
    {
        // This page takes 0.2 s to close and lies under another one, yet it leaves Routes as soon
        // as Close is called.
        var lower = navigator.Push(Route("lower", 0.2f));
        var upper = navigator.Push<int>(Route("upper"));
        Frame.Turn(0.02);
        Assert.Equal("upper", navigator.Top.Name);

        lower.Close("answer");
        // The first answer counts; closing again changes nothing.
        lower.Close("again");
        Assert.Equal(["first", "upper"], navigator.Routes.Select(route => route.Name));
        navigator.Pop(7);
        navigator.Pop("the last one stays");
        Assert.Equal(1, navigator.Count);
        Assert.False(upper.IsCompleted); // nobody goes on inside the call

        Frame.Turn(0.02);
        Assert.Equal(7, upper.Done());
        Assert.Equal("answer", lower.Closed.Done());
    }

    [Fact]
    public void A_closing_page_fades_without_taking_touches_also_while_the_world_stands_still()
    {
        TimeScale.Pause("test");
        var solid = new ContainerWidget { Width = float.PositiveInfinity, Height = float.PositiveInfinity, BackgroundColor = Color.White };
        // The page fills the canvas, so a touch at any point of it would land there while the page
        // takes touches. Opening and closing take 0.1 s each, and ten frames of 0.02 s are enough
        // for either.
        var route = navigator.Push(new PageRoute(new RouteSettings("popup"), _ => solid, static (animation, page) => new CompositeTransitionWidget(page) { Opacity = animation.Follow() }, 0.1f, 0.1f));
        for (var i = 0; i < 10; i++) Frame.Turn(0.02);
        var layer = ScreenLayers.All[^1];
        Assert.True(layer.Takes(new Vector2(500, 500)));

        route.Close();
        Frame.Turn(0.02);
        Assert.False(layer.Takes(new Vector2(500, 500)));
        // The route is closed but its element is still there, fading. So it is the closing that
        // stops the touches, not the removal of the element.
        Assert.True(Pages(layer) == 2);
        for (var i = 0; i < 10; i++) Frame.Turn(0.02);
        Assert.Equal(1, Pages(layer));
        TimeScale.Resume("test");
    }

    /// <summary>Whoever waits for its answer goes on.</summary>
    [Fact]
    public void A_page_that_cannot_be_built_closes_itself()
    {
        using var log = new LogCapture();
        var broken = navigator.Push<int>(new PageRoute(new RouteSettings("broken"), static _ => throw new InvalidOperationException("no page")));
        for (var i = 0; i < 3; i++) Frame.Turn(0.02);
        // The waiting side gets 0, the default of int, as no page could give an answer. Three
        // frames leave a single message, so the failing build is not tried anew in each of them.
        Assert.Equal((0, 1), (broken.Done(), navigator.Count));
        Assert.Single(log.Messages);
    }

    [Fact]
    public void The_back_key_runs_the_pages_own_close_action()
    {
        Assert.False(navigator.Back()); // the first page stays
        var route = navigator.Push(Route("popup"));
        // A page ignores the back key until ClosesOnBack is set.
        Assert.False(navigator.Back());
        route.ClosesOnBack = true;
        var closed = 0;
        route.OnBack(Lifetime.Eternal, () =>
        {
            // Counts the calls, to show that the second Back, with the popup gone, no longer
            // reaches this action.
            closed++;
            route.Close();
        });
        Assert.True(navigator.Back());
        Assert.False(navigator.Back());
        Assert.Equal((1, 1), (closed, navigator.Count));
    }

    [Fact]
    public void A_new_root_ends_all_other_pages_without_an_answer()
    {
        var popup = navigator.Push<int>(Route("popup", 0.5f));
        navigator.NewRoot(Route("root"));
        // Two frames make 0.04 s, far less than the popup's 0.5 s. That a single element is left
        // shows that a new root doesn't wait for the others to fade.
        Frame.Turn(0.02);
        Frame.Turn(0.02);
        Assert.Equal("root", Assert.Single(navigator.Routes).Name);
        Assert.Equal(0, popup.Done());
        Assert.Equal(1, Pages(ScreenLayers.All[^1]));
    }

    /// <summary>
    /// Counts page elements, fading ones included. The path follows how the app and the navigator
    /// nest their elements, so it has to change along with that nesting.
    /// </summary>
    static int Pages(ScreenLayer layer) => ((Templates.ElementLayer)layer).Root.children[0].children[0].children.Count;

    static PageRoute Route(string name, float seconds = 0) => new(new RouteSettings(name), static _ => new SpacerWidget(10, 10), null, seconds, seconds);
}
