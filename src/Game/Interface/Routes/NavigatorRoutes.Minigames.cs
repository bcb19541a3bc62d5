namespace Grellix.Game;

/// <summary>The pages of the planets.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushMinigameTutorialPopup(NavigatorState navigator) =>
        Shown(navigator, SlideDown("minigame_tutorial_popup", static route => new MinigameTutorialPopupWidget { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameChooseUpgradePopup(NavigatorState navigator, FlowContext flowContext, bool isStartStrong) =>
        Closed(navigator, SlideDown("minigame_choose_upgrade_popup", route => new MinigameChooseUpgradePopupWidget(flowContext, isStartStrong) { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameSupplyDropPopup(NavigatorState navigator, FlowContext context) =>
        Closed(navigator, SlideDown("minigame_supply_drop_popup", route => new MinigameSupplyDropPopupWidget(context) { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameDeathPopup(NavigatorState navigator, FlowContext context) =>
        Shown(navigator, SlideDown("minigame_death_popup", route => new MinigameDeathPopupWidget(context) { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameVictoryPopup(NavigatorState navigator, FlowContext flowContext, IReadOnlyList<GeneralCurrency> load) =>
        Closed(navigator, SlideDown("minigame_victory_popup", route => new MinigameVictoryPopupWidget(flowContext) { Load = load, OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameQuitPopup(NavigatorState navigator, Action onQuit) =>
        Closed(navigator, SlideDown("minigame_quit_popup", route => new MinigameQuitPopupWidget { OnQuit = onQuit, OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameNewPlanetUnlockedPopup(NavigatorState navigator, MinigameEventModel? minigameEvent) =>
        Closed(navigator, SlideDown("minigame_new_planet_unlocked_popup", route => new MinigameNewPlanetUnlockedPopupWidget(minigameEvent) { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameGalaxyConqueredPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("minigame_galaxy_conquered_popup", static route => new MinigameGalaxyConqueredPopupWidget { OnClose = route.Close }, closesOnBack: false));
}
