/*
 * Runs the daily missions card: which day is shown, which tasks are listed, and how tasks and
 * chests are paid out. The popup state owns the shown day and the tooltip, and the widgets for
 * tasks, days and chests get that state handed to them and call back into it. Claims go through
 * one shared MissionClaims, whose Stamps fly to the counter; chests open through OpenChest once
 * those Stamps have landed. The view supplies the screen places for these flights, so it must have
 * rendered before a claim can animate. Days are counted from 0 inside and from 1 on screen, while
 * chest ids start at 1.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The card of the running programme: its days, the tasks of one of them, and the chests that Stamps open.</summary>
public sealed record DailyMissionsPopupWidget : Widget
{
    /// <summary>
    /// Lets code outside the card reach its live state, such as the icons of the collect screen,
    /// which take their start and goal from it. Current is null while no card is up.
    /// </summary>
    public static readonly GlobalKey<DailyMissionsPopupState> GlobalKey = new();

    public DailyMissionsPopupWidget(bool automatic)
    {
        Automatic = automatic;
        Key = GlobalKey;
    }

    /// <summary>The game opened it.</summary>
    public bool Automatic { get; }

    public Action? OnClose { get; set; }
}

public interface IDailyMissionsPopupState : IViewState
{
    int SecondsBeforeEnd { get; }

    bool IsLastDay { get; }

    bool HasClosedChest { get; }

    /// <summary>Those that have landed.</summary>
    BigDouble CurrentMilestoneBalance { get; }

    string StampKey { get; }

    /// <summary>How far the bar is filled, between chests that stand evenly.</summary>
    float MilestonesVisFillAmount { get; }

    int ShownDay { get; }

    /// <summary>The shown day is yet to come.</summary>
    bool IsShownDayLocked { get; }

    WidgetState TasksPanel { get; }

    WidgetState DaysPanel { get; }

    WidgetState MilestonesPanel { get; }

    WidgetState Tabs { get; }

    /// <summary>Where Stamps land.</summary>
    IRectTransformRegistry MilestoneCurrencyTransform { get; }

    /// <summary>Where rewards that show themselves here set out.</summary>
    IViewPositionRegistry MilestoneCurrencyStartPosition { get; }

    /// <summary>Where they land.</summary>
    IViewPositionRegistry MilestoneCurrency { get; }

    /// <summary>Several tasks are done, on whatever day, or a chest is full: one tap takes all, and what is in the chests that they open.</summary>
    bool CanClaimAll { get; }

    /// <summary>Where their Stamps set out.</summary>
    IRectTransformRegistry ClaimAllPlace { get; }

    void ClaimAll();

    void Close();
}

public sealed class DailyMissionsPopupState : ViewState<DailyMissionsPopupWidget>, IDailyMissionsPopupState
{
    const float TooltipSeconds = 5;
    const int SecondsOfDay = 24 * 60 * 60;

    readonly DailyMissionsModels programmes;
    readonly DailyMissionTasksModels tasks;
    readonly IAnalytics analytics;
    readonly World world;
    readonly Atom<int> currentDayIndex, tooltip = new(0);
    readonly ChildHolder tasksPanel, daysPanel, milestonesPanel, tabs;
    readonly MissionClaims claims;

    /// <summary>When the day was last looked at.</summary>
    HashSet<DailyMissionTasksModel> stamped;

    /// <summary>
    /// Counts tooltip requests, so that an older timer can tell that a newer tooltip has replaced
    /// its own.
    /// </summary>
    int tooltips;
    /// <summary>
    /// Keeps a second tap, or ClaimWithChests, from opening a chest while another is being opened.
    /// </summary>
    bool isOpening;

    public DailyMissionsPopupState(DailyMissionsModels programmes, DailyMissionTasksModels tasks, IAnalytics analytics, World world, CurrenciesModel currencies)
    {
        (this.programmes, this.tasks, this.analytics, this.world) = (programmes, tasks, analytics, world);
        // MilestoneCurrencyTransform already exists here, because property initialisers run before
        // the constructor's body. The models must be assigned first, since FindStamped and FindDay
        // read them.
        claims = new(world, currencies, MilestoneCurrencyTransform);
        stamped = FindStamped();
        currentDayIndex = new(FindDay());
        tasksPanel = Child(BuildTasks);
        daysPanel = Child(BuildDays);
        milestonesPanel = Child(BuildMilestones);
        tabs = Child(() => new TaskTabsWidget(TaskTab.Missions, Close));
    }

    public override string View => UiConstants.Views.DailyMissions.PopupView;

    public int CurrentDayIndex => currentDayIndex.Value;

    public int SecondsBeforeEnd => programmes.GetFirstAvailable()?.RemainingSeconds ?? 0;

    /// <summary>
    /// Also true without a programme, as the remaining seconds are then 0.
    /// </summary>
    public bool IsLastDay => SecondsBeforeEnd <= SecondsOfDay;

    public bool HasClosedChest => tasks.HasClosedChest;

    public BigDouble CurrentMilestoneBalance => tasks.StampCurrency?.AmountWithDelayedVisualization ?? BigDouble.Zero;

    public string StampKey => tasks.StampCurrency?.Key ?? "";

    /// <summary>
    /// The thresholds skip index 0, which belongs to no chest, in line with chest ids that start at
    /// 1.
    /// </summary>
    public float MilestonesVisFillAmount => programmes.TryGet(out var programme) ? EvenBar.Fill(tasks.GetProgress(seen: true), 0, programme.Def.progressForMilestonesNormalized[1..]) : 0;

    public int ShownDay => CurrentDayIndex + 1;

    public bool IsShownDayLocked => programmes.TryGet(out var programme) && !programme.IsUnlockedByDayIndex(CurrentDayIndex);

    public WidgetState TasksPanel => tasksPanel.State;

    public WidgetState DaysPanel => daysPanel.State;

    public WidgetState MilestonesPanel => milestonesPanel.State;

    public WidgetState Tabs => tabs.State;

    public IRectTransformRegistry MilestoneCurrencyTransform { get; } = new RectTransformViewRegistry();

    public IViewPositionRegistry MilestoneCurrencyStartPosition { get; } = new ViewPositionRegistry();

    public IViewPositionRegistry MilestoneCurrency { get; } = new ViewPositionRegistry();

    /// <summary>
    /// Skip(1).Any() asks for at least two ready tasks. One ready task is claimed on its own row,
    /// so by itself it doesn't bring the button, but one full chest does.
    /// </summary>
    public bool CanClaimAll => Ready.Skip(1).Any() || tasks.HasReadyChest(seen: true);

    public IRectTransformRegistry ClaimAllPlace { get; } = new RectTransformViewRegistry();

    /// <summary>
    /// Evaluated anew at each use. ClaimWithChests copies it into a list first, because claiming
    /// changes which tasks match.
    /// </summary>
    IEnumerable<DailyMissionTasksModel> Ready => tasks.GetAllDailies().Where(task => task.IsReadyToBeClaimed && tasks.IsUnlocked(task));

    /// <summary>The chest that shows what it holds, or 0.</summary>
    public int Tooltip => tooltip.Value;

    public void Close()
    {
        Report("close_button", "closed", programmes.GetFirstAvailable()?.CurrentSavedDayIndex ?? 0);
        Widget.OnClose?.Invoke();
    }

    public void ClaimAll() => ClaimWithChests().Forget();

    /// <summary>Before the big one comes the summary, and what it holds stays until the player takes it.</summary>
    public async Task OpenChest(int id)
    {
        // A chest that was already paid is refused here too, so callers needn't have checked it
        // just before.
        if (isOpening || !programmes.TryGet(out var programme) || programme.GetIsMilestoneDataRewardedById(id)) return;
        isOpening = true;
        try
        {
            var isBig = id == programme.TotalMilestones - 1;
            // A small chest counts as seen from the start. For the big one the callback at the end
            // of the summary flow sets this, and if the callback never ran, nothing is paid and
            // the chest stays closed.
            var isSeen = !isBig;
            if (!isSeen) await world.InitiateFlowOfTap(new OpenDailyMissionsEndPopupFlow(IsChestUnlockFlow: true, () => isSeen = true));
            if (!isSeen) return;
            // The mark that the chest is paid travels with the reward flow as CommitWith instead
            // of being executed here, which keeps payment and mark together.
            var mark = new BatchCommand();
            mark.Add(new DailyMissionsSetMilestoneCommand(programme, id));
            await world.InitiateFlowOfTap(new GeneralDropFlow(
                DropSources.MissionChests, "daily-missions-panel", programme.GetMilestoneRewards(id), newCollectScreen: !isBig, ScreenType.General, null)
            { CommitWith = mark });
        }
        finally
        {
            // Runs on the early return and on failure as well; otherwise one broken flow would
            // block all chests until the card is reopened.
            isOpening = false;
        }
    }

    /// <summary>Each opens when its Stamps have landed.</summary>
    async Task ClaimWithChests()
    {
        await Claim([.. Ready], ClaimAllPlace);
        if (!programmes.TryGet(out var programme)) return;
        // With TotalMilestones of 5 this visits chests 1 to 4, so the big one comes last.
        for (var id = 1; id < programme.TotalMilestones; id++)
        {
            // Asks without seen, so Stamps still in flight count: the chest is owed, though the
            // bar doesn't show it yet.
            if (programme.GetIsMilestoneDataRewardedById(id) || !tasks.IsReady(programme, id)) continue;
            // Waits for the bar to catch up. Closing the card ends the wait as well, and then the
            // remaining chests are left unopened.
            await Wait.Until(() => Lifetime.IsEnded || tasks.IsReady(programme, id, seen: true));
            if (Lifetime.IsEnded) return;
            await OpenChest(id);
        }
    }

    /// <summary>
    /// Row taps and ClaimAll share the same MissionClaims, so while one claim runs another returns
    /// without doing anything.
    /// </summary>
    public Task Claim(IReadOnlyList<DailyMissionTasksModel> done, IRectTransformRegistry start) => claims.Claim(done, start);

    public void ShowDay(int day)
    {
        // Tapping the shown day changes nothing, so its rows don't move under the player's finger.
        // Otherwise the stamped snapshot is renewed before the day changes, because BuildTasks
        // sorts by it.
        if (CurrentDayIndex == day) return;
        stamped = FindStamped();
        currentDayIndex.Value = day;
        Report("day_button", "day_button_clicked", day);
    }

    public async Task ShowTooltip(int milestone)
    {
        // Chest 1 is tapped, and chest 2 three seconds later. After five seconds the first timer
        // holds 1 while tooltips is 2, so it leaves the tooltip alone; the second timer clears it
        // at eight seconds.
        var own = ++tooltips;
        tooltip.Value = milestone;
        await Wait.Seconds(TooltipSeconds);
        if (own == tooltips) tooltip.Value = 0;
    }

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        Report(Widget.Automatic ? "automatic" : "from_nav_button", Widget.Automatic ? "automatic" : "nav_button_clicked", CurrentDayIndex);
    }

    /// <summary>Today, unless something can be claimed only on an earlier day: he comes for what the button's mark has promised.</summary>
    int FindDay()
    {
        if (programmes.GetFirstAvailable() is not { } programme) return 0;
        // Goes back from today and stops at the latest day with something to claim. If today is
        // index 3 and tasks are ready on 0 and 2, the card opens on 2.
        for (var day = programme.CurrentSavedDayIndex; day >= 0; day--)
            if (tasks.GetDailyMissionTasksPerDay(day).Exists(static task => task.IsReadyToBeClaimed)) return day;
        return programme.CurrentSavedDayIndex;
    }

    /// <summary>
    /// A snapshot on purpose: a task claimed afterwards is missing from it and so keeps its place
    /// in the list.
    /// </summary>
    HashSet<DailyMissionTasksModel> FindStamped() => [.. tasks.GetAllDailies().Where(static task => task.IsClaimed)];

    void Report(string source, string action, int day)
    {
        if (programmes.TryGet(out var programme))
            analytics.Send(new DailyMissionsUiInteractionAnalyticsEvent("popUp", $"daily_missions_list_{day + 1}", source, action, false, day + 1, programme.CurrentSavedDayIndex + 1));
    }

    /// <summary>What is stamped already stands below. It gets there only when the day is looked at anew: until then the next tap finds each row where it was. Whoever was away on a day can't be there any more, so nothing asks for it.</summary>
    Widget BuildTasks()
    {
        // Without a programme the comparison with null is false, so the day doesn't count as past.
        var isPast = CurrentDayIndex < programmes.GetFirstAvailable()?.CurrentSavedDayIndex;
        var ofDay = tasks.GetDailyMissionTasksPerDay(CurrentDayIndex).FindAll(task => !isPast || task is not { TaskGoal: TaskGoal.DAILY_LOGIN, IsGoalAchieved: false });
        // False sorts before true, so tasks stamped at the last look go below. OrderBy is stable,
        // which keeps the given order within both groups.
        return new ColumnWidget { Children = [.. ofDay.OrderBy(stamped.Contains).Select(task => new DailyMissionsTaskItemWidget(task, this) { Key = task.Key })], Gap = 16 };
    }

    Widget BuildDays() => new RowWidget
    {
        Children = [.. Enumerable.Range(0, programmes.GetFirstAvailable()?.UnlockableDays ?? 0).Select(day => new DailyMissionsChooseDayWidget(day, this))],
        Gap = 12,
    };

    /// <summary>
    /// Range takes a count, not an end: 5 milestones give a count of 4 and the ids 1 to 4. Max
    /// guards the case without a programme, where -1 would make Range throw.
    /// </summary>
    Widget BuildMilestones() => new RowWidget
    {
        Children = [.. Enumerable.Range(1, Math.Max(0, (programmes.GetFirstAvailable()?.TotalMilestones ?? 0) - 1)).Select(id => new DailyMissionsMilestoneWidget(id, this))],
    };
}

public sealed class DailyMissionsPopupView : AutoView<IDailyMissionsPopupState>
{
    public ViewPanel tasksPanel = new(), daysPanel = new(), milestonesPanel = new(), tabs = new();
    public Element milestoneCurrency = null!;
    public Element? claimAll;

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close()), this.Event("claim_all", () => State.ClaimAll())];

    protected override void Render()
    {
        base.Render();
        State.MilestoneCurrencyTransform.RectTransform = milestoneCurrency;
        State.ClaimAllPlace.RectTransform = claimAll;
    }

    protected override void Update()
    {
        // Positions are refreshed continually because the card may move, and they are filed under
        // the Stamp's key so that the icons of that currency can find them.
        if (!HasState) return;
        State.MilestoneCurrencyStartPosition.Set(State.StampKey, Element.Position);
        State.MilestoneCurrency.Set(State.StampKey, milestoneCurrency.Position);
    }
}

/// <summary>Chooses the day whose tasks are shown, also one that is yet to come.</summary>
public sealed record DailyMissionsChooseDayWidget(int Index, DailyMissionsPopupState Popup) : Widget;

public interface IDailyMissionsChooseDayButtonState : IViewState
{
    bool IsLocked { get; }

    bool IsActive { get; }

    int Day { get; }

    bool HasUnclaimedTasks { get; }

    bool DayCompleted { get; }

    void Open();
}

public sealed class DailyMissionsChooseDayState(DailyMissionsModels programmes, DailyMissionTasksModels tasks) : ViewState<DailyMissionsChooseDayWidget>, IDailyMissionsChooseDayButtonState
{
    public override string View => UiConstants.Views.DailyMissions.ChooseDayView;

    /// <summary>
    /// A missing programme gives null, which is not true, so the day counts as locked.
    /// </summary>
    public bool IsLocked => programmes.GetFirstAvailable()?.IsUnlockedByDayIndex(Widget.Index) != true;

    public bool IsActive => Widget.Popup.CurrentDayIndex == Widget.Index;

    public int Day => Widget.Index + 1;

    public bool HasUnclaimedTasks => !IsLocked && tasks.GetDailyMissionTasksPerDay(Widget.Index).Exists(static task => task.IsReadyToBeClaimed);

    /// <summary>
    /// TrueForAll holds for an empty list, so an unlocked day without tasks counts as completed.
    /// </summary>
    public bool DayCompleted => !IsLocked && tasks.GetDailyMissionTasksPerDay(Widget.Index).TrueForAll(static task => task.IsClaimed);

    public void Open() => Widget.Popup.ShowDay(Widget.Index);
}

public sealed class DailyMissionsChooseDayButtonView : AutoView<IDailyMissionsChooseDayButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];
}
