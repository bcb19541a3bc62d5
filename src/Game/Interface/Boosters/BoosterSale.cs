using static Grellix.Domain.BoosterAnalyticsEvent;

namespace Grellix.Game;

/// <summary>Sells one booster on a page, once, for Gems or a short film.</summary>
/// <param name="world">Runs what it asks for.</param>
/// <param name="booster">Which.</param>
/// <param name="take">Gives it, and takes the price. Told whether a film has paid.</param>
sealed class BoosterSale(World world, TimedLimitedBoosterModel booster, Action<bool> take)
{
    bool isBusy, isTaken;

    public static string TemplateOf(TimedLimitedBoosterModel booster)
    {
        if (booster.TemplateUI is { } template) return template;
        Log.Error($"Booster {booster.Key} has no template for its offer");
        return "";
    }

    public static BoosterAnalyticsActivationType TypeOf(bool isAdvertWatched) => isAdvertWatched ? BoosterAnalyticsActivationType.RV : BoosterAnalyticsActivationType.crystal;

    public void StartPurchase() => Ask(new StartBoosterPurchaseFlow(
        booster.HardCurrencyPrice, CurrencyKeys.HardCurrency, "timed limited booster", canPay => Answer(canPay, isAdvertWatched: false))).Forget();

    public void WatchVideo() => Ask(new ShowBoosterAdFlow(booster.Key, isWatched => Answer(isWatched, isAdvertWatched: true))).Forget();

    /// <summary>Without the check for other flows: the one that has opened this page still waits for its end.</summary>
    async Task Ask<TFlow>(TFlow flow) where TFlow : struct, IFlow
    {
        if (isBusy || isTaken) return;
        isBusy = true;
        try
        {
            await world.InitiateFlow(flow, checkSingle: false);
        }
        finally
        {
            isBusy = false;
        }
    }

    void Answer(bool isGranted, bool isAdvertWatched)
    {
        if (!isGranted || isTaken) return;
        isTaken = true;
        take(isAdvertWatched);
    }
}
