namespace Grellix.Game;

/// <summary>Short films, the jar and the plans.</summary>
public static partial class NavigatorRoutes
{
    const string AdOfferReward = "ad_offer_reward";

    public static Task<AdOfferWindowResult> PushAdOfferMenu(NavigatorState navigator, AdOfferData adOfferData) =>
        navigator.Push<AdOfferWindowResult>(SlideDown("ad_offer", route => new AdOfferMenuWidget(adOfferData) { OnResult = result => route.Close(result) }));

    /// <param name="navigator">Where.</param>
    /// <param name="purchases">What the store sells of the same.</param>
    /// <param name="adOfferModel">The offer.</param>
    /// <param name="dropGuid">Its reward in the queue, which is collected on the page.</param>
    public static Task PushAdOfferRewardWithPurchases(NavigatorState navigator, IReadOnlyList<string> purchases, IAdOfferModel adOfferModel, string dropGuid) => Closed(navigator, SlideDown(
        AdOfferReward, route => new AdOfferRewardWidget(adOfferModel) { Purchases = purchases, DropGuid = dropGuid, OnClose = route.Close }, closesOnBack: false));

    /// <summary>A reward that lies on that page gets no other one.</summary>
    public static bool IsAdOfferRewardOpen(NavigatorState navigator) => navigator.Routes.Any(static route => route.Name == AdOfferReward);

    public static Task PushRVBingePopup(NavigatorState navigator, string offerKey) =>
        Closed(navigator, SlideDown("rv_binge", route => new RVBingePopupWidget(offerKey) { OnClose = route.Close }));

    public static Task PushPiggyBankPopup(NavigatorState navigator, string eventKey) =>
        Closed(navigator, SlideDown("piggy_bank", route => new PiggyBankPopupWidget(eventKey) { OnClose = route.Close }));

    public static Task PushPiggyBankInfoPopup(NavigatorState navigator, string eventKey) =>
        Closed(navigator, SlideDown("piggy_bank_info", route => new PiggyBankInfoPopupWidget(eventKey) { OnClose = route.Close }));

    public static Task<PageRoute> PushSubscription(NavigatorState navigator, string source) =>
        Shown(navigator, SlideDown("subscription", route => new SubscriptionWidget { Source = source, OnClose = route.Close }));
}
