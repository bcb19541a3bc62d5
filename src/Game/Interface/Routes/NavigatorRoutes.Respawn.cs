namespace Grellix.Game;

/// <summary>The page of the dead.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>Only its button leads out.</summary>
    public static Task PushPlayerRespawnMenuAndWait(NavigatorState navigator, Action onRespawn) =>
        Closed(navigator, SlideDown("player_dead_screen", route => new PlayerDeadScreenWidget
        {
            OnRespawn = () =>
            {
                onRespawn();
                route.Close();
            },
        }, closesOnBack: false));
}
