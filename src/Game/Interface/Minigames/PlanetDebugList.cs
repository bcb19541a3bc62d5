/*
 * Lists the minigame models as buttons, each of which starts a free flight to its planet. The flow
 * runner pushes the screen only while DebugConsole.IsEnabled, and otherwise ends at once. The
 * screen state builds one MinigameButtonWidget for each model and hands its own OnClose on to it.
 * A tap therefore closes the whole list first, and then starts FlyToPlanetFlow.
 */
namespace Grellix.Game;

/// <summary>All planets, for developers.</summary>
public readonly record struct OpenMinigameGalaxySkirmoraSelectionScreenFlow : IFlow;

/// <summary>Flies to any planet without paying.</summary>
public sealed record MinigameGalaxySkirmoraSelectionScreenWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameGalaxySkirmoraSelectionScreenState : IViewState
{
    WidgetState GamesPanel { get; }

    void Close();
}

public sealed class MinigameGalaxySkirmoraSelectionScreenState : ViewState<MinigameGalaxySkirmoraSelectionScreenWidget>, IMinigameGalaxySkirmoraSelectionScreenState
{
    [Inject] readonly MinigamesModel minigames = null!;

    readonly ChildHolder games;

    /// <summary>
    /// The rows follow the order of minigames.Values, and the place in it is also the Key of the
    /// row. Widget and minigames are read when the lambda runs, not while the constructor does.
    /// </summary>
    public MinigameGalaxySkirmoraSelectionScreenState() => games = Child(() =>
        new ColumnWidget { Children = [.. minigames.Values.Select((planet, index) => new MinigameButtonWidget(planet, index) { Key = index, OnClose = Widget.OnClose })], Gap = 12 });

    public override string View => UiConstants.Views.Minigame.MinigameGalaxySkirmoraSelectionScreenView;

    public WidgetState GamesPanel => games.State;

    public void Close() => Widget.OnClose?.Invoke();
}

public sealed class MinigameGalaxySkirmoraSelectionScreenView : AutoView<IMinigameGalaxySkirmoraSelectionScreenState>
{
    public ViewPanel gamesPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("quit_anyway", () => State.Close()), this.Event("close", () => State.Close())];
}

public sealed record MinigameButtonWidget(MinigameModel Model, int Index) : Widget
{
    public Action? OnClose { get; set; }
}

public interface ISettingsButtonMinigameState : IViewState
{
    string PlanetName { get; }

    void OnClick();
}

public sealed class MinigameButtonState(World world, MinigameEventsModel skies) : ViewState<MinigameButtonWidget>, ISettingsButtonMinigameState
{
    public override string View => UiConstants.Views.Settings.SettingsButtonMinigame;

    public string PlanetName => $"CONQUER PLANET {Widget.Model.Key}";

    public void OnClick()
    {
        Widget.OnClose?.Invoke();
        // The flight needs a sky and a place in it, but the button knows only the planet's key.
        // The first sky that lists the key is taken: with planets A, B, C and key C, the index is
        // 2. If no sky lists it, the tap only closes the list.
        if (skies.AllValues.FirstOrDefault(sky => sky.Planets.Exists(IsThis)) is { } sky)
            world.InitiateFlow(new FlyToPlanetFlow(sky, sky.Planets.FindIndex(IsThis), IsFree: true), checkSingle: false).Forget();

        bool IsThis(MinigameEventPlanetDef planet) => planet.planet == Widget.Model.Key;
    }
}

public sealed class SettingsButtonMinigameView : AutoView<ISettingsButtonMinigameState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_click", () => State.OnClick())];
}

public sealed class OpenMinigameGalaxySkirmoraSelectionScreenFlowRunner : IFlowRunner<OpenMinigameGalaxySkirmoraSelectionScreenFlow>
{
    /// <summary>Only with the console.</summary>
    public Task Execute(FlowContext context, OpenMinigameGalaxySkirmoraSelectionScreenFlow flow) =>
        DebugConsole.IsEnabled ? NavigatorRoutes.PushMinigameDebugPlanetSelectorScreen(context.RootNavigator) : Task.CompletedTask;
}
