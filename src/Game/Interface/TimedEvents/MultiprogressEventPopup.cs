/*
 * Builds the page of an event with stages: while the event is active, a scrolling list of stage
 * rows and a currency bar, otherwise a notice that it comes later or is over.
 * MultiprogressEventPopupState keeps no copy of the progress but reads it from the models on each
 * access, and taps reach it through the view's named events and leave as flows or commands. It
 * makes one OpenTooltip, which the stage rows share and whose scroll controller also drives the
 * list. The two bar states differ only in their view and take their numbers from MultiprogressBar,
 * which walks the stages in order.
 */
namespace Grellix.Game;

/// <summary>The page of an event with stages: what each pays for free and what with the pass. While it doesn't run: when it will.</summary>
public sealed record MultiprogressEventPopupWidget(string EventKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMultiprogressEventPopupState : IViewState
{
    string EventKey { get; }

    WidgetState BattlePassState { get; }

    WidgetState CurrencyProgressState { get; }

    /// <summary>What the reward is that he has tapped.</summary>
    string Told { get; }

    bool IsTelling { get; }

    bool IsRunning { get; }

    bool HasPremiumPass { get; }

    bool ShowPassButton { get; }

    bool ShowCompassButton { get; }

    int SecondsBeforeEnd { get; }

    /// <summary>All stages are reached, or the time is up.</summary>
    bool IsFinished { get; }

    /// <summary>One tap takes all that waits.</summary>
    bool HasUnclaimed { get; }

    bool IsFinishedAndClaimed { get; }

    /// <summary>The time is up. He leaves by completing the event.</summary>
    bool IsTimeUp { get; }

    void Close();

    void OpenInfoPopup();

    /// <summary>Leads to who carries one.</summary>
    void ShowCarrier();

    void BuyPass();

    void BuyCompass();

    void ClaimAll();

    void Complete();
}

public sealed class MultiprogressEventPopupState : ViewState<MultiprogressEventPopupWidget>, IMultiprogressEventPopupState
{
    const float RoomAbove = 180;

    /// <summary>So many frames the list may take to be laid out.</summary>
    const int Tries = 10;

    [Inject] readonly TimedEventsModel events = null!;
    [Inject] readonly TimedEventProgressionsModel tracks = null!;
    [Inject] readonly MultiprogressEventProgressesModel progresses = null!;
    [Inject] readonly MultiprogressEventSpawnsModel spawns = null!;
    [Inject] readonly World world = null!;

    readonly ChildHolder battlePass, currencyProgress;
    /// <summary>
    /// One for the whole page. Its controller must be the one the list uses, since an open text is
    /// tied to the list's position and ShowCurrentStage scrolls through it.
    /// </summary>
    readonly OpenTooltip tooltip = new(new ScrollController());

    /// <summary>
    /// The injected fields are still null while this runs, so the children get functions that read
    /// the models later. Reading TimedEvent here directly would fail.
    /// </summary>
    public MultiprogressEventPopupState()
    {
        battlePass = Child(BuildPopupBody);
        currencyProgress = Child(() => IsRunning ? new MultiprogressCurrencyWidget(TimedEvent, Progression) : new EmptyWidget());
    }

    /// <summary>
    /// This page has no default view, unlike the bars below, so an event without one fails here
    /// with its key in the message.
    /// </summary>
    public override string View => TimedEvent.CustomMenuUi ?? throw new InvalidOperationException($"{EventKey} has no page: menu_ui is missing");

    public string EventKey => Widget.EventKey;

    public TimedEventModel TimedEvent => events.Get(EventKey);

    public TimedEventProgressionModel Progression => tracks.Get(TimedEvent.Progression!);

    public List<MultiprogressEventProgressModel> ProgressStages => progresses.GetProgressBySegment(TimedEvent.MultiprogressSegment);

    public WidgetState BattlePassState => battlePass.State;

    public WidgetState CurrencyProgressState => currencyProgress.State;

    public string Told => tooltip.Text;

    public bool IsTelling => Told.Length > 0;

    public bool IsRunning => TimedEvent.IsActive;

    public bool HasPremiumPass => Progression.BoughtMultiprogressPass;

    /// <summary>
    /// With the time up and no stage reached the pass would open nothing, so the button goes; with
    /// the first stage reached it stays, as the premium side of that stage can still be had. An
    /// empty list of stages doesn't match the pattern either.
    /// </summary>
    public bool ShowPassButton => IsRunning && !HasPremiumPass && (!IsFinished || ProgressStages is [{ IsAchieved: true }, ..]);

    /// <summary>
    /// The compass is offered here only to one who has the pass already. An event without a spawn
    /// entry fails TryGet and shows no button.
    /// </summary>
    public bool ShowCompassButton => IsRunning && !IsFinished && HasPremiumPass && spawns.TryGet(TimedEvent.MultiprogressSpawn, out var spawn) && !spawn.IsCompassAvailable;

    public int SecondsBeforeEnd => IsRunning ? TimedEvent.SecondsBeforeEnd : 0;

    /// <summary>
    /// An event that is no longer active doesn't count as finished here, so neither Finish nor the
    /// finished look can come from one that has left.
    /// </summary>
    public bool IsFinished => IsRunning && progresses.IsFinished(TimedEvent);

    public bool HasUnclaimed => IsRunning && progresses.HasUnclaimedRewards(TimedEvent);

    public bool IsFinishedAndClaimed => IsFinished && !HasUnclaimed;

    /// <summary>
    /// An event can be expired and still active. In that span its rewards can still be taken, and
    /// closing means completing.
    /// </summary>
    public bool IsTimeUp => IsRunning && TimedEvent.Expired;

    /// <summary>
    /// Back leads here, too. With the time up and rewards waiting, the first call only claims and
    /// leaves the page open; once nothing waits, the next call completes the event. Before the time
    /// is up it just closes, whatever is unclaimed.
    /// </summary>
    public void Close()
    {
        if (!IsTimeUp) Widget.OnClose?.Invoke();
        else if (HasUnclaimed) ClaimAll();
        else Complete();
    }

    public void OpenInfoPopup() => world.InitiateFlowOfTap(new OpenEventInfoPopupFlow(EventKey)).Forget();

    /// <summary>
    /// The page closes first because the flow then moves the view to an animal in the world. No
    /// check is needed here: the flow itself tells the player when it finds none.
    /// </summary>
    public void ShowCarrier()
    {
        Widget.OnClose?.Invoke();
        world.InitiateFlowOfTap(new MultiprogressEventFocusUnitFlow(EventKey)).Forget();
    }

    public void BuyPass() => world.InitiateFlowOfTap(new OpenMultiprogressPurchasePassPopupFlow(EventKey)).Forget();

    public void BuyCompass() => BuyPass(); // that page offers what is still missing

    public void ClaimAll() => world.Execute(new CollectAllMultiprogressRewardsCommand(EventKey));

    /// <summary>
    /// Finishes the event only if all stages are reached or the time is up; in any other state it
    /// merely closes the page.
    /// </summary>
    public void Complete()
    {
        if (IsFinished) world.System<TimedEventsSystem>().Finish(TimedEvent);
        Widget.OnClose?.Invoke();
    }

    /// <summary>
    /// The scrolling isn't awaited, as it needs frames that come only after this method has
    /// returned.
    /// </summary>
    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        if (IsRunning) world.Execute(new PromiseEventRewardsCommand(Progression.Key));
        ShowCurrentStage().Forget();
    }

    /// <summary>
    /// The key of each row is what ShowCurrentStage scrolls to, so it has to stay the stage's own
    /// key. The pass row comes last and only until the pass is bought.
    /// </summary>
    Widget BuildPopupBody()
    {
        if (!IsRunning) return new TimedEventInfoWidget(EventKey, TimedEvent.StartsInFuture ? TimedEventInfoWidgetType.Soon : TimedEventInfoWidgetType.Ended);
        List<Widget> rows = [.. ProgressStages.Select((stage, index) => new MultiprogressEventStageItemWidget(TimedEvent, stage, index, tooltip) { Key = stage.Key })];
        if (!HasPremiumPass) rows.Add(new MultiprogressBuyPassWidget(EventKey) { Key = "pass" });
        return new ScrollListWidget { Children = rows, CrossAlignment = Alignment.Center, Gap = 0, Controller = tooltip.List };
    }

    /// <summary>The first one that pays something now, or else the next one.</summary>
    async Task ShowCurrentStage()
    {
        var stages = ProgressStages;
        // With stages 1 to 3 reached and only 2 unclaimed, this gives 2; with all three claimed it
        // gives 4. With all reached and claimed it gives null, and the list stays where it is.
        var current = stages.Find(static stage => stage.HasUnclaimedRewards) ?? stages.Find(static stage => !stage.IsAchieved);
        if (!IsRunning || current is null) return;
        for (var i = 0; i < Tries && !Lifetime.IsEnded; i++)
        {
            // The rows don't exist yet when the page starts, so each try waits a frame first. It
            // gives up after the last try or when the page is gone.
            await Wait.NextFrame();
            if (tooltip.List.ScrollTo(current.Key, offset: RoomAbove)) return;
        }
    }
}

public sealed class MultiprogressEventPopupView : AutoView<IMultiprogressEventPopupState>
{
    public ViewPanel battlePassPanel = new(), currencyProgressPanel = new();

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("open_info_popup", () => State.OpenInfoPopup()),
        this.Event("show_carrier", () => State.ShowCarrier()),
        this.Event("close", () => State.Close()),
        this.Event("buy_pass", () => State.BuyPass()),
        this.Event("buy_compass", () => State.BuyCompass()),
        this.Event("claim_all", () => State.ClaimAll()),
        this.Event("complete", () => State.Complete()),
    ];
}

/// <summary>All that he has, and what the next stage needs.</summary>
public abstract record MultiprogressBarWidget(TimedEventModel Event, TimedEventProgressionModel Progression) : Widget;

/// <summary>On the event's page.</summary>
public sealed record MultiprogressCurrencyWidget(TimedEventModel Event, TimedEventProgressionModel Progression) : MultiprogressBarWidget(Event, Progression);

/// <summary>In the event's button.</summary>
public sealed record MultiprogressProgressWidget(TimedEventModel Event, TimedEventProgressionModel Progression) : MultiprogressBarWidget(Event, Progression);

/// <summary>What both show, in the numbers of the stages.</summary>
public interface IMultiprogressBarState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    BigDouble MaxAmount { get; }

    float Progress { get; }

    int StageIndex { get; }
}

public abstract class MultiprogressBarState<TWidget> : ViewState<TWidget>, IMultiprogressBarState where TWidget : MultiprogressBarWidget
{
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly MultiprogressEventProgressesModel progresses = null!;

    public string CurrencyKey => Widget.Progression.TargetCurrency;

    public BigDouble Amount => Bar.Amount;

    public BigDouble MaxAmount => Bar.MaxAmount;

    public float Progress => Bar.Progress;

    public int StageIndex => Bar.StageIndex;

    /// <summary>
    /// Made anew on each read, so the four values above follow the models without any call to
    /// refresh them.
    /// </summary>
    MultiprogressBar Bar => new(progresses.GetProgressBySegment(Widget.Event.MultiprogressSegment), currencies.Get(CurrencyKey));
}

public sealed class MultiprogressCurrencyState : MultiprogressBarState<MultiprogressCurrencyWidget>
{
    public override string View => Widget.Event.Def.multiprogressCurrencyView ?? UiConstants.Views.TimedEvents.MultiprogressCurrencyView;
}

public sealed class MultiprogressProgressState : MultiprogressBarState<MultiprogressProgressWidget>
{
    public override string View => Widget.Event.Def.multiprogressProgressView ?? UiConstants.Views.TimedEvents.MultiprogressProgressView;
}

/// <summary>The way to the next stage.</summary>
readonly struct MultiprogressBar
{
    /// <summary>
    /// Takes the stages in their order and stops at the first one not achieved. With stages that
    /// need 10, 30 and 60, the first achieved and 25 in hand, it gives stage 2, amount 25 of 30 and
    /// progress 0.83.
    /// </summary>
    public MultiprogressBar(List<MultiprogressEventProgressModel> stages, CurrencyModel currency)
    {
        var reached = 0;
        while (reached < stages.Count && stages[reached].IsAchieved) reached++;
        // When all are reached this stays on the last stage instead of running past the end.
        // Without stages it is -1, so StageIndex becomes 0 and the other values keep their zeros.
        var next = Math.Min(reached, stages.Count - 1);
        StageIndex = next + 1;
        if (next < 0) return;

        MaxAmount = stages[next].CurrencyNeeded;
        // After the last stage the bar is full whatever is in hand. Before that the amount is
        // capped, so 35 of 30 shows as 30 and progress doesn't pass 1.
        Amount = reached == stages.Count ? MaxAmount : BigDouble.Min(currency.AmountWithDelayedVisualization, MaxAmount);
        // A stage that needs nothing counts as full, which also avoids dividing by zero.
        Progress = MaxAmount > BigDouble.Zero ? (Amount / MaxAmount).ToFloatUnsafe() : 1;
    }

    public BigDouble Amount { get; }

    public BigDouble MaxAmount { get; }

    public float Progress { get; }

    public int StageIndex { get; }
}

public sealed class MultiprogressCurrencyView : AutoView<IMultiprogressBarState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("stage", () => State.StageIndex)];
}

public sealed class MultiprogressProgressView : AutoView<IMultiprogressBarState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("stage", () => State.StageIndex)];
}

/// <summary>Offers the pass below the last stage.</summary>
public sealed record MultiprogressBuyPassWidget(string EventKey) : Widget;

public interface IMultiprogressBuyPassState : IViewState
{
    void Buy();
}

/// <summary>
/// Starts the same flow as the pass button of the event's page, so both ways lead to the same
/// offers.
/// </summary>
public sealed class MultiprogressBuyPassState(World world) : ViewState<MultiprogressBuyPassWidget>, IMultiprogressBuyPassState
{
    public override string View => UiConstants.Views.TimedEvents.MultiprogressBuyPassView;

    public void Buy() => world.InitiateFlowOfTap(new OpenMultiprogressPurchasePassPopupFlow(Widget.EventKey)).Forget();
}

public sealed class MultiprogressBuyPassView : AutoView<IMultiprogressBuyPassState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Buy())];
}
