namespace Grellix.Game;

/// <summary>Explains catching and growing, once per game.</summary>
public readonly record struct OpenMinigameTutorialPopupFlow : IFlow;

/// <summary>Its pages stand in its template.</summary>
public sealed record MinigameTutorialPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameTutorialPopupState : IViewState
{
    /// <summary>Else it is read before the flight.</summary>
    bool IsOnPlanet { get; }

    void Close();
}

public sealed class MinigameTutorialPopupState : ViewState<MinigameTutorialPopupWidget>, IMinigameTutorialPopupState
{
    [Inject] readonly BlockInputSystem input = null!;
    [Inject] readonly GameData gameData = null!;

    public override string View => UiConstants.Views.Minigame.MinigameTutorialPopupView;

    public bool IsOnPlanet => gameData.IsPlayingGalaxySkirmora;

    public void Close()
    {
        input.UnblockInput();
        Widget.OnClose?.Invoke();
    }

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameTutorialPopupView : AutoView<IMinigameTutorialPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}

public sealed class OpenMinigameTutorialPopupFlowRunner : IFlowRunner<OpenMinigameTutorialPopupFlow>
{
    public Task Execute(FlowContext context, OpenMinigameTutorialPopupFlow flow) => RunPages.WhileItStands(context, "Explanation", async () =>
    {
        var page = await NavigatorRoutes.PushMinigameTutorialPopup(context.RootNavigator);
        context.Execute(new ShowMinigameTutorialCommand()); // it counts as seen when it is there
        await page.Closed;
    });
}
