/*
 * Shows one task row and starts what its buttons offer: claiming, being led to the task, or
 * watching a film. The state derives all it shows from the task model and the lock of its day, and
 * hands claims to the popup state, which pays them. The view registers where the row's Stamps set
 * out and plays the stamp when a claimable task becomes finished. Drops are read by position: the
 * first is the Stamps, the next two are the other rewards shown.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>One task of the card. Who claims it sees it stamped.</summary>
public sealed record DailyMissionsTaskItemWidget(DailyMissionTasksModel Task, DailyMissionsPopupState Popup) : Widget;

public interface IDailyMissionsTaskItemState : IViewState
{
    string TaskImageKey { get; }

    /// <summary>A text with the goal and the level in it.</summary>
    string TaskDesc { get; }

    int TaskGoalLvl { get; }

    int TaskTarget { get; }

    int TaskGoalValue { get; }

    /// <summary>It is done at once, so there is nothing to count.</summary>
    bool IsEventTask { get; }

    float TaskProgress { get; }

    bool IsLocked { get; }

    bool CanClaim { get; }

    bool Finished { get; }

    /// <summary>It is done somewhere, and not yet.</summary>
    bool HasWay { get; }

    /// <summary>It asks for a film, and there is one: a tap shows it.</summary>
    bool IsFilm { get; }

    OfferSlot Stamps { get; }

    /// <summary>What else it pays.</summary>
    OfferSlot Reward { get; }

    OfferSlot SecondReward { get; }

    /// <summary>Where its Stamps set out.</summary>
    IRectTransformRegistry ProgressionCurrency { get; }

    void Claim();

    void ShowWay();

    void Watch();
}

public sealed class DailyMissionsTaskItemState(DailyMissionsModels programmes, DailyMissionTasksModels tasks, CurrenciesModel currencies, GuidanceModel guidance) : ViewState<DailyMissionsTaskItemWidget>, IDailyMissionsTaskItemState
{
    [Inject] readonly World world = null!;
    [Inject] readonly IAdvertising advertising = null!;

    public override string View => UiConstants.Views.DailyMissions.TaskItemView;

    public string TaskImageKey => Task.Def.taskImageKey;

    /// <summary>
    /// A login task can't be worked on, so its text depends on the day: still to come, today's
    /// description, or that the player was here. Past logins that were missed never reach this
    /// text, as BuildTasks leaves them out.
    /// </summary>
    public string TaskDesc => Task.TaskGoal != TaskGoal.DAILY_LOGIN ? Task.Def.description
        : IsLocked ? UiConstants.Missions.TO_COME
        : IsToday ? Task.Def.description : UiConstants.Missions.WAS_HERE;

    public int TaskGoalLvl => Task.ShownGoalLevel;

    /// <summary>
    /// An event task shows 0 until its goal is achieved, whatever amount has been counted.
    /// </summary>
    public int TaskTarget => IsEventTask && !Task.IsGoalAchieved ? 0 : Task.CurrentGoalAmount;

    public int TaskGoalValue => Task.Goal;

    public bool IsEventTask => Task.Def.taskType == TaskType.EVENT;

    /// <summary>
    /// The cast comes before the division; with whole numbers 3 of 4 would give 0 instead of 0.75.
    /// </summary>
    public float TaskProgress => (float)TaskTarget / TaskGoalValue;

    public bool IsLocked => !tasks.IsUnlocked(Task);

    public bool CanClaim => Task.IsReadyToBeClaimed && !IsLocked;

    public bool Finished => Task.IsClaimed && !IsLocked;

    public bool HasWay => !IsLocked && !Task.IsGoalAchieved && guidance.StepOf(Task).Kind != StepKind.None;

    public bool IsFilm => Task.TaskGoal == TaskGoal.WATCH_RV && !IsLocked && !Task.IsGoalAchieved && advertising.IsRewardedAvailable;

    /// <summary>
    /// This order is shared with MissionClaims, which flies drop 0 as Stamps and pays the rest as
    /// rewards. Reordering a task's drops would break both.
    /// </summary>
    public OfferSlot Stamps => Slot(0);

    public OfferSlot Reward => Slot(1);

    public OfferSlot SecondReward => Slot(2);

    public IRectTransformRegistry ProgressionCurrency { get; } = new RectTransformViewRegistry();

    bool IsToday => Task.DayIndex == programmes.GetFirstAvailable()?.CurrentSavedDayIndex;

    DailyMissionTasksModel Task => Widget.Task;

    public void Claim()
    {
        // Passes the row's own place as the start, so the Stamps leave from here and not from the
        // claim-all button.
        if (CanClaim) Widget.Popup.Claim([Task], ProgressionCurrency).Forget();
    }

    public void ShowWay() => QuestGuide.LeadTo(guidance.StepOf(Task));

    public void Watch()
    {
        // Shows the film and claims nothing; the row offers the claim once the task is ready.
        if (IsFilm) world.InitiateFlowOfTap(new ShowRewardedAdWithCallbackFlow(new RvAnalyticData(Task.Key, AnalyticConstants.RvTypes.EventResources, "", false), null)).Forget();
    }

    /// <summary>
    /// A drop that the task doesn't have gives an empty slot, which the view reads as inactive.
    /// </summary>
    OfferSlot Slot(int drop) => MissionClaims.SlotOf(Task, drop, currencies);
}

public sealed class DailyMissionsTaskItemView : AutoView<IDailyMissionsTaskItemState>
{
    public Element progressionCurrency = null!;
    /// <summary>
    /// Whether the task could be claimed at the last render, needed to notice the moment of
    /// claiming.
    /// </summary>
    bool couldClaim;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("stamps", () => State.Stamps.amount, 5),
        this.Variable("stamp_key", () => State.Stamps.key ?? "", "DailyMissionsCurrency"),
        this.Variable("has_reward", () => State.Reward.active),
        this.Variable("reward", () => State.Reward.amount, 5),
        this.Variable("reward_key", () => State.Reward.key ?? "", "HardCurrency"),
        this.Variable("has_second_reward", () => State.SecondReward.active),
        this.Variable("second_reward", () => State.SecondReward.amount, 20),
        this.Variable("second_reward_key", () => State.SecondReward.key ?? "", "Caviar"),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim()), this.Event("show_way", () => State.ShowWay()), this.Event("watch", () => State.Watch())];

    protected override void Activate()
    {
        base.Activate();
        // Forgets the previous showing, so a row that appears already finished doesn't play the
        // stamp.
        couldClaim = false;
    }

    protected override void Render()
    {
        base.Render();
        State.ProgressionCurrency.RectTransform = progressionCurrency;
        // Compares with the last render before overwriting it. Claimable then and finished now
        // means it was claimed in between, so the animation plays once.
        if (couldClaim && State.Finished) Element.SetTrigger("stamped");
        couldClaim = State.CanClaim;
    }
}
