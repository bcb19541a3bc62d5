/*
 * Shows a timed card with its price, its length, the time left and three texts, and starts its
 * sale. The state reads all about the card from one computed model found by TimedCardKey, and asks
 * the store for the price by PurchaseKey. The view turns these into template variables and
 * forwards "purchase" to StartPurchase.
 */
namespace Grellix.Game;

/// <summary>Sells something that works for some days.</summary>
public sealed record PurchaseIapTimedCardItemWidget : StoreCardWidget
{
    /// <summary>
    /// Each of the three keys serves another lookup: the sale, the price and the card itself. A
    /// null fails here and not later while the card is drawn.
    /// </summary>
    public PurchaseIapTimedCardItemWidget(string? storeItemKey, string? purchaseKey, string? timedCardKey)
    {
        StoreItemKey = storeItemKey ?? throw new ArgumentNullException(nameof(storeItemKey));
        PurchaseKey = purchaseKey ?? throw new ArgumentNullException(nameof(purchaseKey));
        TimedCardKey = timedCardKey ?? throw new ArgumentNullException(nameof(timedCardKey));
        ViewReference = UiConstants.Views.Purchases.Items.IapTimedCard;
    }

    public string StoreItemKey { get; }

    public string PurchaseKey { get; }

    public string TimedCardKey { get; }
}

public interface IPurchasesTimedCardItemState : IViewState
{
    string TimedCardKey { get; }

    bool IsActive { get; }

    int DurationSeconds { get; }

    int TimeLeftSeconds { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    string VisualText1 { get; }

    string VisualText2 { get; }

    string VisualText3 { get; }

    void StartPurchase();
}

public sealed class PurchaseIapTimedCardItemState : ViewState<PurchaseIapTimedCardItemWidget>, IPurchasesTimedCardItemState
{
    [Inject] readonly TimedCardsModel timedCards = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// Shared by all the properties below that describe the card, so they read the same model. It
    /// is bound to the Lifetime of the state.
    /// </summary>
    readonly Computed<TimedCardModel> card;

    public PurchaseIapTimedCardItemState() => card = new Computed<TimedCardModel>(Lifetime, () => timedCards.Get(TimedCardKey));

    public override string View => Widget.ViewReference;

    public string TimedCardKey => Widget.TimedCardKey;

    public bool IsActive => card.Value.IsActive;

    public int DurationSeconds => (int)card.Value.DurationSeconds;

    public int TimeLeftSeconds => (int)card.Value.SecondsToDeactivation;

    public string LocalizedPrice => store.PriceText(Widget.PurchaseKey);

    public bool IsTooDear => store.IsTooDear(Widget.PurchaseKey);

    /// <summary>
    /// The texts are counted from 1, not from 0, and text1 to text3 in the view follow the same
    /// numbers.
    /// </summary>
    public string VisualText1 => card.Value.GetVisualText(1);

    public string VisualText2 => card.Value.GetVisualText(2);

    public string VisualText3 => card.Value.GetVisualText(3);

    /// <summary>
    /// The widget has no category key, so the place of the sale is named here.
    /// </summary>
    public void StartPurchase() => Widget.Sell(world, Widget.StoreItemKey, "timed_card");
}

public sealed class PurchasesTimedCardItemView : AutoView<IPurchasesTimedCardItemState>
{
    const int SecondsOfDay = 86_400;

    /// <summary>
    /// The length is given in whole days but the time left in seconds. The division cuts the rest:
    /// 604,800 seconds make 7 days, 90,000 make 1, and less than 86,400 make 0.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("duration_days", () => State.DurationSeconds / SecondsOfDay),
        this.Variable("time_left", () => State.TimeLeftSeconds),
        this.Variable("text1", () => State.VisualText1),
        this.Variable("text2", () => State.VisualText2),
        this.Variable("text3", () => State.VisualText3),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("purchase", () => State.StartPurchase())];
}
