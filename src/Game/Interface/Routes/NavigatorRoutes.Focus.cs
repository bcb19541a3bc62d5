namespace Grellix.Game;

/// <summary>What is written over the place while the camera shows something in it.</summary>
public static partial class NavigatorRoutes
{
    const string CameraFocusScreen = "camera_focus_screen", GateCameraFocusScreen = "gate_camera_focus_screen";

    /// <summary>Ends with the tap.</summary>
    public static Task PushCameraFocusScreenAndWait(NavigatorState navigator) =>
        Closed(navigator, Words(CameraFocusScreen, static route => new CameraFocusWidget { OnContinue = route.Close }));

    /// <summary>Ends with the tap, or by itself.</summary>
    public static Task PushCameraFocusScreenForAWhile(NavigatorState navigator) =>
        Closed(navigator, Words(CameraFocusScreen, static route => new CameraFocusWidget { OnContinue = route.Close, EndsByItself = true }));

    /// <summary>Stays until it is closed. Nobody can tap it away.</summary>
    public static Task<PageRoute> PushCameraFocusScreen(NavigatorState navigator) =>
        Shown(navigator, Words(CameraFocusScreen, static _ => new CameraFocusWidget { ViewReference = UiConstants.Views.CameraFocusViewNoContinue }, closesOnBack: true));

    /// <summary>Ends with the tap.</summary>
    public static Task PushGateCameraFocusScreenAndWait(NavigatorState navigator, int current, int total) =>
        Closed(navigator, Words(GateCameraFocusScreen, route => new GateFocusWidget(current, total) { OnContinue = route.Close }));

    static FadeRoute Words(string name, Func<PageRoute, Widget> page, bool closesOnBack = false) =>
        new(new RouteSettings(name), page, FadeSeconds, FadeSeconds) { ClosesOnBack = closesOnBack, IsInPassing = true };

#if DEVELOPERS
    /// <summary>As if they had been tapped away.</summary>
    public static void EndWordsOfFilm(NavigatorState navigator)
    {
        if (navigator.Top is { Name: CameraFocusScreen or GateCameraFocusScreen } words) words.Close();
    }
#endif
}
