/*
 * Opens an offer of a booster, either by its spawn key or from a model; both tasks end on closing.
 */
namespace Grellix.Game;

/// <summary>Offers of boosters.</summary>
public static partial class NavigatorRoutes
{
    public static Task PushBoosterSpawnPopup(NavigatorState navigator, string boosterSpawnKey) =>
        Closed(navigator, ScaleOut("booster_spawner", route => new BoosterSpawnPopupWidget(boosterSpawnKey) { OnClose = route.Close }));

    /// <summary>
    /// Same route name as the spawn popup, with a different widget.
    /// </summary>
    public static Task PushBoosterPopup(NavigatorState navigator, TimedLimitedBoosterModel booster) =>
        Closed(navigator, ScaleOut("booster_spawner", route => new BoosterPopupWidget(booster) { OnClose = route.Close }));
}
