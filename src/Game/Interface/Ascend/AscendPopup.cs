using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The rank, the way to the next one, and the tasks that pay Stars.</summary>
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

    WidgetState TasksPanel { get; }

    WidgetState RewardsPanel { get; }

    /// <summary>Where Stars land.</summary>
    IRectTransformRegistry CurrencyPositionTo { get; }

    void Close();

    /// <summary>The other tab.</summary>
    void ShowQuests();
}

public sealed class AscendPopupState : ViewState<AscendPopupWidget>, IAscendPopupState
{
    readonly AscendTiersModel tiers;
    readonly ChildHolder tasksPanel, rewardsPanel;

    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly World world = null!;

    public AscendPopupState(AscendsModel ascends, AscendTiersModel tiers)
    {
        this.tiers = tiers;
        tasksPanel = Child(() => new ScrollListWidget { Children = [.. ascends.GetAllActiveTasks.Select(task => new AscendTaskItemWidget(task, this) { Key = task.Key })], Gap = 14 });
        rewardsPanel = Child(() => new RowWidget { Children = [.. tiers.GetAllCurrentTiers.Select(static row => new AscendRewardWidget(row) { Key = row.Def.Key })] });
    }

    public override string View => UiConstants.Views.Ascend.PopupView;

    public BigDouble AscendCurrencyAmount => tiers.SeenStars;

    public float AscendProgress => EvenBar.Fill(
        tiers.SeenStars.ToFloatUnsafe(), tiers.GetRequiredCurrencyForTier(tiers.CurrentTier), [.. tiers.GetAllCurrentTiers.Select(static row => (float)row.PointsRequired)]);

    public int AscendCurrentTier => tiers.CurrentTier;

    public string AscendRankImageKey => tiers.CurrentMedalImageKey;

    public string AscendNextRankImageKey => tiers.NextMedalImageKey;

    public bool Completed => tiers.Completed;

    public WidgetState TasksPanel => tasksPanel.State;

    public WidgetState RewardsPanel => rewardsPanel.State;

    public IRectTransformRegistry CurrencyPositionTo { get; } = new RectTransformViewRegistry();

    public void Close() => Widget.OnClose?.Invoke();

    public void ShowQuests()
    {
        Close();
        world.InitiateFlowOfTap(new OpenQuestReworkWindowFlow(Open: true)).Forget();
    }

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        analytics.Send(new UIInteractionAnalyticsEvent("popUp", "ascension_menu", "menu", "button", advertising.IsRewardedAvailable));
    }
}

public sealed class AscendPopupView : AutoView<IAscendPopupState>
{
    public ViewPanel tasksPanel = new(), rewardsPanel = new();
    public Element currencyPositionTo = null!;

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close()), this.Event("show_quests", () => State.ShowQuests())];

    protected override void Render()
    {
        base.Render();
        State.CurrencyPositionTo.RectTransform = currencyPositionTo;
        tasksPanel.Render(State.TasksPanel);
        rewardsPanel.Render(State.RewardsPanel);
    }
}

/// <summary>One reward on the way to the next rank.</summary>
public sealed record AscendRewardWidget(AscendTierModel Row) : Widget;

public interface IAscendRewardState : IViewState
{
    int Points { get; }

    bool IsClaimed { get; }

    string CurrencyKey { get; }

    BigDouble Amount { get; }
}

public sealed class AscendRewardState : ViewState<AscendRewardWidget>, IAscendRewardState
{
    public override string View => UiConstants.Views.Ascend.AscendReward;

    public int Points => Widget.Row.PointsRequired;

    public bool IsClaimed => Widget.Row.IsClaimed;

    public string CurrencyKey => Shown?.currency ?? "";

    public BigDouble Amount => Shown?.amount ?? BigDouble.Zero;

    CurrencyDropDef? Shown => Widget.Row.Def.drops.OfType<CurrencyDropDef>().FirstOrDefault();
}

public sealed class AscendRewardView : AutoView<IAscendRewardState>;

/// <summary>One task that pays Stars.</summary>
public sealed record AscendTaskItemWidget(AscendModel Task, AscendPopupState Popup) : Widget;

public interface IAscendTaskItemState : IViewState
{
    string TaskImageKey { get; }

    string TaskTitleKey { get; }

    BigDouble TaskProgress { get; }

    BigDouble TaskTarget { get; }

    float TaskRatio { get; }

    int TaskReward { get; }

    bool CanClaim { get; }

    bool IsClaimed { get; }

    /// <summary>Where its Stars set out.</summary>
    IRectTransformRegistry CurrencyPosition { get; }

    void Claim();
}

public sealed class AscendTaskItemState(World world, AscendsModel ascends, AscendTiersModel tiers, IAnalytics analytics) : ViewState<AscendTaskItemWidget>, IAscendTaskItemState
{
    const float FlightSeconds = 1;

    public override string View => UiConstants.Views.Ascend.TaskItemView;

    public string TaskImageKey => Task.Def.TaskIconKey;

    public string TaskTitleKey => Task.Def.TaskTitle ?? "";

    public BigDouble TaskProgress => BigDouble.Floor(Task.Progress);

    public BigDouble TaskTarget => Task.Def.TaskTarget;

    public float TaskRatio => (Task.Progress / Task.Def.TaskTarget).ToFloatUnsafe();

    public int TaskReward => Task.Def.Reward;

    public bool CanClaim => Task.CanClaim;

    public bool IsClaimed => Task.IsClaimed;

    public IRectTransformRegistry CurrencyPosition { get; } = new RectTransformViewRegistry();

    AscendModel Task => Widget.Task;

    /// <summary>The Stars are the player's at once. What they reach is paid when they have landed.</summary>
    public void Claim()
    {
        if (!CanClaim) return;
        var flying = tiers.AscendCurrencyModel.AddDelayedCurrency(TaskReward);
        Task.IsAnimating = true;
        analytics.Send(new AscensionMission(Task.Key, Task.AnalyticsMisssionName, "collected", ascends.GetAscendIndex(Task), tiers.CurrentTier));
        world.Execute(new AscendClaimTaskCommand(Task));
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.TaskDone);
        if (Widget.Popup.CurrencyPositionTo.RectTransform is { Layer: not null } counter && CurrencyPosition.RectTransform is { Layer: not null } start)
            CurrencyFeedbackUI.ShowBetween(start, counter, FlightSeconds, TaskReward, flying.Key, () => Land(flying), doneKey: Task.Key);
        else Land(flying);
    }

    void Land(DelayedCurrencyVisualization flying)
    {
        flying.Dispose();
        Task.IsAnimating = false;
        world.RequestAppUpdateFlow();
    }
}

public sealed class AscendTaskItemView : AutoView<IAscendTaskItemState>
{
    public Element currencyPosition = null!;

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim())];

    protected override void Render()
    {
        base.Render();
        State.CurrencyPosition.RectTransform = currencyPosition;
    }
}
