/*
 * Shows a toast by pushing a popup route whose widget carries the flow's values to the state.
 * InitState starts at most one timer, which either reveals the button or closes a popup that has
 * none. Timer, button event and view update all close through Continue, which invokes the widget's
 * OnClose.
 */
namespace Grellix.Game;

/// <summary>Says something in the middle of the screen.</summary>
/// <param name="MessageKey">What.</param>
/// <param name="HasButton">Whether it stays until the player goes on.</param>
/// <param name="WaitSeconds">How long it stays otherwise. 0: until something else closes it.</param>
/// <param name="ButtonDelaySeconds">When the button comes.</param>
public readonly record struct ShowToastMessageFlow(string MessageKey, bool HasButton, double WaitSeconds, double ButtonDelaySeconds) : IFlow;

public sealed class ShowToastMessageFlowRunner : IFlowRunner<ShowToastMessageFlow>
{
    public Task Execute(FlowContext context, ShowToastMessageFlow flow) =>
        NavigatorRoutes.PushToastPopup(context.RootNavigator, flow.MessageKey, flow.HasButton, flow.WaitSeconds, flow.ButtonDelaySeconds);
}

public sealed record ToastPopupWidget(string MessageKey, bool HasButton, double WaitSeconds, double ButtonDelaySeconds) : Widget
{
    /// <summary>
    /// While this is null, Continue does nothing.
    /// </summary>
    public Action? OnClose { get; set; }
}

public interface IToastPopupState : IViewState
{
    string MessageKey { get; }

    bool ShowButton { get; }

    void Continue();
}

public sealed class ToastPopupState : ViewState<ToastPopupWidget>, IToastPopupState
{
    readonly Atom<bool> buttonDelayPassed = new(false);

    public override string View => UiConstants.Views.Toast.PopupView;

    public string MessageKey => Widget.MessageKey;

    public bool ShowButton => Widget.HasButton && buttonDelayPassed.Value;

    public void Continue() => Widget.OnClose?.Invoke();

    protected override void InitState()
    {
        // A button makes WaitSeconds irrelevant: with a wait of 5 and a delay of 2, the button
        // appears after 2 seconds and nothing closes at 5.
        if (Widget.HasButton) After(Widget.ButtonDelaySeconds, () => buttonDelayPassed.Value = true).Forget();
        else if (Widget.WaitSeconds > 0) After(Widget.WaitSeconds, Continue).Forget();
    }

    async Task After(double seconds, Action action)
    {
        // Zero or less skips the await, so the action runs before InitState returns.
        if (seconds > 0) await Wait.Seconds((float)seconds);
        // Checked after the wait, since the popup may have ended meanwhile.
        if (!Lifetime.IsEnded) action();
    }
}

public sealed class ToastPopupView : AutoView<IToastPopupState>
{
    readonly FocusEnd end = new();

    protected override AutoViewEventBinding[] Events => [this.Event("continue", () => State.Continue())];

    protected override void Update()
    {
        // IsReached is read only once the button shows, so it cannot cut the delay short.
        if (HasState && State.ShowButton && end.IsReached) State.Continue();
    }
}
