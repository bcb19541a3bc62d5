/*
 * Opens the reward track for a key under a name that holds the key, and gives back the route.
 */
namespace Grellix.Game;

/// <summary>Tracks of rewards.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushConstructionProgressUpgradesMenu(NavigatorState navigator, string key) =>
        Shown(navigator, SlideDown($"construction_progress_upgrades_menu_{key}", route => new ProgressUpgradeMenuWidget(key) { OnClose = route.Close }));
}
