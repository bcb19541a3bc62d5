namespace Grellix.Domain;

/// <summary>Offers something for watching an advert. Whoever starts it gives the reward in its callback.</summary>
/// <param name="RvData">What reports say of it.</param>
/// <param name="OnAdWatched">Told whether the advert was watched to its end.</param>
public readonly record struct ShowRewardedAdWithCallbackFlow(RvAnalyticData RvData, Action<bool>? OnAdWatched) : IFlow
{
    /// <summary>Where in the game it is offered.</summary>
    public string? Placement => RvData.Placement;
}

public sealed class ShowRewardedAdWithCallbackRunner : IFlowRunner<ShowRewardedAdWithCallbackFlow>
{
    public async Task Execute(FlowContext context, ShowRewardedAdWithCallbackFlow flow)
    {
        var wasPaused = TimeScale.IsPausedBy(PauseCommandHandler.Name);
        context.Execute(new PauseCommand());
        var isWatched = false;
        try
        {
            isWatched = await context.InitiateFlow(new ShowRewardedAdFlow(flow.RvData), default(bool));
        }
        finally
        {
            if (!wasPaused) TimeScale.Resume(PauseCommandHandler.Name);

            // What the callback starts may run, though this flow hasn't ended yet.
            using (context.AllowFlowInterruption(this)) flow.OnAdWatched?.Invoke(isWatched);
        }
    }
}
