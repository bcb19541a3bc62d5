namespace Grellix.Domain;

/// <summary>Shows a rewarded advert. True if the player has watched it to the end.</summary>
public readonly record struct ShowRewardedAdFlow : IFlow<bool>
{
    public ShowRewardedAdFlow(RvAnalyticData? rvData)
    {
        RvData = rvData;
        Placement = rvData?.Placement ?? "";
    }

    public ShowRewardedAdFlow(string placement) => Placement = placement;

    /// <summary>Where in the game it is offered.</summary>
    public string Placement { get; }

    public RvAnalyticData? RvData { get; }
}

public sealed class ShowRewardedAdFlowRunner(IAdvertising advertising, IAnalytics analytics, GamePropertiesModel properties, IPylonAnalytics pylonAnalytics)
    : IFlowRunner<ShowRewardedAdFlow, bool>
{
    public async Task<bool> Execute(FlowContext context, ShowRewardedAdFlow flow)
    {
        if (properties.Get(AdGameProperties.NoRewarded))
        {
            Count(AdGameProperties.RewardedSucceed);
            return true;
        }

        analytics.Send(new RewardedStartAnalyticsEvent(flow.Placement));
        pylonAnalytics.ReportRVOffered(flow.RvData);
        var result = await Show(flow.Placement);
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
            return AdResult.NotAvailable("error");
        }
    }
}
