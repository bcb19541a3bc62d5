namespace Grellix.Game;

/// <summary>
/// Opens every page of the game, a line for each. A page closes itself through its route. Who awaits a method that ends
/// when the page is shown gets the route, and can close exactly this page.
/// </summary>
public static partial class NavigatorRoutes
{
    internal const float FadeSeconds = 0.2f;

    /// <summary>Closes the topmost page without an answer.</summary>
    public static void CloseWindow(NavigatorState navigator) => navigator.Pop();

    static async Task<PageRoute> Root(NavigatorState navigator, string name, Func<PageRoute, Widget> page)
    {
        var route = navigator.NewRoot(new PageRoute(new RouteSettings(name, ModalType.FullScreen), page));
        await route.Shown;
        return route;
    }

    static async Task<PageRoute> Shown(NavigatorState navigator, PageRoute route)
    {
        await navigator.Push(route).Shown;
        return route;
    }

    static Task Closed(NavigatorState navigator, PageRoute route) => navigator.Push(route).Closed;

    static SlideDownOverlayRoute SlideDown(
        string name, Func<PageRoute, Widget> page, string overlay = UiConstants.Views.BlackOverlay, bool disableCamera = false, bool closesOnBack = true) =>
        new(overlay, new RouteSettings(name), page, disableCamera) { ClosesOnBack = closesOnBack };

    static ScaleOutOverlayRoute ScaleOut(
        string name, Func<PageRoute, Widget> page, string overlay = UiConstants.Views.BlackOverlay, bool disableCamera = false, bool closesOnBack = true) =>
        new(overlay, new RouteSettings(name), page, disableCamera) { ClosesOnBack = closesOnBack };

    static FadeRoute Fade(string name, Func<PageRoute, Widget> page, float openSeconds = FadeSeconds, float closeSeconds = FadeSeconds, bool closesOnBack = true) =>
        new(new RouteSettings(name), page, openSeconds, closeSeconds) { ClosesOnBack = closesOnBack };
}
