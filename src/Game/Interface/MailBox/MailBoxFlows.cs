namespace Grellix.Game;

/// <summary>Takes letters whose time is up out of the mailbox.</summary>
public readonly record struct CheckMailboxExpirationFlow : IFlow;

public sealed class CheckMailboxExpirationFlowRunner(MailsModel mails) : IFlowRunner<CheckMailboxExpirationFlow>
{
    public Task Execute(FlowContext context, CheckMailboxExpirationFlow flow)
    {
        foreach (var mail in mails.ActiveValuesByReceiveTime)
        {
            if (mail.CameTomorrow) context.Execute(new MailBoxMendTimeCommand(mail.Guid));
            else if (mail.IsExpired) context.Execute(new MailBoxDeleteMailCommand(mail.Guid));
        }

        return Task.CompletedTask;
    }
}
