/*
 * Shows one quest with its goals and rewards, and lets the player claim it, claim it by way of an
 * advert, or be led to its goals. The state looks the quest up by its key at each read, so the
 * figures follow the models, and the one thing it remembers itself is whether an advert is
 * running. The view turns named events into calls on the state and draws two child panels, whose
 * widgets the state builds. Claiming and leading on both end in Close, which leaves the closing to
 * the callback in the widget.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>One quest, large: its goals, its rewards, and an advert that raises them.</summary>
public sealed record QuestWindowWidget(string QuestKey) : Widget
{
    /// <summary>
    /// Runs after a successful claim too, and before the player is led to a goal. If null, Close
    /// does nothing.
    /// </summary>
    public Action? OnClose { get; init; }
}

public interface IQuestWindowState : IViewState
{
    BigDouble CurrentProgress { get; }

    BigDouble MaxProgress { get; }

    float Progress { get; }

    bool CanFinish { get; }

    /// <summary>There is something to be shown.</summary>
    bool HasUnitOnStart { get; }

    bool Started { get; }

    string QuestKey { get; }

    bool CanWatchRv { get; }

    /// <summary>What is handed in at the claim, if it asks for one currency alone.</summary>
    string PaidCurrencyKey { get; }

    BigDouble PaidAmount { get; }

    /// <summary>What the reward becomes after an advert.</summary>
    BigDouble RvReward { get; }

    string RewardCurrencyKey { get; }

    /// <summary>The same in parts of the usual reward.</summary>
    string Percentage { get; }

    /// <summary>What it is without an advert. 0 if that goes by the income.</summary>
    BigDouble UsualAmount { get; }

    WidgetState QuestProgressState { get; }

    WidgetState RewardsState { get; }

    void FinishQuest();

    void QuestRewardRv();

    void Close();

    void FocusUnitOrConstruction();
}

public sealed class QuestWindowState : ViewState<QuestWindowWidget>, IQuestWindowState
{
    static readonly Vector2 tile = new(145, 125);

    readonly ChildHolder questProgressState, rewardsState;
    /// <summary>
    /// True from the start of ShowAdvert until it ends, however it ends. Meanwhile neither a plain
    /// claim nor a second advert can start.
    /// </summary>
    bool isAdvertOpen;

    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly QuestSteps steps = null!;
    [Inject] readonly FollowedQuest followed = null!;
    [Inject] readonly World world = null!;

    public QuestWindowState()
    {
        questProgressState = Child(BuildGoals);
        rewardsState = Child(BuildRewards);
    }

    public override string View => Quest.HideReward ? UiConstants.Views.Quests.QuestWindowViewNoReward : UiConstants.Views.Quests.QuestWindowView;

    public BigDouble CurrentProgress => Goals.GoalCurrentAmountWithoutCargo;

    public BigDouble MaxProgress => Goals.GoalTargetAmount;

    /// <summary>
    /// 5 of 20 gives 0.25. A target of zero counts as full, which also avoids dividing by it.
    /// </summary>
    public float Progress => MaxProgress > BigDouble.Zero ? (CurrentProgress / MaxProgress).ToFloatUnsafe() : 1;

    public bool CanFinish => Goals.CanFinish && Started;

    /// <summary>
    /// With a construction to focus, the quest must be started and its goals still open. With only
    /// a unit, it also holds before the start, as CanFinish is false until then.
    /// </summary>
    public bool HasUnitOnStart => string.IsNullOrEmpty(Quest.FocusConstructionOnStart)
        ? !string.IsNullOrEmpty(Quest.FocusUnitOnStart) && !CanFinish
        : Started && !Goals.CanFinish;

    /// <summary>One that is done already needn't be taken first.</summary>
    public bool Started => Quest.IsStarted || Goals.CanHandInAnywhere;

    public string QuestKey => Widget.QuestKey;

    public bool CanWatchRv => Quest.AllowRv && advertising.IsRewardedAvailable && CurrencyReward is not null;

    public string PaidCurrencyKey => PaidGoal?.Key ?? "";

    public BigDouble PaidAmount => PaidGoal?.Value ?? BigDouble.Zero;

    public BigDouble RvReward => Quest.RvReward;

    public string RewardCurrencyKey => CurrencyReward?.currency ?? "";

    /// <summary>
    /// The cast cuts off decimals. An advert reward of 250 against a usual 100 gives 250%; without
    /// a fixed amount, 30 is measured against itself and gives 100%.
    /// </summary>
    public string Percentage => string.Create(CultureInfo.InvariantCulture, $"{(int)(Quest.RvReward / UsualReward * 100)}%");

    public BigDouble UsualAmount => CurrencyReward?.amount ?? BigDouble.Zero;

    public WidgetState QuestProgressState => questProgressState.State;

    public WidgetState RewardsState => rewardsState.State;

    QuestGoalModel Goals => questGoals.Get(QuestKey);

    QuestModel Quest => Goals.Model;

    /// <summary>
    /// A price in two currencies, or none, gives null, so the key is shown as empty and the amount
    /// as zero.
    /// </summary>
    KeyValuePair<string, BigDouble>? PaidGoal => Goals.Price is { Count: 1 } price ? price.First() : null;

    /// <summary>
    /// The first in the quest's own order, not in the order by rank that BuildRewards uses.
    /// </summary>
    CurrencyDropDef? CurrencyReward => Quest.DropRewards.OfType<CurrencyDropDef>().FirstOrDefault();

    /// <summary>Without a fixed amount an advert promises no more than the usual one.</summary>
    float UsualReward => CurrencyReward?.amount is { } amount && amount > BigDouble.Zero ? amount.ToFloatUnsafe() : Math.Max(Quest.RvReward, 1);

    public void FinishQuest()
    {
        // Checked again here, whatever the view shows. A running advert may claim this same quest
        // when it ends.
        if (isAdvertOpen || !CanFinish) return;
        world.Claim(QuestKey);
        Close();
    }

    public void QuestRewardRv()
    {
        // The flag is set before the first await, so a second press finds it already true.
        if (!isAdvertOpen) ShowAdvert().Forget();
    }

    public void Close() => Widget.OnClose?.Invoke();

    /// <summary>Whoever takes one while he has another goal does that first, and reads where this one waits.</summary>
    public void FocusUnitOrConstruction()
    {
        // Both are read before Close, because IsStarted is read again after it and may have
        // changed. A quest that was already taken leads to its goals at once; one newly taken does
        // so only if no other followed quest is unfinished, and otherwise a message appears.
        var (goals, isTaken) = (Goals, Quest.IsStarted);
        var isBusy = followed.Quest is { } own && own != goals.Model && !steps.HasEnded(steps.Of(own));
        Close();
        if (!goals.Model.IsStarted) return;
        if (isTaken || !isBusy) QuestGuide.LeadTo(goals);
        else world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.QUEST_TAKEN));
    }

    protected override void InitState()
    {
        world.Execute(new CheckGoalAchievedCommand(QuestKey));
        world.Execute(new PromiseQuestRewardsCommand(QuestKey));
    }

    async Task ShowAdvert()
    {
        isAdvertOpen = true;
        try
        {
            // Without a claim the window stays open, and the finally block lets the player try
            // again, even after an exception.
            if (await world.ClaimForFilm(QuestKey, RewardCurrencyKey)) Close();
        }
        finally
        {
            isAdvertOpen = false;
        }
    }

    Widget BuildGoals()
    {
        var goals = Goals.Goals;
        var isWinter = constructions.TryGet(Quest.ConstructionFinish, out var building) && building.FeatureType == FeatureType.Winter;
        if (goals.Count == 0) return new EmptyWidget();
        if (goals.Count == 1 && !isWinter) return Tile(goals[0]);
        // Five goals stand at most three to a line, six at most four. A single goal gets here only
        // for a winter building; otherwise it is shown without a grid.
        return Grid(goals.Select(goal => new ContainerWidget { Width = tile.X, Height = tile.Y, Child = Tile(goal) }), goals.Count > 5 ? 4 : 3);

        QuestElementWidget Tile(QuestGoalModel.GoalModel goal) => new(QuestKey, goal.Key, goal.Type) { Key = goal.Key };
    }

    Widget BuildRewards()
    {
        var rewards = Quest.DropRewards.OrderBy(reward => world.Describe(reward).Rank).ToList();
        if (rewards.Count == 1) return BuildReward(rewards[0]);
        // Several rewards are folded into one tile for the quest itself if it has a goal key. A
        // single reward has already returned above and is shown as it is.
        if (!string.IsNullOrEmpty(Quest.QuestGoalKey)) return new QuestElementWidget(QuestKey, QuestKey, GoalType.Quest) { RewardAmount = 1 };
        return Grid(rewards.Select(BuildReward), 4);
    }

    QuestElementWidget BuildReward(DropDef reward)
    {
        var shown = world.Describe(reward);
        // Whatever isn't a currency is shown as a construction level, so a new kind of drop would
        // be too.
        return new(QuestKey, shown.Key, reward is CurrencyDropDef ? GoalType.Currency : GoalType.ConstructionLevel) { RewardAmount = shown.Amount, RewardSeconds = shown.Seconds, RewardUse = shown.Use };
    }

    static GridFlowWidget Grid(IEnumerable<Widget> children, int mostPerLine) => new()
    {
        Children = [.. children],
        MostPerLine = mostPerLine,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = new Vector2(16),
    };
}

public sealed class QuestWindowView : AutoView<IQuestWindowState>
{
    public ViewPanel questPanel = new(), rewardPanel = new();

    /// <summary>
    /// The lambdas read State when an event arrives, not when this list is made.
    /// </summary>
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("finish_quest", () => State.FinishQuest()),
        this.Event("double_reward_rv", () => State.QuestRewardRv()),
        this.Event("close", () => State.Close()),
        this.Event("focus_unit", () => State.FocusUnitOrConstruction()),
    ];

    protected override void Render()
    {
        base.Render();
        questPanel.Render(State.QuestProgressState);
        rewardPanel.Render(State.RewardsState);
    }
}
