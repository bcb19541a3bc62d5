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

    OfferSlot Stamps { get; }

    /// <summary>What else it pays.</summary>
    OfferSlot Reward { get; }

    OfferSlot SecondReward { get; }

    /// <summary>Where its Stamps set out.</summary>
    IRectTransformRegistry ProgressionCurrency { get; }

    void Claim();

    void ShowWay();
}

public sealed class DailyMissionsTaskItemState(World world, DailyMissionsModels programmes, DailyMissionTasksModels tasks, CurrenciesModel currencies, GuidanceModel guidance) : ViewState<DailyMissionsTaskItemWidget>, IDailyMissionsTaskItemState
{
    const float FlightSeconds = 0.9f;

    bool isClaiming;

    public override string View => UiConstants.Views.DailyMissions.TaskItemView;

    public string TaskImageKey => Task.Def.taskImageKey;

    public string TaskDesc => Task.TaskGoal != TaskGoal.DAILY_LOGIN ? Task.Def.description
        : IsLocked ? UiConstants.Missions.TO_COME
        : IsToday ? Task.Def.description : UiConstants.Missions.WAS_HERE;

    public int TaskGoalLvl => Task.ShownGoalLevel;

    public int TaskTarget => IsEventTask && !Task.IsGoalAchieved ? 0 : Task.CurrentGoalAmount;

    public int TaskGoalValue => Task.Goal;

    public bool IsEventTask => Task.Def.taskType == TaskType.EVENT;

    public float TaskProgress => (float)TaskTarget / TaskGoalValue;

    public bool IsLocked => !tasks.IsUnlocked(Task);

    public bool CanClaim => Task.IsReadyToBeClaimed && !IsLocked;

    public bool Finished => Task.IsClaimed && !IsLocked;

    public bool HasWay => !IsLocked && !Task.IsGoalAchieved && guidance.StepOf(Task).Kind != StepKind.None;

    public OfferSlot Stamps => Slot(0);

    public OfferSlot Reward => Slot(1);

    public OfferSlot SecondReward => Slot(2);

    public IRectTransformRegistry ProgressionCurrency { get; } = new RectTransformViewRegistry();

    bool IsToday => Task.DayIndex == programmes.GetFirstAvailable()?.CurrentSavedDayIndex;

    DailyMissionTasksModel Task => Widget.Task;

    public void Claim()
    {
        if (CanClaim && !isClaiming) ClaimAll().Forget();
    }

    public void ShowWay() => QuestGuide.LeadTo(guidance.StepOf(Task));

    /// <summary>The counter waits for the Stamps, which are the player's at once.</summary>
    async Task ClaimAll()
    {
        isClaiming = true;
        var flying = currencies.Get(Stamps.key!).AddDelayedCurrency(Stamps.amount);
        try
        {
            if (Task.Def.drops.Count == 1) world.Execute(new ClaimDailyMissionTaskCommand(Task));
            else await ClaimWithRewards();
        }
        finally
        {
            isClaiming = false;
            if (Task.IsClaimed) Fly(flying);
            else flying.Dispose();
        }
    }

    /// <summary>No page lies over the card: he may be about to tap the next one.</summary>
    async Task ClaimWithRewards()
    {
        var claim = new BatchCommand();
        claim.Add(new ClaimDailyMissionTaskCommand(Task));
        await world.InitiateFlowOfTap(new GeneralDropFlow(
            $"task_{Task.Id + 1}", $"daily_missions_list_{Task.DayIndex + 1}_rewards", Task.Def.drops[1..], newCollectScreen: false, ScreenType.NoScreen, null)
        { CommitWith = claim });
        if (Task.IsClaimed) FlightHome.Start(world, currencies, from slot in (OfferSlot[])[Reward, SecondReward] where slot.active select Drop.BigDouble("currency", slot.key!, slot.amount));
    }

    void Fly(DelayedCurrencyVisualization stamps)
    {
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.Stamp);
        if (Widget.Popup.MilestoneCurrencyTransform.RectTransform is { Layer: not null } counter && ProgressionCurrency.RectTransform is { Layer: not null } start)
            CurrencyFeedbackUI.ShowBetween(start, counter, FlightSeconds, stamps.Amount.RoundToIntUnsafe(), stamps.Key, stamps.Dispose, doneKey: Task.Key);
        else stamps.Dispose(); // the page was closed meanwhile
    }

    OfferSlot Slot(int drop)
    {
        var slot = default(OfferSlot);
        if (drop < Task.Def.drops.Count) Task.Def.drops[drop].TryGetOfferSlot(currencies, ref slot);
        return slot;
    }
}

public sealed class DailyMissionsTaskItemView : AutoView<IDailyMissionsTaskItemState>
{
    public Element progressionCurrency = null!;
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

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim()), this.Event("show_way", () => State.ShowWay())];

    protected override void Activate()
    {
        base.Activate();
        couldClaim = false;
    }

    protected override void Render()
    {
        base.Render();
        State.ProgressionCurrency.RectTransform = progressionCurrency;
        if (couldClaim && State.Finished) Element.SetTrigger("stamped");
        couldClaim = State.CanClaim;
    }
}
