namespace Grellix.Game;

/// <summary>Offers an advert that takes its seconds off an investment mine.</summary>
public readonly record struct SkipInvestmentMineByRewardedFlow(string InvestmentMineKey) : IFlow;

public sealed class SkipInvestmentMineByRewardedFlowRunner(Features features, MinesModel mines, IAdvertising advertising, IAnalytics analytics)
    : IFlowRunner<SkipInvestmentMineByRewardedFlow>
{
    public async Task Execute(FlowContext context, SkipInvestmentMineByRewardedFlow flow)
    {
        if (features.IsDisabled(FeatureToggles.SkipInvestmentMineRewarded)) return;
        if (!advertising.IsRewardedAvailable)
        {
            Log.Error("Reward is not available!");
            return;
        }

        var skip = $"Mine_Skip_{flow.InvestmentMineKey}";
        var isWatched = await context.ShowFilm(new ShowRewardedAdFlow(new RvAnalyticData("mine_investment_skip", "speed_up", skip, false)));

        // The mine went on during the advert, and may have been emptied.
        if (!isWatched || mines.Get(flow.InvestmentMineKey).IsIdle) return;
        context.Execute(new SkipInvestmentMineCommand(flow.InvestmentMineKey));
        analytics.Send(new ShowRewardedAnalyticsEvent(skip, null));
    }
}
