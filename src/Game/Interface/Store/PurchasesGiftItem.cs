/*
 * Shows a store gift with its amount and waiting time, and lets the player collect it. The state
 * finds the gift by the widget's key and wraps the values the view reads in computed ones bound to
 * its lifetime. The view's "collect" event comes back to Collect, which executes a command on the
 * world if the gift can be taken.
 */
namespace Grellix.Game;

/// <summary>A gift, or how long it still takes.</summary>
public sealed record PurchasesGiftItemWidget : Widget
{
    public PurchasesGiftItemWidget(string? giftKey) => GiftKey = giftKey ?? throw new ArgumentNullException(nameof(giftKey));

    public string GiftKey { get; }

    public string ViewReference { get; set; } = UiConstants.Views.Purchases.Items.Gift;

    public string CategoryKey { get; set; } = "";
}

public interface IPurchasesGiftItemState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    int RemainingSeconds { get; }

    bool IsReady { get; }

    float TimeProgress { get; }

    void Collect();
}

public sealed class PurchasesGiftItemState : ViewState<PurchasesGiftItemWidget>, IPurchasesGiftItemState
{
    [Inject] readonly StoreGiftsModel gifts = null!;
    [Inject] readonly World world = null!;

    readonly Computed<BigDouble> amount;
    readonly Computed<int> remainingSeconds;
    readonly Computed<bool> isReady;
    readonly Computed<float> timeProgress;

    public PurchasesGiftItemState()
    {
        // The lambdas put off reading Gift: neither the injected model nor the widget can be used
        // while the constructor runs.
        amount = new Computed<BigDouble>(Lifetime, () => Gift.Amount);
        // Capped before the cast, because a longer wait would not fit into an int.
        remainingSeconds = new Computed<int>(Lifetime, () => (int)Math.Min(Gift.RemainingSeconds, int.MaxValue));
        isReady = new Computed<bool>(Lifetime, () => Gift.IsReady);
        // Turned round against the model: 0.25 there is 0.75 here.
        timeProgress = new Computed<float>(Lifetime, () => 1 - Gift.TimeProgress);
    }

    public override string View => Widget.ViewReference;

    public string CurrencyKey => Gift.CurrencyKey;

    public BigDouble Amount => amount.Value;

    public int RemainingSeconds => remainingSeconds.Value;

    public bool IsReady => isReady.Value;

    public float TimeProgress => timeProgress.Value;

    StoreGiftModel Gift => gifts.Get(Widget.GiftKey);

    public void Collect()
    {
        // Checked again at the moment of the tap, whatever the view shows. IsAvailable is not part
        // of the state's interface, so a gift can look ready and still not be collected.
        if (Gift is { IsReady: true, IsAvailable: true }) world.Execute(new CollectStoreGiftCommand(Widget.GiftKey, Widget.CategoryKey));
    }
}

public sealed class PurchasesGiftItemView : AutoView<IPurchasesGiftItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("collect", () => State.Collect())];
}
