/*
 * Opens a unit zone's timer page under a name with the zone's key, which tells zones apart.
 */
namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushUnitZoneGlobalTimerMenu(NavigatorState navigator, string unitZoneKey) =>
        Shown(navigator, SlideDown($"unit_zone_global_timer_{unitZoneKey}", route => new UnitZoneGlobalTimerMenuWidget(unitZoneKey) { OnClose = route.Close }));
}
