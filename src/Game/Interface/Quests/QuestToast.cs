namespace Grellix.Game;

/// <summary>Says at the top of the screen what is worth doing next. It chooses a quest by itself, and leads there when it is tapped.</summary>
public sealed record QuestReworkToastWidget : Widget
{
    public static readonly GlobalKey<QuestReworkToastState> GlobalKey = new();

    public QuestReworkToastWidget() => Key = GlobalKey;
}

public enum QuestToastState
{
    None = 0,
    In = 1,
    Out = 2,
    Done = 3,
}

public interface IQuestReworkToastState : IViewState
{
    bool IsBesideSign { get; }

    bool IsTrackingQuest { get; }

    string QuestKey { get; }

    /// <summary>The text's name.</summary>
    string QuestDesc { get; }

    float Progress { get; }

    BigDouble Current { get; }

    BigDouble Target { get; }

    /// <summary>The same of the goal to work on. Levels of several buildings make no sum.</summary>
    BigDouble GoalCurrent { get; }

    int GoalTarget { get; }

    bool QuestIsDone { get; }

    /// <summary>It is done, but has to be brought somewhere.</summary>
    bool QuestIsToBring { get; }

    bool QuestIsReadyForAccept { get; }

    /// <summary>Something comes before the quest, first of all the way home.</summary>
    bool IsInterrupted { get; }

    /// <summary>The text that says it.</summary>
    string InterruptionMessage { get; }

    /// <summary>The building or unit that it is about.</summary>
    string InterruptionKey { get; }

    QuestToastState QuestToastState { get; }

    WidgetState QuestIconState { get; }

    /// <summary>Plays its entry once more. The view sets it.</summary>
    Action? OnReplay { get; set; }

    void ChooseQuest();

    void FocusQuest();
}

public sealed class QuestReworkToastState : ViewState<QuestReworkToastWidget>, IQuestReworkToastState
{
    /// <summary>Stands there while nothing was ever followed.</summary>
    const string FirstQuest = "Quest_1";

    const int FirstStage = 1;

    readonly GameData gameData;
    readonly QuestGoalsModel questGoals;
    readonly ChildHolder icon;
    readonly Computed<QuestGoalModel?> goalModel;

    [Inject] readonly World world = null!;
    [Inject] readonly BasePointSystem homes = null!;
    [Inject] readonly HeroWorldPointersSystem pointers = null!;
    [Inject] readonly PlayerNavAidSystem arrows = null!;
    [Inject] readonly IAnalytics analytics = null!;

    public QuestReworkToastState(GameData gameData, QuestGoalsModel questGoals)
    {
        this.gameData = gameData;
        this.questGoals = questGoals;
        goalModel = new Computed<QuestGoalModel?>(Lifetime, () => questGoals.TryGet(QuestKey, out var found) ? found : null);
        icon = Child(() => GoalModel?.NextGoal is { } first ? new QuestElementWidget(QuestKey, first.Key, first.Type) { IsInToastView = true, UseSmallTemplate = true } : new EmptyWidget());
    }

    public override string View => UiConstants.Views.Quests.QuestReworkToastView;

    public bool IsBesideSign => Context.IsBesideSign();

    // Like the rest of the screen it waits until the creature has woken up.
    public bool IsTrackingQuest => !gameData.IsPlayingGalaxySkirmora && gameData.IsAnyQuestTracked() && GoalModel is not null
        && Context.Find<IMainMenuContainerState>() is not { VisibilityState: < FirstStage };

    public string QuestKey => gameData switch
    {
        _ when gameData.IsAnyQuestTracked() => gameData.TrackedQuestKey.Value!,
        _ when gameData.IsAnyLastQuestTracked() => gameData.LastTrackedQuestKey.Value!,
        _ => FirstQuest,
    };

    public QuestGoalModel? GoalModel => goalModel.Value;

    public string QuestDesc => GoalModel?.DescriptionKey ?? "";

    public float Progress => GoalModel?.Progress ?? 0;

    public BigDouble Current => GoalModel?.GoalCurrentAmountWithCargo ?? BigDouble.Zero;

    public BigDouble Target => GoalModel?.GoalTargetAmount ?? BigDouble.Zero;

    public BigDouble GoalCurrent => GoalModel?.NextGoal?.CurrentAmountWithCargo ?? BigDouble.Zero;

    public int GoalTarget => GoalModel?.NextGoal?.TargetAmount ?? 0;

    public bool QuestIsDone => GoalModel?.HasEnoughWithCargo == true;

    public bool QuestIsToBring => QuestIsDone && GoalModel is { } goals && !QuestGuide.CanHandIn(goals);

    public bool QuestIsReadyForAccept => GoalModel?.Model is { CanStart: true, IsStarted: false };

    public bool IsInterrupted => Errand is not null;

    public string InterruptionMessage => Errand?.Message ?? "";

    public string InterruptionKey => Errand?.Key ?? "";

    Errand? Errand => homes.Call switch
    {
        HomeCall.Full => new Errand(UiConstants.Errands.SELL, homes.Home),
        HomeCall.Hurt => new Errand(UiConstants.Errands.GET_WELL, homes.Home),
        _ => pointers.Errand,
    };

    public QuestToastState QuestToastState =>
        gameData.IsPlayingGalaxySkirmora ? QuestToastState.None : !IsTrackingQuest ? QuestToastState.Out : QuestIsDone ? QuestToastState.Done : QuestToastState.In;

    public WidgetState QuestIconState => icon.State;

    public Action? OnReplay { get; set; }

    /// <summary>Follows what is worth it, unless the player has chosen one or has let it go. Only one that is done, or can be paid, comes before the one that is followed, unless that has to wait. To where he is shown the way, the line goes along.</summary>
    public void ChooseQuest()
    {
        var isFollowing = gameData.IsAnyQuestTracked();
        if (gameData.IsPlayingGalaxySkirmora || (isFollowing ? !gameData.QuestTrackedIsAutoTracked() : gameData.IsAnyAutoQuestTracked())) return;
        if (QuestGuide.FindNext() is not { } best) return;
        if (!isFollowing || GoalModel is not { } followed || (!arrows.HasShownWay && IsBetter(QuestGuide.WorthOf(best), QuestGuide.WorthOf(followed.Model))))
            world.Execute(new QuestReworkTrackCommand(best.QuestKey, Track: true, IsAutoTrack: true));
    }

    static bool IsBetter(int worth, int followed) => worth > followed && (worth > 3 || followed < 3);

    public void FocusQuest()
    {
        analytics.Send(new QuestAnalyticsEvent(gameData.TrackedQuestKey.Value, QuestAnalyticsEvent.Action.directions_helper_main, gameData.TrackedQuestId.Value));
        if (homes.Call != HomeCall.None) arrows.LeadHome();
        else if (Errand is { IsUnit: true } guest) world.InitiateFlowOfTap(new FocusUnitFlow(guest.Key)).Forget();
        else if (Errand is { } errand) world.InitiateFlowOfTap(new FocusConstructionFlow(errand.Key)).Forget();
        else if (GoalModel is { } goals) QuestGuide.LeadTo(goals);
    }
}

public sealed class QuestReworkToastView : AutoView<IQuestReworkToastState>
{
    public ViewPanel iconPanel = new();

    /// <summary>Seconds between two looks for a quest to follow.</summary>
    public float checkInterval = 1;

    float timeSinceLastCheck;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("quest_progress", () => State.Progress, 0.4f),
        this.Variable("quest_current", () => State.Current),
        this.Variable("quest_target", () => State.Target),
        this.Variable("quest_toast_anim_state", () => (int)State.QuestToastState, 1),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("focus_quest", () => State.FocusQuest()),
        this.EventInvoker("replay", replay => State.OnReplay = replay),
    ];

    protected override void Render()
    {
        base.Render();
        iconPanel.Render(State.QuestIconState);
    }

    protected override void Update()
    {
        if (!HasState) return;
        timeSinceLastCheck += Clock.DeltaTime;
        if (timeSinceLastCheck < checkInterval) return;
        timeSinceLastCheck -= checkInterval;
        State.ChooseQuest();
    }
}
