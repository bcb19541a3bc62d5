/*
 * Shows a store item with its price and its rewards and passes a tap on to the sale. The state
 * asks the store for the price text and whether it is too dear, while a child widget shows the
 * drops. The view only offers a panel for that child and forwards "buy".
 */
namespace Grellix.Game;

/// <summary>The plain card of something that costs money.</summary>
public sealed record PurchaseIapItemWidget : StoreCardWidget
{
    /// <summary>
    /// Leaves ViewReference alone, though the state takes its view from it, so the value has to
    /// come from the base or from whoever creates the card.
    /// </summary>
    public PurchaseIapItemWidget(string? purchaseKey, string? categoryKey, string? storeItemKey, bool hasNewMention)
    {
        PurchaseKey = purchaseKey ?? throw new ArgumentNullException(nameof(purchaseKey));
        CategoryKey = categoryKey ?? throw new ArgumentNullException(nameof(categoryKey));
        StoreItemKey = storeItemKey ?? throw new ArgumentNullException(nameof(storeItemKey));
        HasNewMention = hasNewMention;
    }

    public string PurchaseKey { get; }

    public string StoreItemKey { get; }

    public string CategoryKey { get; }

    public bool HasNewMention { get; }
}

public interface IPurchasesIapItemState : IViewState
{
    string CategoryKey { get; }

    string PurchaseKey { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    bool HasNewMention { get; }

    WidgetState DropState { get; }

    void Purchase();
}

public sealed class PurchaseIapItemState : ViewState<PurchaseIapItemWidget>, IPurchasesIapItemState
{
    [Inject] readonly GameDef def = null!;
    [Inject] readonly StoreItemsModel items = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;

    readonly ChildHolder drop;

    /// <summary>
    /// Given as a lambda, so that the widget and the injected models are read when the child is
    /// built and not in this constructor.
    /// </summary>
    public PurchaseIapItemState() =>
        drop = Child(() => new PurchasesDropWidget(def.DropsOf(PurchaseKey, items.Get(Widget.StoreItemKey)), PurchaseKey, CategoryKey));

    public override string View => Widget.ViewReference;

    public string CategoryKey => Widget.CategoryKey;

    public string PurchaseKey => Widget.PurchaseKey;

    public string LocalizedPrice => store.PriceText(PurchaseKey);

    public bool IsTooDear => store.IsTooDear(PurchaseKey);

    public bool HasNewMention => Widget.HasNewMention;

    public WidgetState DropState => drop.State;

    /// <summary>
    /// The sale goes by StoreItemKey, the price by PurchaseKey. Both have to belong to the same
    /// item, or the card shows the price of something else.
    /// </summary>
    public void Purchase() => Widget.Sell(world, Widget.StoreItemKey);
}

public sealed class PurchasesIapItemView : AutoView<IPurchasesIapItemState>
{
    public ViewPanel dropPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Purchase())];
}
