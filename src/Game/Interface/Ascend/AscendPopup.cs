/*
 * Shows the page of the ranks: a bar of Laurels, the rewards up to the next rank, and the tasks. A
 * task row passes its claim to AscendPopupState.Claim, and ClaimAll uses the same method, so there
 * is one path for claiming. That path executes the command, lets the Laurels fly to the counter
 * and asks for the app's update flow when they have landed. The views write the places on screen
 * into registries at each render, and Claim reads the start and end of the flight from them.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The rank, the way to the next one, and the tasks that pay Laurels.</summary>
public sealed record AscendPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IAscendPopupState : IViewState
{
    BigDouble AscendCurrencyAmount { get; }

    /// <summary>How far the bar is filled, between rewards that stand evenly.</summary>
    float AscendProgress { get; }

    int AscendCurrentTier { get; }

    string AscendRankImageKey { get; }

    string AscendNextRankImageKey { get; }

    /// <summary>There is no further rank yet.</summary>
    bool Completed { get; }

    bool HasTasks { get; }

    WidgetState TasksPanel { get; }

    WidgetState RewardsPanel { get; }

    /// <summary>Where Laurels land.</summary>
    IRectTransformRegistry CurrencyPositionTo { get; }

    /// <summary>Several tasks are done: one tap takes all.</summary>
    bool CanClaimAll { get; }

    /// <summary>Where their Laurels set out.</summary>
    IRectTransformRegistry ClaimAllPlace { get; }

    void ClaimAll();

    /// <summary>The last rank-up that the player has seen. When it changes here, the medal celebrates.</summary>
    int SeenRankUp { get; }

    void Close();

    void OpenInfo();

    WidgetState Tabs { get; }
}

public sealed class AscendPopupState : ViewState<AscendPopupWidget>, IAscendPopupState
{
    const float FlightSeconds = 1;

    readonly AscendsModel ascends;
    readonly AscendTiersModel tiers;
    readonly ChildHolder tasksPanel, rewardsPanel, tabs;
    /// <summary>
    /// The order of the task rows, kept between rebuilds of the panel. BuildTasks alone changes it.
    /// </summary>
    readonly List<AscendModel> places = [];

    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly GameData gameData = null!;

    public AscendPopupState(AscendsModel ascends, AscendTiersModel tiers)
    {
        (this.ascends, this.tiers) = (ascends, tiers);
        tasksPanel = Child(BuildTasks);
        tabs = Child(() => new TaskTabsWidget(TaskTab.Ranks, Close));
        rewardsPanel = Child(() => new RowWidget { Children = [.. tiers.GetAllCurrentTiers.Select(static row => new AscendRewardWidget(row) { Key = row.Def.Key })] });
    }

    public override string View => UiConstants.Views.Ascend.PopupView;

    public BigDouble AscendCurrencyAmount => tiers.SeenLaurels;

    public float AscendProgress => EvenBar.Fill(
        tiers.SeenLaurels.ToFloatUnsafe(), tiers.GetRequiredCurrencyForTier(tiers.CurrentTier), [.. tiers.GetAllCurrentTiers.Select(static row => (float)row.PointsRequired)]);

    public int AscendCurrentTier => tiers.CurrentTier;

    public string AscendRankImageKey => tiers.CurrentMedalImageKey;

    public string AscendNextRankImageKey => tiers.NextMedalImageKey;

    public bool Completed => tiers.Completed;

    public bool HasTasks => ascends.GetAllActiveTasks.Count > 0;

    public WidgetState TasksPanel => tasksPanel.State;

    public WidgetState RewardsPanel => rewardsPanel.State;

    public WidgetState Tabs => tabs.State;

    public IRectTransformRegistry CurrencyPositionTo { get; } = new RectTransformViewRegistry();

    /// <summary>
    /// True from the second ready task on; a single one is claimed from its own row.
    /// </summary>
    public bool CanClaimAll => Ready.Skip(1).Any();

    public IRectTransformRegistry ClaimAllPlace { get; } = new RectTransformViewRegistry();

    public int SeenRankUp => gameData.LastAscendTierClaimed.Value;

    IEnumerable<AscendModel> Ready => ascends.GetAllActiveTasks.Where(static task => task.CanClaim);

    public void Close() => Widget.OnClose?.Invoke();

    public void ClaimAll()
    {
        // Copied first, because Ready is filtered lazily by CanClaim, and each claim changes what
        // it would find.
        foreach (var task in Ready.ToList()) Claim(task, ClaimAllPlace);
    }

    /// <summary>The Laurels are the player's at once. What they reach is paid when they have landed.</summary>
    public void Claim(AscendModel task, IRectTransformRegistry from)
    {
        // Both the row and ClaimAll come through here, so a repeated tap on a task that can no
        // longer be claimed must not pay again.
        if (!task.CanClaim) return;
        // Held open during the flight. Land disposes it, and both branches below lead there, so a
        // new way out of this method must call Land too.
        var flying = tiers.AscendCurrencyModel.AddDelayedCurrency(task.Def.Reward);
        task.IsAnimating = true;
        // Sent before the command, so the index and the tier are those from before the claim.
        analytics.Send(new AscensionMission(task.Key, task.AnalyticsMisssionName, "collected", ascends.GetAscendIndex(task), tiers.CurrentTier));
        world.Execute(new AscendClaimTaskCommand(task));
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.TaskDone);
        // A flight needs both ends on screen. If the counter or the start has no transform or no
        // layer, the Laurels land at once.
        if (CurrencyPositionTo.RectTransform is { Layer: not null } counter && from.RectTransform is { Layer: not null } start)
            CurrencyFeedbackUI.ShowBetween(start, counter, FlightSeconds, task.Def.Reward, flying.Key, Land, doneKey: task.Key);
        else Land();

        void Land()
        {
            flying.Dispose();
            task.IsAnimating = false;
            // Asked for last, when the delayed amount is released and the task no longer counts as
            // animating.
            world.RequestAppUpdateFlow();
        }
    }

    public void OpenInfo() => world.InitiateFlowOfTap(new OpenAscendInfoPopupFlow()).Forget();

    protected override void InitState()
    {
        // The back gesture closes the page by the same callback as the button.
        Context.Route?.OnBack(Lifetime, Close);
        analytics.Send(new UIInteractionAnalyticsEvent("popUp", "ascension_menu", "menu", "button", advertising.IsRewardedAvailable));
    }

    /// <summary>First what can be claimed, then what is nearly done. What several ranks ask for is there for the lowest of them only. They keep their places until the page is closed: a new one takes that of one that has left.</summary>
    ScrollListWidget BuildTasks()
    {
        var all = ascends.GetAllActiveTasks;
        // Of tasks with the same title for tiers 2, 3 and 4, only that of tier 2 is left. Two with
        // the same title and the same tier both stay.
        var active = all.FindAll(task => !all.Exists(lower => lower.Def.Tier < task.Def.Tier && lower.Def.TaskTitle == task.Def.TaskTitle));
        // Progress is read here only to sort. Untracked, it does not cause a rebuild whenever it
        // moves.
        using (Reactive.Untracked())
        {
            // The loop below replaces a finished task only if another is waiting, so without this
            // the last rows would stay when no task is left.
            if (active.Count == 0) places.Clear();
            // Sorted by the share that is done, at most 1, using the better of Progress and
            // Reached. Progress 30, reached 45 and target 60 give 0.75; 150 of 100 gives 1, level
            // with any other finished task.
            var others = new Queue<AscendModel>(active.Except(places).OrderByDescending(static task => BigDouble.Min(BigDouble.Max(task.Progress, task.Reached) / task.Def.TaskTarget, 1)));
            // With places A, B, C and active tasks A, C, D, E, where D is further than E, D takes
            // the place of B and E goes to the end: A, D, C, E.
            for (var i = 0; i < places.Count; i++)
                if (!active.Contains(places[i]) && others.TryDequeue(out var next)) places[i] = next;
            places.AddRange(others);
        }

        return new ScrollListWidget { Children = [.. places.Select(task => new AscendTaskItemWidget(task, this) { Key = task.Key })], Gap = 14 };
    }
}

public sealed class AscendPopupView : AutoView<IAscendPopupState>
{
    public ViewPanel tasksPanel = new(), rewardsPanel = new(), tabs = new();
    public Element currencyPositionTo = null!;
    public Element? claimAll;
    /// <summary>
    /// The rank at the last render, or null when nothing has been rendered since the view became
    /// active.
    /// </summary>
    int? seenRankUp;

    protected override AutoViewEventBinding[] Events =>
        [this.Event("close", () => State.Close()), this.Event("open_info", () => State.OpenInfo()), this.Event("claim_all", () => State.ClaimAll())];

    protected override void Activate()
    {
        base.Activate();
        seenRankUp = null;
    }

    protected override void Render()
    {
        base.Render();
        // The first render only notes the rank, so opening the page sets off nothing. A change
        // from 2 to 3 while it is open does.
        if (seenRankUp is { } before && before != State.SeenRankUp) Element.SetTrigger("RankUp");
        seenRankUp = State.SeenRankUp;
        // Claim reads these two. Without a claimAll element the second stays empty, and claiming
        // all then lands without a flight.
        State.CurrencyPositionTo.RectTransform = currencyPositionTo;
        State.ClaimAllPlace.RectTransform = claimAll;
    }
}

/// <summary>One reward on the way to the next rank. A tap shows all that it holds.</summary>
public sealed record AscendRewardWidget(AscendTierModel Row) : Widget;

public interface IAscendRewardState : IViewState
{
    int Points { get; }

    bool IsClaimed { get; }

    /// <summary>The one that brings the medal.</summary>
    bool IsFinal { get; }

    IReadOnlyList<OfferSlot> Rewards { get; }
}

public sealed class AscendRewardState : ViewState<AscendRewardWidget>, IAscendRewardState
{
    readonly AscendTiersModel tiers;
    /// <summary>
    /// RewardVariables asks for this list again for every variable, so the result is kept instead
    /// of being put together each time.
    /// </summary>
    readonly Computed<List<OfferSlot>> rewards;

    public AscendRewardState(AscendTiersModel tiers, CurrenciesModel currencies)
    {
        this.tiers = tiers;
        rewards = new(Lifetime, () => Widget.Row.GetRewards(currencies));
    }

    public override string View => UiConstants.Views.Ascend.AscendReward;

    public int Points => Widget.Row.PointsRequired;

    public bool IsClaimed => Widget.Row.IsClaimed;

    /// <summary>
    /// Asks the tiers model, as CheckAscendUpdateFlow does when it decides whether a claimed row
    /// brings a rank.
    /// </summary>
    public bool IsFinal => tiers.IsLastTierModel(Widget.Row);

    public IReadOnlyList<OfferSlot> Rewards => rewards.Value;
}

public sealed class AscendRewardView : AutoView<IAscendRewardState>
{
    protected override AutoViewVariableBinding[] Variables => this.RewardVariables(() => State.Rewards);

    protected override AutoViewEventBinding[] Events => [this.Event("show_reward", static () => { })]; // a clip waits for it
}

static class RewardSlots
{
    /// <summary>
    /// Must match the numbered variables that the views use. A fourth reward in the list would not
    /// be shown.
    /// </summary>
    const int Most = 3;

    /// <summary>What a reward of a rank holds: <c>has_reward1</c>, <c>reward1_icon</c>, <c>reward1_amount</c> and so on.</summary>
    public static AutoViewVariableBinding[] RewardVariables(this AutoView view, Func<IReadOnlyList<OfferSlot>> rewards)
    {
        // The list is fetched through the function at each read, so it may be filled or replaced
        // after the variables are made.
        return [.. Enumerable.Range(0, Most).SelectMany(Of)];

        // Names count from 1 and slots from 0: reward1_icon comes from slot 0.
        AutoViewVariableBinding[] Of(int i) =>
        [
            view.Variable($"has_reward{i + 1}", () => Slot(i).active, true),
            view.Variable($"reward{i + 1}_icon", () => Slot(i).key ?? "", "HardCurrency"),
            view.Variable($"reward{i + 1}_amount", () => Slot(i).amount, 10),
        ];

        // Past the end comes a default slot, which is not active and has no key. With two rewards,
        // has_reward3 is therefore false and reward3_icon is empty.
        OfferSlot Slot(int i) => i < rewards().Count ? rewards()[i] : default;
    }
}

/// <summary>One task that pays Laurels.</summary>
public sealed record AscendTaskItemWidget(AscendModel Task, AscendPopupState Popup) : Widget;

public interface IAscendTaskItemState : IViewState
{
    string TaskImageKey { get; }

    string TaskTitleKey { get; }

    /// <summary>Behind the title, mostly nothing.</summary>
    string TaskTitleSuffix { get; }

    /// <summary>After a tap it tells where and how.</summary>
    bool HasDescription { get; }

    string TaskDescriptionKey { get; }

    /// <summary>With a picture.</summary>
    bool HasTaskInfo { get; }

    string TaskInfoImageKey { get; }

    BigDouble TaskProgress { get; }

    BigDouble TaskTarget { get; }

    float TaskRatio { get; }

    int TaskReward { get; }

    bool CanClaim { get; }

    bool IsClaimed { get; }

    /// <summary>It is done somewhere, and not yet.</summary>
    bool HasWay { get; }

    /// <summary>Where its Laurels set out.</summary>
    IRectTransformRegistry CurrencyPosition { get; }

    void Claim();

    void ShowWay();
}

public sealed class AscendTaskItemState(StepFinder finder) : ViewState<AscendTaskItemWidget>, IAscendTaskItemState
{
    public override string View => UiConstants.Views.Ascend.TaskItemView;

    public string TaskImageKey => Task.Def.TaskIconKey;

    public string TaskTitleKey => Task.Def.TaskTitle ?? "";

    public string TaskTitleSuffix => Task.Def.TitleSuffix ?? "";

    public bool HasDescription => TaskDescriptionKey.Length > 0;

    public string TaskDescriptionKey => Task.Def.DescriptionKey ?? "";

    public bool HasTaskInfo => Task.Def.HasTaskInfo;

    public string TaskInfoImageKey => Task.Def.TaskInfoImageKey ?? "";

    /// <summary>
    /// Rounded down, so that an unfinished task never reads as done: 9.9 of 10 shows 9.
    /// </summary>
    public BigDouble TaskProgress => BigDouble.Floor(Task.Progress);

    public BigDouble TaskTarget => Task.Def.TaskTarget;

    /// <summary>
    /// Uses the exact progress, unlike the number beside it, and is not capped: 9.9 of 10 gives
    /// 0.99, and 12 of 10 gives 1.2.
    /// </summary>
    public float TaskRatio => (Task.Progress / Task.Def.TaskTarget).ToFloatUnsafe();

    public int TaskReward => Task.Def.Reward;

    public bool CanClaim => Task.CanClaim;

    public bool IsClaimed => Task.IsClaimed;

    public bool HasWay => finder.Of(Task).Kind != StepKind.None;

    /// <summary>
    /// Each row has its own, so the Laurels of a single claim start from the row that was tapped.
    /// </summary>
    public IRectTransformRegistry CurrencyPosition { get; } = new RectTransformViewRegistry();

    AscendModel Task => Widget.Task;

    public void Claim() => Widget.Popup.Claim(Task, CurrencyPosition);

    /// <summary>
    /// Looks the step up again at the tap, so it leads to what is next now and not to what was next
    /// when the row was drawn.
    /// </summary>
    public void ShowWay() => QuestGuide.LeadTo(finder.Of(Task));
}

public sealed class AscendTaskItemView : AutoView<IAscendTaskItemState>
{
    public Element currencyPosition = null!;

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim()), this.Event("show_way", () => State.ShowWay()), this.Event("open_description", static () => { })]; // a clip waits for it

    protected override void Render()
    {
        base.Render();
        State.CurrencyPosition.RectTransform = currencyPosition;
    }
}
