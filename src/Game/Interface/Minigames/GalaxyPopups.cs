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

    /// <summary>Until its sky closes.</summary>
    int SecondsLeft { get; }

    void Close();
}

public sealed class MinigameNewPlanetUnlockedPopupState(MinigamesModel minigames, TimedEventsModel events) : ViewState<MinigameNewPlanetUnlockedPopupWidget>, IMinigameNewPlanetUnlockedPopupState
{
    public override string View => UiConstants.Views.Minigame.MinigameNewPlanetUnlockedPopupView;

    public string UnlockedPlanetKey => Widget.MinigameEvent?.NextPlanet?.planet ?? "";

    public int SecondsLeft => events.TryGet(Widget.MinigameEvent?.TimedEventKey ?? "", out var sky) ? Math.Max(sky.SecondsBeforeEnd, 0) : 0;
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

    /// <summary>The next one beyond all that have been open, or nothing.</summary>
    string NextSky { get; }

    void Close();
}

public sealed class MinigameGalaxyConqueredPopupState(MinigamesModel minigames, MinigameEventsModel skies, TimedEventsModel events) : ViewState<MinigameGalaxyConqueredPopupWidget>, IMinigameGalaxyConqueredPopupState
{
    public override string View => UiConstants.Views.Minigame.MinigameGalaxyConqueredPopupView;

    public string SkyKey => minigames.CurrentModel?.EventModel?.Key ?? "";
    public string NextSky => skies.FindUnseen(events);

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameGalaxyConqueredPopupView : AutoView<IMinigameGalaxyConqueredPopupState>
{
    protected override AutoViewVariableBinding[] Variables => [.. NextSkies.Variables(this, () => State.NextSky)];

    protected override AutoViewEventBinding[] Events => [this.Event("tap_to_continue", () => State.Close()), this.Event("close", () => State.Close())];
}

static class NextSkies
{
    /// <summary>The next one beyond all that have ever been open: the rocket doesn't reach it yet.</summary>
    public static string FindUnseen(this MinigameEventsModel skies, TimedEventsModel events) =>
        skies.AllValues.Reverse().TakeWhile(sky => events.TryGet(sky.TimedEventKey, out var timedEvent) && !timedEvent.HasRun).LastOrDefault()?.Key ?? "";

    public static IEnumerable<AutoViewVariableBinding> Variables<TState>(AutoView<TState> view, Func<string> sky) where TState : class, IViewState =>
    [
        view.Variable("next_sky", sky, ""),
        view.Variable("about_next_sky", () => sky() is { Length: > 0 } key ? $"ABOUT_{key}" : "", ""),
    ];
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
