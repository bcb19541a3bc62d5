/*
 * Builds the whole shop: collects what can be had on each page, then fills the screen's frame with
 * currencies, pages and tabs. PurchasesStoreTabsState gathers fresh PageData on each build and
 * shares one TabController between the pages and the tabs. Selecting a tab moves that controller,
 * and its index decides which pages get cards and which tab is selected. The tab's own state only
 * turns its TabState into a view and flags.
 */
namespace Grellix.Game;

/// <summary>The shop: up to four pages, and a tab for each.</summary>
public sealed record PurchasesStoreTabsWidget : Widget
{
    /// <summary>
    /// Read once, when the state starts; a later change of it does not move the shop to another
    /// page.
    /// </summary>
    public int StartPage { get; set; }

    /// <summary>What the player came for. It is counted in any case.</summary>
    public string? Currency { get; init; }

    public Action? OnClose { get; set; }
}

/// <summary>What stands on one page of the shop.</summary>
public sealed class PageData(int index)
{
    public int index = index;

    /// <summary>One can be taken now.</summary>
    public bool hasReadyGifts;

    /// <summary>Something is on it.</summary>
    public bool isUnlocked;

    /// <summary>Its categories in their order, each with the items that can be had.</summary>
    public List<(string Category, List<StoreItemModel> Items)> categories = [];

    /// <summary>Those that announce themselves above all that.</summary>
    public List<ContextualOfferModel> contextualOffers = [];
}

public sealed class PurchasesStoreTabsState(LookupCollection<StoreCategoryDef> categories, StoreItemsModel items, StoreGiftsModel gifts, AppSharedFormulaContext formulas, ContextualOffersModel offers, BiomsModel bioms)
    : BuildState<PurchasesStoreTabsWidget>
{
    const int PAGES_COUNT = 4;
    const float AnimationSeconds = 0.2f;

    /// <summary>
    /// Replaced in InitState, where the start page can be read from the widget. Build must come
    /// after that, or it would use this first controller.
    /// </summary>
    TabController tabsController = new();

    protected override void InitState() => tabsController = new TabController(Widget.StartPage);

    protected override Widget Build(BuildContext context)
    {
        // All pages are collected, as the tabs need to know what is on them, but only near ones
        // get cards: at index 1, pages 0 to 2 are built and page 3 is an empty widget.
        List<PageData> pages = [.. Enumerable.Range(0, PAGES_COUNT).Select(CollectPage)];
        // A single unlocked page needs no choice, so the footer and its view are left out. With
        // two or more, a page that has categories but nothing to sell still gets a tab, which is
        // blocked.
        var hasTabs = pages.Count(static page => page.isUnlocked) > 1;
        return new PurchasesStoreScreenWidget
        {
            ViewReference = hasTabs ? UiConstants.Views.Purchases.Screen : UiConstants.Views.Purchases.ScreenNoFooter,
            OnClose = Widget.OnClose,
            Header = new RowWidget { Children = [.. Counted.Select(static key => new CurrencyWidget(key, null) { WithAddButton = false })], MainSize = AxisSize.Greatest, CrossAlignment = Alignment.End, Gap = 14 },
            Content = new TabViewWidget(tabsController) { Children = [.. pages.Select(BuildPage)], Seconds = AnimationSeconds, IsDraggable = false },
            Footer = hasTabs ? new RowWidget { Children = [.. pages.Where(page => categories.Items.Exists(category => category.page == page.index)).Select(BuildTab)], MainAlignment = Alignment.Center, CrossAlignment = Alignment.Center, Gap = 16 } : new EmptyWidget(),
        };
    }

    /// <summary>
    /// A currency not yet in the list takes the last place, so the number stays at three: hard
    /// currency, money and caviar become hard currency, money and the wanted one. If it is already
    /// there, nothing changes.
    /// </summary>
    IEnumerable<string> Counted => Widget.Currency is { } wanted && !Currencies.Contains(wanted) ? [.. Currencies[..^1], wanted] : Currencies;

    string[] Currencies => bioms.TryGet(BiomKeys.Caves, out var caves) && caves.PlayerInZone
        ? [CurrencyKeys.HardCurrency, "CaveMoney", "CaveBlackElixir"]
        : [CurrencyKeys.HardCurrency, CurrencyKeys.Money, CurrencyKeys.Caviar];

    PageData CollectPage(int index)
    {
        var page = new PageData(index);
        // Lower priority numbers come first, and equal ones keep the order of the definitions.
        foreach (var category in categories.Items.Where(category => category.page == index && category.IsEnabled(formulas)).OrderBy(static category => category.priority))
        {
            var sold = items.AllValues.FindAll(item => item.Category == category.key && item.IsAvailable);
            // One category with something to sell unlocks the page. Empty categories are added all
            // the same; the page leaves them out when it is built.
            page.isUnlocked |= sold.Count > 0;
            // TryGet keeps an item whose gift is not known from counting as ready.
            page.hasReadyGifts |= sold.Exists(item => item.ItemType == StoreItemType.Gift && gifts.TryGet(item.StoreGiftKey, out var gift) && gift.IsReady);
            page.categories.Add((category.key, sold));
        }

        page.contextualOffers = offers.Values.FindAll(offer => offer is { IsAvailable: true, HasStoreHeader: true } && offer.StoreHeaderPage == index);
        return page;
    }

    /// <summary>Only the page that is seen and its neighbours have cards.</summary>
    Widget BuildPage(PageData page) => Math.Abs(page.index - tabsController.Index) > 1 ? new EmptyWidget() : new PurchasesStoreWidget(page);

    /// <summary>
    /// Selected is tested before Blocked, so the page that is open has a selected tab even if
    /// nothing on it can be had.
    /// </summary>
    PurchasesStoreTabWidget BuildTab(PageData page) => new()
    {
        TabKey = $"{page.index}",
        HasMension = page.hasReadyGifts,
        State = page.index == tabsController.Index ? TabState.Selected : page.isUnlocked ? TabState.Default : TabState.Blocked,
        OnSelect = () =>
        {
            // A blocked tab still receives the tap, but the controller stays where it is.
            if (page.isUnlocked) tabsController.GoTo(page.index);
        },
    };
}

public enum TabState
{
    Default = 0,
    Selected = 1,
    Blocked = 2,
}

public sealed record PurchasesStoreTabWidget : Widget
{
    public string TabKey { get; set; } = "";

    public bool HasMension { get; set; }

    public TabState State { get; set; }

    public Action? OnSelect { get; set; }
}

public interface IPurchasesStoreTabState : IViewState
{
    string TabKey { get; }

    bool HasMension { get; }

    bool IsBlocked { get; }

    bool IsSelected { get; }

    void OnSelect();
}

public sealed class PurchasesStoreTabState : ViewState<PurchasesStoreTabWidget>, IPurchasesStoreTabState
{
    /// <summary>
    /// A value outside the enum throws, so a new state needs its own view here.
    /// </summary>
    public override string View => Widget.State switch
    {
        TabState.Default => UiConstants.Views.Purchases.Tabs.PurchasesStoreTab,
        TabState.Selected => UiConstants.Views.Purchases.Tabs.PurchasesStoreTabSelected,
        TabState.Blocked => UiConstants.Views.Purchases.Tabs.PurchasesStoreTabBlocked,
        _ => throw new ArgumentOutOfRangeException(nameof(Widget), $"The tab '{TabKey}' has no state {Widget.State}"),
    };

    public string TabKey => Widget.TabKey;

    /// <summary>
    /// A blocked tab cannot be opened, so it does not call attention to itself.
    /// </summary>
    public bool HasMension => Widget.HasMension && !IsBlocked;

    /// <summary>
    /// This and IsSelected come from the same single value, so they are never both true.
    /// </summary>
    public bool IsBlocked => Widget.State == TabState.Blocked;

    public bool IsSelected => Widget.State == TabState.Selected;

    public void OnSelect() => Widget.OnSelect?.Invoke();
}

public sealed class PurchasesStoreTabView : AutoView<IPurchasesStoreTabState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("OnSelect", () => State.OnSelect())];
}
