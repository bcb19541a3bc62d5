/*
 * Shows the card of a currency pack that is paid with another currency, and holds the payment
 * steps that such cards share. A "buy" event reaches StartPurchase, which gives the price and a
 * callback to OfferPrice. That starts a price check, and the callback starts the purchase flow,
 * which is handed TellEnd to report the result to the card's widget. The extension methods in
 * CurrencyCards also serve cards that sell something else, such as upgrades.
 */
namespace Grellix.Game;

/// <summary>Sells a pack of one currency for another.</summary>
public sealed record PurchasesCurrencyItemWidget : StoreCardWidget
{
    public PurchasesCurrencyItemWidget(string? currencyPurchaseKey, string? categoryKey)
    {
        // The key may be null in the store item, so a missing one fails here, when the card is
        // built, and not at a later lookup.
        CurrencyPurchaseKey = currencyPurchaseKey ?? throw new ArgumentNullException(nameof(currencyPurchaseKey));
        CategoryKey = categoryKey ?? throw new ArgumentNullException(nameof(categoryKey));
        ViewReference = UiConstants.Views.Purchases.Items.Currency;
    }

    public string CurrencyPurchaseKey { get; }

    public string CategoryKey { get; }
}

public interface IPurchasesCurrencyItemState : IViewState
{
    string CategoryKey { get; }

    string PurchaseKey { get; }

    string PriceCurrency { get; }

    string RewardCurrency { get; }

    BigDouble Price { get; }

    BigDouble Reward { get; }

    /// <summary>Of the price.</summary>
    string ColorKey { get; }

    bool IsReady { get; }

    /// <summary>Until it is sold again.</summary>
    int RemainingSeconds { get; }

    void StartPurchase();
}

public sealed class PurchasesCurrencyItemState : ViewState<PurchasesCurrencyItemWidget>, IPurchasesCurrencyItemState
{
    [Inject] readonly CurrencyPurchasesModel purchases = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly World world = null!;

    public override string View => Widget.ViewReference;

    public string CategoryKey => Widget.CategoryKey;

    public string PurchaseKey => Widget.CurrencyPurchaseKey;

    public string PriceCurrency => Pack.PriceCurrency;

    public string RewardCurrency => Pack.RewardCurrency;

    public BigDouble Price => Pack.Price;

    public BigDouble Reward => Pack.Reward;

    CurrencyPurchaseModel Pack => purchases.Get(PurchaseKey);

    /// <summary>
    /// In a question the colour is fixed. Elsewhere it depends on whether the player can pay the
    /// price.
    /// </summary>
    public string ColorKey => Widget.IsAsked ? UiConstants.ColorKeys.Asked : currencies.ColorOf(PriceCurrency, Price);

    public bool IsReady => Pack.IsReady;

    /// <summary>
    /// Rounded up, so 0.2 seconds still show as 1, and 0 appears only when no time is left.
    /// </summary>
    public int RemainingSeconds => (int)Math.Ceiling(Pack.RemainingSeconds);

    protected override void InitState() => Pack.Offer(Lifetime);

    /// <summary>
    /// Purchase is passed as a callback and not called here, because the price has to be checked
    /// first.
    /// </summary>
    public void StartPurchase() => world.OfferPrice(CategoryKey, PriceCurrency, Price, Purchase);

    void Purchase() => world.InitiateFlow(new StartCurrencyPurchaseFlow(PurchaseKey, CategoryKey, Widget.TellEnd)).Forget();
}

public sealed class PurchasesCurrencyItemView : AutoView<IPurchasesCurrencyItemState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("price_currency_key", () => State.PriceCurrency, CurrencyKeys.HardCurrency),
        this.Variable("reward_currency_key", () => State.RewardCurrency, CurrencyKeys.Money),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.StartPurchase())];
}

/// <summary>What all cards do that are paid with a currency of the game.</summary>
static class CurrencyCards
{
    const int MostTopUps = 3;
    const double SecondsBetweenTaps = 0.5;

    /// <summary>
    /// Shared by all cards on a thread, so a tap on one card also holds back a quick tap on
    /// another.
    /// </summary>
    [ThreadStatic] static double lastTap;

    /// <summary>Buys, or offers what is missing.</summary>
    public static void OfferPrice(this World world, string shopName, string currency, BigDouble price, Action purchase)
    {
        // After a tap at 10.0, one at 10.3 is dropped and one at 10.5 goes through. A dropped tap
        // leaves lastTap alone, so it does not prolong the wait.
        if (SellingRunners.IsActive || Clock.UnscaledTime < lastTap + SecondsBetweenTaps) return; // the second tap of two
        lastTap = Clock.UnscaledTime;
        world.InitiateFlowOfTap(new CheckPriceTopUpFlow(shopName, new Dictionary<string, BigDouble> { [currency] = price }, purchase, MostTopUps, AsksItself: true)).Forget();
    }

    /// <summary>
    /// Only picks a colour. OfferPrice does not look at it, so a price shown as blocked can still
    /// be tapped and leads to the top-up flow.
    /// </summary>
    public static string ColorOf(this CurrenciesModel currencies, string currency, BigDouble price) =>
        currencies.Get(currency).IsEnoughWithAutoCollect(price) ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked;

    public static void TellEnd(this StoreCardWidget card, bool isBought)
    {
        // OnBuy hears of success only, and before AfterBuy, which is told either result. Both may
        // be null.
        if (isBought) card.OnBuy?.Invoke();
        card.AfterBuy?.Invoke(isBought);
    }
}
