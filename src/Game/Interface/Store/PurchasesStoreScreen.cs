/*
 * Frames the shop with a header, a content and a footer that the caller supplies as widgets. The
 * state holds each of them as a child, and the view renders them into its panels. While the state
 * lives, the timed store items are marked as opened; the end of its lifetime takes that back. The
 * close button and the way back both lead to OnClose.
 */
namespace Grellix.Game;

/// <summary>The frame around the pages of the shop.</summary>
public sealed record PurchasesStoreScreenWidget : Widget
{
    public Widget? Header { get; set; }

    public Widget? Content { get; set; }

    public Widget? Footer { get; set; }

    public Action? OnClose { get; set; }

    public string ViewReference { get; set; } = UiConstants.Views.Purchases.Screen;
}

public interface IPurchasesStoreScreenState : IViewState
{
    void OnClose();

    BigDouble Keys { get; }

    bool HasKeys { get; }

    WidgetState Header { get; }

    WidgetState Content { get; }

    WidgetState Footer { get; }
}

public sealed class PurchasesStoreScreenState : ViewState<PurchasesStoreScreenWidget>, IPurchasesStoreScreenState
{
    [Inject] readonly StoreItemsModel items = null!;
    [Inject] readonly IPylonAnalytics analytics = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    readonly ChildHolder header, content, footer;

    public PurchasesStoreScreenState()
    {
        // The lambdas read the widget when the child is built; it is not there yet in the
        // constructor.
        header = Child(() => Widget.Header);
        content = Child(() => Widget.Content);
        footer = Child(() => Widget.Footer);
    }

    public override string View => Widget.ViewReference;

    /// <summary>
    /// Get is called only if TryGet has found the currency; otherwise the amount is zero.
    /// </summary>
    public BigDouble Keys => HasKeys ? currencies.Get(CurrencyKeys.GoldenKey).AmountWithDelayedVisualization : BigDouble.Zero;

    public bool HasKeys => currencies.TryGet(CurrencyKeys.GoldenKey, out _);

    public WidgetState Header => header.State;

    public WidgetState Content => content.State;

    public WidgetState Footer => footer.State;

    protected override void InitState()
    {
        SetOpened(true);
        // Bound to the lifetime and not to OnClose, since the screen can also go without that
        // call, and the items would then stay marked as opened.
        Lifetime.Register(() => SetOpened(false)); // whoever has closed it
        Context.Route?.OnBack(Lifetime, OnClose);
    }

    /// <summary>
    /// The widget's callback runs before the report. Only closing through this method is reported,
    /// not every end of the lifetime.
    /// </summary>
    public void OnClose()
    {
        Widget.OnClose?.Invoke();
        analytics.HandleShopClosed();
    }

    /// <summary>What runs out while the player looks at it can still be bought.</summary>
    void SetOpened(bool isOpened)
    {
        // Marks all timed items of the model, whether or not they stand on a page.
        foreach (var item in items.TimedValues) item.IsOpened = isOpened;
    }
}

public sealed class PurchasesStoreScreenView : AutoView<IPurchasesStoreScreenState>
{
    public ViewPanel headerPanel = new(), contentPanel = new(), footerPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("close_clicked", () => State.OnClose()), this.Event("about", static () => { })]; // a clip waits for it
}
