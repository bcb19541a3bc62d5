/*
 * Shows the tutorial page while the world is paused, and tells it how many levels ahead the next
 * planet starts. The runner pushes the page, marks the tutorial as shown, then waits for the page
 * to close before WhileItStands lets the world go on. The button and the back action both end in
 * Close.
 */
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

    /// <summary>So many levels ahead each flight begins, thanks to what he has trained at home.</summary>
    int SpeedAhead { get; }

    int ReachAhead { get; }

    int TentaclesAhead { get; }

    int LegsAhead { get; }

    int HealthAhead { get; }

    void Close();
}

public sealed class MinigameTutorialPopupState : ViewState<MinigameTutorialPopupWidget>, IMinigameTutorialPopupState
{
    [Inject] readonly BlockInputSystem input = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly MinigamesModel minigames = null!;
    [Inject] readonly MinigameEventsModel skies = null!;

    public override string View => UiConstants.Views.Minigame.MinigameTutorialPopupView;

    public bool IsOnPlanet => gameData.IsPlayingGalaxySkirmora;
    public int SpeedAhead => AheadIn(HeroParameter.CatchingSpeed);
    public int ReachAhead => AheadIn(HeroParameter.CatchingRadius);
    public int TentaclesAhead => AheadIn(HeroParameter.RodsCount);
    public int LegsAhead => AheadIn(HeroParameter.MoveSpeed);
    public int HealthAhead => AheadIn(HeroParameter.Health);

    /// <summary>
    /// Input is released before the page is told to close, so each way out must come through here
    /// or that step is skipped.
    /// </summary>
    public void Close()
    {
        input.UnblockInput();
        Widget.OnClose?.Invoke();
    }

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);

    /// <summary>
    /// Looks from the active event to its next planet, and from there to that planet's model. If
    /// any of the three is not found, the answer is 0.
    /// </summary>
    int AheadIn(HeroParameter parameter) => skies.TryFindActive(out var sky) && sky.NextPlanet is { } next && minigames.TryGet(next.planet, out var planet) ? planet.GetHeadStart(parameter) : 0;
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
        // The pause lasts as long as this task, so returning right after the push would start the
        // world behind the open page.
        await page.Closed;
    });
}
