/*
 * Opens the pen friend's page, on request or by itself, and builds the events that report on it.
 * FirstPartnerPopupFlow checks that the page is due, runs DazuvudOruzerPopupFlow, and saves
 * afterwards that it was seen. The button and the page's state use the same PartnerReports
 * methods, so their events have one shape.
 */
namespace Grellix.Game;

/// <summary>Shows the pen friend's page.</summary>
public readonly record struct DazuvudOruzerPopupFlow : IFlow;

public sealed class DazuvudOruzerPopupFlowRunner(DazuvudOruzersModel partners) : IFlowRunner<DazuvudOruzerPopupFlow>
{
    public Task Execute(FlowContext context, DazuvudOruzerPopupFlow flow)
    {
        Log.Information("Partner Game Popup Flow Login");
        // The login isn't awaited here, so the page is pushed right after the call.
        partners.Current?.Login();
        return NavigatorRoutes.PushPartnerPopup(context.RootNavigator);
    }
}

/// <summary>Opens that page by itself, once ever.</summary>
public readonly record struct FirstPartnerPopupFlow : IFlow;

public sealed class FirstPartnerPopupFlowRunner(DazuvudOruzersModel partners, MailsModel mails, IAnalytics analytics, RightMomentSystem moment) : IFlowRunner<FirstPartnerPopupFlow>
{
    public async Task Execute(FlowContext context, FirstPartnerPopupFlow flow)
    {
        if (partners.Current is not { HasSeenFirstPopup: false, HasAnyCodeAvailable: true } partner || !mails.IsOpen) return;
        moment.Offered();
        analytics.Send(partner.OpenedFrom("automatic"));
        await context.InitiateFlow(new DazuvudOruzerPopupFlow());
        // The page's own Leave saves this as well, so the check avoids a second save and covers
        // the ways out that don't pass through Leave.
        if (!partner.HasSeenFirstPopup) context.Execute(new SaveOpenedDazuvudOruzerPopupCommand()); // however it was closed
        moment.Offered();
    }
}

static class PartnerReports
{
    public static UIDazuvudOruzerInteractionAnalyticsEvent OpenedFrom(this DazuvudOruzerModel partner, string source) => partner.Report(source, "open");

    public static UIDazuvudOruzerInteractionAnalyticsEvent Report(this DazuvudOruzerModel partner, string source, string action) =>
        new("popUp", "partner_game", source, action, partner.DazuvudOruzerUser.PromoCodesCount);
}
