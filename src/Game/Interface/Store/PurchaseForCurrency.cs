/*
 * Shows a card whose price is in a game currency and starts its purchase. The widget carries the
 * keys, and the state finds the price and the rewards by PurchaseKey. A tap on "buy" goes from the
 * view to StartPurchase, which gives the price and a callback to OfferPrice; the callback starts
 * the purchase flow.
 */
namespace Grellix.Game;

/// <summary>Sells rewards for a currency of the game.</summary>
public sealed record PurchaseForCurrencyWidget : StoreCardWidget
{
    public PurchaseForCurrencyWidget(string? currencyPurchaseKey, string? categoryKey)
    {
        PurchaseKey = currencyPurchaseKey ?? throw new ArgumentNullException(nameof(currencyPurchaseKey));
        CategoryKey = categoryKey ?? throw new ArgumentNullException(nameof(categoryKey));
        ViewReference = UiConstants.Views.Purchases.Items.TempItemIap;
    }

    public string PurchaseKey { get; }

    public string CategoryKey { get; }
}

public interface IPurchaseForCurrencyState : IViewState
{
    string CategoryKey { get; }

    string PurchaseKey { get; }

    string PriceCurrency { get; }

    BigDouble Price { get; }

    int IntItemAmount { get; }

    /// <summary>Of the price.</summary>
    string ColorKey { get; }

    void StartPurchase();
}

public sealed class PurchaseForCurrencyState : ViewState<PurchaseForCurrencyWidget>, IPurchaseForCurrencyState
{
    [Inject] readonly PurchasesForCurrencyModel purchases = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// Empty until InitState has run, so IntItemAmount is 0 before. An Int drop of 5, a BigDouble
    /// drop of 100 and one box make 106.
    /// </summary>
    List<Drop> drops = [];

    public override string View => Widget.ViewReference;

    public string CategoryKey => Widget.CategoryKey;

    public string PurchaseKey => Widget.PurchaseKey;

    public string PriceCurrency => Purchasable.PriceCurrency;

    public BigDouble Price => Purchasable.Price;

    /// <summary>Of all that can be counted. Each box in it counts as one.</summary>
    public int IntItemAmount => drops.Sum(static drop => drop.AmountType switch
    {
        DropAmountType.Int => drop.IntAmount,
        DropAmountType.BigDouble => drop.BigDoubleAmount.RoundToIntUnsafe(),
        _ => 1,
    });

    PurchaseForCurrencyModel Purchasable => purchases.Get(PurchaseKey);

    /// <summary>
    /// The drops are built once for the life of the state, so the count on the card does not change
    /// while it is shown.
    /// </summary>
    protected override void InitState() => drops = [.. Purchasable.ExtraDrops.Select(def => world.Execute(new BuildDropCommand(def), default(Drop)))];

    /// <summary>
    /// A card inside a confirmation has a fixed colour; elsewhere the colour depends on the
    /// currency and the price.
    /// </summary>
    public string ColorKey => Widget.IsAsked ? UiConstants.ColorKeys.Asked : currencies.ColorOf(PriceCurrency, Price);

    public void StartPurchase() => world.OfferPrice("PurchaseForCurrency", PriceCurrency, Price, Purchase);

    /// <summary>
    /// Nobody awaits the flow, so its end comes back only through Widget.TellEnd.
    /// </summary>
    void Purchase() => world.InitiateFlow(new StartPurchaseForCurrencyFlow(PurchaseKey, CategoryKey, Widget.TellEnd)).Forget();
}

public sealed class PurchaseForCurrencyView : AutoView<IPurchaseForCurrencyState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("price_currency_key", () => State.PriceCurrency, CurrencyKeys.HardCurrency)];

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.StartPurchase())];
}
