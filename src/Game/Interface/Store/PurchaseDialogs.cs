/*
 * Builds the popups around a purchase: two confirmations, a notice of a missing amount and a list
 * of items that would cover a price. The answer travels back through callbacks on the widget, so
 * whoever opens a popup sets them. In the confirmations OnResult goes both to the popup, which
 * reports false when it is closed, and to the screen inside it. The top-up remembers whether
 * something was bought and tells it on its way out.
 */
namespace Grellix.Game;

/// <summary>Asks whether he wants what his currency would buy.</summary>
public sealed record PurchasesConfirmationWidget(string StoreItemKey) : Widget
{
    public Action<bool>? OnResult { get; set; }
}

public sealed class PurchasesConfirmationState(StoreItemsModel items) : BuildState<PurchasesConfirmationWidget>
{
    protected override Widget Build(BuildContext context)
    {
        using var untracked = Reactive.Untracked(); // the card stays as it was when he decided
        var item = items.Get(Widget.StoreItemKey);
        return new PopupWidget("PURCHASE_CONFIRMATION_TITLE")
        {
            OnClose = () => Widget.OnResult?.Invoke(false),
            Content = new ConfirmationScreenWidget { StoreItemKey = item.Key, OnResult = Widget.OnResult, Content = PurchasesStoreWidget.BuildPurchaseItem(item, item.Category, isAsked: true) },
        };
    }
}

/// <summary>Asks the same about Gems outside the shop.</summary>
/// <param name="What">They would buy it. Empty: it has no name, and is seen behind the page.</param>
public sealed record PriceConfirmationWidget(BigDouble Price, string What) : Widget
{
    public Action<bool>? OnResult { get; set; }
}

public sealed class PriceConfirmationState : BuildState<PriceConfirmationWidget>
{
    /// <summary>
    /// No store item stands behind this question, so the content is just the price in hard
    /// currency, and the screen gets What instead of a StoreItemKey.
    /// </summary>
    protected override Widget Build(BuildContext context) => new PopupWidget("PURCHASE_CONFIRMATION_TITLE")
    {
        OnClose = () => Widget.OnResult?.Invoke(false),
        Content = new ConfirmationScreenWidget
        {
            OnResult = Widget.OnResult,
            What = Widget.What,
            Content = new CurrencyCompactWidget(CurrencyKeys.HardCurrency, Widget.Price, null) { Alignment = CurrencyCompactWidget.Align.Vertical },
        },
    };
}

/// <summary>Says how much he lacks.</summary>
public sealed record PurchaseNotEnoughWidget(string CurrencyKey, BigDouble Missing) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IPurchaseNotEnoughState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Missing { get; }

    void Close();
}

public sealed class PurchaseNotEnoughState : ViewState<PurchaseNotEnoughWidget>, IPurchaseNotEnoughState
{
    public override string View => UiConstants.Views.Purchases.PurchaseNotEnoughView;

    public string CurrencyKey => Widget.CurrencyKey;

    public BigDouble Missing => Widget.Missing;

    public void Close() => Widget.OnClose?.Invoke();
}

public sealed class PurchaseNotEnoughView : AutoView<IPurchaseNotEnoughState>
{
    public void Close()
    {
        // Without a state there is no widget to tell, so the event is dropped.
        if (HasState) State.Close();
    }
}

/// <summary>Offers what would cover a price. A purchase closes it.</summary>
public sealed record PurchasesTopUpWidget : Widget
{
    public Action? OnClose { get; set; }

    public IReadOnlyList<string>? PurchasesItems { get; set; }

    /// <summary>Told once whether he has bought something.</summary>
    public Action<bool>? AfterBuy { get; set; }

    public bool WaitForCollect { get; set; }
}

public interface IPurchasesTopUpState : IViewState
{
    void Close();

    WidgetState ContentState { get; }
}

public sealed class PurchasesTopUpState : ViewState<PurchasesTopUpWidget>, IPurchasesTopUpState
{
    const string CONTEXT_CATEGORY_KEY = "purchase_top_up";

    [Inject] readonly IPylonAnalytics analytics = null!;

    readonly ChildHolder content;
    bool purchase, isClosed;

    /// <summary>
    /// The list reports to EndPurchase and not straight to Widget.AfterBuy, so a "no" from one card
    /// stays in here. A missing list of items counts as an empty one.
    /// </summary>
    public PurchasesTopUpState() =>
        content = Child(() => new PurchasesListWidget(Widget.PurchasesItems ?? [], CONTEXT_CATEGORY_KEY) { WaitForCollect = Widget.WaitForCollect, AfterBuy = EndPurchase });

    public override string View => UiConstants.Views.Purchases.TopUpView;

    public WidgetState ContentState => content.State;

    /// <summary>
    /// Going back has to take the same way as the close button, or AfterBuy would not hear how it
    /// ended.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);

    public void Close()
    {
        // Back, the close button and a purchase all lead here. The flag is set before the
        // callbacks run, so a callback that closes the page again returns at once and AfterBuy is
        // told only once.
        if (isClosed) return;
        isClosed = true;
        analytics.HandleShopClosed();
        Widget.AfterBuy?.Invoke(purchase);
        Widget.OnClose?.Invoke();
    }

    /// <summary>After a "no" he can take another card.</summary>
    void EndPurchase(bool isBought)
    {
        if (!isBought) return;
        // Has to be set before Close, which passes it to AfterBuy.
        purchase = true;
        Close();
    }
}

public sealed class PurchasesTopUpView : AutoView<IPurchasesTopUpState>
{
    public ViewPanel content = new();

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}
