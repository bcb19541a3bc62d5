/*
 * Shows one research as a row and turns its buttons into commands. The state finds the research by
 * the widget's key and reads nearly all else from it, its first upgrade and its construction. The
 * view binds these values and sends each button's event to a method of the state, which in most
 * cases checks its condition once more before it executes a command. The state keeps no progress
 * of its own: after a command the row changes because the models do. Only the view remembers
 * something, the level it showed last, to celebrate a rise.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>One research: what it strengthens, how far it is, and the buttons that start and stop it.</summary>
public sealed record InvestigationMenuItemWidget(string InvestigationKey) : Widget;

public interface IInvestigationMenuItemState : IViewState
{
    string UpgradeKey { get; }

    /// <summary>Of all research it is the one to begin next.</summary>
    bool IsBest { get; }

    string Style { get; }

    string CurrencyKey { get; }

    string ConstructionKey { get; }

    /// <summary>In Gems. Nothing if a quest owes it.</summary>
    BigDouble BoostPrice { get; }

    int Lvl { get; }

    /// <summary>-1 if it has no end.</summary>
    int MaxLvl { get; }

    int RequiredTier { get; }

    /// <summary>Seconds until the next level, also if research is fast only for a part of them.</summary>
    int Time { get; }

    int RequiredLevel { get; }

    int BoostTimeLeft { get; }

    int ConstructionLevel { get; }

    int NextConstructionLevel { get; }

    int MaxInvestigationCount { get; }

    int CurrentInvestigationCount { get; }

    float Progress { get; }

    BigDouble CurrencyAmount { get; }

    bool IsPercentUpgrade { get; }

    bool IsUnlocked { get; }

    bool CanStartInvestigation { get; }

    bool IsInProgress { get; }

    /// <summary>It can follow those that run.</summary>
    bool CanBeLinedUp { get; }

    /// <summary>The key of what he can do if none is left.</summary>
    string InkText { get; }

    /// <summary>It goes on as soon as there is something to consume.</summary>
    bool IsWaiting { get; }

    /// <summary>What it would consume is saved up for what the line at the top says.</summary>
    bool IsKept { get; }

    /// <summary>He has enough for the whole level.</summary>
    bool CanPay { get; }

    /// <summary>What he had better do with it, in words.</summary>
    string KeptFor { get; }

    bool IsLockedByConstructionLevel { get; }

    bool CanUpgradeConstruction { get; }

    string CurrentValue { get; }

    string NextValue { get; }

    /// <summary>Of the construction's next level, as long as that is what the research waits for.</summary>
    WidgetState CostButton { get; }

    void StartInvestigation();

    void LineUp();

    void PauseInvestigation();

    void UpgradeConstruction();

    void GetBoost();
}

public sealed class InvestigationMenuItemState : ViewState<InvestigationMenuItemWidget>, IInvestigationMenuItemState
{
    public const string SpeedItem = "Investigation_Speed_x10";
    const double SecondTap = 0.7;

    [Inject] readonly MinesModel minesModel = null!;
    [Inject] readonly UpgradesModel upgradesModel = null!;
    [Inject] readonly InvestigationsModel investigationsModel = null!;
    [Inject] readonly UpgradeConstructionsModel upgradeConstructionsModel = null!;
    [Inject] readonly CurrenciesModel currenciesModel = null!;
    [Inject] readonly Savings savings = null!;
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly QuestsModel questsModel = null!;
    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly ItemsModel itemsModel = null!;
    [Inject] readonly PurchasesForCurrencyModel purchases = null!;
    [Inject] readonly ITimeService timeService = null!;
    [Inject] readonly World world = null!;

    readonly Computed<float> progress;
    readonly Computed<BigDouble> currencyAmount;
    readonly Computed<bool> canStartInvestigation;
    readonly ChildHolder costButton;

    /// <summary>
    /// Widget and the models are read only inside these lambdas, when a value is asked for, not
    /// while the constructor runs.
    /// </summary>
    public InvestigationMenuItemState()
    {
        // There is a button only while the construction's level holds the research back and that
        // construction can still grow. If its next level is neither Blocked nor AtMaxLvl but not
        // Available either, the button is shown and can't be pressed.
        costButton = Child(() => !IsLockedByConstructionLevel || NextLevel.UpgradeAvailability.Type is UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl
            ? null
            : new CostButtonWidget(NextLevel.UpgradePrices, ConstructionKey) { Interactable = NextLevel.UpgradeAvailability.Type == UpgradeAvailabilityType.Available, OnBuy = UpgradeConstruction, Use = LocalizationService.Localize(ConstructionKey) }); // not the research beside it
        progress = new Computed<float>(Lifetime, () => Model.TotalProgress.ToFloatUnsafe());
        // What the rest of the level still consumes: with a price of 400 and a progress of 0.25 it
        // is 300. The lower limit keeps a progress above 1 from giving a negative amount.
        currencyAmount = new Computed<BigDouble>(Lifetime, () => Math.Max(0, 1 - Progress) * Model.UpgradePrice);
        // Needs a free place in the construction and any amount above zero, not the whole price.
        // Whether it is enough for the level is told by CanPay.
        canStartInvestigation = new Computed<bool>(Lifetime, () =>
            !Model.IsActive && ConstructionModel.ActiveInvestigationsCount < ConstructionModel.MaxActiveInvestigationsCount && CurrencyModel.Amount > BigDouble.Zero);
    }

    /// <summary>
    /// The order matters: a finished research gets the maxed row even if it has a template of its
    /// own. That template is used only if the upgrade isn't blocked; a blocked one falls through to
    /// the common row.
    /// </summary>
    public override string View => UpgradeModel.UpgradeAvailability.Type switch
    {
        UpgradeAvailabilityType.AtMaxLvl => UiConstants.Views.Upgrades.InvestigationMaxedMenuItem,
        not UpgradeAvailabilityType.Blocked when !string.IsNullOrEmpty(Model.Template) => Model.Template,
        _ => UiConstants.Views.Upgrades.InvestigationMenuItem,
    };

    public InvestigationModel Model => investigationsModel.Get(Widget.InvestigationKey);

    /// <summary>
    /// Level, style, values and availability in this row are those of the research's first upgrade.
    /// </summary>
    public UpgradeModel UpgradeModel => Model.FirstUpgradeModel;

    public ConstructionModel ConstructionModel => Model.ConstructionModel;

    public CurrencyModel CurrencyModel => currenciesModel.Get(CurrencyKey);

    public string UpgradeKey => UpgradeModel.Key;

    /// <summary>
    /// Compares with the key of the upgrade, not with that of the research.
    /// </summary>
    public bool IsBest => purchase.FindAt(ConstructionKey) == UpgradeKey;

    public string Style => UpgradeModel.Style;

    public string CurrencyKey => Model.UpgradePriceKey;

    public string ConstructionKey => Model.ConstructionKey;

    /// <summary>
    /// It is also zero if there is no "quick_ink" to buy, so zero alone doesn't prove that a quest
    /// owes it.
    /// </summary>
    public BigDouble BoostPrice => Owing is null && purchases.TryGet("quick_ink", out var faster) ? faster.Price : BigDouble.Zero;

    public int Lvl => UpgradeModel.ShownLvl;

    public int MaxLvl => UpgradeModel.ShownMaxLvl;

    public int RequiredTier => UpgradeModel.Def.requiredConstructionLevel;

    public int Time
    {
        get
        {
            var seconds = (1 - Model.TotalProgress) * Model.Duration;
            // Duration is taken as that of the boosted speed, so what remains after the boost is
            // stretched. With 600 seconds left, 100 seconds of boost and 900 per cent, it is 100 +
            // 500 * 10 = 5100. If the boost lasts to the end, the 600 stay as they are.
            if (BoostTimeLeft is var fast && fast > 0 && fast < seconds) seconds = fast + (seconds - fast) * (1 + BoostPercent / 100);
            return seconds.RoundToIntUnsafe();
        }
    }

    public int RequiredLevel => Model.RequiredLevel;

    /// <summary>
    /// The cast cuts off the fraction: 59.9 seconds give 59, and less than one second gives 0,
    /// which Time treats as no boost.
    /// </summary>
    public int BoostTimeLeft => itemsModel.Has(SpeedItem) ? (int)(itemsModel.GetEndTime(SpeedItem) - timeService.Now).TotalSeconds : 0;

    public int ConstructionLevel => ConstructionModel.Lvl;

    public int NextConstructionLevel => ConstructionLevel + 1;

    public int MaxInvestigationCount => ConstructionModel.MaxActiveInvestigationsCount.RoundToIntUnsafe();

    public int CurrentInvestigationCount => ConstructionModel.ActiveInvestigationsCount;

    public float Progress => progress.Value;

    public BigDouble CurrencyAmount => currencyAmount.Value;

    /// <summary>
    /// If Pay supplies the two texts, they are complete in themselves and the row must not treat
    /// them as plain percentages.
    /// </summary>
    public bool IsPercentUpgrade => UpgradeModel.BoostIsPercent && Pay is null;

    public bool IsUnlocked => UpgradeModel.IsUnlocked;

    public bool CanStartInvestigation => canStartInvestigation.Value;

    /// <summary>
    /// A research that is still active at its last level doesn't count, so PauseInvestigation
    /// doesn't stop it on this ground.
    /// </summary>
    public bool IsInProgress => Model.IsActive && UpgradeModel.UpgradeAvailability.Type != UpgradeAvailabilityType.AtMaxLvl;

    public bool CanBeLinedUp => Model.CanBeLinedUp;

    /// <summary>
    /// The first that applies wins: what the player still carries comes before waiting, and waiting
    /// before having none.
    /// </summary>
    public string InkText => heroes.LocationPlayer.Carried(CurrencyKey) > BigDouble.Zero ? "RESEARCH_CARRIED" : IsWaiting ? "RESEARCH_WAITS" : "RESEARCH_NO_INK";

    public bool IsWaiting => Model.IsWaiting;

    public bool IsKept => savings.KeepsFrom(Model);

    /// <summary>
    /// Without a goal in the savings, the text names the construction's next level. A goal that is
    /// a quest's key gives that quest's title, and any other goal a general text.
    /// </summary>
    public string KeptFor => savings.KeptFor(CurrencyKey) is not { } goal ? StepWording.LineOf(new StepWords(StepTexts.LEVEL, ConstructionKey, NextConstructionLevel))
        : LocalizationService.Localize(questsModel.TryGet(goal, out var quest) ? quest.TitleKey : "RESEARCH_GOAL");

    public bool CanPay => Model.CanBeginWith(CurrencyModel.Amount);

    public bool IsLockedByConstructionLevel => Model.IsLockedByConstructionLevel;

    /// <summary>
    /// The construction may be at most one level ahead of the upgrade: with the upgrade at 4, it
    /// can be raised from 4 but no longer from 5.
    /// </summary>
    public bool CanUpgradeConstruction => ConstructionLevel < UpgradeModel.Lvl + 1;

    public string CurrentValue => Pay?.Now ?? BigString.ToStringWithContext(Values.Current, Values.Next);

    public string NextValue => Pay?.Next ?? BigString.ToStringWithContext(Values.Next, Values.Current);

    public WidgetState CostButton => costButton.State;

    /// <summary>How much faster research is for a time.</summary>
    BigDouble BoostPercent =>
        upgradesModel.AllValues.Find(static upgrade => upgrade is { IsTempBoost: true, Def.constructionUpgrade.investigationSpeed: not null }) is { } boost
            ? boost.Def.constructionUpgrade!.investigationSpeed!.Formula?.Calc(boost.CurrLvlCtx) ?? BigDouble.Zero : BigDouble.Zero;

    /// <summary>Pays with fast research, and can be handed in.</summary>
    QuestModel? Owing => questsModel.AllValues.Find(quest => !quest.IsFinished && quest.Def.dropRewards.Exists(static drop => drop is ItemDropDef { key: SpeedItem }) && questGoals.Get(quest.QuestKey).CanFinish);

    /// <summary>
    /// The cost button and UpgradeConstruction both ask this model, so price, availability and
    /// purchase concern the same level.
    /// </summary>
    UpgradeConstructionModel NextLevel => upgradeConstructionsModel.Get(ConstructionKey);

    /// <summary>All that each catch pays, as other pages say it. None: the research is about something else.</summary>
    (string Now, string Next)? Pay => UpgradeModel.PlayerChange is { IsPay: true } change ? GainTexts.PayOf(change) : null;

    (BigDouble Current, BigDouble Next) Values
    {
        get
        {
            var (upgrade, value) = (UpgradeModel, UpgradeModel.CurrentBoostValue);
            // The two mine upgrades show what the mine really holds or yields, with the rate
            // multiplied by its TimeDivider. All others show their own boost value in the unit of
            // the page.
            var current = upgrade.Key switch
            {
                "Mine_Meat_1_Capacity" => minesModel.Get(upgrade.MineKey!).ProductionCapacity,
                "Mine_Meat_1_Rate" => minesModel.Get(upgrade.MineKey!) is var mine ? mine.ProductionRate * mine.TimeDivider : BigDouble.Zero,
                _ => value * upgrade.UiMultiplier,
            };
            // Current may be a mine's figure while the delta belongs to the boost value, so the
            // next value grows by the same ratio: 400 with a value of 20 and a delta of 5 gives
            // 400 * 25 / 20 = 500. A value of zero has no ratio and would be divided by, so there
            // the delta itself is shown.
            return (current, value == BigDouble.Zero ? upgrade.UpgradeDeltaValue * upgrade.UiMultiplier : current * (value + upgrade.UpgradeDeltaValue) / value);
        }
    }

    public void StartInvestigation()
    {
        if (CanStartInvestigation) world.Execute(new StartInvestigationCommand(Model.Key, GoesFirst: IsKept || CanPay)); // what he has begun and can pay is finished, whatever he saves up for later
    }

    public void LineUp()
    {
        if (CanBeLinedUp) world.Execute(new LineUpInvestigationCommand(Model.Key));
    }

    /// <summary>The second tap of two, where "Research" stood a moment ago, stops nothing.</summary>
    public void PauseInvestigation()
    {
        // A waiting research stops at once. A running one ignores a tap 0.5 seconds after its
        // start and obeys one from 0.7 seconds on.
        if (IsWaiting || (IsInProgress && (timeService.Now - Model.StartTime).TotalSeconds >= SecondTap)) world.Execute(new PauseInvestigationCommand(Model.Key));
    }

    public void UpgradeConstruction()
    {
        // Both the cost button and the "upgrade_construction" event end here, and the event has no
        // check of its own.
        if (NextLevel.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return;
        world.Execute(new UpgradeConstructionCommand(ConstructionKey, 1));
        world.InitiateFlowOfTap(new UpgradeConstructionFocusFlow(ConstructionKey)).Forget();
    }

    /// <summary>What a quest owes him he takes, and pays for no other.</summary>
    public void GetBoost()
    {
        // The claim is tried only if a quest owes something. If there is none, or ClaimAll returns
        // false, the store opens instead.
        if (Owing is { } owing && world.ClaimAll(owing.ConstructionFinish!)) world.InitiateFlowOfTap(new DropOpeningFlow()).Forget();
        else world.InitiateFlowOfTap(new OpenIAPStoreFlow(new ShopAnalyticsData("investigation_menu", SpeedItem, ""), "laboratory_boost")).Forget();
    }
}

public sealed class InvestigationMenuItemView : AutoView<IInvestigationMenuItemState>
{
    public ViewPanel costButton = new();

    /// <summary>
    /// Null until the first Render after an activation.
    /// </summary>
    int? shownLevel;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("can_start", () => State.CanStartInvestigation),
        this.Variable("is_locked", () => State.IsLockedByConstructionLevel),
        this.Variable("scientist", () => Scientist),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("start_investigation", () => State.StartInvestigation()),
        this.Event("line_up", () => State.LineUp()),
        this.Event("pause_investigation", () => State.PauseInvestigation()),
        this.Event("upgrade_construction", () => State.UpgradeConstruction()),
        this.Event("get_boost", () => State.GetBoost()),
    ];

    protected override void Activate()
    {
        base.Activate();
        // Forgotten on purpose: a level from an earlier showing would otherwise be compared with
        // the present one and could set off the effect without a rise before the player's eyes.
        shownLevel = null;
    }

    protected override void Render()
    {
        base.Render();
        // A comparison with null is false, so the first Render only notes the level. After 3 was
        // shown, 4 sets the trigger, while 3 again or a lower level doesn't.
        if (State.Lvl > shownLevel) Element.SetTrigger("raised");
        shownLevel = State.Lvl;
    }

    /// <summary>Who does the research. Better-known ones come with the construction's levels.</summary>
    string Scientist => Element.parts.OfType<Scientist>().FirstOrDefault(one => one.maxLevel > State.ConstructionLevel)?.scientistName ?? "scientist";
}

/// <summary>Does the research as long as the construction is below this level.</summary>
public sealed class Scientist : ViewPart
{
    /// <summary>
    /// The limit itself is excluded, and the first part that fits is taken, so parts must stand in
    /// rising order. With limits 5 and 10, level 4 gets the first, level 5 the second, and level 10
    /// falls back to "scientist".
    /// </summary>
    public int maxLevel;
    public string scientistName = "";

    /// <summary>
    /// Nothing to bind: the part only carries data, which InvestigationMenuItemView reads from the
    /// element's parts.
    /// </summary>
    protected override void Bind(Element around, ViewBinder binder)
    {
    }
}
