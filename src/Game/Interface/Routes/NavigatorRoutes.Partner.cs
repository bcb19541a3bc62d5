/*
 * Opens the popup of the partner game; the task ends once it is closed.
 */
namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    public static Task PushPartnerPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("partner_game_popup", static route => new DazuvudOruzerPopupWidget { OnClose = route.Close }));
}
