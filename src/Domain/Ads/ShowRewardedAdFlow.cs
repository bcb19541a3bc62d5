/*
 * Decides whether the player earns the reward of a rewarded advert. The runner tries three ways in
 * order: the NoRewarded property, a paid golden key, then a real showing through IAdvertising.
 * Callers get only a bool, while the details of the outcome go to analytics and to the counting
 * properties.
 */
namespace Grellix.Domain;

/// <summary>Shows a rewarded advert. True if the player has watched it to the end, or a Key has skipped it.</summary>
public readonly record struct ShowRewardedAdFlow : IFlow<bool>
{
    public ShowRewardedAdFlow(RvAnalyticData? rvData)
    {
        RvData = rvData;
        // Null data, or data without a placement, gives an empty text. The other constructor
        // leaves RvData null instead, so readers must allow for that.
        Placement = rvData?.Placement ?? "";
    }

    public ShowRewardedAdFlow(string placement) => Placement = placement;

    /// <summary>Where in the game it is offered.</summary>
    public string Placement { get; }

    public RvAnalyticData? RvData { get; }

    /// <summary>The player could have paid a Key and wants to watch.</summary>
    public bool IsChosen { get; init; }
}

/// <summary>A Key was paid in place of a film. What counts films counts it, too.</summary>
public readonly record struct FilmSkippedEvent(string KeyCurrency);

public sealed class ShowRewardedAdFlowRunner(
    World world, IAdvertising advertising, IAnalytics analytics, GamePropertiesModel properties, CurrenciesModel currencies, IPylonAnalytics pylonAnalytics)
    : IFlowRunner<ShowRewardedAdFlow, bool>
{
    public async Task<bool> Execute(FlowContext context, ShowRewardedAdFlow flow)
    {
        // Checked before the key, so that no key is spent while adverts are switched off. It still
        // counts as a success, but sends no analytics.
        if (properties.Get(AdGameProperties.NoRewarded))
        {
            Count(AdGameProperties.RewardedSucceed);
            return true;
        }

        // IsChosen keeps the key in the player's purse and goes on to the film.
        if (!flow.IsChosen && currencies.CanSkipFilm())
        {
            context.Execute(new SkipAdOfferForCurrencyCommand(CurrencyKeys.GoldenKey, 1));
            analytics.Send(new AdKeyUsedAnalyticsEvent(flow.RvData?.RvVariant, CurrencyKeys.GoldenKey));
            world.PublishNextFrame(new FilmSkippedEvent(CurrencyKeys.GoldenKey));
            return true;
        }

        analytics.Send(new RewardedStartAnalyticsEvent(flow.Placement));
        pylonAnalytics.ReportRVOffered(flow.RvData);
        var result = await Show(flow.Placement);
        // Sent for every outcome, even after an exception, because Show turns that into a result.
        analytics.Send(new RewardedEndAnalyticsEvent(flow.Placement));
        switch (result)
        {
            case AdCompleted completed:
                analytics.Send(new RewardedCompleteAnalyticsEvent(flow.Placement, completed.AdNetwork, completed.ADUnitId));
                Count(AdGameProperties.RewardedSucceed);
                return true;
            case AdCanceled canceled:
                analytics.Send(new RewardedSkipAnalyticsEvent(flow.Placement, canceled.AdNetwork));
                Count(AdGameProperties.RewardedCanceled);
                return false;
            case AdNotAvailable notAvailable:
                analytics.Send(new RewardedFailAnalyticsEvent(flow.Placement, notAvailable.Message));
                Count(AdGameProperties.RewardedFailed);
                return false;
            // An outcome of any other kind earns nothing and raises no counter.
            default: return false;
        }

        void Count(IntGamePropertyName outcomes) => context.Execute(new IncrementGamePropertyIntCommand(outcomes, 1));
    }

    async Task<AdResult> Show(string placement)
    {
        try
        {
            return await advertising.ShowRewarded(placement);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The advert for '{placement}' failed");
            // The caller sees a failed advert rather than an exception: the flow reports "error",
            // raises RewardedFailed and returns false.
            return AdResult.NotAvailable("error");
        }
    }
}

/// <summary>
/// A currency that TryGet doesn't find counts as having no key, so the film is shown.
/// </summary>
public static class FilmKeys
{
    /// <summary>Whether the player's next film is skipped.</summary>
    public static bool CanSkipFilm(this CurrenciesModel currencies) => currencies.TryGet(CurrencyKeys.GoldenKey, out var keys) && keys.IsEnough(1);
}
