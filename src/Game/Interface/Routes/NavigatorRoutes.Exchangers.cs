/*
 * Opens the exchanger or the chain exchanger for a key and gives back its route. The names begin
 * differently, so the same key can't mix up the two menus.
 */
namespace Grellix.Game;

/// <summary>Where one currency is swapped for another.</summary>
public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushExchangerMenu(NavigatorState navigator, string key) =>
        Shown(navigator, SlideDown($"exchanger_menu_{key}", route => new ExchangerMenuWidget(key) { OnClose = route.Close }));

    public static Task<PageRoute> PushChainExchangerMenu(NavigatorState navigator, string key) =>
        Shown(navigator, SlideDown($"chain_exchanger_menu_{key}", route => new ChainExchangerMenuWidget(key) { OnClose = route.Close }));
}
