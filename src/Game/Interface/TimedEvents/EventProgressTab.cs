/*
 * Shows the rewards of an event's track as a scrolling list with the first one at the bottom, and
 * a bar behind them. The tab state makes one item for each reward and can scroll to the next. Each
 * item state looks up its reward and the track by key and derives from them whether it is claimed,
 * next or ready, and what it brings. The bar counts claimed rewards, while the items measure the
 * event's currency. PrizeAbout writes the explanation that opens on a tap, for these items and for
 * the rows of the leaderboard.
 */
namespace Grellix.Game;

/// <summary>The track of an event. It rises towards the top.</summary>
public sealed record TimedEventProgressTabWidget(string EventKey) : Widget
{
    public ScrollController? ScrollController { get; set; }
}

public sealed class TimedEventProgressTabState(TimedEventsModel events, TimedEventProgressionsModel progressionsModel, World world) : BuildState<TimedEventProgressTabWidget>
{
    /// <summary>
    /// The first is the empty strip below the lowest reward, the second the room handed to the
    /// scroll controller when it brings up the next one.
    /// </summary>
    const float SpaceBelow = 66, RoomAbove = 360;

    public TimedEventModel Event => events.Get(Widget.EventKey);

    /// <summary>
    /// Needs an event with a track. The event's page keeps to that by building this tab only after
    /// it has found one.
    /// </summary>
    public TimedEventProgressionModel Progress => progressionsModel.Get(Event.Progression!);

    /// <summary>Brings the next reward into view.</summary>
    /// <returns>False as long as the list isn't laid out.</returns>
    public bool ScrollToNextReward(float duration) => Progress.NextReward is { } next && Widget.ScrollController?.ScrollTo(next.key, duration, RoomAbove) == true;

    /// <summary>
    /// Stands here and not in Build, which can run again while the tab is open.
    /// </summary>
    protected override void InitState() => world.Execute(new PromiseEventRewardsCommand(Progress.Key));

    /// <summary>
    /// Rewards a, b, c stand as c, b, a, with the spacer below a. AsEnumerable matters: a List has
    /// a Reverse of its own that turns the list itself round and returns nothing, whereas this one
    /// leaves the model's order alone.
    /// </summary>
    protected override Widget Build(BuildContext context) => new ScrollGridWidget
    {
        Children = [.. Progress.Rewards.AsEnumerable().Reverse().Select(BuildReward), new SpacerWidget(0, SpaceBelow)],
        MostPerLine = 1,
        CrossAlignment = Alignment.Center,
        Gap = new(0, 8),
        Controller = Widget.ScrollController,
        Behind = new TimedEventProgressBarWidget(Progress.Key),
    };

    /// <summary>
    /// The key must stay the reward's own, because ScrollToNextReward looks for the row by it.
    /// </summary>
    TimedEventRewardItemWidget BuildReward(TimedEventRewardDef reward) => new(reward.key, Progress.Key, Event.Key) { Key = reward.key };
}

/// <summary>How many rewards of the track are taken, behind all of them.</summary>
public sealed record TimedEventProgressBarWidget(string ProgressKey) : Widget;

public interface ITimedEventProgressBarState : IViewState
{
    string EventProgressKey { get; }

    string EventKey { get; }

    BigDouble MaxProgress { get; }

    BigDouble CurrentProgress { get; }

    int RemainingTime { get; }
}

public sealed class TimedTimedEventProgressBarState(TimedEventProgressionsModel timedEventProgressions, TimedEventsModel timedEventsModel)
    : ViewState<TimedEventProgressBarWidget>, ITimedEventProgressBarState
{
    public override string View => Progress.CustomMenuUi ?? UiConstants.Views.TimedEvents.ProgressTabMenu;

    public override WidgetSize Size => WidgetSize.Stretched;

    public string EventProgressKey => Progress.Key;

    public string EventKey => Progress.EventKey;

    /// <summary>
    /// Counted in rewards, not in currency: with 3 of 12 claimed the bar gets 3 and 12, however far
    /// apart their thresholds lie.
    /// </summary>
    public BigDouble MaxProgress => Progress.TotalRewardsCount;

    public BigDouble CurrentProgress => Progress.ClaimedRewardsCount;

    public int RemainingTime => Event.SecondsBeforeEnd;

    public TimedEventProgressionModel Progress => timedEventProgressions.Get(Widget.ProgressKey);

    public TimedEventModel Event => timedEventsModel.Get(Progress.EventKey);
}

public sealed class TimedEventProgressBarView : AutoView<ITimedEventProgressBarState>;

/// <summary>One reward of an event's track, and how far it is.</summary>
public sealed record TimedEventRewardItemWidget(string RewardKey, string ProgressKey, string EventKey) : Widget;

public interface ITimedEventRewardItemState : IViewState
{
    string RewardKey { get; }

    string CurrencyKey { get; }

    string UpgradeKey { get; }

    string EventKey { get; }

    bool IsSpecial { get; }

    bool IsClaimed { get; }

    /// <summary>Of all that he doesn't have yet it comes first.</summary>
    bool IsNext { get; }

    bool IsUpgradePercent { get; }

    /// <summary>It is the lowest unclaimed one, and reached.</summary>
    bool CanBeCollected { get; }

    BigDouble Progress { get; }

    BigDouble CurrentProgress { get; }

    BigDouble UpgradeValue { get; }

    WidgetState CurrencyRewardState { get; }

    bool HasUpgrade { get; }

    string MilestoneNumberText { get; }

    /// <summary>Something to wear that the player doesn't have yet, or has from here: a tap lets him put it on.</summary>
    string Skin { get; }

    bool HasSkin { get; }

    /// <summary>What that gives him. Empty: it only looks good.</summary>
    string SkinUse { get; }

    bool HasCards { get; }

    /// <summary>So many scraps of cards there are.</summary>
    BigDouble Scraps { get; }

    /// <summary>What its parts are for. A tap shows and hides it.</summary>
    string About { get; }

    bool IsTold { get; }

    void Tell();

    /// <summary>How the creature looks in it.</summary>
    void ShowSkin();
}

public sealed class TimedTimedEventRewardItemState : ViewState<TimedEventRewardItemWidget>, ITimedEventRewardItemState
{
    readonly TimedEventProgressionsModel timedEventProgressionsModel;
    readonly LookupCollection<TimedEventRewardDef> rewardsDef;
    readonly UpgradesModel upgradesModel;
    readonly HeroSkinsModel skins;
    readonly ChildHolder rewardStateHolder;
    readonly Atom<bool> isTold = new(false);

    [Inject] readonly World world = null!;
    [Inject] readonly AppSharedFormulaContext formulas = null!;

    public TimedTimedEventRewardItemState(
        TimedEventProgressionsModel timedEventProgressionsModel, LookupCollection<TimedEventRewardDef> rewardsDef, UpgradesModel upgradesModel, HeroSkinsModel skins)
    {
        this.skins = skins;
        (this.timedEventProgressionsModel, this.rewardsDef) = (timedEventProgressionsModel, rewardsDef);
        this.upgradesModel = upgradesModel;
        rewardStateHolder = Child(BuildRewards);
    }

    /// <summary>
    /// A special reward falls back to the special standard view, not to the track's custom view for
    /// plain ones.
    /// </summary>
    public override string View => IsSpecial
        ? ProgressModel.CustomItemUiSpecial ?? UiConstants.Views.TimedEvents.RewardItemSpecial
        : ProgressModel.CustomItemUi ?? UiConstants.Views.TimedEvents.RewardItem;

    public string RewardKey => Widget.RewardKey;

    public string CurrencyKey => ProgressModel.TargetCurrency;

    public string UpgradeKey => UpgradeModel?.Key ?? "";

    public string EventKey => Widget.EventKey;

    public bool IsSpecial => RewardDef.isSpecial;

    public bool IsClaimed => ProgressModel.IsClaimed(RewardKey);

    public bool IsNext => ProgressModel.LastUnclaimedKey == RewardKey;

    public bool IsUpgradePercent => UpgradeModel?.BoostIsPercent == true;

    /// <summary>
    /// Reached alone isn't enough. With 25 owned and unclaimed rewards at 10 and 20, just the one
    /// at 10 is ready; the one at 20 follows when the first is claimed.
    /// </summary>
    public bool CanBeCollected => IsNext && ProgressModel.IsEnough(Progress);

    public BigDouble Progress => RewardDef.progress;

    /// <summary>
    /// Capped at the reward's own threshold, so that its bar never runs over: 130 owned shows as
    /// 100 for a reward at 100, and as 130 for one at 200.
    /// </summary>
    public BigDouble CurrentProgress => BigDouble.Min(ProgressModel.TargetCurrencyAmount, Progress);

    public BigDouble UpgradeValue => UpgradeModel?.UpgradeDeltaValue ?? BigDouble.Zero;

    public WidgetState CurrencyRewardState => rewardStateHolder.State;

    /// <summary>
    /// Guards UpgradeModel: without a key nothing is looked up, and whatever reads the model falls
    /// back to an empty text, false or zero.
    /// </summary>
    public bool HasUpgrade => !string.IsNullOrEmpty(RewardDef.upgradeKey);

    public string MilestoneNumberText => ProgressModel.GetMilestoneNumberText(RewardKey);

    /// <summary>
    /// Looks at the first skin drop alone. Unlocked and claimed must agree: both false means it can
    /// still be won, both true that it can be put on. A skin that is unlocked while the reward is
    /// unclaimed gives an empty text, and so does one for which HadCostumeOf is true.
    /// </summary>
    public string Skin => RewardDef.drops.OfType<HeroSkinDropDef>().FirstOrDefault() is { } drop && skins.Get(drop.heroSkin).IsUnlocked == IsClaimed && !ProgressModel.HadCostumeOf(RewardKey) ? drop.heroSkin : "";

    public bool HasSkin => Skin.Length > 0;

    /// <summary>
    /// HasSkin is tested first, so that no skin is looked up by an empty key. The text for mere
    /// looks counts as no use.
    /// </summary>
    public string SkinUse => HasSkin && !IsClaimed && RewardUses.OfSkin(skins.Get(Skin)) is var use && use != RewardUses.OfLooks ? use : "";

    public bool HasCards => RewardDef.drops.Exists(static drop => drop is CardPackDropDef);

    /// <summary>
    /// Adds up all parts of all card packs; a part without a count adds zero. Counts of 5, none and
    /// 3 make 8.
    /// </summary>
    public BigDouble Scraps => RewardDef.drops.OfType<CardPackDropDef>().SelectMany(static pack => pack.drops).Aggregate(BigDouble.Zero, (sum, part) => sum + (part.count?.Calc(formulas) ?? BigDouble.Zero));

    public string About => PrizeAbout.Say(RewardDef.drops, RewardDef.upgradeKey);

    /// <summary>
    /// Claiming hides the text even if it was open, though the stored value stays as it was.
    /// </summary>
    public bool IsTold => isTold.Value && !IsClaimed;

    public void Tell() => isTold.Value = !isTold.Value;

    public void ShowSkin() => world.InitiateFlowOfTap(new OpenHeroSkinItemMenuFlow(Skin)).Forget();

    public TimedEventProgressionModel ProgressModel => timedEventProgressionsModel.Get(Widget.ProgressKey);

    public TimedEventRewardDef RewardDef => rewardsDef.Get(RewardKey);

    public UpgradeModel? UpgradeModel => HasUpgrade ? upgradesModel.Get(RewardDef.upgradeKey!) : null;

    /// <summary>
    /// A claimed reward shows no amounts. Skins, cards and upgrades aren't drawn here but reach the
    /// view through their own properties.
    /// </summary>
    Widget BuildRewards() => IsClaimed ? new EmptyWidget() : new GridFlowWidget
    {
        Children = [.. RewardDef.drops.OfType<CurrencyDropDef>().Select(BuildCurrencyDrop)],
        CrossAlignment = Alignment.Center,
        Gap = new(14),
    };

    /// <summary>
    /// A fixed amount wins. Without one, but with a coefficient, the track's model works the amount
    /// out; with neither there is no number, and the widget is empty.
    /// </summary>
    Widget BuildCurrencyDrop(CurrencyDropDef drop) => drop.amount is null && drop.gpsCoefficient is null
        ? new EmptyWidget()
        : new CurrencyCompactWidget(drop.currency, drop.amount ?? ProgressModel.AmountOf(drop), null) { ViewReference = UiConstants.Views.Currencies.CurrencyNamedView };
}

public sealed class TimedEventRewardItemView : AutoView<ITimedEventRewardItemState>
{
    /// <summary>Below what it tells, the list's edge is soft.</summary>
    const float RoomBelow = 80;

    public ViewPanel currencyRewardView = new();
    /// <summary>
    /// The height at the last update, kept to notice when the text has made the item grow.
    /// </summary>
    float height;

    protected override AutoViewVariableBinding[] Variables =>
        [this.Variable("delta_value", () => State.UpgradeValue), this.Variable("milestone_number", () => State.MilestoneNumberText)];

    protected override AutoViewEventBinding[] Events => [this.Event("show_skin", () => State.ShowSkin()), this.Event("tell", () => State.Tell())];

    /// <summary>What it tells may begin below the list's edge.</summary>
    protected override void Update()
    {
        // The new height is stored before the early return, so that closing is remembered too and
        // the next opening counts as growth. From 100 to 160 with the text open scrolls the list;
        // at an unchanged 160 nothing happens, or each update would pull the list back from where
        // the player moved it.
        var before = height;
        height = Element.Bounds.Height;
        if (!State.IsTold || height <= before) return;
        // Goes all the way up without stopping at the first list, so that an outer list around it
        // is moved as well.
        for (var around = Element.Parent; around is not null; around = around.Parent)
            if (around is Engine.Templates.Scroll list) list.Reveal(Element, RoomBelow);
    }
}

/// <summary>Says what the prizes of a feast are for, in a line each. Gems are known, so they need one only if there is nothing else.</summary>
static class PrizeAbout
{
    /// <summary>
    /// Put before an upgrade's key or the word cards to form the localization key, so each upgrade
    /// given as a prize needs such a text.
    /// </summary>
    const string Text = "EVENT_PRIZE_";

    public static string Say(List<DropDef> drops, string? upgrade = null)
    {
        // The order is fixed: upgrade, cards, then currencies as the drops list them. Several
        // packs still make one line about cards.
        var lines = new List<string>();
        if (!string.IsNullOrEmpty(upgrade)) lines.Add(LocalizationService.Localize(Text + upgrade));
        if (drops.Exists(static drop => drop is CardPackDropDef)) lines.Add(LocalizationService.Localize(Text + "cards"));
        // A currency whose use is empty is passed over here and can come up again below.
        foreach (var drop in drops)
            if (drop is CurrencyDropDef { currency: var key } && RewardUses.OfCurrency(key) is { Length: > 0 } use) lines.Add($"{LocalizationService.Localize(key)}: {use}");
        // With no line so far, the first currency drop gives its general description. Without any
        // currency the result is an empty text, never null.
        return lines.Count > 0 ? string.Join('\n', lines) : drops.OfType<CurrencyDropDef>().FirstOrDefault() is { } known ? LocalizationService.Localize(CurrencyState.About + known.currency) : "";
    }
}
