/*
 * Opens the pages of the forge above those already there. The menu and the craft confirmation hand
 * their route to the caller; the selection is awaited for an answer.
 */
namespace Grellix.Game;

/// <summary>The forge.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushArtefactsMenu(NavigatorState navigator) =>
        Shown(navigator, SlideDown("artefacts_menu", static route => new ArtefactMenuWidget { OnClose = route.Close }));

    /// <summary>
    /// The plan's key isn't part of the route name, so confirmations of different plans look alike
    /// by name.
    /// </summary>
    public static Task<PageRoute> PushArtefactCraftConfirmation(NavigatorState navigator, string planKey) =>
        Shown(navigator, SlideDown("artefact_craft_confirmation", route => new ArtefactCraftConfirmationMenuWidget(planKey) { OnClose = route.Close }));

    /// <summary>Ends with the id of the artefact that the player has chosen.</summary>
    public static Task<string?> PushArtefactSelect(NavigatorState navigator) =>
        navigator.Push(SlideDown("artefact_select", static route => new ArtefactSelectMenuWidget { OnClose = route.Close }, closesOnBack: false)).Answer<string>();
}
