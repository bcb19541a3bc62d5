/*
 * Draws the rows of the stage list and lets the player claim and ask about rewards. A stage row
 * builds a free and a premium side with the same widget, and each side turns its drops into reward
 * slots and those into currency or upgrade cells. Claiming goes out as a command from the side,
 * while a tap on a cell writes into the OpenTooltip that all rows share, so at most one text is
 * open in the whole list. The side with more rewards sets the size of the row and of both its
 * sides.
 */
namespace Grellix.Game;

/// <summary>Of which reward in a list the page says what it is. That ends when the list moves.</summary>
public sealed class OpenTooltip(ScrollController list)
{
    /// <summary>
    /// Cell, text and position change together in one value, so opening a second text replaces the
    /// first.
    /// </summary>
    readonly Atom<(object? Cell, string Text, float Position)> open = new(default);

    public ScrollController List { get; } = list;

    /// <summary>
    /// The text holds only while the list stands where it stood at the tap. Scrolling thus closes
    /// it without anyone having to clear it.
    /// </summary>
    public string Text => open.Value is { Cell: not null } shown && shown.Position == List.Position ? shown.Text : "";

    /// <summary>
    /// Compares by reference, so the caller has to pass the same object each time. A cell with an
    /// empty text doesn't count as open.
    /// </summary>
    public bool IsOpen(object cell) => open.Value.Cell == cell && Text.Length > 0;

    /// <summary>
    /// A second tap on the open cell closes it. If the list has moved since, the cell no longer
    /// counts as open, and the tap opens it again at the new position.
    /// </summary>
    public void Toggle(object cell, string text) => open.Value = IsOpen(cell) ? default : (cell, text, List.Position);
}

/// <summary>One stage: its place on the path, and what it pays on both sides.</summary>
public sealed record MultiprogressEventStageItemWidget(TimedEventModel TimedEvent, MultiprogressEventProgressModel Stage, int Index, OpenTooltip Tooltip) : Widget;

public interface IMultiprogressEventStageItemState : IViewState
{
    WidgetState FreeRewardsState { get; }

    WidgetState PremiumRewardsState { get; }

    int Index { get; }

    bool Achieved { get; }

    /// <summary>The path is drawn in halves: the second half of the way to this stage stands in this row, the first half of the way to the next one, too.</summary>
    float Progress { get; }

    float NextProgress { get; }

    bool LastStage { get; }

    bool LastFinishedStage { get; }

    bool HasFreeRewards { get; }

    bool HasPremiumRewards { get; }

    int UnlockNextLevelMeteors { get; }
}

public sealed class MultiprogressEventStageItemState : ViewState<MultiprogressEventStageItemWidget>, IMultiprogressEventStageItemState
{
    /// <summary>
    /// MultiprogressEventRewardsState has the same limit and applies it to the count passed down
    /// from here. Both must change together, or a small row would hold big sides.
    /// </summary>
    const int MostInSmallOne = 2;

    [Inject] readonly MultiprogressEventProgressesModel progresses = null!;

    readonly ChildHolder freeRewards, premiumRewards;

    public MultiprogressEventStageItemState()
    {
        freeRewards = Child(() => BuildRewards(isPremium: false));
        premiumRewards = Child(() => BuildRewards(isPremium: true));
    }

    /// <summary>
    /// One free and three premium rewards make a maximum of 3, so the row takes the big view,
    /// though its free side alone would fit the small one.
    /// </summary>
    public override string View => MaxRewardCount > MostInSmallOne
        ? Widget.TimedEvent.Def.multiprogressStageBig ?? UiConstants.Views.TimedEvents.MultiprogressStageBig
        : Widget.TimedEvent.Def.multiprogressStageSmall ?? UiConstants.Views.TimedEvents.MultiprogressStageSmall;

    public WidgetState FreeRewardsState => freeRewards.State;

    public WidgetState PremiumRewardsState => premiumRewards.State;

    /// <summary>
    /// Counted from 1 for display. The same number is the zero-based index of the following stage,
    /// which Next relies on.
    /// </summary>
    public int Index => Widget.Index + 1;

    public bool Achieved => Stage.IsAchieved;

    /// <summary>
    /// The first row has no row before it, so it shows the whole way. In the others the first half
    /// of the way is drawn in the row above: at 0.75 this gives 0.5, and up to 0.5 it gives 0.
    /// </summary>
    public float Progress => Widget.Index == 0 ? Stage.ProgressPercentage : Math.Clamp(2 * Stage.ProgressPercentage - 1, 0, 1);

    /// <summary>
    /// The other half of the split: with the next stage at 0.25 this gives 0.5, and from 0.5 on it
    /// is full and the next row goes on.
    /// </summary>
    public float NextProgress => Math.Clamp(2 * NextProgressPercentage, 0, 1);

    public bool LastStage => Next is null;

    /// <summary>
    /// True for the achieved stage where the path stops. The last stage has no next one, whose
    /// progress then counts as 0, so it qualifies as soon as it is achieved.
    /// </summary>
    public bool LastFinishedStage => Achieved && NextProgressPercentage < 1;

    public bool HasFreeRewards => Stage.FreeDrops.Count > 0;

    public bool HasPremiumRewards => Stage.PremiumDrops.Count > 0;

    public int UnlockNextLevelMeteors => Stage.CurrencyNeeded;

    int MaxRewardCount => Math.Max(Stage.FreeDrops.Count, Stage.PremiumDrops.Count);

    MultiprogressEventProgressModel Stage => Widget.Stage;

    MultiprogressEventProgressModel? Next => progresses.GetProgressBySegment(Stage.Segment) is var stages && Index < stages.Count ? stages[Index] : null;

    float NextProgressPercentage => Next?.ProgressPercentage ?? 0;

    /// <summary>
    /// Both sides get the larger count, not their own, so that they take views of the same size.
    /// </summary>
    MultiprogressEventRewardsWidget BuildRewards(bool isPremium) => new(Stage, isPremium, MaxRewardCount, Widget.Tooltip);
}

public sealed class MultiprogressEventStageItemView : AutoView<IMultiprogressEventStageItemState>
{
    public ViewPanel freeRewards = new(), premiumRewards = new();
}

/// <summary>One side of a stage: its rewards, and how they are taken.</summary>
/// <param name="SlotsNeeded">So much room both sides of the stage have.</param>
public sealed record MultiprogressEventRewardsWidget(MultiprogressEventProgressModel Stage, bool IsPremium, int SlotsNeeded, OpenTooltip Tooltip) : Widget;

public interface IMultiprogressEventRewardsState : IViewState
{
    WidgetState SlotsState { get; }

    int RewardCount { get; }

    bool Claimed { get; }

    bool CanClaim { get; }

    bool Locked { get; }

    void Claim();
}

public sealed class MultiprogressEventRewardsState : ViewState<MultiprogressEventRewardsWidget>, IMultiprogressEventRewardsState
{
    const int MostInSmallOne = 2;

    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly World world = null!;

    readonly ChildHolder slots;

    /// <summary>
    /// Makes one slot for each drop, by index, because GetSlot matches pending rewards and drops by
    /// their place in the list.
    /// </summary>
    public MultiprogressEventRewardsState() => slots = Child(() => new RowWidget
    {
        Children = [.. Enumerable.Range(0, RewardCount).Select(GetSlot).Select(BuildSlot)],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = 8,
    });

    public override string View => Widget.SlotsNeeded > MostInSmallOne ? UiConstants.Views.TimedEvents.MultiprogressRewardsBig : UiConstants.Views.TimedEvents.MultiprogressRewardsSmall;

    public WidgetState SlotsState => slots.State;

    public int RewardCount => Drops.Count;

    public bool Claimed => Stage.IsClaimed(IsFree);

    public bool CanClaim => Stage.CanClaim(IsFree);

    /// <summary>
    /// Only the premium side can be locked, and buying the pass unlocks it in all stages of that
    /// progression at once.
    /// </summary>
    public bool Locked => Widget.IsPremium && !Stage.Progression.BoughtMultiprogressPass;

    MultiprogressEventProgressModel Stage => Widget.Stage;

    bool IsFree => !Widget.IsPremium;

    List<DropDef> Drops => Stage.GetDrops(IsFree);

    public void Claim()
    {
        // The view passes on each tap, whatever the state, so the check has to stand here.
        if (CanClaim) world.Execute(new CollectMultiprogressEventRewardCommand(Stage.Key, IsFree));
    }

    /// <summary>What was reached shows what it pays. Before that it shows what it would pay now, and doesn't follow each change of the income.</summary>
    RewardSlot GetSlot(int index)
    {
        // Read before tracking is switched off, so the slot still changes when the stage is
        // reached and its reward becomes pending.
        var pending = Stage.GetPending(IsFree);
        // Only currencies are taken from the pending rewards, with the amount fixed there.
        // Upgrades are described from their definition below in either case.
        if (index < pending.Count && pending[index].Type == RewardType.Currency) return pending[index];
        // Lasts until the method returns and so covers the reads in the switch. Without it, the
        // row would be built again whenever the income behind an amount changes.
        using var untracked = Reactive.Untracked();
        // A drop of another kind gives an empty slot, so the number of slots still equals
        // RewardCount.
        return Drops[index] switch
        {
            CurrencyDropDef drop => new RewardSlot(RewardType.Currency, drop.currency, null, Stage.AmountOf(drop), false),
            UpgradeDropDef drop when upgrades.Get(drop.key) is var upgrade =>
                new RewardSlot(RewardType.Upgrade, drop.key, upgrade.UpgradeDisplayKey, upgrade.UpgradeDeltaValue, upgrade.BoostIsPercent),
            _ => RewardSlot.Empty,
        };
    }

    /// <summary>What he has taken says no amount: beside those of today one of long ago would look wrong.</summary>
    Widget BuildSlot(RewardSlot slot) => slot.Type switch
    {
        RewardType.Currency => new MultiprogressEventCurrencyRewardWidget(Claimed ? slot with { Amount = BigDouble.Zero } : slot, Widget.Tooltip),
        RewardType.Upgrade => new MultiprogressEventUpgradeRewardWidget(slot, Widget.Tooltip),
        _ => new EmptyWidget(),
    };
}

public sealed class MultiprogressEventRewardsView : AutoView<IMultiprogressEventRewardsState>
{
    public ViewPanel slots = new();

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim())];
}

/// <summary>So much of a currency. A tap tells what it is for.</summary>
public sealed record MultiprogressEventCurrencyRewardWidget(RewardSlot Slot, OpenTooltip Tooltip) : Widget;

public interface IMultiprogressEventCurrencyRewardState : IViewState
{
    string Key { get; }

    BigDouble Amount { get; }

    bool ShowTooltip { get; }

    void ToggleTooltip();
}

public sealed class MultiprogressEventCurrencyRewardState : ViewState<MultiprogressEventCurrencyRewardWidget>, IMultiprogressEventCurrencyRewardState
{
    public override string View => UiConstants.Views.TimedEvents.MultiprogressCurrencyReward;

    public string Key => Widget.Slot.Key ?? "";

    public BigDouble Amount => Widget.Slot.Amount;

    /// <summary>
    /// The state itself is the cell, so two rewards of the same currency in different rows don't
    /// open together.
    /// </summary>
    public bool ShowTooltip => Widget.Tooltip.IsOpen(this);

    public void ToggleTooltip() => Widget.Tooltip.Toggle(this, RewardUses.AboutCurrency(Key));
}

public sealed class MultiprogressEventCurrencyRewardView : AutoView<IMultiprogressEventCurrencyRewardState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("click", () => State.ToggleTooltip())];
}

/// <summary>One level of an upgrade. A tap tells what it does.</summary>
public sealed record MultiprogressEventUpgradeRewardWidget(RewardSlot Slot, OpenTooltip Tooltip) : Widget;

public interface IMultiprogressEventUpgradeRewardState : IViewState
{
    string Key { get; }

    string DisplayKey { get; }

    BigDouble DeltaValue { get; }

    bool IsPercent { get; }

    bool ShowTooltip { get; }

    void ToggleTooltip();
}

public sealed class MultiprogressEventUpgradeRewardState : ViewState<MultiprogressEventUpgradeRewardWidget>, IMultiprogressEventUpgradeRewardState
{
    public override string View => UiConstants.Views.TimedEvents.MultiprogressUpgradeReward;

    public string Key => Widget.Slot.Key ?? "";

    public string DisplayKey => Widget.Slot.DisplayKey ?? "";

    /// <summary>
    /// For an upgrade the slot carries the change of its value in Amount, as GetSlot fills it.
    /// </summary>
    public BigDouble DeltaValue => Widget.Slot.Amount;

    public bool IsPercent => Widget.Slot.UpgradeIsPercent;

    public bool ShowTooltip => Widget.Tooltip.IsOpen(this);

    /// <summary>
    /// The text is looked up at the tap by the upgrade's key: for a key "speed" it would be
    /// EVENT_REWARD_speed. Each upgrade used as a reward needs such an entry.
    /// </summary>
    public void ToggleTooltip() => Widget.Tooltip.Toggle(this, LocalizationService.Localize($"EVENT_REWARD_{Key}"));
}

public sealed class MultiprogressEventUpgradeRewardView : AutoView<IMultiprogressEventUpgradeRewardState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("click", () => State.ToggleTooltip())];
}
