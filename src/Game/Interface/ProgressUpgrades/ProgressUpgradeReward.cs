/*
 * Shows the single rewards of a track and the bar that lies behind them. The states keep no
 * copies: they look up track and reward by the widget's keys on each read, so both keys must exist
 * in their collections. A reward's icon and amounts are child widgets, built by BuildIcon and
 * BuildRewards. Collecting goes from the view's "collect" event through the state to a command for
 * the whole track.
 */
namespace Grellix.Game;

/// <summary>One reward of a track, and how far it is.</summary>
public sealed record ProgressUpgradeRewardItemWidget(string RewardKey, string ProgressKey) : Widget
{
    /// <summary>It stands above the track, and says that it is the nearest.</summary>
    public bool IsNext { get; init; }
}

public interface IProgressUpgradeRewardItemState : IViewState
{
    string RewardKey { get; }

    /// <summary>What the track counts. Empty if it counts levels.</summary>
    string CurrencyKey { get; }

    string UpgradeKey { get; }

    bool IsSpecial { get; }

    bool IsClaimed { get; }

    bool IsNext { get; }

    bool IsUpgradePercent { get; }

    bool CanBeCollected { get; }

    bool HasCurrency { get; }

    bool IsEnough { get; }

    BigDouble Progress { get; }

    BigDouble CurrentProgress { get; }

    BigDouble UpgradeValue { get; }

    BigDouble RewardAmount { get; }

    WidgetState IconState { get; }

    WidgetState CurrencyRewardState { get; }

    /// <summary>Takes all that is reached.</summary>
    void Collect();
}

public sealed class ProgressUpgradeRewardItemState : ViewState<ProgressUpgradeRewardItemWidget>, IProgressUpgradeRewardItemState
{
    const string Exp = "exp";

    readonly ProgressUpgradesModel tracks;
    readonly LookupCollection<ProgressUpgradeRewardDef> rewards;
    readonly UpgradesModel upgrades;
    readonly ChildHolder icon, amounts;

    [Inject] readonly World world = null!;

    public ProgressUpgradeRewardItemState(ProgressUpgradesModel tracks, LookupCollection<ProgressUpgradeRewardDef> rewards, UpgradesModel upgrades)
    {
        (this.tracks, this.rewards, this.upgrades) = (tracks, rewards, upgrades);
        icon = Child(BuildIcon);
        amounts = Child(BuildRewards);
    }

    /// <summary>
    /// Special and plain rewards fall back separately: a track that brings only CustomItemUi still
    /// shows its special rewards in the default special view.
    /// </summary>
    public override string View => RewardDef.isSpecial
        ? ProgressModel.CustomItemUiSpecial ?? UiConstants.Views.ProgressUpgrades.RewardItemSpecial
        : ProgressModel.CustomItemUi ?? UiConstants.Views.ProgressUpgrades.RewardItem;

    public string RewardKey => Widget.RewardKey;

    public string CurrencyKey => ProgressModel.TargetCurrency ?? "";

    /// <summary>
    /// An upgrade goes before drops. Without one it is the type of the first drop, of whatever
    /// kind, and empty if nothing drops.
    /// </summary>
    public string UpgradeKey => HasUpgrade ? RewardDef.upgradeKey! : RewardDef.drops.FirstOrDefault()?.type ?? "";

    public bool IsSpecial => RewardDef.isSpecial;

    public bool IsNext => Widget.IsNext;

    public bool IsClaimed => ProgressModel.IsClaimed(RewardKey);

    /// <summary>
    /// The comparison with true turns the null of a reward without an upgrade into false.
    /// </summary>
    public bool IsUpgradePercent => TitleUpgrade?.BoostIsPercent == true;

    /// <summary>
    /// Holds only for the reward that LastUnclaimedKey names. Another that is reached as well gets
    /// false, though Collect would take it along.
    /// </summary>
    public bool CanBeCollected => !IsClaimed && ProgressModel.LastUnclaimedKey == RewardKey && IsEnough;

    public bool HasCurrency => ProgressModel.HasCurrency;

    public bool IsEnough => ProgressModel.IsEnough(Progress);

    public BigDouble Progress => RewardDef.progress;

    /// <summary>
    /// Capped at what this reward asks for: of 50 asked, 80 counted give 50, and 30 counted give
    /// 30.
    /// </summary>
    public BigDouble CurrentProgress => BigDouble.Min(ProgressModel.TargetAmount, Progress);

    public BigDouble UpgradeValue => TitleUpgrade?.UpgradeDeltaValue ?? BigDouble.Zero;

    /// <summary>
    /// Looks at the first drop only. If that is of another kind or has no amount, the result is
    /// zero, whatever follows it.
    /// </summary>
    public BigDouble RewardAmount => RewardDef.drops.FirstOrDefault() switch
    {
        CurrencyDropDef { amount: { } amount } => amount,
        ExpDropDef { amount: { } amount } => amount,
        _ => BigDouble.Zero,
    };

    public WidgetState IconState => icon.State;

    public WidgetState CurrencyRewardState => amounts.State;

    public void Collect()
    {
        // The command names the track and not this reward, so one tap takes more than the item it
        // was made on. With nothing to collect no command is sent.
        if (ProgressModel.HasRewardsToCollect) world.Execute(new CollectAllProgressUpgradeRewardsCommand(Widget.ProgressKey));
    }

    ProgressUpgradeModel ProgressModel => tracks.Get(Widget.ProgressKey);

    ProgressUpgradeRewardDef RewardDef => rewards.Get(Widget.RewardKey);

    bool HasUpgrade => !string.IsNullOrEmpty(RewardDef.upgradeKey);

    /// <summary>
    /// Null for rewards that consist of drops alone; the members that read it must allow for that.
    /// </summary>
    UpgradeModel? TitleUpgrade => HasUpgrade ? upgrades.Get(RewardDef.upgradeKey!) : null;

    IconWidget BuildIcon()
    {
        if (HasUpgrade) return new IconWidget(RewardDef.upgradeKey!) { View = UiConstants.Views.Icons.UpgradeIcon };
        // Passes over other kinds to the first currency or exp drop, so the icon can belong to a
        // later drop than the one RewardAmount reads. If there is neither, it shows money.
        return RewardDef.drops.Find(static drop => drop is CurrencyDropDef or ExpDropDef) switch
        {
            ExpDropDef => new IconWidget(Exp) { View = UiConstants.Views.Icons.ExpIcon },
            CurrencyDropDef drop => new IconWidget(drop.currency) { View = UiConstants.Views.Icons.CurrencyIcon },
            _ => new IconWidget(CurrencyKeys.Money) { View = UiConstants.Views.Icons.CurrencyIcon },
        };
    }

    /// <summary>
    /// Nothing is listed once the reward is claimed. Before that currencies come first and exp
    /// after them, whatever their order in the drops: exp 5, money 10 is shown as money 10, exp 5.
    /// Drops without an amount are filtered out first, so reading Value never meets null.
    /// </summary>
    Widget BuildRewards() => IsClaimed ? new EmptyWidget() : new GridFlowWidget
    {
        Children =
        [
            .. RewardDef.drops.OfType<CurrencyDropDef>().Where(static drop => drop.amount is not null).Select(static drop => new CurrencyCompactWidget(drop.currency, drop.amount!.Value, null)),
            .. RewardDef.drops.OfType<ExpDropDef>().Where(static drop => drop.amount is not null).Select(static drop => new ExpCompactWidget(Exp, drop.amount!.Value)),
        ],
        CrossAlignment = Alignment.Center,
        Gap = new(14),
    };
}

public sealed class ProgressUpgradeRewardItemView : AutoView<IProgressUpgradeRewardItemState>
{
    public ViewPanel iconView = new(), currencyRewardView = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("delta_value", () => State.UpgradeValue)];

    protected override AutoViewEventBinding[] Events => [this.Event("collect", () => State.Collect())];
}

/// <summary>How many rewards of a track are taken, behind all of them.</summary>
public sealed record ProgressUpgradeProgressBarWidget(string ProgressUpgradeKey) : Widget;

public interface IProgressUpgradeProgressBarState : IViewState
{
    string ProgressUpgradeKey { get; }

    BigDouble MaxProgress { get; }

    BigDouble CurrentProgress { get; }
}

public sealed class ProgressUpgradeProgressBarState(ProgressUpgradesModel tracks) : ViewState<ProgressUpgradeProgressBarWidget>, IProgressUpgradeProgressBarState
{
    public override string View => Track.CustomMenuUi ?? UiConstants.Views.ProgressUpgrades.ProgressUpgradesProgressTabMenu;

    /// <summary>
    /// The track's list sets this bar as its Behind widget, so it stretches and brings no measure
    /// of its own.
    /// </summary>
    public override WidgetSize Size => WidgetSize.Stretched;

    public string ProgressUpgradeKey => Track.Key;

    /// <summary>
    /// Counts rewards, not what the track collects. With 3 of 10 taken the bar stands at 3 of 10,
    /// even if a fourth is reached and waits to be collected.
    /// </summary>
    public BigDouble MaxProgress => Track.TotalRewardsCount;

    public BigDouble CurrentProgress => Track.ClaimedRewardsCount;

    ProgressUpgradeModel Track => tracks.Get(Widget.ProgressUpgradeKey);
}

public sealed class ProgressUpgradeProgressBarView : AutoView<IProgressUpgradeProgressBarState>;
