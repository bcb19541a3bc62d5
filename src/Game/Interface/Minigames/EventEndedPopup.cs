/*
 * Shows the planets of a timed event that has ended in a centred grid and marks the ones that were
 * won. The state finds the event's model by its key, builds one planet widget for each of its
 * planets, and the count of won planets decides which are marked. Each planet widget has its own
 * small state and view, which only pass on its key and mark. The close event of the view and the
 * back handler of the route both end in Close, which tells whoever set OnClose.
 */
namespace Grellix.Game;

/// <summary>The time of a sky is up: how many of its planets were won.</summary>
public sealed record MinigameEventEndedPopupWidget(TimedEventModel TimedEvent) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameEventEndedPopupState : IViewState
{
    string EventKey { get; }

    int PlanetsConquered { get; }

    WidgetState PlanetPanel { get; }

    void Close();
}

public sealed class MinigameEventEndedPopupState : ViewState<MinigameEventEndedPopupWidget>, IMinigameEventEndedPopupState
{
    const int PlanetsPerLine = 3;

    [Inject] readonly MinigameEventsModel skies = null!;

    readonly ChildHolder planets;

    /// <summary>
    /// The mark goes by position, so the planets must stand in the order in which they are won:
    /// with 5 planets and 2 won, indexes 0 and 1 are marked and 2 to 4 are not, in lines of 3 and
    /// 2. Without a model for the key the grid is empty.
    /// </summary>
    public MinigameEventEndedPopupState() => planets = Child(() => new GridFlowWidget
    {
        Children = [.. (Sky?.Planets ?? []).Select((planet, index) => new MinigamePlanetWidget(planet.planet, index < PlanetsConquered))],
        MostPerLine = PlanetsPerLine,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = new(24),
    });

    /// <summary>
    /// Only null falls back to the default view; another value is taken as it stands.
    /// </summary>
    public override string View => Widget.TimedEvent.CustomMenuUi ?? UiConstants.Views.Minigame.MinigameDefaultEndedEventView;

    public string EventKey => Widget.TimedEvent.Key;
    public int PlanetsConquered => Sky?.LastPlanetsFinished ?? 0;
    public WidgetState PlanetPanel => planets.State;

    MinigameEventModel? Sky => skies.GetByEventKey(EventKey);

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameEventEndedPopupView : AutoView<IMinigameEventEndedPopupState>
{
    public ViewPanel planetPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}

public sealed record MinigamePlanetWidget(string PlanetKey, bool IsFinished) : Widget;

public interface IMinigamePlanetState : IViewState
{
    bool IsConquered { get; }

    string PlanetKey { get; }
}

public sealed class MinigamePlanetState : ViewState<MinigamePlanetWidget>, IMinigamePlanetState
{
    public override string View => UiConstants.Views.Minigame.MinigamePlanetView;

    public bool IsConquered => Widget.IsFinished;

    public string PlanetKey => Widget.PlanetKey;
}

public sealed class MinigamePlanetView : AutoView<IMinigamePlanetState>;
