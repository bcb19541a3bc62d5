/*
 * Turns the two buttons of a question into one bool for whoever set OnContinue: on_continue
 * answers true, on_cancel false. The state itself neither closes the page nor remembers the
 * answer.
 */
namespace Grellix.Game;

/// <summary>Asks whether a mine should start with less than half a load.</summary>
public sealed record InvestmentMineMessageWidget : Widget
{
    /// <summary>
    /// May stay null, and then an answer does nothing.
    /// </summary>
    public Action<bool>? OnContinue { get; set; }
}

public interface IInvestmentMineMessageState : IViewState
{
    void Answer(bool goesOn);
}

public sealed class InvestmentMineMessageState : ViewState<InvestmentMineMessageWidget>, IInvestmentMineMessageState
{
    public override string View => UiConstants.Views.Mines.InvestmentMineMessage;

    public void Answer(bool goesOn) => Widget.OnContinue?.Invoke(goesOn);
}

public sealed class InvestmentMineMessageView : AutoView<IInvestmentMineMessageState>
{
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("on_continue", () => State.Answer(true)),
        this.Event("on_cancel", () => State.Answer(false)),
    ];
}
