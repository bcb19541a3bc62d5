/*
 * Holds what the booster pages share: price, film availability, reports and the order of steps
 * once a sale succeeds. InitState creates the BoosterSale, which runs the purchase or film flow
 * and calls Take at most once. Subclasses say which booster it is, where it lies, how to close and
 * how to give it.
 */
namespace Grellix.Game;

/// <summary>A page that offers one booster, for Gems or a short film.</summary>
public abstract class BoosterSaleState<TWidget> : ViewState<TWidget> where TWidget : Widget
{
    [Inject] protected readonly World world = null!;
    [Inject] protected readonly IAnalytics analytics = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly IAdvertising advertising = null!;

    /// <summary>
    /// Null until InitState, so taps before that do nothing.
    /// </summary>
    BoosterSale? sale;

    public override string View => BoosterSale.TemplateOf(Booster);

    public int Duration => Booster.Duration;

    public float Price => Booster.HardCurrencyPrice;

    /// <summary>
    /// An exact amount is enough: 50 Gems pay a price of 50. StartPurchase doesn't ask this, as the
    /// purchase flow gives its own answer.
    /// </summary>
    public bool CanPay => currencies.Get(CurrencyKeys.HardCurrency).Amount >= Price;

    public bool IsRewardVideoAvailable => advertising.IsRewardedAvailable;

    /// <summary>The key of its name and description.</summary>
    public string BoosterKey => Booster.Key;

    public string Icon => Booster.Icon;

    protected abstract TimedLimitedBoosterModel Booster { get; }

    /// <summary>Where it lies, for reports.</summary>
    protected abstract int Room { get; }

    public abstract void Close();

    public void StartPurchase() => sale?.StartPurchase();

    public void WatchVideo() => sale?.WatchVideo();

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        sale = new BoosterSale(world, Booster, Take);
        analytics.Send(new BoosterAnalyticsEvent("booster_popup", Room, IsRewardVideoAvailable));
    }

    /// <summary>The page is closed already.</summary>
    protected abstract void Give(bool isAdvertWatched);

    void Take(bool isAdvertWatched)
    {
        // Read before closing and giving, so that the report tells how things stood before those
        // steps.
        var isAvailable = IsRewardVideoAvailable;
        Close();
        Give(isAdvertWatched);
        BoosterTexts.Announce(world, Booster);
        analytics.Send(new BoosterAnalyticsEvent("booster_activated", Room, isAvailable, BoosterKey, BoosterSale.TypeOf(isAdvertWatched)));
    }
}
