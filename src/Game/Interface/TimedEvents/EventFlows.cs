namespace Grellix.Game;

/// <summary>Opens the page of an event, whatever kind it is.</summary>
public readonly record struct OpenEventMenuFlow(string EventKey) : IFlow;

/// <summary>Opens the page of the event that runs, or else of the one that ran last or comes next.</summary>
public readonly record struct OpenLatestEventFlow : IFlow;

/// <summary>Explains an event, and shows in the place what it is about if the player asks for that.</summary>
public readonly record struct OpenEventInfoPopupFlow(string EventKey) : IFlow;

/// <summary>Opens the pages of events that wait for the player: all stages are reached, or the time is up.</summary>
public readonly record struct ShowEventPopupsFlow : IFlow;

/// <summary>Sends the prizes of the leaderboards whose events have ended.</summary>
public readonly record struct EventLeaderboardMailFlow : IFlow;

public sealed class OpenEventMenuFlowRunner(TimedEventsModel events) : IFlowRunner<OpenEventMenuFlow>
{
    public async Task Execute(FlowContext context, OpenEventMenuFlow flow)
    {
        Meet(context, events.Get(flow.EventKey));
        switch (events.Get(flow.EventKey).Type)
        {
            case TimedEventType.Normal:
                await NavigatorRoutes.PushEventMenu(context.RootNavigator, flow.EventKey);
                break;
            case TimedEventType.Multiprogress:
                await NavigatorRoutes.PushMultiprogressEventPopup(context.RootNavigator, flow.EventKey);
                break;
            case TimedEventType.GalaxySkirmora:
                await context.InitiateFlow(new OpenMinigamePlanetSelectionPopupFlow(events.Get(flow.EventKey)));
                break;
        }
    }

    /// <summary>Whoever has opened its page himself needs no introduction.</summary>
    internal static void Meet(FlowContext context, TimedEventModel timedEvent)
    {
        if (timedEvent is { IsActive: true, DidShowIntroductoryScreen: false }) context.Execute(new EventFinishShowIntroCommand(timedEvent));
    }
}

public sealed class OpenLatestEventFlowRunner(TimedEventsModel events) : IFlowRunner<OpenLatestEventFlow>
{
    public Task Execute(FlowContext context, OpenLatestEventFlow flow)
    {
        var latest = events.Values.Find(static one => one is { IsEnabled: true, IsActive: true })
            ?? events.Values.Where(static one => one.IsEnabled && (one.CanBeAnnounced || !one.StartsInFuture)).MaxBy(static one => one.FinishDate);
        return latest is null ? Task.CompletedTask : context.InitiateFlow(new OpenEventMenuFlow(latest.Key));
    }
}

public sealed class OpenEventInfoPopupFlowRunner(TimedEventsModel events) : IFlowRunner<OpenEventInfoPopupFlow>
{
    public async Task Execute(FlowContext context, OpenEventInfoPopupFlow flow)
    {
        if (!await NavigatorRoutes.PushEventInfoPopup(context.RootNavigator, flow.EventKey) || events.Get(flow.EventKey) is not { IsActive: true } timedEvent) return;
        context.RootNavigator.PopToFirst();
        await StartEventFlowRunner.Show(context, timedEvent);
    }
}

public sealed class ShowEventPopupsFlowRunner(TimedEventsModel events, MultiprogressEventProgressesModel stages, MinigameEventsModel skies, GamePropertiesModel properties, RightMomentSystem moment) : IFlowRunner<ShowEventPopupsFlow>
{
    public Task Execute(FlowContext context, ShowEventPopupsFlow flow) =>
        events.Values.Exists(static one => one.ShouldPopUp) && !properties.Get(GameProperties.Booleans.CheatSkipPopups) ? ShowNext(context) : Task.CompletedTask;

    /// <summary>The others wait for the next good moment.</summary>
    async Task ShowNext(FlowContext context)
    {
        for (var i = 0; i < events.Values.Count; i++)
        {
            var timedEvent = events.Values[i];
            if (!timedEvent.ShouldPopUp) continue;
            timedEvent.ShouldPopUp = false;
            if (NavigatorRoutes.IsEventMenuOpen(context.RootNavigator, timedEvent.Key)) continue;
            if (timedEvent is { Type: TimedEventType.Multiprogress, Expired: false } && !stages.HasUnclaimedRewards(timedEvent)) continue; // he has taken all, before this start
            if (timedEvent.Type == TimedEventType.GalaxySkirmora && (skies.GetByEventKey(timedEvent.Key) is not { WasVisited: true } || skies.TryGetActive(out _))) continue; // whoever never flew has missed nothing, and the next sky matters more
            if (timedEvent.Type == TimedEventType.GalaxySkirmora) await NavigatorRoutes.PushMinigameEventEndedPopup(context.RootNavigator, timedEvent);
            else await NavigatorRoutes.PushMultiprogressEventPopup(context.RootNavigator, timedEvent.Key);
            moment.Offered();
            return;
        }
    }
}

public sealed class EventLeaderboardMailFlowRunner(TimedEventLeaderboardsModel leaderboards) : IFlowRunner<EventLeaderboardMailFlow>
{
    public Task Execute(FlowContext context, EventLeaderboardMailFlow flow)
    {
        for (var i = 0; i < leaderboards.Values.Count; i++)
            if (leaderboards.Values[i] is { RewardCanBeCollected: true, TimedEventModel: { } timedEvent })
                context.Execute(new SendMailEventLeaderboardRewardCommand(timedEvent.Key));
        return Task.CompletedTask;
    }
}
