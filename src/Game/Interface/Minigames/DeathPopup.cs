namespace Grellix.Game;

/// <summary>The creature has fallen on a planet.</summary>
public readonly record struct OpenMinigameDeathPopupFlow : IFlow;

/// <summary>Go on for a scene or Tokens, or give up and bring home what it carries.</summary>
public sealed record MinigameDeathPopupWidget(FlowContext flowContext) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameDeathPopupState : IViewState
{
    string Key { get; }

    int CurrentWaveIndex { get; }

    int NextWaveIndex { get; }

    float CurrentWaveRatio { get; }

    int TotalWaveCount { get; }

    string CurrentGamePercentageText { get; }

    /// <summary>Its sky is still open. The Tickets of this flight pay the next one, too.</summary>
    bool CanTryAgain { get; }

    /// <summary>Of this flight. It comes back only if he goes home.</summary>
    BigDouble Price { get; }

    string PriceCurrencyKey { get; }

    /// <summary>Of a wounded giant's health, in percent, if the creature goes on: he rests meanwhile.</summary>
    int GiantRested { get; }

    /// <summary>Whoever has hurt it most.</summary>
    string Culprit { get; }

    /// <summary>What would have helped against that one. Empty: he has just read the same after his last fall.</summary>
    string Advice { get; }

    /// <summary>How the next flight there begins, or nothing.</summary>
    string NextTry { get; }

    /// <summary>It has been revived as often as it can be.</summary>
    bool DeathCountExceeded { get; }

    int RevivesLeft { get; }

    bool AdAvailable { get; }

    bool HasReviveToken { get; }

    bool ShowReviveTokenUI { get; }

    bool CanRenderResources { get; }

    int ReviveTokensRequired { get; }

    WidgetState CargoPanel { get; }

    WidgetState CurrencyPanel { get; }

    /// <summary>The creature's picture, as it is dressed.</summary>
    string Face { get; }

    /// <summary>That one doesn't look dazed.</summary>
    bool IsDressed { get; }

    /// <summary>He has chosen. What he brings home comes on a page of its own.</summary>
    bool IsOver { get; }

    void QuitGame();

    void TryAgain();

    void TryReviveRv();

    void TryReviveWithToken();
}

public sealed class MinigameDeathPopupState : RunOfferState<MinigameDeathPopupWidget>, IMinigameDeathPopupState
{
    const string MINIGAME_REVIVE = "minigame_revive";
    const float CLEANUP_RADIUS = 30;

    [Inject] readonly MinigamesSystem runs = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly HeroSkinsModel skins = null!;

    readonly ChildHolder cargo;
    readonly Atom<bool> isOver = new(false);

    public MinigameDeathPopupState() => cargo = Child(() => RunPages.Cargo(Kept));

    public override string View => UiConstants.Views.Minigame.MinigameDeathPopupView;

    public bool IsOver => isOver.Value;

    public string Key => Planet.Key;
    public int CurrentWaveIndex => Planet.WaveIndex;
    public int NextWaveIndex => Planet.WaveIndex + 1;
    public int TotalWaveCount => Planet.WaveCount;
    public float CurrentWaveRatio => Planet.CurrentPercentageNormalized;
    public string CurrentGamePercentageText => $"{Planet.CurrentPercentage}%";
    public int GiantRested => Planet is { IsFinalBossFight: true, CurrentBossMaxHealth: var most, CurrentBossCurrentHealth: var left } && left < most
        ? (int)MathF.Ceiling(100 * (MinigamesSystem.Rested(left, most) / most).ToFloatUnsafe()) : 0;
    public bool CanTryAgain => Flight is not null && minigames.OpenSky == Planet.EventModel!.TimedEventKey;
    public BigDouble Price => Flight?.cost ?? BigDouble.Zero;
    public string PriceCurrencyKey => Flight?.costCurrency ?? "";
    public string Culprit => Worst.Who?.Key ?? "";
    public string Advice { get; private set; } = "";
    string Lesson => Worst switch
    {
        { How: PainKind.Thrown, Who: not { IsMinigameBoss: true } } => "STARS_ADVICE_SPIT",
        { How: PainKind.Quake } => "STARS_ADVICE_QUAKE",
        { Who: null } => "STARS_ADVICE",
        { Who.IsMinigameBoss: true } => "STARS_ADVICE_GIANT",
        _ => Planet.IsFinalBossFight ? "STARS_ADVICE" : "STARS_ADVICE_BITE", // nobody catches a giant from outside all rings
    };
    public string NextTry => Planet.IsFinalBossFight ? "STARS_NEXT_GIANT" : Planet.PromisesStartStrong ? "STARS_NEXT_FREE" : "";
    public int RevivesLeft => Planet.MaximumDeaths - Planet.DeathCount;
    public bool DeathCountExceeded => Planet.DeathCount >= Planet.MaximumDeaths;
    public bool AdAvailable => IsSceneReady(MINIGAME_REVIVE);
    public bool CanRenderResources => Kept.Count > 0;
    public WidgetState CargoPanel => cargo.State;
    public string Face => skins.Costume ?? "dizzy";
    public bool IsDressed => skins.Costume is not null;

    (UnitModel? Who, PainKind How) Worst => world.System<HeroDamageSystem>().WorstOnPlanet;

    MinigameEventPlanetDef? Flight => Planet.EventModel?.NextPlanet is { } next && next.planet == Planet.Key ? next : null;

    List<GeneralCurrency> Load => [.. Planet.GetCurrencies(), .. Planet.Consolation];

    /// <summary>Whichever way he goes on.</summary>
    List<GeneralCurrency> Kept => Load.FindAll(held => held.key != PriceCurrencyKey);

    public void TryReviveRv()
    {
        if (DeathCountExceeded || ClickedRv || IsOver) return;
        Report("revive_rv");
        Watch(Widget.flowContext, MINIGAME_REVIVE, AnalyticConstants.RvTypes.Revive, Revive);
    }

    public void TryReviveWithToken()
    {
        if (!DeathCountExceeded && !IsOver && PayTokens()) Revive(true);
    }

    /// <summary>What it carries is its own, and what it has held out pays. It leaves the load in the same moment in which it is paid.</summary>
    public void QuitGame() => GiveUp(fliesAgain: false).Forget();

    public void TryAgain()
    {
        if (CanTryAgain) GiveUp(fliesAgain: true).Forget();
    }

    protected override void InitState()
    {
        base.InitState();
        if (Lesson != runs.LastLesson) Advice = runs.LastLesson = Lesson;
    }

    protected override int PriceIn(MinigameEventModel sky) => sky.EnergyNeededDeathRevival;

    async Task GiveUp(bool fliesAgain)
    {
        if (IsOver) return;
        isOver.Value = true;
        var load = Load;
        if (load.Count > 0)
        {
            var empties = new BatchCommand();
            empties.Add(new RemoveHeroCargoCurrenciesCommand(heroes.MinigamePlayer.Guid, Planet.GetCurrencies().ConvertAll(static held => held.key)));
            await world.InitiateFlow(
                new GeneralDropFlow("minigame_death_flow", "minigame_death_resources_collect", null, load, true, ScreenType.General, null) { CommitWith = empties },
                checkSingle: false); // the flow of this page still runs
        }

        Planet.SendAnalyticEvent(MinigameModel.AnalyticTriggerType.Fail);
        Widget.OnClose?.Invoke();
        if (fliesAgain) await world.InitiateFlow(new FlyToPlanetFlow(Planet.EventModel!, Planet.EventModel!.PlanetsFinished), checkSingle: false);
        else await world.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false);
    }

    void Revive(bool success)
    {
        if (IsOver) return;
        if (!success)
        {
            Planet.SendAnalyticEvent(MinigameModel.AnalyticTriggerType.Fail);
            ClickedRv = false; // here another scene may be watched
            return;
        }

        isOver.Value = true;
        Planet.DeathCount++;
        runs.CleanupUnits(CLEANUP_RADIUS);
        runs.LetGiantRest();
        world.System<HeroDamageSystem>().SpareUntilHeMoves();
        world.InitiateFlow(new PlayerRespawnFlow(IsMiniGameRespawn: true), checkSingle: false).Forget();
        Widget.flowContext.InitiateFlow(new ResumeWithSlowMotion(), checkSingle: false).Forget();
        Planet.SendAnalyticEvent(MinigameModel.AnalyticTriggerType.Revive);
        runs.ResetDead();
        Widget.OnClose?.Invoke();
    }
}

public sealed class MinigameDeathPopupView : AutoView<IMinigameDeathPopupState>
{
    public ViewPanel cargoPanel = new(), currencyPanel = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("current_minigame_percentage_text", () => State.CurrentGamePercentageText, ""),
        this.Variable("died_once", () => State.DeathCountExceeded),
        this.Variable("show_revive_token_ui", () => State.ShowReviveTokenUI),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("try_again", () => State.TryAgain()),
        this.Event("quit_anyway", () => State.QuitGame()),
        this.Event("try_revive_rv", () => State.TryReviveRv()),
        this.Event("try_revive_with_token", () => State.TryReviveWithToken()),
        this.Event("close", () => State.QuitGame()), // who closes it gives up: nobody can stay there
    ];
}

public sealed class OpenMinigameDeathPopupFlowRunner : IFlowRunner<OpenMinigameDeathPopupFlow>
{
    /// <summary>The world goes on behind the page.</summary>
    public Task Execute(FlowContext context, OpenMinigameDeathPopupFlow flow) =>
        RunPages.WhileItStands(context, "Fall", () => NavigatorRoutes.PushMinigameDeathPopup(context.RootNavigator, context));
}
