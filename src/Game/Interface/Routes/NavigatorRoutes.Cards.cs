/*
 * Opens the list of cards and the page of a single card, and gives the caller the route of each.
 */
namespace Grellix.Game;

/// <summary>The cards.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>
    /// Without raised cards the widget gets an empty list, not null.
    /// </summary>
    public static Task<PageRoute> PushCardsMenu(NavigatorState navigator, IReadOnlyList<CardModel>? raised = null) =>
        Shown(navigator, SlideDown("cards_menu", route => new CardsMenuWidget { OnClose = route.Close, Raised = raised ?? [] }));

    public static Task<PageRoute> PushCardsItemMenu(NavigatorState navigator, string cardKey, bool isRaised = false) =>
        Shown(navigator, ScaleOut($"cards_item_menu_{cardKey}", route => new CardPopupWidget(cardKey) { IsRaised = isRaised, OnClose = route.Close }));
}
