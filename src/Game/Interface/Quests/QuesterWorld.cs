using System.Globalization;

namespace Grellix.Game;

/// <summary>The sign of a building that gives quests: what waits there, and how far it is.</summary>
public sealed record QuesterWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IQuesterWorldState : IViewState
{
    string ConstructionKey { get; }

    /// <summary>Otherwise there is nothing to open.</summary>
    bool HasQuest { get; }

    bool IsActive { get; }

    bool IsInactive { get; }

    bool InProgress { get; }

    bool CanFinish { get; }

    /// <summary>Its reward is taken here: the line at the top has no button for one.</summary>
    bool HasReward { get; }

    /// <summary>It has been taken, and a tap shows where it goes on.</summary>
    bool IsToShow { get; }

    WidgetState QuestGoalsState { get; }

    int VisibilityState { get; }

    /// <summary>The text's whole key: while the sign closes over the last quest there is none.</summary>
    string QuestTitle { get; }

    void Open();
}

public sealed class QuesterWorldWidgetState : ViewState<QuesterWorldWidget>, IQuesterWorldState
{
    /// <summary>The sign sinks and rises first.</summary>
    const float OpeningSeconds = 0.25f;

    readonly ChildHolder questGoalsState;
    bool opening;

    [Inject] readonly QuestGiversModel givers = null!;
    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly World world = null!;

    public QuesterWorldWidgetState() => questGoalsState = Child(BuildQuestGoals);

    public override string? View =>
        Giver.Quests.Find(static quest => quest is { IsFinished: false, IsMainQuestAtQuester: true }) is { IsActive: false, QuestLockedUiTemplate: { } locked }
            ? locked : constructions.Get(ConstructionKey).WorldUiTemplate;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    public bool HasQuest => Quest is not null;

    public bool IsActive => Quest?.IsActive != false;

    public bool IsInactive => Quest is { HasInactiveState: true, IsActive: false };

    public bool InProgress => Giver.Notice is QuestNotice.CanFinish or QuestNotice.CanNotFinish;

    public bool CanFinish => Quest is { } quest && questGoals.Get(quest.QuestKey).CanFinish;

    public bool HasReward => CanFinish && QuestReworkToastWidget.GlobalKey.Current is not { CanTake: true };

    public bool IsToShow => Giver.Notice == QuestNotice.CanNotFinish && Quest is { IsMainQuest: false, IsMainQuestAtQuester: false, IsInProgress: true } && !CanFinish;

    public WidgetState QuestGoalsState => questGoalsState.State;

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    public string QuestTitle => Quest is { } quest ? $"{quest.QuestKey}_Short_Title" : "";

    QuestGiver Giver => givers.Get(ConstructionKey);

    QuestModel? Quest => Giver.Quest;

    public void Open()
    {
        if (!opening && HasQuest) OpenMenu().Forget();
    }

    async Task OpenMenu()
    {
        opening = true;
        try
        {
            await Wait.Seconds(OpeningSeconds);
            if (IsToShow && Quest is { } quest) QuestGuide.LeadTo(questGoals.Get(quest.QuestKey));
            else if (!world.ClaimAll(ConstructionKey)) await world.InitiateFlowOfTap(new OpenQuestFlow(ConstructionKey));
        }
        finally
        {
            opening = false;
        }
    }

    Widget BuildQuestGoals()
    {
        if (Quest is not { IsStarted: true, HideGoals: false } quest) return new EmptyWidget();
        var goals = questGoals.Get(quest.QuestKey);
        return quest.IsMainQuest && goals.GoalsCount > 1 ? new EmptyWidget() : QuestTiles.OfGoals(goals, QuestElementType.World);
    }
}

public sealed class QuesterWorldView : AutoView<IQuesterWorldState>
{
    public ViewPanel questGoalsPanel = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("not_started", () => !State.InProgress && !State.CanFinish, true),
        this.Variable("in_progress", () => State.InProgress && State.HasQuest && !State.CanFinish),
        this.Variable("ui_state", () => State.VisibilityState, 5),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}

/// <summary>The sign of one big quest, whatever else the building gives.</summary>
public sealed record QuesterProgressWorldWidget(string QuestKey, ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IQuesterProgressWorldState : IViewState
{
    string QuestKey { get; }

    bool IsFinished { get; }

    BigDouble TargetGoals { get; }

    BigDouble CurrentGoals { get; }

    /// <summary>What its button pays for. What to do for it now the line at the top says.</summary>
    string Step { get; }

    /// <summary>What its button says. Empty: the line at the top has a button for a reward, and gives them one after the other.</summary>
    string ButtonKey { get; }

    void OpenQuest();
}

public sealed class QuesterProgressWorldState : ViewState<QuesterProgressWorldWidget>, IQuesterProgressWorldState
{
    const string Ready = "QUEST_READY";

    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly QuestGiversModel givers = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly ConstructionsProgressModel repairs = null!;
    [Inject] readonly TimedEventsModel events = null!;
    [Inject] readonly MinigameEventsModel skies = null!;
    [Inject] readonly Tomorrow tomorrow = null!;
    [Inject] readonly World world = null!;

    public override string? View => constructions.Get(Widget.Data.ConstructionKey).WorldUiTemplate;

    public string QuestKey => Widget.QuestKey;

    public bool IsFinished => Goals.CanFinish || IsDone;

    public BigDouble TargetGoals => QuestGuide.PiecesOf(Goals).Count();

    public BigDouble CurrentGoals => QuestGuide.CountFound(Goals);

    public string Step => IsDone ? SayAfter()
        : !IsFinished && ButtonKey == Ready && givers.Get(Widget.Data.ConstructionKey).Quest is { } done ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.DONE_QUEST), QuestGuide.NameOf(done)) : "";

    public string ButtonKey => givers.Get(Widget.Data.ConstructionKey).Notice switch
    {
        QuestNotice.CanFinish when IsFinished && repairs.TryGet(Widget.Data.ConstructionKey, out var repair) && !repair.IsStarted => "Repair",
        QuestNotice.CanFinish => QuestReworkToastWidget.GlobalKey.Current is { CanTake: true } ? "" : Ready,
        QuestNotice.CanStart => "QUEST_NEW",
        _ => !IsDone ? "Open" : skies.HasPlanetToWin ? "QUEST_SHOW" : "",
    };

    QuestGoalModel Goals => questGoals.Get(QuestKey);

    /// <summary>Then it says what comes after it.</summary>
    bool IsDone => Goals.Model.IsFinished;

    /// <summary>What the rocket is for, unlike the capsule on the pad, and who still bars the way. With nowhere to fly to it says when there is.</summary>
    string SayAfter()
    {
        if (!skies.HasPlanetToWin) return StepWording.Say(tomorrow.Sky);
        var giants = questGoals.Get(MinigameWorldState.GiantsHunt);
        return giants.Model.IsFinished ? LocalizationService.Localize($"{QuestKey}_Free")
            : string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize($"{QuestKey}_Done"), QuestGuide.PiecesOf(giants).Count(static piece => piece.IsDone), giants.GoalsCount);
    }

    public void OpenQuest()
    {
        if (IsDone && events.Values.Find(static one => one.Type == TimedEventType.GalaxySkirmora)?.Construction is { } pad)
        {
            if (skies.HasPlanetToWin) world.InitiateFlowOfTap(new FocusConstructionFlow(pad)).Forget(); // planets are chosen there
        }
        else if (!world.ClaimAll(Widget.Data.ConstructionKey)) world.InitiateFlowOfTap(new OpenQuestFlow(Widget.Data.ConstructionKey)).Forget();
    }
}

public sealed class QuesterProgressWorldView : AutoView<IQuesterProgressWorldState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open_quest", () => State.OpenQuest())];
}

/// <summary>What hangs from the card of a home.</summary>
public sealed record BaseWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

/// <summary>An offer hangs from the card of a home as long as nobody else speaks there. Its quests are told by the line at the top and by the list.</summary>
public sealed class HomeOffer(QuestGiversModel givers, SubscriptionsModel plans, UpgradeConstructionsModel levels, GuidanceModel guidance)
{
    public bool IsAt(string home) => plans.HasSign && givers.Get(home).Notice <= QuestNotice.CanNotStart
        && guidance.Next?.Place?.Building != home && levels.Get(home).UpgradeAvailability.Type != UpgradeAvailabilityType.Available;
}

public sealed class BaseWorldWidgetState(QuestGiversModel givers, SubscriptionsModel plans, UpgradeConstructionsModel levels, GuidanceModel guidance) : BuildState<BaseWorldWidget>
{
    /// <summary>Whoever has stayed for so long has read what is offered.</summary>
    const double SecondsToRead = 2;

    readonly HomeOffer offer = new(givers, plans, levels, guidance);
    readonly double openedAt = Clock.Time;
    bool hasOffered;

    protected override Widget Build(BuildContext context)
    {
        var isOffered = offer.IsAt(Widget.Data.ConstructionKey);
        hasOffered |= isOffered;
        return isOffered ? new SubscriptionWorldWidget(Widget.Data) : new EmptyWidget();
    }

    protected override void Dispose()
    {
        if (hasOffered && Clock.Time - openedAt > SecondsToRead) plans.RestSign();
    }
}
