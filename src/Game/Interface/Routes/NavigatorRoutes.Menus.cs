namespace Grellix.Game;

/// <summary>Roots, dialogs, overlays of the world and the menus of the HUD.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> NewRootEmpty(NavigatorState navigator) => Root(navigator, "empty", static _ => new EmptyWidget());

    /// <summary>The interface over the place. It takes the place of all pages.</summary>
    public static Task<PageRoute> NewRootMainMenu(NavigatorState navigator) => Root(navigator, "main_menu", static _ => new MainMenuContainerWidget());

    public static Task<bool> Alert(NavigatorState navigator, AlertDialogWidget dialog) =>
        navigator.Push<bool>(ScaleOut($"alert_{dialog.Title}", _ => dialog, closesOnBack: dialog.IsCloseable));

    public static Task<PageRoute> PushFadeOut(NavigatorState navigator, float enterDuration, float exitDuration) =>
        Shown(navigator, Fade("fade_out", static _ => new FadeOutWidget(), enterDuration, exitDuration));

    public static Task<PageRoute> PushLoadingScreen(NavigatorState navigator, float enterDuration, float exitDuration) =>
        Shown(navigator, Fade("loading_screen", static _ => new LoadingScreenWidget(), enterDuration, exitDuration));
}
