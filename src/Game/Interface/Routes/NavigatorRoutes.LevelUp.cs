/*
 * Opens the popups that a new level brings; each fades in, and its task ends when it is closed.
 */
namespace Grellix.Game;

/// <summary>What a new level shows.</summary>
public static partial class NavigatorRoutes
{
    public static Task PushLevelUpPopup(NavigatorState navigator) =>
        Closed(navigator, Fade("level_up_popup", static route => new LevelUpPopupWidget { OnClose = route.Close }));

    /// <summary>
    /// Shares its route name with the plain popup, so only the widget, which gets the flow's
    /// context, tells them apart.
    /// </summary>
    public static Task PushLevelUpRewardPopup(NavigatorState navigator, FlowContext context) =>
        Closed(navigator, Fade("level_up_popup", route => new LevelUpRewardPopupWidget(context) { OnClose = route.Close }));

    public static Task PushLevelUpPerkSelectionPopup(NavigatorState navigator, FlowContext context) =>
        Closed(navigator, Fade("level_up_perk_selection_popup", route => new LevelUpPerkSelectionPopupWidget(context) { OnClose = route.Close }));
}
