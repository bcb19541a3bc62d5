using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>All that the player sees over the place. Every menu opens above it.</summary>
public sealed record MainMenuContainerWidget : Widget;

public interface IMainMenuContainerState : IViewState
{
    bool MinigameActive { get; }

    /// <summary>Each part of the interface appears at a stage of its own.</summary>
    int VisibilityState { get; }

    float Alpha { get; }

    /// <summary>A building's sign is open. What lies at the edge of the screen leaves it the room.</summary>
    bool IsBesideSign { get; }

    /// <summary>Whose sign that is. Empty: none is open.</summary>
    string OpenBuilding { get; }

    /// <summary>The same for what stands over a gate, a board or a box.</summary>
    bool IsBesideGate { get; }

    /// <summary>What waits to be taken behind "More".</summary>
    HudMarks Marks { get; }

    /// <summary>What comes and goes by itself.</summary>
    HudArrivals Arrivals { get; }

    /// <summary>Which of them have come.</summary>
    NewButtons NewButtons { get; }

    /// <summary>Several buttons lie behind one, so that the place is seen.</summary>
    bool HasFold { get; }

    bool IsUnfolded { get; }

    /// <summary>They are seen, and nobody has gone on yet.</summary>
    bool IsMenuOpen { get; }

    /// <summary>Something waits to be taken there that he hasn't seen yet.</summary>
    bool IsFoldMarked { get; }

    /// <summary>He is on a planet or on his way to another place, or the view is away.</summary>
    bool HasGoneElsewhere { get; }

    /// <summary>By the names of their places in the template.</summary>
    IReadOnlyDictionary<string, ChildHolder?> Panels { get; }

    void Fold(bool isFolded);

    /// <summary>The back key or a tap beside it closes what has been opened.</summary>
    bool IsLeft { get; }

    /// <summary>They are about to go behind their button.</summary>
    void BeginToFold();

    /// <summary>Closes what has been opened, as the back key does.</summary>
    void Leave();

    /// <summary>Takes a tap on the place of a button that is only just coming back.</summary>
    Func<Vector2, bool>? TapFaded { get; set; }
}

public sealed class MainMenuContainerState : ViewState<MainMenuContainerWidget>, IMainMenuContainerState
{
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly UiDynamicContext overWorld = null!;
    [Inject] readonly NewButtons newButtons = null!;
    [Inject] readonly GateTimersModel gateTimers = null!;

    readonly Atom<bool> isOpen, isClosing, isBesideBox;
    LifetimeController? opening;
    IReactive<IReadOnlyList<Widget>>? signs, gates, timers, boards;

    public MainMenuContainerState()
    {
        Arrivals = new HudArrivals(Lifetime, () => newButtons!.Met);
        Marks = new HudMarks(Lifetime);
        isOpen = new(Lifetime, false);
        isClosing = new(Lifetime, false);
        isBesideBox = new(Lifetime, false);
        Panels = new Dictionary<string, ChildHolder?>
        {
            ["MainMenu"] = Show<MainMenuWidget>(),
            ["Joystick"] = Show<MainMenuJoystickWidget>(),
            ["UINotification"] = Show<UINotificationMessageWidget>(),
            ["FreezingEffect"] = Show<FreezingEffectWidget>(),
            ["DamageEffect"] = Show<DamageEffectWidget>(),
            ["ShopButton"] = Show<MainMenuShopButtonWidget>(),
            ["AdOffer"] = Show<AdOfferWidget>(),
            ["CargoState"] = Show<MainMenuCargoWidget>(),
            ["HpState"] = Show<MainMenuHpWidget>(),
            ["StatsButton"] = Show<MainMenuStatsButtonWidget>(),
            ["SettingsButton"] = Show<MainMenuSettingsButtonWidget>(),
            ["UpgradesButtonState"] = Show<MainMenuUpgradesButtonWidget>(),
            ["SecondaryCurrencies"] = Show<MainMenuSecondaryCurrenciesWidget>(),
            ["RightContainerState"] = Show<MainMenuRightContainerWidget>(),
            ["LeftContainerState"] = Show<MainMenuLeftContainerWidget>(),
            ["TemperatureNotifier"] = Show<MainMenuTemperatureNotifierWidget>(),
            ["TimedLimitedBoostersNotifier"] = Show<MainMenuTimedLimitedBoostersWidget>(),
            ["DazuvudOruzerContainer"] = Show<DazuvudOruzerContainerWidget>(),
            ["ExpState"] = Show<MainMenuExpContainerWidget>(),
            ["MinigamePlayerHpState"] = Show<MinigamePlayerHpWidget>(),
            ["MinigameGameplayState"] = Show<MinigameGameplayWidget>(),
            ["DailyMissionsContainerState"] = Show<DailyMissionsContainerWidget>(),
            ["TimedChest"] = Show<TimedChestButtonWidget>(),
            ["CardsButton"] = Show<MainMenuCardsButtonWidget>(),
        };
    }

    public override string View => UiConstants.Views.MainMenu.Container;

    public bool MinigameActive => gameData.IsPlayingGalaxySkirmora;

    public int VisibilityState => gameData.IsIntroCinematicActive.Value ? 0 : tutorials.CurrentTutorialUIStage;

    public float Alpha => locations.Current.IsLevelingUp ? 0 : 1;

    public bool IsBesideSign => signs is { Value.Count: > 0 };

    public string OpenBuilding => signs is { Value: [ConstructionWorldWidgetContainer sign, ..] } ? sign.Data.ConstructionKey : "";

    public bool IsBesideGate => gates is { Value.Count: > 0 } || IsBesideTimer || boards is { Value.Count: > 0 } || isBesideBox.Value;

    /// <summary>Over a gate that is open for good nothing stands.</summary>
    bool IsBesideTimer
    {
        get
        {
            foreach (var sign in timers?.Value ?? [])
                if (sign is GateConditionWorldWidget { Data.GateKey: var gate } && gateTimers.Get(gate) is not { IsOpened: true, IsInfinity: true }) return true;
            return false;
        }
    }

    public HudMarks Marks { get; }

    public HudArrivals Arrivals { get; }

    public NewButtons NewButtons => newButtons;

    public bool HasFold => newButtons is { IsAnyFoldable: true } && newButtons.HasCome(HudButton.More);

    public bool IsUnfolded => isOpen.Value || !HasFold;

    public bool IsMenuOpen => HasFold && isOpen.Value && !isClosing.Value;

    public bool IsFoldMarked => !IsUnfolded && Marks.IsAnyNew;

    public bool HasGoneElsewhere => MinigameActive || Showing.IsFilm || Context.Route?.Navigator is { Count: > 1, Top: var page } && NavigatorRoutes.IsLoadingScreen(page);

    public IReadOnlyDictionary<string, ChildHolder?> Panels { get; }

    public bool IsLeft { get; private set; }

    public Func<Vector2, bool>? TapFaded { get; set; }

    public void Fold(bool isFolded)
    {
        (isOpen.Value, isClosing.Value, IsLeft) = (!isFolded, false, false);
        opening?.End();
        opening = isFolded ? null : Lifetime.CreateNested();
        if (opening is not null) Context.Route?.OnBack(opening.Lifetime, Leave, isOnTop: true);
    }

    public void BeginToFold() => isClosing.Value = true;

    public void Leave() => IsLeft = true;

    protected override void InitState()
    {
        isOpen.Value = !HasFold; // once their button comes, one sees them go there
        signs = overWorld.Get<ConstructionUiDynamicData>(Lifetime, static data => new ConstructionWorldWidgetContainer(data));
        gates = overWorld.Get<GateUiDynamicData>(Lifetime, static _ => new EmptyWidget());
        timers = overWorld.Get<GateTimerUiDynamicData>(Lifetime, static data => new GateConditionWorldWidget(data));
        boards = overWorld.Get<GateDescriptionUiDynamicData>(Lifetime, static _ => new EmptyWidget());
        Frame.On(FrameStep.Interface, Lifetime, () => isBesideBox.Value = World.Default.System<WorldViewUpdateSystem>() is { IsBoxOpen: true }); // far boxes have a panel, too, which nobody sees
    }

    ChildHolder Show<T>() where T : Widget, new() => Child(static () => new T());
}

public sealed class MainMenuContainerView : AutoView<IMainMenuContainerState>
{
    const float SecondsOfHunt = 1, SecondsToSeeFold = 1.2f, BackPerSecond = 1.5f, ForwardPerSecond = 5;

    /// <summary>Whoever has stopped finds his buttons at once. Among his prey one stands for a moment, too, to aim or until the arms have caught it.</summary>
    const float SecondsOfRest = 0.25f, SecondsAmongPrey = 3;

    /// <summary>So long a tap lasts.</summary>
    const float SecondsOfTap = 0.4f;

    /// <summary>Tells that the player sees a film, and takes his taps.</summary>
    public Element? film;

    /// <summary>All that stands at the edges. A film needs none of it.</summary>
    public Element? parts;

    /// <summary>What nobody needs while he hunts. It is gone until he stands still.</summary>
    public Element? later;

    /// <summary>Where it is, the buttons of a reward stand.</summary>
    public Element? load;

    /// <summary>Behind the button of which the news speaks.</summary>
    public Element? shine;

    /// <summary>Behind it others lie.</summary>
    public Element? more;

    readonly List<(Element Place, SeenThrough? Later, bool WasShown)> places = [];
    readonly FoldFlight flight = new();
    float hunted;
    double faded = double.NegativeInfinity;
    bool hadFold, wasCovered;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events => [this.Event("fold_clicked", () => Fold(State.IsUnfolded)), this.Event("reward_clicked", static () => QuestReworkToastWidget.GlobalKey.Current?.TakeReward())];

    protected override void Render()
    {
        base.Render();
        Render(State.Panels);
        State.TapFaded = TapFaded;
    }

    /// <summary>What the player sees for the first time pops in.</summary>
    protected override void Update()
    {
        Showing.HandTapTo(parts);
        if (film is not null && film.IsShown != Showing.IsFilm)
        {
            film.IsShown = Showing.IsFilm;
            film.SetTrigger("begins");
            parts?.Opacity = Showing.IsFilm ? 0 : 1;
        }

        load?.Opacity = App.Current.Navigator is { Top.Name: NavigatorRoutes.DropsMenu } ? 0 : 1;
        more?.HopForHidden();
        Shine();
        StepBack(Clock.DeltaTime);
        if (HasState) FoldByItself();
        if (HasState) State.Marks.Look(State.IsUnfolded);
        if (flight.Move(Clock.DeltaTime)) State.Fold(true);
        if (places.Count == 0 && HasState) places.AddRange(State.Panels.Keys.Select(Element.Find).OfType<Element>().Select(place => (place, IsLater(place) ? new SeenThrough(place, isButton: true) : null, false)));
        for (var i = 0; i < places.Count; i++)
        {
            var (place, button, wasShown) = places[i];
            if (State.IsMenuOpen) button?.ComeBack(); // half clear it would be cut to its own size, and have no room for its name
            else if (place.IsShown && place.height is not { Fills: true } && later is { Opacity: > 0 }) button?.Update();
            if (place.IsShown == wasShown) continue;
            places[i] = (place, button, !wasShown);
            if (!wasShown && place.height is not { Fills: true }) place.PopIn();
        }
    }

    /// <summary>Whoever sets out needs them no longer, nor who has opened a page, or has opened them on his way and steers on. They open only by a tap: what is new there makes their button hop.</summary>
    void FoldByItself()
    {
        if (hadFold && State.IsMenuOpen && State.HasGoneElsewhere) State.Fold(true); // at once: there is no button into which they could fly
        var isCovered = App.Current.Navigator is { Count: > 1 };
        var opensPage = isCovered && !wasCovered;
        wasCovered = isCovered;
        if (State.HasFold && State.IsUnfolded && (!hadFold || State.IsLeft || opensPage || World.Default.System<CalmSystem>().SetsOut || hunted > SecondsOfHunt)) Fold(true, hadFold ? 0 : SecondsToSeeFold);
        hadFold = State.HasFold;
    }

    bool IsLater(Element place)
    {
        for (var one = place.Parent; one is not null; one = one.Parent)
            if (one == later) return true;
        return false;
    }

    void Shine()
    {
        if (shine is null) return;
        shine.IsShown = HudNews.Place is not null;
        if (HudNews.Place is not { } place) return;
        shine.at = Element.FromCanvas(place) - new Vector2(Element.Bounds.Width, Element.Bounds.Height) / 2;
        shine.ChangeLook();
    }

    void Fold(bool isFolded, float wait = 0)
    {
        if (!isFolded) State.Fold(false);
        else if (later is not null && more is not null && flight.Begin(later, more, wait)) State.BeginToFold();
        hunted = 0;
    }

    /// <summary>Whoever has stopped taps where his button was, and needn't wait until he sees it.</summary>
    bool TapFaded(Vector2 place) => Clock.Time <= faded + SecondsOfTap && World.Default.System<CalmSystem>().RestSeconds > 0
        && (later.TapButton(place) || MainMenuWidget.GlobalKey.Current?.TapQuests?.Invoke(place) == true);

    void StepBack(float seconds)
    {
        if (later is null) return;
        if (later.Opacity == 0) faded = Clock.Time;
        var pause = World.Default.System<ConstructionUnitSaleSystem>() is { IsPlayerAmongPrey: true } ? SecondsAmongPrey : SecondsOfRest;
        var rest = World.Default.System<CalmSystem>().RestSeconds;
        hunted = rest > pause || App.Current.Navigator is { Count: > 1 } || (hunted == 0 && rest > 0) ? 0 : hunted + seconds; // back from a page he may want the next, until he steers
        var goal = hunted > SecondsOfHunt && !HudNews.IsTold ? 0 : 1;
        if (later.Opacity != goal) later.Opacity = Maths.Step(later.Opacity, goal, seconds * (goal < later.Opacity ? BackPerSecond : ForwardPerSecond));
        MainMenuWidget.GlobalKey.Current?.QuestsOpacity = later.Opacity; // also of one that has just been made anew
    }
}

static class MainMenuSurroundings
{
    /// <summary>Clicks the button at a place of the canvas, though nobody sees it yet.</summary>
    /// <returns>False: there is none.</returns>
    public static bool TapButton(this Element? group, Vector2 place)
    {
        if (group?.FindButton(place) is not { disabled.Value: false } button) return false;
        button.Click();
        return true;
    }

    /// <summary>Whether a building's sign is open, which comes before all else.</summary>
    public static bool IsBesideSign(this BuildContext context) => context.Find<IMainMenuContainerState>() is { IsBesideSign: true };

    public static string OpenBuilding(this BuildContext context) => context.Find<IMainMenuContainerState>()?.OpenBuilding ?? "";

    /// <summary>The same, or that of a gate.</summary>
    public static bool IsBesideSignOrGate(this BuildContext context) => context.Find<IMainMenuContainerState>() is { IsBesideGate: true } or { IsBesideSign: true };

    /// <summary>Whether a page lies over what stands here.</summary>
    public static bool IsCovered(this BuildContext context) => context.Route is { Navigator: { } navigator } page && navigator.Top != page;
}
