/*
 * Opens the list of locations, the video player and the teleport page. The list's task ends when
 * it is shown, the other two end when their page has closed.
 */
namespace Grellix.Game;

/// <summary>Ways to other places, and what is seen on them.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// Passed only as the opening time, so these pages close in the default 0.2 seconds.
    /// </summary>
    const float SceneFadeSeconds = 0.7f;

    public static Task<PageRoute> PushLocationsMenu(NavigatorState navigator) =>
        Shown(navigator, SlideDown("locations_menu", static route => new LocationsMenuWidget { OnClose = route.Close }));

    public static Task PushVideoPlayer(NavigatorState navigator, string template) =>
        Closed(navigator, Fade("video_player", route => new VideoPlayerWidget(template) { OnClose = route.Close }, SceneFadeSeconds));

    public static Task PushTeleportPopup(NavigatorState navigator, string template) =>
        Closed(navigator, Fade("teleport", route => new TeleportPopupWidget(template) { OnClose = route.Close }, SceneFadeSeconds));
}
