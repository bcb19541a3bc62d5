/*
 * Opens the info popup of the cookie factory; the task ends once the popup is closed.
 */
namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    public static Task PushCookieFactoryInfoPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("cookie_factory_info", static route => new CookieFactoryInfoPopupWidget { OnClose = route.Close }));
}
