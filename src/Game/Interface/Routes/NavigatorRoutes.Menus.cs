/*
 * Starts new roots and opens the dialogs, covers and HUD menus above them. Each method joins a
 * route name, a transition and a widget, then pushes the result: through Shown the caller gets the
 * route, through Closed the task ends when the page is closed, and Alert ends with a bool. Covers
 * and toasts don't close on back, so the caller or the widget has to end them.
 */
namespace Grellix.Game;

/// <summary>Roots, dialogs, overlays of the world and the menus of the HUD.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// Links PushLoadingScreen to IsLoadingScreen, which knows the cover by this name alone.
    /// </summary>
    const string CoverScreen = "loading_screen";

    public static Task<PageRoute> NewRootEmpty(NavigatorState navigator) => Root(navigator, "empty", static _ => new EmptyWidget());

    /// <summary>The interface over the place. It takes the place of all pages.</summary>
    public static Task<PageRoute> NewRootMainMenu(NavigatorState navigator) => Root(navigator, "main_menu", static _ => new MainMenuContainerWidget());

    /// <summary>
    /// The dialog itself decides, by IsCloseable, whether back may close it. Its title is part of
    /// the route name.
    /// </summary>
    public static Task<bool> Alert(NavigatorState navigator, AlertDialogWidget dialog) =>
        navigator.Push<bool>(ScaleOut($"alert_{dialog.Title}", _ => dialog, closesOnBack: dialog.IsCloseable));

    /// <summary>
    /// The widget gets no callback to close itself, so the caller should keep the returned route to
    /// lift the cover again.
    /// </summary>
    public static Task<PageRoute> PushFadeOut(NavigatorState navigator, float enterDuration, float exitDuration) =>
        Shown(navigator, Fade("fade_out", static _ => new FadeOutWidget(), enterDuration, exitDuration, closesOnBack: false));

    public static bool IsLoadingScreen(PageRoute route) => route.Name == CoverScreen;

    public static Task<PageRoute> PushLoadingScreen(NavigatorState navigator, float enterDuration, float exitDuration) =>
        Shown(navigator, Fade(CoverScreen, static _ => new LoadingScreenWidget(), enterDuration, exitDuration, closesOnBack: false));

    public static Task<PageRoute> PushSettingsMenu(NavigatorState navigator) =>
        Shown(navigator, SlideDown("settings_menu", static route => new SettingsMenuWidget { OnClose = route.Close }));

    public static Task PushSupportPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("settings_support_popup", static route => new SupportPopupWidget { OnClose = route.Close }));

    public static Task<PageRoute> PushStatsMenu(NavigatorState navigator) =>
        Shown(navigator, SlideDown("stats_menu", static route => new StatsMenuWidget { OnClose = route.Close }));

    /// <summary>
    /// The header is part of the name, so details under different headers are different routes.
    /// </summary>
    public static Task<PageRoute> PushBoostDetailsMenu(NavigatorState navigator, string header, BoostDetails details, BoostOutputType outputType = BoostOutputType.Value) =>
        Shown(navigator, SlideDown($"boost_details_menu_{header}", route => new BoostDetailsMenuWidget(header, details) { OutputType = outputType, OnClose = route.Close }));

    /// <summary>
    /// Back doesn't close it; the widget does, through OnClose.
    /// </summary>
    public static Task PushToastPopup(NavigatorState navigator, string messageKey, bool hasButton, double waitSeconds, double buttonDelaySeconds) =>
        Closed(navigator, Fade("toast_popup", route => new ToastPopupWidget(messageKey, hasButton, waitSeconds, buttonDelaySeconds) { OnClose = route.Close }, closesOnBack: false));

    /// <param name="navigator">Where.</param>
    /// <param name="onClose">Called when the menu has been closed.</param>
    /// <param name="opensAt">The display key of the upgrade that is seen first.</param>
    public static Task<PageRoute> PushUpgradesMenu(NavigatorState navigator, Action? onClose, string? opensAt = null) => Shown(navigator, SlideDown(UpgradesMenuWidget.Page, route => new UpgradesMenuWidget
    {
        OpensAt = opensAt,
        OnClose = () =>
        {
            // The menu is told to close before onClose runs, so whatever the caller does there,
            // such as opening another page, comes after.
            route.Close();
            onClose?.Invoke();
        },
    }));
}
