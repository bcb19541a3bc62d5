namespace Grellix.Game;

/// <summary>Pages of events.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushEventMenu(NavigatorState navigator, string eventKey) =>
        Shown(navigator, SlideDown(EventMenuName(eventKey), route => new TimedEventMenuWidget(eventKey) { OnClose = route.Close }));

    public static Task PushEventInfoPopup(NavigatorState navigator, string eventKey) =>
        Closed(navigator, SlideDown($"event_info_view_{eventKey}", route => new EventInfoPopupWidget(eventKey) { OnClose = route.Close }));

    /// <summary>Whatever page the event has, it has this name.</summary>
    static string EventMenuName(string eventKey) => $"event_menu_{eventKey}";

    public static bool IsEventMenuOnTop(NavigatorState navigator, string eventKey) => navigator.Top.Name == EventMenuName(eventKey);
}
