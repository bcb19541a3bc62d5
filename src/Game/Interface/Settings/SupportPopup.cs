/*
 * Lets the player write a request for help inside the game and puts the finished letter on the
 * clipboard. The runner pushes the page, the view passes typed text into Email and Message, and
 * Send puts the letter together from what they hold at that moment. Sending doesn't close the
 * page, so the player can still read the address.
 */
namespace Grellix.Game;

/// <summary>For players whose machine has no program for letters.</summary>
public readonly record struct SupportPopupFlow : IFlow;

public sealed class SupportPopupFlowRunner : IFlowRunner<SupportPopupFlow>
{
    public Task Execute(FlowContext context, SupportPopupFlow flow) => NavigatorRoutes.PushSupportPopup(context.RootNavigator);
}

/// <summary>Takes the letter, and hands it over with the address to which it can be sent.</summary>
public sealed record SupportPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface ISupportPopupState : IViewState
{
    string? Email { get; set; }

    string? Message { get; set; }

    /// <summary>Where the letter goes.</summary>
    string Address { get; }

    void Close();

    void Send();
}

public sealed class SupportPopupState(LocationsModel locations) : ViewState<SupportPopupWidget>, ISupportPopupState
{
    public override string View => UiConstants.Views.Settings.SupportPopupView;

    public string? Email { get; set; }

    public string? Message { get; set; }

    public string Address => CoreConstants.Urls.SupportMail;

    public void Close() => Widget.OnClose?.Invoke();

    /// <summary>
    /// Puts the address and subject on top, then the player's email if it isn't blank, then the
    /// body. A message never typed is null and counts as empty, so the technical lines are copied
    /// all the same.
    /// </summary>
    public void Send() => Host.Clipboard = $"{Address}\n{SupportLetter.Subject}\n\n{(string.IsNullOrWhiteSpace(Email) ? "" : $"{Email}\n\n")}{SupportLetter.Body(Message ?? "", locations.Main.CurrentLevel)}";

    /// <summary>
    /// Back takes the same way out as the close button, for as long as this state lives.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class SupportPopupView : AutoView<ISupportPopupState>
{
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("email_typed", (string text) => State.Email = text),
        this.Event("message_typed", (string text) => State.Message = text),
        this.Event("Send", Send),
    ];

    void Send()
    {
        State.Send();
        Element.SetTrigger("copied");
    }
}
