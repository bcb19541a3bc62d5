/*
 * Opens the pages for drops and collected currencies, and a pause screen. Each task here comes
 * from Closed, so whoever awaits it goes on only after the page is gone, and gets no route.
 */
namespace Grellix.Game;

/// <summary>Rewards.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>Its words stand free over the place.</summary>
    public const string DropsMenu = "drops_menu";

    /// <summary>
    /// The overlay is chosen before the push, so Count leaves this page out: with one route open it
    /// is BlackOverlay, with two DeepOverlay. A transparent background goes before both.
    /// </summary>
    public static Task PushDropsMenu(NavigatorState navigator, string dropGuid, bool transparentBg) => Closed(navigator, SlideDown(
        DropsMenu, route => new DropMenuWidget(dropGuid) { OnClose = route.Close },
        transparentBg ? UiConstants.Views.TransparentOverlay : navigator.Count > 1 ? UiConstants.Views.DeepOverlay : UiConstants.Views.BlackOverlay));

    public static Task PushDropLootboxMenu(NavigatorState navigator, string dropGuid)
    {
        // Back doesn't close this page, so the widget's OnClose has to.
        var route = ScaleOut(
            "drop_lootbox_menu", route => new DropAnimationMenuWidget(dropGuid) { OnClose = route.Close }, UiConstants.Views.LootboxOverlay, disableCamera: true, closesOnBack: false);
        route.HidesOthers = true; // the set piece stands in the world
        return Closed(navigator, route);
    }

    public static Task PushCurrenciesCollectPopup(NavigatorState navigator, CollectedCurrencies collected, ScreenType screenType) => Closed(navigator, SlideDown(
        "collect_screen", route => new CollectCurrenciesWidget(collected, screenType) { OnClose = route.Close }, UiConstants.Views.TransparentOverlayNoRaycastBlocks));

    public static Task PushPauseScreen(NavigatorState navigator, float timer, ExecuteWhilePausedType executeWhilePausedType) => Closed(navigator, SlideDown(
        "pause_screen", route => new UniversalPauseScreenWidget(timer, executeWhilePausedType) { OnClose = route.Close }, UiConstants.Views.TransparentOverlayNoRaycastBlocks));
}
