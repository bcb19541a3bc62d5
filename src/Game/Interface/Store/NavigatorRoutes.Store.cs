/*
 * Builds the routes for the shop, its side pages and its questions, and pushes them on the given
 * navigator. Pages go through Shown and give back their PageRoute; the two questions use Push with
 * a bool and give back the answer. Each builder gets its own route, so the widget's OnClose or
 * OnResult closes just that one.
 */
namespace Grellix.Game;

/// <summary>The shop and what it asks.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// OpenIAPStoreFlowRunner awaits this before it tries to scroll to a category on the same page
    /// number.
    /// </summary>
    public static Task<PageRoute> PushIAPStore(NavigatorState navigator, int page, string? currency = null) => Shown(navigator, SlideDown(
        "iap_store_screen", route => new PurchasesStoreTabsWidget { StartPage = page, Currency = currency, OnClose = route.Close }, UiConstants.Views.OpaqueOverlay, disableCamera: true));

    public static Task<PageRoute> PushPurse(NavigatorState navigator) =>
        Shown(navigator, SlideDown("purse", static route => new PurseWidget { OnClose = route.Close }));

    public static Task<PageRoute> PushGemsMenu(NavigatorState navigator) =>
        Shown(navigator, SlideDown("gems_menu", static route => new GemsMenuWidget { OnClose = route.Close }));

    /// <summary>
    /// The currency is part of the route's name, so top-ups for two currencies have different
    /// names.
    /// </summary>
    public static Task<PageRoute> PushPurchaseTopUp(NavigatorState navigator, string currencyKey, IReadOnlyList<string> purchases, bool waitForCollect, Action<bool>? afterBuy) =>
        Shown(navigator, ScaleOut($"purchase_top_up_{currencyKey}", route => new PurchasesTopUpWidget
        {
            PurchasesItems = purchases,
            WaitForCollect = waitForCollect,
            AfterBuy = afterBuy,
            OnClose = route.Close,
        }));

    /// <summary>
    /// Expects the gap, not the price: ConfirmPurchase passes 20 for a price of 50 when he has 30.
    /// </summary>
    public static Task<PageRoute> PushPurchaseNotEnough(NavigatorState navigator, string currencyKey, BigDouble missing) => Shown(navigator, SlideDown(
        "purchase_not_enough", route => new PurchaseNotEnoughWidget(currencyKey, missing) { OnClose = route.Close }, UiConstants.Views.TransparentOverlay));

    /// <summary>True if he wants it.</summary>
    public static Task<bool> PushPurchaseConfirmAndWait(NavigatorState navigator, string storeItemKey) => navigator.Push<bool>(
        ScaleOut($"purchase_confirmation_{storeItemKey}", route => new PurchasesConfirmationWidget(storeItemKey) { OnResult = isWanted => route.Close(isWanted) }));

    /// <summary>True if he wants to pay so many.</summary>
    public static Task<bool> PushPriceConfirmAndWait(NavigatorState navigator, BigDouble price, string what = "") => navigator.Push<bool>(
        ScaleOut("price_confirmation", route => new PriceConfirmationWidget(price, what) { OnResult = isWanted => route.Close(isWanted) }));
}
