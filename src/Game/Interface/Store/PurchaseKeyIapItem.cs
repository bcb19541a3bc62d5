/*
 * Shows a pack of keys with its price and stops the sale when the player is full. The state takes
 * the first drop of the purchase, finds its currency and derives from it both IsSold and IsFinite.
 * The view sends each tap to Purchase, which looks at IsSold before it sells.
 */
namespace Grellix.Game;

/// <summary>Sells keys, as long as there is room for them.</summary>
public sealed record PurchaseKeyIapItemWidget : StoreCardWidget
{
    public PurchaseKeyIapItemWidget(string? purchaseKey, string? categoryKey, string? storeItemKey)
    {
        PurchaseKey = purchaseKey ?? throw new ArgumentNullException(nameof(purchaseKey));
        CategoryKey = categoryKey ?? throw new ArgumentNullException(nameof(categoryKey));
        StoreItemKey = storeItemKey ?? throw new ArgumentNullException(nameof(storeItemKey));
        ViewReference = UiConstants.Views.Purchases.Items.KeyIap;
    }

    public string PurchaseKey { get; }

    public string CategoryKey { get; }

    public string StoreItemKey { get; }
}

public interface IPurchaseKeyIapItemState : IViewState
{
    string PurchaseKey { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    BigDouble Amount { get; }

    /// <summary>He has as many as he can hold.</summary>
    bool IsSold { get; }

    /// <summary>A whole pack is below what he can hold.</summary>
    bool IsFinite { get; }

    void Purchase();
}

public sealed class PurchaseKeyIapItemState : ViewState<PurchaseKeyIapItemWidget>, IPurchaseKeyIapItemState
{
    [Inject] readonly GameDef def = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;

    public override string View => Widget.ViewReference;

    public string PurchaseKey => Widget.PurchaseKey;

    public string LocalizedPrice => store.PriceText(PurchaseKey);

    public bool IsTooDear => store.IsTooDear(PurchaseKey);

    public BigDouble Amount => Drop?.amount ?? BigDouble.Zero;

    /// <summary>
    /// With no known currency this is false, as is IsFinite, so such a card can still be bought.
    /// </summary>
    public bool IsSold => Currency is { IsMaxedOut: true };

    public bool IsFinite => Currency is { } currency && !currency.IsMaxed(Amount);

    /// <summary>
    /// Only the first drop counts, and it has to be a currency; otherwise Amount is zero and no
    /// currency is found. A pack with more drops needs its keys in first place.
    /// </summary>
    CurrencyDropDef? Drop => def.Purchases.Get(PurchaseKey).drops.FirstOrDefault() as CurrencyDropDef;

    CurrencyModel? Currency => currencies.TryGet(Drop?.currency, out var currency) ? currency : null;

    public void Purchase()
    {
        // The view forwards the tap without looking at IsSold, so this check is what keeps a full
        // player from buying here.
        if (!IsSold) Widget.Sell(world, Widget.StoreItemKey);
    }
}

public sealed class PurchaseKeyIapItemView : AutoView<IPurchaseKeyIapItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("purchase", () => State.Purchase())];
}
