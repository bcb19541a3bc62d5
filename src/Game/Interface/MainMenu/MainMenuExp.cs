/*
 * Shows how far the player is from the next level, in one of two forms. The first state only
 * chooses between them: a bar of experience, or the cost of what opens next in a place. Behind
 * each form a state works out its values from the models whenever they are read. Its view hands
 * them to the template as variables and sends the template's events back to the state as calls.
 * Messages and level-ups go out through the world, so neither state changes a level itself.
 */
namespace Grellix.Game;

/// <summary>How far it is to the next level. Other places than the first count what they sell, until a new level waits for a tap, or nothing more opens.</summary>
public sealed record MainMenuExpContainerWidget : Widget;

public sealed class MainMenuExpContainerState(LocationsModel locations, ZoneLevelsModel zoneLevels, LevelUpPerkSelectionModel selection) : BuildState<MainMenuExpContainerWidget>
{
    /// <summary>
    /// The cost is shown only if all four conditions fail. In a place other than the main one it
    /// therefore gives way to the experience bar as soon as a level can be taken, stays away while
    /// the second phase still has a selection pending, and returns afterwards if something is left
    /// to open.
    /// </summary>
    protected override Widget Build(BuildContext context) =>
        locations.Current.IsMain || locations.Current.CanLevelUp || (locations.Current.HasLevelUpPhase2 && selection.IsPending) || zoneLevels.Next is null ? new MainMenuLocationExpWidget() : new MainMenuLevelCostWidget();
}

/// <summary>The experience of the current level.</summary>
public sealed record MainMenuLocationExpWidget : Widget;

public interface IMainMenuExpState : IViewState
{
    int CurrentLevel { get; }

    BigDouble CurrentExp { get; }

    BigDouble LevelExp { get; }

    int VisibilityState { get; }

    bool IsMaxed { get; }

    /// <summary>So many levels wait for a tap.</summary>
    int NewLevels { get; }

    /// <summary>
    /// Follows the waiting levels and not the experience: at the highest level CurrentExp equals
    /// LevelExp, yet this is false if no level waits.
    /// </summary>
    bool IsFull => NewLevels > 0;

    /// <summary>Nothing else is marked before it.</summary>
    bool IsMarked { get; }

    void LevelUp();

    /// <summary>Says what the next level brings.</summary>
    void Explain();
}

public sealed class MainMenuExpState(World world, LocationsModel locations) : ViewState<MainMenuLocationExpWidget>, IMainMenuExpState
{
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly LevelUpPerkSelectionModel selection = null!;
    [Inject] readonly GameData gameData = null!;

    public override string View => UiConstants.Views.MainMenu.ExpView;

    public int CurrentLevel => locations.Current.CurrentLevel;

    /// <summary>
    /// At the highest level the bar stands full, whatever experience the place holds, and the rest
    /// that Explain computes is zero.
    /// </summary>
    public BigDouble CurrentExp => IsMaxed ? LevelExp : locations.Current.Exp;

    public BigDouble LevelExp => locations.Current.CurrentLevelExp;

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    public bool IsMaxed => locations.Current.IsMaxed;

    /// <summary>
    /// A pending selection of the second phase counts as one more level: two earned levels and a
    /// selection make 3. During the minigame it is 0, which also clears IsFull and IsMarked.
    /// </summary>
    public int NewLevels => gameData.IsPlayingGalaxySkirmora ? 0 : locations.Current.EarnedLevels + (locations.Current.HasLevelUpPhase2 && selection.IsPending ? 1 : 0);

    public bool IsMarked => NewLevels > 0 && !Context.IsBesideSign() && Context.IsCalled(HudCall.Level);

    /// <summary>
    /// IsMarked asks for the same call, so the key must be the same in both. The condition is
    /// passed as a function, because the number of levels changes after this has run.
    /// </summary>
    protected override void InitState() => Context.Register(HudCall.Level, () => NewLevels > 0);

    /// <summary>
    /// The flow is started and not awaited, so the level may still be the old one when this
    /// returns.
    /// </summary>
    public void LevelUp() => world.InitiateFlowOfTap(new LevelUpFlow()).Forget();

    public void Explain() =>
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.LEVEL_NEXT, BigString.ToString(Amounts.RoundUp(LevelExp - CurrentExp)), CurrentLevel + 1));
}

public sealed class MainMenuExpView : AutoView<IMainMenuExpState>
{
    /// <summary>
    /// Null until the first rendering after an activation. A comparison with null is false, so
    /// experience gained while the view was away sets off no "gained".
    /// </summary>
    BigDouble? shownExp;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events => [this.Event("level_up", () => State.LevelUp()), this.Event("explain", () => State.Explain())];

    protected override void Activate()
    {
        base.Activate();
        shownExp = null;
    }

    protected override void Render()
    {
        base.Render();
        // Only a rise counts. If a new level takes the value from 90 to 10, nothing is triggered,
        // and 10 becomes the value to beat.
        if (State.CurrentExp > shownExp) Element.SetTrigger("gained");
        shownExp = State.CurrentExp;
    }
}

/// <summary>How much was earned towards the next opening of a place.</summary>
public sealed record MainMenuLevelCostWidget : Widget;

public interface IMainMenuLevelCostState : IViewState
{
    float Level { get; }

    bool AtMax { get; }

    /// <summary>The key of the text that says what opens next.</summary>
    string NextText { get; }

    string Currency { get; }

    BigDouble TargetAmount { get; }

    /// <summary>All that was ever earned, spent or not.</summary>
    BigDouble CurrentAmount { get; }

    /// <summary>So much is still to be caught: what he carries counts, too.</summary>
    BigDouble Missing { get; }

    /// <summary>What the bar shows: all but that.</summary>
    BigDouble Counted { get; }

    /// <summary>Says what counts, and what comes last.</summary>
    void Explain();
}

public sealed class MainMenuLevelCostState : ViewState<MainMenuLevelCostWidget>, IMainMenuLevelCostState
{
    const string AnyNext = "ZONE_NEXT", AnySale = "ZONE_SELL";

    [Inject] readonly World world = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly ZoneLevelsModel zoneLevels = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    /// <summary>
    /// Currency, target and missing amount all come from this one pair, so they can't speak of
    /// different costs. With nothing left to pay it is zero money, which leaves Currency a valid
    /// key.
    /// </summary>
    readonly Computed<KeyValuePair<string, BigDouble>> cost;

    public MainMenuLevelCostState() => cost = new Computed<KeyValuePair<string, BigDouble>>(Lifetime, () =>
        !AtMax && zoneLevels.NextCost is { } next ? next : new(CurrencyKeys.Money, BigDouble.Zero));

    public override string View => UiConstants.Views.MainMenu.LevelCostView;

    public float Level => locations.Current.CurrentLevel;

    public bool AtMax => locations.Current.IsMaxed;

    /// <summary>
    /// The sale text needs a target above zero, or a cost of nothing would count as already earned.
    /// A text made for the next opening, such as ZONE_SELL_ followed by its key, wins over the
    /// general one. English decides whether it exists, whatever language is played.
    /// </summary>
    public string NextText => (Missing <= BigDouble.Zero && TargetAmount > BigDouble.Zero ? AnySale : AnyNext) is var text && zoneLevels.Next is { Key: var key } && LocalizationService.HasKey($"{text}_{key}", LocalizationService.LANG_EN) ? $"{text}_{key}" : text;

    public string Currency => cost.Value.Key;

    /// <summary>
    /// The target is rounded up and the earned amount down, so rounding never makes the goal look
    /// nearer than it is.
    /// </summary>
    public BigDouble TargetAmount => Amounts.RoundUp(cost.Value.Value);

    public BigDouble CurrentAmount => Amounts.RoundDown(currencies.Get(Currency).TotalCollected);

    public BigDouble Missing => Amounts.MissingOf(cost.Value.Value, Currency, currencies.Get(Currency).TotalCollected, heroes);

    /// <summary>
    /// With a target of 100 and 30 missing this is 70, even if only 50 were collected and the other
    /// 20 are still carried.
    /// </summary>
    public BigDouble Counted => TargetAmount - Missing;

    public void Explain() => world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.ZONE_ABOUT, LocalizationService.Localize(Currency)));
}

public sealed class MainMenuLevelCostView : AutoView<IMainMenuLevelCostState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("lvl", () => State.Level, 1),
        this.Variable("current", () => State.CurrentAmount, 30),
        this.Variable("target", () => State.TargetAmount, 100),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("explain", () => State.Explain())];
}
