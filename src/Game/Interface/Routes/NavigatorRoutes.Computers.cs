/*
 * Opens the computer menu of one construction under a name that holds its key, and gives back the
 * route.
 */
namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushConstructionComputerMenu(NavigatorState navigator, string constructionKey) =>
        Shown(navigator, SlideDown($"construction_computer_menu_{constructionKey}", route => new ComputerMenuWidget(constructionKey) { OnClose = route.Close }));
}
