/*
 * Opens the pages around the planets: the choice of a planet, the tutorial, the choices and
 * results of a run, and the end of an event. Most tasks end on closing, and one ends with an
 * answer; the selection, tutorial and death pages go through Shown, so their callers go on while
 * the page is open. Pages that belong to a run don't close on back and are left through the
 * callbacks given to their widgets.
 */
namespace Grellix.Game;

/// <summary>The pages of the planets.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// Shared by the list for an event and the debug selector, so PushMinigameEventEndedPopup
    /// replaces either of them.
    /// </summary>
    const string PlanetSelection = "minigame_skirmora_selection_popup";

    /// <summary>In place of the list of planets, if that is open.</summary>
    public static Task PushMinigameEventEndedPopup(NavigatorState navigator, TimedEventModel eventModel)
    {
        // Pop takes off the top page, whatever it is, so without this check another page would be
        // lost. A list that lies beneath another page stays where it is.
        if (navigator.Top.Name == PlanetSelection) navigator.Pop();
        return Closed(navigator, SlideDown(EventMenuName(eventModel.Key), route => new MinigameEventEndedPopupWidget(eventModel) { OnClose = route.Close }));
    }

    public static Task PushMinigamePlanetSelectionScreen(NavigatorState navigator, TimedEventModel timedEvent) =>
        Shown(navigator, SlideDown(PlanetSelection, route => new MinigamePlanetSelectionPopupWidget(timedEvent) { OnClose = route.Close }));

    public static Task PushMinigameDebugPlanetSelectorScreen(NavigatorState navigator) =>
        Closed(navigator, SlideDown(PlanetSelection, static route => new MinigameGalaxySkirmoraSelectionScreenWidget { OnClose = route.Close }));

    /// <summary>
    /// Gives back the route, so the caller can close the tutorial or wait for its end.
    /// </summary>
    public static Task<PageRoute> PushMinigameTutorialPopup(NavigatorState navigator) =>
        Shown(navigator, SlideDown("minigame_tutorial_popup", static route => new MinigameTutorialPopupWidget { OnClose = route.Close }, closesOnBack: false));

    /// <summary>The same for who asks for it: he may close it like any other page.</summary>
    public static Task PushMinigameInfoPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("minigame_info_popup", static route => new MinigameTutorialPopupWidget { OnClose = route.Close }));

    /// <summary>
    /// Back is off, since closing that way would end the task without going through the widget's
    /// own choice.
    /// </summary>
    public static Task PushMinigameChooseUpgradePopup(NavigatorState navigator, FlowContext flowContext, bool isStartStrong) =>
        Closed(navigator, SlideDown("minigame_choose_upgrade_popup", route => new MinigameChooseUpgradePopupWidget(flowContext, isStartStrong) { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameSupplyDropPopup(NavigatorState navigator, FlowContext context) =>
        Closed(navigator, SlideDown("minigame_supply_drop_popup", route => new MinigameSupplyDropPopupWidget(context) { OnClose = route.Close }, closesOnBack: false));

    /// <summary>
    /// Unlike the victory popup, this isn't awaited until it closes: the task says only that the
    /// page is shown.
    /// </summary>
    public static Task PushMinigameDeathPopup(NavigatorState navigator, FlowContext context) =>
        Shown(navigator, SlideDown("minigame_death_popup", route => new MinigameDeathPopupWidget(context) { OnClose = route.Close }, closesOnBack: false));

    public static Task PushMinigameVictoryPopup(NavigatorState navigator, FlowContext flowContext, IReadOnlyList<GeneralCurrency> load) =>
        Closed(navigator, SlideDown("minigame_victory_popup", route => new MinigameVictoryPopupWidget(flowContext) { Load = load, OnClose = route.Close }, closesOnBack: false));

    /// <summary>
    /// Nothing here closes the page when OnQuit runs; closing is left to OnClose, which the widget
    /// gets separately.
    /// </summary>
    public static Task PushMinigameQuitPopup(NavigatorState navigator, Action onQuit) =>
        Closed(navigator, SlideDown("minigame_quit_popup", route => new MinigameQuitPopupWidget { OnQuit = onQuit, OnClose = route.Close }, closesOnBack: false));

    /// <summary>
    /// The answer travels with the closing: the bool that the widget gives to OnResult goes to
    /// route.Close and becomes the result of the task. If it passes true, the caller gets true.
    /// </summary>
    public static Task<bool> PushMinigameNewPlanetUnlockedPopup(NavigatorState navigator, MinigameEventModel? minigameEvent) => navigator.Push<bool>(SlideDown(
        "minigame_new_planet_unlocked_popup", route => new MinigameNewPlanetUnlockedPopupWidget(minigameEvent) { OnResult = fliesOn => route.Close(fliesOn) }, closesOnBack: false));

    public static Task PushMinigameGalaxyConqueredPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("minigame_galaxy_conquered_popup", static route => new MinigameGalaxyConqueredPopupWidget { OnClose = route.Close }, closesOnBack: false));
}
