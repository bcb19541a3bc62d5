/*
 * Shows a store item as a main currency and a bonus currency with one price. The state gets the
 * list of drops for the purchase and reads it by place: the first is the main currency, the second
 * the bonus. The view forwards "purchase", and the sale is started with the StoreItemKey.
 */
namespace Grellix.Game;

/// <summary>Sells two currencies at once.</summary>
public sealed record PurchaseIapWithBonusItemWidget : StoreCardWidget
{
    public PurchaseIapWithBonusItemWidget(string? purchaseKey, string? categoryKey, string? storeItemKey)
    {
        PurchaseKey = purchaseKey ?? throw new ArgumentNullException(nameof(purchaseKey));
        CategoryKey = categoryKey ?? throw new ArgumentNullException(nameof(categoryKey));
        StoreItemKey = storeItemKey ?? throw new ArgumentNullException(nameof(storeItemKey));
        ViewReference = UiConstants.Views.Purchases.Items.IapWithBonus;
    }

    public string PurchaseKey { get; }

    public string CategoryKey { get; }

    public string StoreItemKey { get; }
}

public interface IPurchaseIapWithBonusItemState : IViewState
{
    string CategoryKey { get; }

    string PurchaseKey { get; }

    string StoreItemKey { get; }

    string IconKey { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    string CurrencyKey { get; }

    string BonusCurrencyKey { get; }

    BigDouble CurrencyAmount { get; }

    BigDouble BonusCurrencyAmount { get; }

    void Purchase();
}

public sealed class PurchaseIapWithBonusItemState : ViewState<PurchaseIapWithBonusItemWidget>, IPurchaseIapWithBonusItemState
{
    [Inject] readonly GameDef def = null!;
    [Inject] readonly StoreItemsModel items = null!;
    [Inject] readonly AppSharedFormulaContext formulas = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// Both currencies and both amounts come from this one list, so its order decides which is the
    /// bonus. Swapping two drops in the definition swaps them on the card.
    /// </summary>
    readonly Computed<List<DropDef>> drops;

    public PurchaseIapWithBonusItemState() => drops = new Computed<List<DropDef>>(Lifetime, () => def.DropsOf(PurchaseKey, Item));

    public override string View => Widget.ViewReference;

    public string CategoryKey => Widget.CategoryKey;

    public string PurchaseKey => Widget.PurchaseKey;

    public string StoreItemKey => Widget.StoreItemKey;

    public string IconKey => Item.IconKey;

    public string LocalizedPrice => store.PriceText(PurchaseKey);

    public bool IsTooDear => store.IsTooDear(PurchaseKey);

    public string CurrencyKey => Drop(0)?.currency ?? "";

    public string BonusCurrencyKey => Drop(1)?.currency ?? "";

    public BigDouble CurrencyAmount => AmountOf(Drop(0));

    public BigDouble BonusCurrencyAmount => AmountOf(Drop(1));

    /// <summary>
    /// Looked up at each read, so nothing here holds on to an old model.
    /// </summary>
    StoreItemModel Item => items.Get(StoreItemKey);

    public void Purchase() => Widget.Sell(world, StoreItemKey);

    /// <summary>
    /// Gives null when the list is too short or when the drop at that place is no currency. The key
    /// is then empty and the amount zero, and the card is still drawn.
    /// </summary>
    CurrencyDropDef? Drop(int place) => drops.Value.ElementAtOrDefault(place) as CurrencyDropDef;

    /// <summary>
    /// A drop can have a fixed amount, a formula or both, and they are added: 100 fixed and 50 from
    /// the formula show as 150. A missing part counts as zero.
    /// </summary>
    BigDouble AmountOf(CurrencyDropDef? drop) => (drop?.amount ?? BigDouble.Zero) + (drop?.formulaAmount?.Calc(formulas) ?? BigDouble.Zero);
}

public sealed class PurchaseIapWithBonusItemView : AutoView<IPurchaseIapWithBonusItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("purchase", () => State.Purchase())];
}
