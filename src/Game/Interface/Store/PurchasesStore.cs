/*
 * Turns store items into cards and lays them out, as a page of the shop or as a row elsewhere.
 * BuildPurchaseItem is the one place that maps an item's type to a widget, and both layouts call
 * it. PurchasesStoreState marks the items of its page as seen when it starts, then builds a
 * scrolling grid of offers, category titles and cards. PurchasesListState looks its items up by
 * key and gives all their cards the same callbacks.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>One page of the shop.</summary>
public sealed record PurchasesStoreWidget(PageData Page) : Widget
{
    /// <summary>The card of an item, whatever it sells.</summary>
    /// <param name="item">The item.</param>
    /// <param name="categoryKey">Where the card stands, for reports.</param>
    /// <param name="onBuy">Called when a purchase has begun; with what costs a currency of the game, when it has succeeded.</param>
    /// <param name="waitForCollect">Whether the end is told only after the reward has been seen.</param>
    /// <param name="afterBuy">Told how a purchase has ended.</param>
    /// <param name="isAsked">Whether it stands in a question.</param>
    public static Widget BuildPurchaseItem(StoreItemModel item, string categoryKey, Action? onBuy = null, bool waitForCollect = false, Action<bool>? afterBuy = null, bool isAsked = false)
    {
        // Covers the types whose widgets are a StoreCardWidget and can take the callbacks. Null
        // sends the item on to the second switch. A new type of card belongs here if it has to
        // report its purchase.
        StoreCardWidget? card = item.ItemType switch
        {
            StoreItemType.CurrencyPurchase => new PurchasesCurrencyItemWidget(item.CurrencyPurchaseKey, categoryKey),
            StoreItemType.IapPurchase => new PurchaseIapItemWidget(item.IapPurchaseKey, categoryKey, item.Key, item.HasNewMention),
            StoreItemType.IapWithBonusPurchase => new PurchaseIapWithBonusItemWidget(item.IapPurchaseKey, categoryKey, item.Key),
            StoreItemType.KeyIapPurchase => new PurchaseKeyIapItemWidget(item.IapPurchaseKey, categoryKey, item.Key),
            StoreItemType.IapTimedCard => new PurchaseIapTimedCardItemWidget(item.Key, item.IapPurchaseKey, item.TimedCardKey),
            StoreItemType.BundleIapPurchase => new PurchasesBundleIapItemWidget(item, categoryKey),
            StoreItemType.PurchaseForCurrency => new PurchaseForCurrencyWidget(item.PurchaseForCurrencyKey, categoryKey),
            _ => null,
        };
        if (card is not null)
        {
            // The constructor of the card has already set a view; the item's own template replaces
            // it only if there is one.
            card.ViewReference = item.UiTemplate ?? card.ViewReference;
            (card.OnBuy, card.WaitForCollect, card.AfterBuy, card.IsAsked) = (onBuy, waitForCollect, afterBuy, isAsked);
            return card;
        }

        // These widgets do not receive onBuy, waitForCollect or afterBuy, so a caller hears
        // nothing from gifts and upgrades. An upgrade does not take the item's template either, as
        // its state picks the view by level. An unknown type gives an empty widget, never null.
        return item.ItemType switch
        {
            StoreItemType.Gift => new PurchasesGiftItemWidget(item.StoreGiftKey) { ViewReference = item.UiTemplate ?? UiConstants.Views.Purchases.Items.Gift, CategoryKey = categoryKey },
            StoreItemType.PowerUp => new PurchasesPowerUpItemWidget(item.UpgradeKey) { IsAsked = isAsked },
            _ => new EmptyWidget(),
        };
    }
}

public sealed class PurchasesStoreState(World world) : BuildState<PurchasesStoreWidget>
{
    /// <summary>
    /// RowWidth is more than Width, the longest line allowed, so no card fits beside a spacer.
    /// </summary>
    const float Width = 800, RowWidth = 900, RoomAbove = 100;

    /// <summary>For the tabs and the pocket money above them: the last prices are seen over both.</summary>
    const float RoomBelow = 262;

    /// <summary>One for each page, for the rest of the run.</summary>
    [ThreadStatic] static Dictionary<int, ScrollController>? scrolls;

    /// <summary>
    /// Returns the same controller for a page each time, also to a new state after the shop has
    /// been closed and opened again.
    /// </summary>
    public static ScrollController ScrollOf(int page)
    {
        // Created on demand, because an initializer on a thread-static field would run for one
        // thread only and leave null on the others.
        scrolls ??= [];
        return scrolls.TryGetValue(page, out var scroll) ? scroll : scrolls[page] = new ScrollController();
    }

    protected override void InitState()
    {
        // Collects the unseen items of the page into one batch, so the world executes a single
        // command, or none if everything has been seen.
        var seen = new BatchCommand();
        foreach (var item in Widget.Page.categories.SelectMany(static category => category.Items))
            if (!item.HasBeenSeen) seen.Add(new SetStoreItemHasBeenSeenCommand(item.Key));
        if (!seen.Empty) world.Execute(seen);
    }

    /// <summary>
    /// Categories without items are dropped here, since the page data keeps them and their titles
    /// would stand above nothing.
    /// </summary>
    protected override Widget Build(BuildContext context) => new ScrollGridWidget
    {
        Controller = ScrollOf(Widget.Page.index),
        MostLineLength = Width,
        CrossAlignment = Alignment.Center,
        Gap = new Vector2(24, 26),
        Children =
        [
            new SpacerWidget(RowWidth, ScreenSafeArea.Insets.Top + RoomAbove),
            .. Widget.Page.contextualOffers.Select(static offer => new ContextualOfferStoreHeaderWidget(offer) { Key = $"offer {offer.Key}" }),
            .. Widget.Page.categories.Where(static category => category.Items.Count > 0).SelectMany(static category => BuildCategory(category.Category, category.Items)),
            new SpacerWidget(RowWidth, ScreenSafeArea.Insets.Top + RoomBelow),
        ],
    };

    /// <summary>
    /// The prefixes in the keys keep a card apart from a title or an offer that has the same key.
    /// </summary>
    static IEnumerable<Widget> BuildCategory(string key, List<StoreItemModel> items)
    {
        yield return new PurchasesStoreCategoryWidget(key) { Key = key };
        foreach (var item in items)
        {
            // The card gets its category but no callbacks: on the shop's pages nobody waits for
            // the end of a purchase.
            var card = PurchasesStoreWidget.BuildPurchaseItem(item, item.Category);
            card.Key = $"card {item.Key}";
            yield return card;
        }
    }
}

/// <summary>The title above the cards of a category.</summary>
public sealed record PurchasesStoreCategoryWidget(string StoreCategoryKey) : Widget;

public interface IPurchasesStoreCategoryState : IViewState
{
    string StoreCategoryKey { get; }

    string NameKey { get; }
}

public sealed class PurchasesStoreCategoryWidgetState(LookupCollection<StoreCategoryDef> categories) : ViewState<PurchasesStoreCategoryWidget>, IPurchasesStoreCategoryState
{
    /// <summary>
    /// The definition may name its own view; otherwise the common one is used.
    /// </summary>
    public override string View => Category.uiTemplate ?? UiConstants.Views.Purchases.StoreCategory;

    public string StoreCategoryKey => Widget.StoreCategoryKey;

    /// <summary>
    /// A category without a name key shows under its own key.
    /// </summary>
    public string NameKey => Category.nameKey ?? StoreCategoryKey;

    StoreCategoryDef Category => categories.Get(StoreCategoryKey);
}

public sealed class PurchasesStoreCategoryView : AutoView<IPurchasesStoreCategoryState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("category_key", () => State.StoreCategoryKey)];
}

/// <summary>The cards of some items side by side, wherever they are offered.</summary>
public sealed record PurchasesListWidget(IReadOnlyList<string> PurchasesItems, string ContextCategoryKey) : Widget
{
    /// <summary>
    /// Passed to every card as its onBuy. It takes no argument, so it does not tell which card was
    /// bought.
    /// </summary>
    public Action? OnAnyPurchase { get; set; }

    public bool WaitForCollect { get; set; }

    public Action<bool>? AfterBuy { get; set; }
}

public sealed class PurchasesListState(StoreItemsModel items) : BuildState<PurchasesListWidget>
{
    /// <summary>
    /// Cards keep the order of the keys. They are built with isAsked left false, so prices have
    /// their usual colours.
    /// </summary>
    protected override Widget Build(BuildContext context) => new RowWidget
    {
        Children = [.. Widget.PurchasesItems.Select(key => PurchasesStoreWidget.BuildPurchaseItem(items.Get(key), Widget.ContextCategoryKey, Widget.OnAnyPurchase, Widget.WaitForCollect, Widget.AfterBuy))],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = 24,
    };
}
