using System.Globalization;

namespace Grellix.Game;

/// <summary>What all cards say of their quest.</summary>
public interface IQuestCardState : IViewState
{
    string QuestKey { get; }

    /// <summary>In which land its goal lies. Empty: in this one.</summary>
    string Land { get; }

    BigDouble AllGoalAmount { get; }

    BigDouble AllGoalNeed { get; }

    /// <summary>All that it pays, in the words of the list.</summary>
    string Reward { get; }

    bool IsCompleted { get; }

    bool CanComplete { get; }

    bool CanStart { get; }

    WidgetState GoalsState { get; }
}

public abstract class QuestCardState<TWidget> : ViewState<TWidget>, IQuestCardState where TWidget : Widget
{
    readonly ChildHolder goalsState;

    [Inject] protected readonly QuestGoalsModel questGoals = null!;
    [Inject] protected readonly CurrenciesModel currencies = null!;
    [Inject] readonly CardsModel cards = null!;

    protected QuestCardState() => goalsState = Child(() => Quest.IsMainQuestAtQuester ? QuestTiles.OfParts(Goals, ShowPart, TellPart) : QuestTiles.OfGoals(Goals, showQuest: ShowPart, onlyMissing: true));

    public abstract string QuestKey { get; }

    public string Land => IsCompleted || CanComplete ? "" : QuestGuide.LandOf(QuestKey); // it can be handed in right here

    public BigDouble AllGoalAmount => Goals.GoalCurrentAmountWithCargo;

    public BigDouble AllGoalNeed => Goals.GoalTargetAmount;

    public string Reward => Quest.DropRewards.Count == 0 || (Quest.IsMainQuestAtQuester && !cards.AllValues.Exists(static card => card.IsUnlocked)) ? "" : new StepWording(questGoals, currencies).RewardOf(QuestKey); // the big one pays scraps of cards

    public bool IsCompleted => Quest.IsFinished;

    public bool CanComplete => Goals.CanFinish;

    public bool CanStart => Quest.CanStart;

    public WidgetState GoalsState => goalsState.State;

    protected QuestGoalModel Goals => questGoals.Get(QuestKey);

    protected QuestModel Quest => Goals.Model;

    /// <summary>Leads to where a part of it is found. None: nobody asks for that here.</summary>
    protected virtual Action<string>? ShowPart => null;

    /// <summary>Says where a part is whose turn comes later.</summary>
    protected virtual Action<string>? TellPart => null;
}

public abstract class QuestCardView<TState> : AutoView<TState> where TState : class, IQuestCardState
{
    public ViewPanel goalsPanel = new();
}

/// <summary>One quest in the menu of its giver: how far it is, what it pays, and a button. The giver's main quest ends with a repair that takes its time.</summary>
public sealed record QuestRocketWidget(string QuestKey) : Widget
{
    public Action? OnClose { get; init; }

    /// <summary>The player wants to see where it goes on.</summary>
    public Action? OnShow { get; init; }

    /// <summary>The same for a part that is a quest of its own.</summary>
    public Action<string>? OnShowPart { get; init; }
}

public interface IQuestRocketState : IQuestCardState
{
    /// <summary>The name of the text that says why, or where the part is that he has tapped.</summary>
    string About { get; }

    /// <summary>It is about that part.</summary>
    bool IsAnswer { get; }

    bool IsInProgress { get; }

    /// <summary>What comes next before its goal, or the door to where one grows for it. Empty: he can begin.</summary>
    string First { get; }

    /// <summary>What that leads to. Empty: it is the only step.</summary>
    string Later { get; }

    /// <summary>From 0 to 1.</summary>
    float Share { get; }

    /// <summary>A bar belongs to a number.</summary>
    bool IsFilling { get; }

    int RepairMinutes { get; }

    int RepairSeconds { get; }

    bool RepairStarted { get; }

    bool RepairActive { get; }

    WidgetState ButtonsState { get; }
}

public sealed class QuestRocketState : QuestCardState<QuestRocketWidget>, IQuestRocketState
{
    readonly ChildHolder buttonsState;
    readonly Atom<string> askedPart = new("");

    [Inject] readonly ConstructionsProgressModel repairs = null!;
    [Inject] readonly QuestSteps steps = null!;
    [Inject] readonly IWays ways = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly World world = null!;

    public QuestRocketState() => buttonsState = Child(BuildButton);

    public override string View => Quest.IsMainQuestAtQuester ? UiConstants.Views.Quests.QuestMainRocketView : UiConstants.Views.Quests.QuestRocketView;

    public override string QuestKey => Widget.QuestKey;

    public string About => IsAnswer ? $"QUEST_LATER_{askedPart.Value}" : QuestGuide.AboutOf(QuestKey);

    public bool IsAnswer => askedPart.Value.Length > 0;

    public bool IsInProgress => Quest.IsInProgress;

    public string First => !IsOpen ? "" : StepWording.StepsTo(QuestKey).First is { Length: > 0 } step ? step : StepWording.FirstOf(QuestKey) is { Length: > 0 } first ? first : ToSize is null ? "" : WayThere;

    public string Later => IsOpen ? StepWording.StepsTo(QuestKey).Later : "";

    public float Share => QuestGuide.FindCounted(Goals) is { } counted ? QuestGuide.ShareOf(counted) : Goals.Progress;

    public bool IsFilling => QuestGuide.FindCounted(Goals) is not null;

    (int Done, int All, int Before)? ToSize => steps.ToSize(QuestKey);

    public int RepairMinutes => Repair?.ProgressMinutes ?? 0;

    public int RepairSeconds => Repair is { InProgress: true } repair ? repair.SecondsUntilFinish : 0;

    public bool RepairStarted => Repair?.IsStarted == true;

    public bool RepairActive => Repair?.InProgress == true;

    public WidgetState ButtonsState => buttonsState.State;

    protected override Action<string>? ShowPart => Widget.OnShowPart;

    protected override Action<string>? TellPart => part => askedPart.Value = part;

    string WayThere => steps.Of(QuestKey).Place is { } place && ways.To(place.Position, place.Radius, place.Location).Door is { } door
        ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.DOOR), LocalizationService.Localize(door)) : "";

    bool IsOpen => !Quest.IsFinished && !CanComplete && !Quest.IsMainQuestAtQuester;

    ConstructionProgressModel? Repair => Quest.IsMainQuestAtQuester && repairs.TryGet(Quest.ConstructionStart, out var found) ? found : null;

    protected override void InitState()
    {
        world.Execute(new CheckGoalAchievedCommand(QuestKey));
        world.Execute(new PromiseQuestRewardsCommand(QuestKey));
        world.Execute(new RememberStepsCommand(QuestKey));
    }

    /// <summary>A film pays more of it.</summary>
    string FilmCurrency => Quest.DropRewards.OfType<CurrencyDropDef>().FirstOrDefault()?.currency ?? "";

    Widget BuildButton()
    {
        if (Quest.IsFinished || !Quest.IsActive) return new EmptyWidget();
        return Repair switch
        {
            null when !CanComplete => Plain(UiConstants.PopupButtonKeys.SHOW, true, () => Widget.OnShow?.Invoke()),
            null when Goals.Price is { Count: > 0 } price => WithFilm(Paid(UiConstants.PopupButtonKeys.HAND_IN, price, CanComplete, Complete)),
            null => WithFilm(Plain(UiConstants.PopupButtonKeys.CLAIM, CanComplete, Complete)),
            { IsFinished: true } or { CanBeFinished: true } when CanComplete => Plain("Complete", true, Complete),
            { IsStarted: false } when !CanComplete => new EmptyWidget(), // each part below has one
            { IsStarted: false } repair => Paid("Repair", repair.StartCost, repair.CanBeStarted, Start),
            { IsFinished: false } repair => Paid("Skip", repair.SkipCost, repair.CanBeSkipped, Skip),
            _ => new EmptyWidget(),
        };

        static PopupButtonWidget Plain(string key, bool canClick, Action click) =>
            new(key) { ViewReference = UiConstants.Views.PopupButtonSmall, IsInteractable = canClick, OnClick = click };

        static CostEntitledButtonWidget Paid(string key, Dictionary<string, BigDouble> price, bool canBuy, Action buy) =>
            new(price, key) { Interactable = canBuy, InCollumn = true, OnBuy = buy };

        Widget WithFilm(Widget usual) => !Quest.AllowRv || !CanComplete || !advertising.IsRewardedAvailable ? usual : new ColumnWidget
        {
            Children = [usual, new PopupButtonWidget("") { ViewReference = UiConstants.Views.Quests.QuestFilmButton, Amount = string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.OR), new QuestReward(FilmCurrency, Quest.RvReward).SayWithPicture(), BigString.ToString(Quest.DropRewards.OfType<CurrencyDropDef>().FirstOrDefault() is { } pay ? world.Describe(pay).Amount : BigDouble.Zero)), OnClick = () => CompleteForFilm().Forget() }],
            CrossAlignment = Alignment.Center,
            Gap = 10,
        };
    }

    async Task CompleteForFilm()
    {
        if (await world.ClaimForFilm(QuestKey, FilmCurrency)) Widget.OnClose?.Invoke();
    }

    void Complete()
    {
        if (Quest.IsFinished || !CanComplete || Repair is { IsFinished: false, CanBeFinished: false }) return;
        if (Repair is { IsFinished: false } repair) world.Execute(new FinishConstructionProgressCommand(repair.Key));
        world.Claim(QuestKey);
        Widget.OnClose?.Invoke();
    }

    void Start()
    {
        if (!CanComplete || Repair is not { CanBeStarted: true } repair) return;
        world.Execute(new StartConstructionProgressCommand(repair.Key));
        Widget.OnClose?.Invoke();
        world.InitiateFlowOfTap(new RepairFlow(repair.Key)).Forget();
    }

    void Skip()
    {
        if (Repair is not { CanBeSkipped: true } repair) return;
        world.Execute(new SkipConstructionProgressCommand(repair.Key));
        Widget.OnClose?.Invoke();
    }
}

public sealed class QuestRocketView : QuestCardView<IQuestRocketState>
{
    public ViewPanel buttonsPanel = new();
}

/// <summary>A part of the big quest that can't be sought yet, in one short row.</summary>
/// <param name="PartKey">Of its picture.</param>
/// <param name="QuestKey">The quest that says what it wants. Mostly the same.</param>
public sealed record QuestPartWidget(string PartKey, string QuestKey) : Widget
{
    /// <summary>Without what is to be done for it: the player may not know yet whom that names.</summary>
    public bool IsNameOnly { get; init; }

    /// <summary>The player wants to see what comes first.</summary>
    public Action? OnShow { get; init; }
}

public interface IQuestPartState : IViewState
{
    string PartKey { get; }

    string Title { get; }

    /// <summary>What comes next before it, or when its sky opens.</summary>
    string First { get; }

    void Show();
}

public sealed class QuestPartState : ViewState<QuestPartWidget>, IQuestPartState
{
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly QuestsModel quests = null!;

    public override string View => UiConstants.Views.Quests.QuestPartView;

    public string PartKey => Widget.PartKey;

    public string Title => Widget.IsNameOnly ? QuestGuide.NameOf(quests.Get(Widget.QuestKey)) : LocalizationService.Localize($"{Widget.QuestKey}_Short_Title");

    public string First => guidance.StepOf(Widget.QuestKey) is { Wait: { Key: not null } wait } ? StepWording.Say(wait) : StepWording.FirstOf(Widget.QuestKey, isAlone: true);

    public void Show() => Widget.OnShow?.Invoke();
}

public sealed class QuestPartView : AutoView<IQuestPartState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("show", () => State.Show())];
}

/// <summary>The card of a winter quest. It takes its quest by itself.</summary>
public sealed record QuestWinterWidget(string QuestKey) : Widget
{
    /// <summary>The player wants to see where it goes on.</summary>
    public Action? OnShow { get; init; }
}

public interface IQuestWinterState : IQuestCardState
{
    void CompleteQuest();

    void Show();
}

public sealed class QuestWinterState : QuestCardState<QuestWinterWidget>, IQuestWinterState
{
    [Inject] readonly World world = null!;

    public override string View => UiConstants.Views.Quests.QuestWinterView;

    public override string QuestKey => Widget.QuestKey;

    public void CompleteQuest()
    {
        if (CanComplete) world.Claim(QuestKey);
    }

    public void Show() => Widget.OnShow?.Invoke();

    protected override void InitState()
    {
        world.Execute(new CheckGoalAchievedCommand(QuestKey));
        world.Execute(new PromiseQuestRewardsCommand(QuestKey));
        world.Execute(new StartQuestCommand(QuestKey));
    }

    protected override void WidgetChanged(QuestWinterWidget old) => world.Execute(new StartQuestCommand(QuestKey));
}

public sealed class QuestWinterView : QuestCardView<IQuestWinterState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("Complete Quest", () => State.CompleteQuest()), this.Event("show", () => State.Show())];
}
