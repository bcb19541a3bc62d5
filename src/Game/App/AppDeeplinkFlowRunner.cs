namespace Grellix.Game;

/// <summary>Links lead to the menus of events, or tell that the partner game has sent the player.</summary>
public sealed class AppDeeplinkFlowRunner(IAnalytics analytics, TimedEventsModel events) : IFlowRunner<AppDeeplinkFlow>
{
    const string EVENT_LINK = "zenthar://event";
    const string SCHEME = "zenthar", PARTNER = "partner";

    public Task Execute(FlowContext context, AppDeeplinkFlow flow)
    {
        var link = flow.Deeplink;
        if (string.IsNullOrEmpty(link)) return Task.CompletedTask;
        Log.Information("AppDeeplinkFlowRunner.Execute");
        analytics.Send("deeplink", new AnalyticsArg("url", link));

        // Nobody waits until the player closes such a menu: the loading screen may still cover it.
        if (link.StartsWith($"{EVENT_LINK}/", StringComparison.Ordinal) && events.TryGet(link[(EVENT_LINK.Length + 1)..], out var timedEvent))
            context.InitiateFlow(new OpenEventMenuFlow(timedEvent.Key)).Forget();
        if (link == EVENT_LINK) context.InitiateFlow(default(OpenLatestEventFlow)).Forget();
        else if (Uri.TryCreate(link, UriKind.Absolute, out var address) && address is { Scheme: SCHEME, Host: PARTNER }) context.Execute(new SetPartnerUserCommand());
        return Task.CompletedTask;
    }
}
