namespace Grellix.Framework;

/// <summary>Turns the loaded game into a running one, once per start.</summary>
public readonly record struct AppStartupFlow(string? Deeplink) : IFlow;

/// <summary>Looks what there is to show after a change: rewards, offers, tutorials.</summary>
public readonly record struct AppUpdateFlow : IFlow;

/// <summary>The window was minimised, or is back.</summary>
public readonly record struct AppPauseFlow(bool IsPaused) : IFlow;

/// <summary>Escape was pressed where there is nothing left to close.</summary>
public readonly record struct AppQuitFlow : IFlow;

/// <summary>Goes where a link leads that arrived while the game runs.</summary>
public readonly record struct AppDeeplinkFlow(string Deeplink) : IFlow;

/// <summary>Shows rewards that were just received.</summary>
public readonly record struct OpenCollectCurrenciesScreenFlow(string DropsGuid, List<Drop> Drops, Action? OnFinish, ScreenType ScreenType) : IFlow;

public enum ScreenType
{
    General = 0,
    DailyMissions = 1,
    NoScreen = 2,
}
