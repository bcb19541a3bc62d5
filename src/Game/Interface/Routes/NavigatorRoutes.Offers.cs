/*
 * Opens the offers that arise in play, and the info popup of the disco offer. Both kinds of offer
 * go through the Offer helper, which puts them on an OfferRoute.
 */
namespace Grellix.Game;

/// <summary>Offers that begin with what happens in play.</summary>
public static partial class NavigatorRoutes
{
    public static Task PushContextualOfferMenu(NavigatorState navigator, string offerKey) =>
        Offer(navigator, offerKey, route => new ContextualOfferPopupWidget(offerKey) { OnClose = route.Close });

    public static Task PushContextualDiscoOfferMenu(NavigatorState navigator, string offerKey, FlowContext context) =>
        Offer(navigator, offerKey, route => new ContextualOfferDiscoPopupWidget(offerKey, context) { OnClose = route.Close });

    public static Task PushDiscoOfferInfoPopup(NavigatorState navigator) =>
        Closed(navigator, SlideDown("disco_offer_info", static route => new DiscoOfferInfoPopupWidget { OnClose = route.Close }));

    /// <summary>
    /// The route name is the same for each offer; the key is given to the route separately. The
    /// task ends when the offer is closed, be it by its widget or by back.
    /// </summary>
    static Task Offer(NavigatorState navigator, string offerKey, Func<PageRoute, Widget> page) =>
        navigator.Push(new OfferRoute(offerKey, new RouteSettings("contextual_offer"), page) { ClosesOnBack = true }).Closed;
}
