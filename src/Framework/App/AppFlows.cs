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

public readonly record struct OpenEventInfoPopupFlow(string EventKey) : IFlow;

/// <summary>Shows rewards that were just received.</summary>
public readonly record struct OpenCollectCurrenciesScreenFlow(string DropsGuid, List<Drop> Drops, Action? OnFinish, ScreenType ScreenType) : IFlow;

public enum ScreenType
{
    General = 0,
    DailyMissions = 1,
    NoScreen = 2,
}

public readonly record struct OpenMinigameChooseUpgradePopupFlow(bool IsStartStrong) : IFlow;

public readonly record struct OpenPauseScreenFlow(float Timer, int ExecType) : IFlow;

/// <param name="Open">False closes the top screen instead.</param>
/// <param name="Automatic">Opened by the game, not by the player.</param>
public readonly record struct OpenDailyMissionsPopupFlow(bool Open, bool Automatic) : IFlow;

public readonly record struct OpenDailyMissionsEndPopupFlow(bool IsChestUnlockFlow, Action? OnFlowEnd) : IFlow;
