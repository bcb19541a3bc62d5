namespace Grellix.Game;

/// <summary>The next planet of a sky can be flown to.</summary>
public readonly record struct OpenMinigameNewPlanetUnlockedPopupFlow(MinigameEventModel? MinigameEvent) : IFlow;

/// <summary>All planets of a sky are won.</summary>
public readonly record struct OpenMinigameGalaxyConqueredPopupFlow : IFlow;

public sealed record MinigameNewPlanetUnlockedPopupWidget(MinigameEventModel? MinigameEvent) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameNewPlanetUnlockedPopupState : IViewState
{
    string UnlockedPlanetName { get; }

    string UnlockedPlanetKey { get; }

    void Close();
}

public sealed class MinigameNewPlanetUnlockedPopupState(MinigamesModel minigames) : ViewState<MinigameNewPlanetUnlockedPopupWidget>, IMinigameNewPlanetUnlockedPopupState
{
    public override string View => UiConstants.Views.Minigame.MinigameNewPlanetUnlockedPopupView;

    public string UnlockedPlanetKey => Widget.MinigameEvent?.NextPlanet?.planet ?? "";

    public string UnlockedPlanetName => minigames.TryGet(UnlockedPlanetKey, out var planet) ? planet.Key : "";

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameNewPlanetUnlockedPopupView : AutoView<IMinigameNewPlanetUnlockedPopupState>
{
    protected override AutoViewVariableBinding[] Variables =>
        [this.Variable("new_planet_name", () => State.UnlockedPlanetName, ""), this.Variable("new_planet_key", () => State.UnlockedPlanetKey, "")];

    protected override AutoViewEventBinding[] Events => [this.Event("tap_to_continue", () => State.Close()), this.Event("close", () => State.Close())];
}

public sealed record MinigameGalaxyConqueredPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameGalaxyConqueredPopupState : IViewState
{
    /// <summary>The sky that is conquered. Each has its own picture.</summary>
    string SkyKey { get; }

    void Close();
}

public sealed class MinigameGalaxyConqueredPopupState(MinigamesModel minigames) : ViewState<MinigameGalaxyConqueredPopupWidget>, IMinigameGalaxyConqueredPopupState
{
    public override string View => UiConstants.Views.Minigame.MinigameGalaxyConqueredPopupView;

    public string SkyKey => minigames.CurrentModel?.EventModel?.Key ?? "";

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameGalaxyConqueredPopupView : AutoView<IMinigameGalaxyConqueredPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("tap_to_continue", () => State.Close()), this.Event("close", () => State.Close())];
}

/// <summary>However such a page closes, the creature goes home.</summary>
public sealed class MinigameGalaxyPopupsRunner : IFlowRunner<OpenMinigameNewPlanetUnlockedPopupFlow>, IFlowRunner<OpenMinigameGalaxyConqueredPopupFlow>
{
    public Task Execute(FlowContext context, OpenMinigameNewPlanetUnlockedPopupFlow flow) =>
        Show(context, "New planet", NavigatorRoutes.PushMinigameNewPlanetUnlockedPopup(context.RootNavigator, flow.MinigameEvent));

    public Task Execute(FlowContext context, OpenMinigameGalaxyConqueredPopupFlow flow) =>
        Show(context, "Sky conquered", NavigatorRoutes.PushMinigameGalaxyConqueredPopup(context.RootNavigator));

    static Task Show(FlowContext context, string name, Task page) => RunPages.WhileItStands(context, name, async () =>
    {
        await page;
        await context.InitiateFlow(new FlyHomeFlow(EmptyCargo: false));
    });
}
