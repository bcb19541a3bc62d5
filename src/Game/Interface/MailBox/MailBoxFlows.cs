/*
 * Clears the mailbox of old letters, opens it and opens single letters. Opening the mailbox starts
 * the flow for a letter when one waits, and that is the same flow that a tap in the list uses. All
 * changes to letters go through commands.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>Takes letters whose time is up out of the mailbox.</summary>
public readonly record struct CheckMailboxExpirationFlow : IFlow;

/// <summary>Opens the mailbox, and above the list the first letter that waits for the player.</summary>
public readonly record struct OpenMailBoxMenuFlow : IFlow;

/// <summary>Opens a letter.</summary>
public readonly record struct OpenMailBoxMessageMenuFlow(string MailGuid) : IFlow;

public sealed class CheckMailboxExpirationFlowRunner(MailsModel mails) : IFlowRunner<CheckMailboxExpirationFlow>
{
    public Task Execute(FlowContext context, CheckMailboxExpirationFlow flow)
    {
        foreach (var mail in mails.ActiveValuesByReceiveTime)
        {
            // A letter whose time is mended is not tested for expiry in the same pass.
            if (mail.CameTomorrow) context.Execute(new MailBoxMendTimeCommand(mail.Guid));
            else if (mail.IsExpired) context.Execute(new MailBoxDeleteMailCommand(mail.Guid));
        }

        return Task.CompletedTask;
    }
}

public sealed class OpenMailBoxMenuFlowRunner(MailsModel mails) : IFlowRunner<OpenMailBoxMenuFlow>
{
    public async Task Execute(FlowContext context, OpenMailBoxMenuFlow flow)
    {
        var list = await NavigatorRoutes.PushMailBoxMenu(context.RootNavigator);
        // The player may have left the list while it was opening; then no letter is put on top of
        // another screen.
        if (mails.Next is { Guid: var next } && context.RootNavigator.Top == list) await context.InitiateFlow(new OpenMailBoxMessageMenuFlow(next));
    }
}

public sealed class OpenMailBoxMessageMenuFlowRunner(MailsModel mails, IAnalytics analytics) : IFlowRunner<OpenMailBoxMessageMenuFlow>
{
    public async Task Execute(FlowContext context, OpenMailBoxMessageMenuFlow flow)
    {
        var mail = mails.GetByGuid(flow.MailGuid);
        // Must be read before the letter is marked as viewed, or it would never open sealed.
        var isSealed = !mail.IsViewed;
        context.Execute(new MailBoxMarkMailViewedCommand(flow.MailGuid));
        await NavigatorRoutes.PushMailBoxMessageMenu(context.RootNavigator, flow.MailGuid, isSealed);
        // A place that is missing or not a whole number is reported as -1: "3" gives 3, "" gives
        // -1.
        analytics.Send(new MailOpenedAnalyticsEvent(mail.Key, mail.Guid, int.TryParse(mail.PlaceReached, CultureInfo.InvariantCulture, out var place) ? place : -1));
    }
}
