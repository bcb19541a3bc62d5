namespace Grellix.Game;

/// <summary>Pages of events.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushEventMenu(NavigatorState navigator, string eventKey) =>
        Shown(navigator, SlideDown(EventMenuName(eventKey), route => new TimedEventMenuWidget(eventKey) { OnClose = route.Close }));

    /// <summary>True if the player wants to be shown what it is about. Closing the page is no wish.</summary>
    public static Task<bool> PushEventInfoPopup(NavigatorState navigator, string eventKey) => navigator.Push<bool>(
        SlideDown($"event_info_view_{eventKey}", route => new EventInfoPopupWidget(eventKey) { OnClose = route.Close, OnShow = () => route.Close(true) }));

    public static Task<PageRoute> PushMultiprogressEventPopup(NavigatorState navigator, string eventKey) =>
        Shown(navigator, SlideDown(EventMenuName(eventKey), route => new MultiprogressEventPopupWidget(eventKey) { OnClose = route.Close }));

    public static Task PushOpenMultiprogressPurchasePassPopup(NavigatorState navigator, string eventKey) =>
        Closed(navigator, SlideDown($"multiprogress_purchase_pass_view_{eventKey}", route => new MultiProgressTimeEventPurchasePassPopupWidget(eventKey) { OnClose = route.Close }));

    /// <summary>Whatever page the event has, it has this name.</summary>
    static string EventMenuName(string eventKey) => $"event_menu_{eventKey}";

    /// <summary>Also below others.</summary>
    public static bool IsEventMenuOpen(NavigatorState navigator, string eventKey)
    {
        foreach (var route in navigator.Routes)
            if (route.Name == EventMenuName(eventKey))
                return true;
        return false;
    }
}
