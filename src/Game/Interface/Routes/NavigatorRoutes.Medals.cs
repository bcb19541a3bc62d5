/*
 * Opens the medal shop of a construction, and the upgrades listed for a currency.
 */
namespace Grellix.Game;

/// <summary>What medals buy.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// The tab isn't part of the name: one construction's shop has the same name whichever tab is
    /// asked for.
    /// </summary>
    public static Task<PageRoute> PushMedalShopMenu(NavigatorState navigator, string constructionKey, string? tab) =>
        Shown(navigator, SlideDown($"medal_shop_menu_{constructionKey}", route => new MedalShopMenuWidget(constructionKey, tab) { OnClose = route.Close }));

    public static Task PushMedalUpgradesMenu(NavigatorState navigator, string currencyKey, string[] upgradeKeys) =>
        Closed(navigator, Fade($"medal_upgrades_{currencyKey}", route => new MedalUpgradesWidget(currencyKey, upgradeKeys) { OnClick = route.Close }));
}
