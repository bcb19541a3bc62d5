/*
 * Shows how a reactor's work ended, on a page that the widget closes itself through OnComplete.
 */
namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushReactorMessage(NavigatorState navigator, string reactorKey, bool success) =>
        Shown(navigator, SlideDown($"reactor_message_{reactorKey}", route => new ReactorMessageWidget(reactorKey) { Success = success, OnComplete = route.Close }));
}
