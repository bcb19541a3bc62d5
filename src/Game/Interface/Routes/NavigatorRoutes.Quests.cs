/*
 * Opens the quest pages and closes the rework screen from outside. Each push builds a slide-down
 * route whose widget gets the route's own close, and its task ends once the page is shown.
 */
namespace Grellix.Game;

/// <summary>The pages of quests.</summary>
public static partial class NavigatorRoutes
{
    const string QuestReworkScreen = "quests_rework_screen";

    public static Task<PageRoute> PushQuestReworkScreen(NavigatorState navigator) =>
        Shown(navigator, SlideDown(QuestReworkScreen, static route => new QuestReworkWindowWidget { OnClose = route.Close }));

    /// <summary>
    /// Looks the route up by name, so it finds the screen even below other pages; if none is open,
    /// nothing happens.
    /// </summary>
    public static void CloseQuestReworkScreen(NavigatorState navigator) => navigator.Routes.LastOrDefault(static route => route.Name == QuestReworkScreen)?.Close();

    public static Task<PageRoute> PushQuestMenu(NavigatorState navigator, IReadOnlyList<string> questKeys, string questerKey, string? firstSeen) =>
        Shown(navigator, SlideDown($"quests_menu_{questerKey}", route => new QuestMenuWidget(questKeys, questerKey) { FirstSeen = firstSeen, OnClose = route.Close }));

    public static Task<PageRoute> PushGateQuestMenu(NavigatorState navigator, string gateTimerKey) =>
        Shown(navigator, SlideDown("gate_quest_menu", route => new GateQuestMenuWidget(gateTimerKey) { OnClose = route.Close }));
}
