/*
 * Holds two popups, one for stars and one for a written opinion. In both the view turns a named
 * event into a call on its state, and the state hands the answer to OnClose of its widget. Closing
 * goes the same way, with a value that can't be an answer: 0 for the stars, null for the opinion.
 */
namespace Grellix.Game;

/// <summary>Asks for one to five stars. 0 is no answer.</summary>
public sealed record RateWidget(string RateKey) : Widget
{
    /// <summary>
    /// While nobody has set it, taps do nothing.
    /// </summary>
    public Action<int>? OnClose { get; set; }
}

public interface IRateState : IViewState
{
    void SetRate(int rate);

    void Close();
}

public sealed class RateState : ViewState<RateWidget>, IRateState
{
    public override string View => UiConstants.Views.RateUs.RateUsView;

    public void SetRate(int rate) => Widget.OnClose?.Invoke(rate);

    public void Close() => SetRate(0);
}

public sealed class RateView : AutoView<IRateState>
{
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("on_one_click", () => State.SetRate(1)),
        this.Event("on_two_click", () => State.SetRate(2)),
        this.Event("on_three_click", () => State.SetRate(3)),
        this.Event("on_four_click", () => State.SetRate(4)),
        this.Event("on_five_click", () => State.SetRate(5)),
        this.Event("on_close_click", () => State.Close()),
    ];
}

/// <summary>Asks what would be better. Who closes it has said nothing, whatever he has typed.</summary>
public sealed record OpinionWidget(string RateKey) : Widget
{
    public Action<string?>? OnClose { get; set; }
}

public interface IOpinionState : IViewState
{
    string Message { get; }

    void SetMessage(string text);

    void Send();

    void Close();
}

public sealed class OpinionState : ViewState<OpinionWidget>, IOpinionState
{
    public override string View => UiConstants.Views.RateUs.OpinionView;

    /// <summary>
    /// Sent without typing it gives an empty text, not null. The rate flow takes both for no
    /// opinion.
    /// </summary>
    public string Message { get; private set; } = "";

    /// <summary>
    /// Each event replaces the whole text, so the last one before Send counts.
    /// </summary>
    public void SetMessage(string text) => Message = text;

    public void Send() => Widget.OnClose?.Invoke(Message);

    /// <summary>
    /// After typing "more levels" this still gives null, where Send would give the text.
    /// </summary>
    public void Close() => Widget.OnClose?.Invoke(null);
}

public sealed class OpinionView : AutoView<IOpinionState>
{
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("on_set_message", (string text) => State.SetMessage(text)),
        this.Event("on_send_click", () => State.Send()),
        this.Event("on_close_click", () => State.Close()),
    ];
}
