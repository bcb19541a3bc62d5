/*
 * Asks before a run is left, and shows what the creature would lose by it. The flow runner pushes
 * the page inside RunPages.WhileItStands and keeps a flag which only the OnQuit callback sets.
 * QuitAnyway calls OnQuit and then Close, while Close alone leaves the flag as it is. When the
 * page has ended, the runner reads the flag and starts FlyHomeFlow with the cargo emptied, or does
 * nothing more.
 */
namespace Grellix.Game;

/// <summary>Asks whether the player wants to leave a planet.</summary>
public readonly record struct OpenMinigameQuitPopupFlow : IFlow;

/// <summary>Something that the creature carries on a planet.</summary>
public sealed record MinigameCargoWidget(GeneralCurrency currency) : Widget;

public interface IMinigameCargoState : IViewState
{
    string ItemKey { get; }

    BigDouble ItemAmount { get; }
}

public sealed class MinigameCargoState : ViewState<MinigameCargoWidget>, IMinigameCargoState
{
    public override string View => UiConstants.Views.Minigame.MinigameCargoView;

    public string ItemKey => Widget.currency.key;

    public BigDouble ItemAmount => Widget.currency.amount;
}

public sealed class MinigameCargoView : AutoView<IMinigameCargoState>;

/// <summary>Who quits brings nothing home. The page says so.</summary>
public sealed record MinigameQuitPopupWidget : Widget
{
    public Action? OnQuit { get; set; }

    public Action? OnClose { get; set; }
}

public interface IMinigameQuitPopupState : IViewState
{
    WidgetState CargoPanel { get; }

    /// <summary>The flight has cost Tickets.</summary>
    bool HasPaid { get; }

    void QuitAnyway();

    void Close();
}

public sealed class MinigameQuitPopupState : ViewState<MinigameQuitPopupWidget>, IMinigameQuitPopupState
{
    [Inject] readonly MinigamesModel minigames = null!;

    readonly ChildHolder cargo;

    /// <summary>
    /// Without a current run the list is empty, and so is the panel.
    /// </summary>
    public MinigameQuitPopupState() => cargo = Child(() => RunPages.Cargo(minigames.CurrentModel?.GetCurrencies() ?? []));

    public override string View => UiConstants.Views.Minigame.MinigameQuitPopupView;

    public WidgetState CargoPanel => cargo.State;

    /// <summary>
    /// False without a run or without a sky, and for a planet that costs 0.
    /// </summary>
    public bool HasPaid => minigames.CurrentModel?.EventModel is { } sky && sky.Planets[sky.CurrentPlanetIndex].cost > 0;

    public void QuitAnyway()
    {
        // Must come before Close: the runner reads its flag as soon as the page has ended, and
        // would otherwise take the answer for staying.
        Widget.OnQuit?.Invoke();
        Close();
    }

    public void Close()
    {
        minigames.CurrentModel?.SendAnalyticEvent(MinigameModel.AnalyticTriggerType.Quit); // also if he stays
        Widget.OnClose?.Invoke();
    }

    /// <summary>
    /// Going back means staying. It leads to Close, not to QuitAnyway, so the flag stays false.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameQuitPopupView : AutoView<IMinigameQuitPopupState>
{
    public ViewPanel cargoPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("quit_anyway", () => State.QuitAnyway()), this.Event("close", () => State.Close())];
}

public sealed class OpenMinigameQuitPopupFlowRunner : IFlowRunner<OpenMinigameQuitPopupFlow>
{
    public async Task Execute(FlowContext context, OpenMinigameQuitPopupFlow flow)
    {
        var quits = false;
        await RunPages.WhileItStands(context, "Quit", async () =>
        {
            await NavigatorRoutes.PushMinigameQuitPopup(context.RootNavigator, () => quits = true);
            // Awaited inside the callback, which therefore ends only when the way home is over.
            if (quits) await context.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false);
        });
    }
}
