/*
 * Opens, finds and closes the menu of a construction, and asks whether a mine should start. The
 * menu is found again by its route name alone, so pushing, closing and asking all take that name
 * from ConstructionMenuName.
 */
namespace Grellix.Game;

/// <summary>Popups of constructions and their mines.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushConstructionMenu(NavigatorState navigator, string constructionKey) =>
        Shown(navigator, SlideDown(ConstructionMenuName(constructionKey), route => new ConstructionMenuWidget(constructionKey) { OnClose = route.Close }));

    /// <summary>If it is still open.</summary>
    public static void CloseConstructionMenu(NavigatorState navigator, string constructionKey) =>
        navigator.Routes.FirstOrDefault(route => route.Name == ConstructionMenuName(constructionKey))?.Close();

    /// <summary>
    /// Looks through all routes and not just the top one, so a menu beneath another page counts as
    /// open.
    /// </summary>
    public static bool IsConstructionMenuOpen(NavigatorState navigator, string constructionKey) =>
        navigator.Routes.Any(route => route.Name == ConstructionMenuName(constructionKey));

    /// <summary>True if the mine should start with the little there is.</summary>
    public static Task<bool> PushInvestmentMineMessage(NavigatorState navigator) => navigator.Push<bool>(
        SlideDown("investment_message", route => new InvestmentMineMessageWidget { OnContinue = goesOn => route.Close(goesOn) }, closesOnBack: false));

    /// <summary>
    /// Key "a" gives "construction_menu_a", so each construction has a menu of its own.
    /// </summary>
    static string ConstructionMenuName(string constructionKey) => $"construction_menu_{constructionKey}";
}
