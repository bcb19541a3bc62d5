/*
 * Opens the pages about ranks: the main popup goes through Shown and doesn't hold up its caller,
 * while the others end only when they have been closed.
 */
namespace Grellix.Game;

/// <summary>The ranks.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// Links the push to IsAscendScreen, which goes by this name alone.
    /// </summary>
    const string AscendScreen = "ascend_popup";

    public static Task PushAscendPopupScreen(NavigatorState navigator) => Shown(navigator, SlideDown(AscendScreen, static route => new AscendPopupWidget { OnClose = route.Close }));

    public static bool IsAscendScreen(PageRoute route) => route.Name == AscendScreen;

    public static Task PushAscendInfoPopup(NavigatorState navigator) => Closed(navigator, SlideDown("ascend_info", static route => new AscendInfoPopupWidget { OnClose = route.Close }));

    /// <summary>
    /// Bears the same route name as the info popup, so a search by name can't tell the two apart.
    /// </summary>
    public static Task PushAscendUnlockedPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("ascend_info", static route => new AscendUnlockedPopupWidget { OnClose = route.Close }));

    public static Task PushAscendRankUpPopup(NavigatorState navigator, AscendTierModel row) =>
        Closed(navigator, Fade("ascend_rank_up_popup", route => new AscendRankUpPopupWidget(row) { OnClose = route.Close }));
}
