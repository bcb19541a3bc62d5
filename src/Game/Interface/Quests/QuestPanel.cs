/*
 * Drives the quest button at the left edge, the progress of the big aim beside it, and the older
 * column of quests that folds out. QuestPanelState computes what is shown from the quest, goal and
 * guidance models, while QuestPanelView turns taps into calls on it and plays the animations.
 * While active, the view lends the state DoAnimatePanel, which the state calls when a quest starts
 * or ends or currency is added at once. Opening a page runs through OpenWindow, guarded by
 * IsNewQuestWindowActive. A folded-out quest is a QuestWidget with its own QuestState and
 * QuestView.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The button of the quest list at the left edge. Below it some quests can be folded out.</summary>
public sealed record QuestPanelWidget : Widget
{
    public static readonly GlobalKey<QuestPanelState> GlobalKey = new();

    public QuestPanelWidget() => Key = GlobalKey;
}

public interface IQuestPanelState : IViewState
{
    bool IsOpened { get; }

    bool Visible { get; }

    bool OldVisible { get; }

    /// <summary>The view plays no animation of its own.</summary>
    bool Interactable { get; set; }

    /// <summary>The list has a quest that nobody has seen there.</summary>
    bool EnableNotification { get; }

    /// <summary>A reward waits in the list or in one of its tabs, and it is its turn to be marked.</summary>
    bool IsMarked { get; }

    /// <summary>The reward of a quest waits there, whatever is marked meanwhile.</summary>
    bool HasQuestReward { get; }

    /// <summary>The big aim, which one would forget between all others.</summary>
    string AimKey { get; }

    string AimTitle { get; }

    /// <summary>0: there is no aim.</summary>
    int AimParts { get; }

    int AimPartsDone { get; }

    float AimShare { get; }

    /// <summary>Its next part, once he has something of it, and while the line at the top speaks of something else. Empty: none is counted.</summary>
    string AimPartKey { get; }

    string AimPartCount { get; }

    /// <summary>What stands over a gate, a board or a box leaves room only for the button of the list.</summary>
    bool IsBesideGate { get; }

    /// <summary>The list is open, or opens.</summary>
    bool IsNewQuestWindowActive { get; set; }

    /// <summary>Draws attention. The view sets it.</summary>
    Action? DoAnimatePanel { get; set; }

    WidgetState QuestsState { get; }

    void Open();

    /// <summary>The page of the big aim. If it has none now, the list, which says more.</summary>
    void OpenAim();

    void OldOpen();

    void Close();
}

public sealed class QuestPanelState : ViewState<QuestPanelWidget>, IQuestPanelState
{
    /// <summary>
    /// Compared in HasStage with the main menu's VisibilityState: the aim may appear from 1 on, the
    /// button only from 4.
    /// </summary>
    const int FirstStage = 4, FirstStageOfAim = 1;

    /// <summary>The button sinks and rises first.</summary>
    const float OpeningSeconds = 0.22f;

    readonly QuestsModel quests;
    readonly TaskPages pages;
    readonly World world;
    readonly Atom<bool> isOpened, interactable;
    readonly Computed<List<QuestModel>> foldedQuests;
    readonly Computed<bool> enableNotification, hasReward, hasQuestReward;
    readonly Computed<QuestGoalModel?> aim;
    readonly Computed<(string Key, string Count)> part;
    readonly ChildHolder questsState;

    /// <summary>
    /// Still null while the constructor runs, so nothing there may read it at once. HasStage and
    /// OldVisible need it.
    /// </summary>
    [Inject] readonly GameData gameData = null!;

    public QuestPanelState(QuestsModel quests, QuestGoalsModel questGoals, GuidanceModel guidance, TaskPages pages, World world)
    {
        this.quests = quests;
        this.pages = pages;
        this.world = world;
        isOpened = new(Lifetime, false);
        interactable = new(Lifetime, true);
        foldedQuests = new(Lifetime, () => quests.LocationQuests.FindAll(static quest => quest is { VisibleInPanel: true, IsInProgress: true }));
        // One unseen quest is enough, but one that waits for others or stands in another row
        // doesn't count.
        enableNotification = new(Lifetime, () => quests.GetAllAvailableQuests().Exists(quest => !quest.SeenInUI && !questGoals.Get(quest.QuestKey).WaitsForOthers && !QuestGuide.IsInOtherRow(quest)));
        hasReward = new(Lifetime, () => pages.HasAnyReward);
        hasQuestReward = new(Lifetime, () => pages.HasReward(TaskTab.Quests));
        aim = new(Lifetime, () => guidance.Aim is { } quest ? questGoals.Get(quest.QuestKey) : null);
        // All conditions must hold, else both texts are empty together. An amount of 0.6 gives
        // nothing, as it takes at least 1. If guidance has no step of its own, the comparison with
        // null holds and the count is shown.
        part = new(Lifetime, () => QuestGuide.NextPiece is { CanStart: true } piece && QuestGuide.GoalOfPiece(piece) is { Type: GoalType.Currency } goal && goal.CurrentAmountWithCargo >= 1 && guidance.Own?.Quest != goal.QuestKey
            ? (piece.QuestKey, $"{BigString.ToString(Amounts.RoundDown(goal.CurrentAmountWithCargo))}/{goal.TargetAmount}") : ("", ""));
        // Built from foldedQuests, so the column follows that list. The quest's key ties a row to
        // its quest and not to its position.
        questsState = Child(() => new ColumnWidget
        {
            Children = [.. foldedQuests.Value.Select(static quest => new QuestWidget(quest.QuestKey) { Key = quest.QuestKey })],
            CrossAlignment = Alignment.Start,
            Gap = 12,
        });
    }

    public override string View => UiConstants.Views.Quests.QuestPanelView;

    /// <summary>
    /// True from the tap on, before the window is there. After the list has opened nothing in this
    /// class sets it back, so it has to be set to false from outside, or OpenWindow returns at once
    /// on the next tap.
    /// </summary>
    public bool IsNewQuestWindowActive { get; set; }

    public bool IsOpened => isOpened.Value;

    public bool Interactable { get => interactable.Value; set => interactable.Value = value; }

    public bool Visible => HasStage(FirstStage) && Context.IsNamed(HudButton.Quests);

    /// <summary>
    /// Unlike Visible it asks for no stage of the menu, only for at least one quest to fold out.
    /// </summary>
    public bool OldVisible => !gameData.IsPlayingGalaxySkirmora && foldedQuests.Value.Count > 0;

    public bool EnableNotification => enableNotification.Value;

    public bool HasReward => hasReward.Value;

    public bool IsMarked => HasReward && Context.IsCalled(HudCall.Quests);

    public bool HasQuestReward => hasQuestReward.Value;

    public string AimKey => aim.Value?.Key ?? "";

    /// <summary>
    /// The text's name is derived from the aim's key: "Quest_7" gives "Quest_7_Title". Without an
    /// aim it stays empty instead of becoming "_Title".
    /// </summary>
    public string AimTitle => AimKey.Length > 0 ? $"{AimKey}_Title" : "";

    /// <summary>
    /// Only this one waits for the stage. AimPartsDone and AimShare can be above 0 while this is
    /// still 0, so look here first whether an aim is to be shown.
    /// </summary>
    public int AimParts => HasStage(FirstStageOfAim) && aim.Value is { } goals ? QuestGuide.PiecesOf(goals).Count() : 0;

    public int AimPartsDone => aim.Value is { } goals ? QuestGuide.CountFound(goals) : 0;

    public bool IsBesideGate => Context.Find<IMainMenuContainerState>() is { IsBesideGate: true };

    public float AimShare => aim.Value is { } goals ? QuestGuide.ShareOf(goals) : 0;

    public string AimPartKey => part.Value.Key;

    public string AimPartCount => part.Value.Count;

    public Action? DoAnimatePanel { get; set; }

    public WidgetState QuestsState => questsState.State;

    /// <summary>What marks the button opens.</summary>
    public void Open() => OpenWindow(IsMarked ? pages.WithReward : TaskTab.Quests).Forget();

    public void OpenAim()
    {
        if (QuestGuide.PageOfAim is { } page) world.InitiateFlowOfTap(new OpenQuestFlow(page)).Forget();
        else OpenWindow(TaskTab.Quests).Forget();
    }

    public void OldOpen() => isOpened.Value = true;

    public void Close() => isOpened.Value = false;

    protected override void InitState()
    {
        // Asks HasReward and not IsMarked, because IsMarked itself depends on the answer to this
        // call.
        Context.Register(HudCall.Quests, () => Visible && HasReward);
        // Without an active view DoAnimatePanel is null, and the event passes without a trace.
        world.Events<QuestStartedEvent>().Subscribe(Lifetime, _ => DoAnimatePanel?.Invoke());
        world.Events<QuestFinishedEvent>().Subscribe(Lifetime, _ => DoAnimatePanel?.Invoke());
        world.Events<ImmediatelyCurrencyAddedEvent>().Subscribe(Lifetime, _ => DoAnimatePanel?.Invoke());
    }

    /// <summary>
    /// Without a menu container the comparison with null is false, so its negation lets every stage
    /// pass. With one, VisibilityState 3 hides what needs 4, and 4 shows it.
    /// </summary>
    bool HasStage(int stage) => !gameData.IsPlayingGalaxySkirmora && !(Context.Find<IMainMenuContainerState>()?.VisibilityState < stage);

    /// <summary>
    /// The flag is set before the wait, so a second tap within those 0.22 seconds returns at once.
    /// If the list is started as a tap's flow and that answers false, the flag is taken back, so
    /// the button works again.
    /// </summary>
    async Task OpenWindow(TaskTab tab)
    {
        if (IsNewQuestWindowActive) return;
        IsNewQuestWindowActive = true;
        await Wait.Seconds(OpeningSeconds);
        if (tab != TaskTab.Quests)
        {
            // The flag stands for the quest list alone. Another tab must not leave it set, or the
            // button would stay blocked.
            IsNewQuestWindowActive = false;
            await world.OpenTasks(tab);
        }
        else if (!Showing.IsViewElsewhere) await world.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false);
        else if (!await world.InitiateFlowOfTap(new OpenQuestReworkWindowFlow(Open: true))) IsNewQuestWindowActive = false;
    }
}

public sealed class QuestPanelView : AutoView<IQuestPanelState>
{
    const float FoldSeconds = 0.5f;

    public ViewPanel questsPanel = new();
    public Element? rootRect, questRect;
    /// <summary>
    /// One swell takes the whole duration, half up and half down: with these values 0.25 seconds to
    /// a scale of 1.2 and 0.25 back to 1.
    /// </summary>
    public float punchScale = 0.2f, duration = 0.5f;
    public int loops = 3;

    SeenThrough? seenThrough;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("enable_notif", () => State.EnableNotification)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("open", () =>
        {
            if (!State.IsNewQuestWindowActive) State.Open();
        }),
        this.Event("open_aim", () => State.OpenAim()),
        this.Event("old_open", () =>
        {
            State.OldOpen();
            Fold(0, 1);
        }),
        this.Event("close", () =>
        {
            State.Close();
            Fold(1, 0);
        }),
    ];

    protected override void Activate()
    {
        base.Activate();
        State.DoAnimatePanel = AnimatePanel;
        // Height 0 is the folded state, from which Fold(0, 1) starts.
        questRect?.Scale = new Vector2(1, 0);
    }

    protected override void Deactivate()
    {
        // From here on the state's events find no handler, so they can't start a tween on a view
        // that is going away.
        State.DoAnimatePanel = null;
        StopAnimations();
        base.Deactivate();
    }

    protected override void Update()
    {
        rootRect?.HopIfNew(UiConstants.Messages.MISSIONS, nameof(HudButton.Ranks), nameof(HudButton.Quests));
        (seenThrough ??= new(Element, isButton: true)).Update();
    }

    void AnimatePanel()
    {
        if (rootRect is null) return;
        // Events can come in quick succession. Without stopping and resetting, a new swell would
        // start from a half-grown button and run against the old one.
        Tween.StopAll(rootRect);
        rootRect.Scale = Vector2.One;
        Tween.Sequence()
            .Append(rootRect.ScaleTo(new Vector2(1 + punchScale), duration / 2))
            .Append(rootRect.ScaleTo(Vector2.One, duration / 2))
            .Loop(loops, LoopKind.Restart);
    }

    /// <summary>
    /// Takes vertical scales: 0 to 1 folds out, 1 to 0 folds in. The state's IsOpened has already
    /// changed by then, and Interactable stays false until the tween completes. Without questRect
    /// neither the scale nor Interactable is touched.
    /// </summary>
    void Fold(float from, float to)
    {
        if (questRect is null) return;
        StopAnimations();
        questRect.Scale = new Vector2(1, from);
        State.Interactable = false;
        questRect.ScaleTo(new Vector2(1, to), FoldSeconds).OnCompleted(() => State.Interactable = true);
    }

    void StopAnimations()
    {
        if (rootRect is not null) Tween.StopAll(rootRect);
        if (questRect is not null) Tween.StopAll(questRect);
    }
}

/// <summary>One quest of those that are folded out.</summary>
public sealed record QuestWidget(string QuestKey) : Widget;

public interface IQuestState : IViewState
{
    string QuestKey { get; }

    BigDouble AllGoalAmount { get; }

    BigDouble AllGoalNeed { get; }

    void ShowQuest();
}

public sealed class QuestState : ViewState<QuestWidget>, IQuestState
{
    [Inject] readonly QuestGoalsModel questGoals = null!;

    public override string View => UiConstants.Views.Quests.QuestView;

    public string QuestKey => Widget.QuestKey;

    /// <summary>
    /// Looked up by the widget's key on each read, so no amount is kept here that could grow old.
    /// </summary>
    public BigDouble AllGoalAmount => questGoals.Get(QuestKey).GoalCurrentAmountWithCargo;

    public BigDouble AllGoalNeed => questGoals.Get(QuestKey).GoalTargetAmount;

    public void ShowQuest() => QuestGuide.LeadTo(questGoals.Get(QuestKey));
}

public sealed class QuestView : AutoView<IQuestState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("show_quest", () => State.ShowQuest())];
}
