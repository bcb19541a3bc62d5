/*
 * Opens the card of daily missions and its summary, and knows the card again by its route name,
 * whether to recognise it or to close it.
 */
namespace Grellix.Game;

/// <summary>The card of daily missions.</summary>
public static partial class NavigatorRoutes
{
    const string DailyMissionsScreen = "daily_missions_screen";

    public static Task<PageRoute> PushDailyMissionsScreen(NavigatorState navigator, bool automatic) =>
        Shown(navigator, SlideDown(DailyMissionsScreen, route => new DailyMissionsPopupWidget(automatic) { OnClose = route.Close }));

    public static bool IsDailyMissionsScreen(PageRoute route) => route.Name == DailyMissionsScreen;

    public static void CloseDailyMissionsScreen(NavigatorState navigator)
    {
        // Runs from the last index down, so a route that leaves the list on closing doesn't shift
        // those still to be checked. Index 0 is left out: with three routes, i is 2, then 1.
        for (var i = navigator.Count - 1; i > 0; i--)
            if (IsDailyMissionsScreen(navigator.Routes[i])) navigator.Routes[i].Close();
    }

    /// <summary>Ends when the summary was closed.</summary>
    public static Task PushDailyMissionsEndScreen(NavigatorState navigator, bool isChestUnlockFlow) =>
        Closed(navigator, SlideDown("daily_missions_end_screen", route => new DailyMissionsEndPopupWidget(isChestUnlockFlow) { OnClose = route.Close }));
}
