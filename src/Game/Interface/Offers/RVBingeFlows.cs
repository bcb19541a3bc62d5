namespace Grellix.Game;

/// <summary>Shows a binge, until its page is closed.</summary>
public readonly record struct OpenRVBingeFlow(string Key) : IFlow;

/// <summary>Shows a binge that has begun, once.</summary>
public readonly record struct PopupRVBingeFlow : IFlow;

/// <summary>The same at once for a binge that has waited for exactly this condition. An event begins it right after its own page.</summary>
public readonly record struct PopupRVBingeWithConditionFlow(string Condition) : IFlow;

/// <summary>Shows one short film of a binge, and then what it has reached.</summary>
/// <param name="Key">The binge.</param>
/// <param name="OnAdWatched">Told once whether he has watched to the end, after the reward.</param>
public readonly record struct ShowRVBingeAdFlow(string Key, Action<bool>? OnAdWatched) : IFlow;

public sealed class OpenRVBingeFlowRunner(RVBingesModel binges, World world) : IFlowRunner<OpenRVBingeFlow>
{
    public async Task Execute(FlowContext context, OpenRVBingeFlow flow)
    {
        var (binge, moment) = (binges.Get(flow.Key), world.System<RightMomentSystem>());
        binge.IsPageOpen = true;
        context.Execute(new SeeRVBingeCommand(binge.Key));
        moment.Offered();
        try
        {
            using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushRVBingePopup(context.RootNavigator, binge.Key);
        }
        finally
        {
            binge.IsPageOpen = false;
            moment.Offered();
        }
    }
}

public sealed class PopupRVBingeFlowRunner(RVBingesModel binges, GamePropertiesModel properties, World world) : IFlowRunner<PopupRVBingeFlow>, IFlowRunner<PopupRVBingeWithConditionFlow>
{
    public Task Execute(FlowContext context, PopupRVBingeFlow flow) =>
        binges.TryFind(static binge => binge.ShouldPopUp, out var binge) && !properties.Get(GameProperties.Booleans.CheatSkipPopups) ? PopUp(context, binge) : Task.CompletedTask;

    public Task Execute(FlowContext context, PopupRVBingeWithConditionFlow flow) =>
        binges.TryFind(flow.Condition, static (condition, binge) => binge.ShouldPopUp && binge.Def.conditionPredicate?.Expression == condition, out var binge)
        && !properties.Get(GameProperties.Booleans.CheatSkipPopups) ? PopUp(context, binge) : Task.CompletedTask;

    /// <summary>One at a time: the next one waits for the next good moment.</summary>
    async Task PopUp(FlowContext context, RVBingeModel binge)
    {
        if (binge.Def.delayAfterTrigger > 0)
        {
            await Wait.Seconds(binge.Def.delayAfterTrigger);
            if (!world.System<RightMomentSystem>().IsFree) return;
        }

        binge.ShouldPopUp = false;
        if (!binge.IsAvailable) return;
        binges.SendEvent(binge, "automatic", "opened");
        await context.InitiateFlow(new OpenRVBingeFlow(binge.Key));
    }
}

public sealed class ShowRVBingeAdFlowRunner(RVBingesModel binges, IAnalytics analytics, IPylonAnalytics pylonAnalytics) : IFlowRunner<ShowRVBingeAdFlow>
{
    public async Task Execute(FlowContext context, ShowRVBingeAdFlow flow)
    {
        var isWatched = false;
        try
        {
            var binge = binges.Get(flow.Key);
            isWatched = await context.ShowFilm(new ShowRewardedAdFlow(binge.Placement));
            if (!isWatched) return;

            var before = binge.MilestoneReached;
            context.Execute(new AddRVBingeWatchCommand(binge.Key, 1)); // what it has reached waits in the queue from now on
            if (binge.MilestoneReached == before)
            {
                Report(binge, "event_resources", "");
                return;
            }

            ReportReward(binge);
            await Wait.Seconds(binge.DelayBeforeClaim);
            await context.InitiateFlow(new DropOpeningFlow());
        }
        finally
        {
            flow.OnAdWatched?.Invoke(isWatched);
        }
    }

    void ReportReward(RVBingeModel binge)
    {
        var first = binge.GetMilestoneReward(binge.MilestoneReached).FirstOrDefault();
        if (first is CurrencyDropDef drop)
        {
            analytics.Send(new ShowRewardedAnalyticsEvent(drop.currency, AnalyticsNumbers.Text(AnalyticsNumbers.ToLong(drop.amount ?? BigDouble.Zero))));
            Report(binge, "currency", drop.currency);
        }
        else
        {
            Report(binge, first is null ? "empty_step" : "event_resources", first?.type ?? "");
        }
    }

    void Report(RVBingeModel binge, string type, string variant) => pylonAnalytics.ReportRVOffered(new RvAnalyticData(binge.Placement, type, variant, true));
}
