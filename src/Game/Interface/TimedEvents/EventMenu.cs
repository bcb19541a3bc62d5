/*
 * Builds the popup page of one event and, at the end, the short notices for when it doesn't run.
 * Each build asks whether the event is active: if so, it stacks the tabs, their headers and a
 * foot, else it lists the notices that apply. CurrentTab is what the parts share: a tap on a
 * header sets it, and the cross-fades, the headers and the foot read it. The foot's text and the
 * purse's button draw on the same two searches, for a rare unit nearby and for a load worth
 * bringing home. Opening the page and collecting both end in ShowNextReward, which reaches the
 * track's own state through a global key.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>
/// The names are used as data: a header takes its title and key from them, so renaming a member
/// changes both.
/// </summary>
public enum EventMenuTab
{
    Progress = 0,
    Upgrades = 1,
    Leaderboard = 2,
}

/// <summary>The page of an event: its track, what its building sells, and its leaderboard. While it doesn't run: when it will.</summary>
public sealed record TimedEventMenuWidget(string EventKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class TimedEventMenuState : BuildState<TimedEventMenuWidget>
{
    /// <summary>
    /// The first is how long the list glides after collecting. The second is the fixed height of
    /// the foot, kept whether it holds the button, a text or nothing.
    /// </summary>
    const float SecondsToNext = 0.6f, ButtonHeight = 139;

    /// <summary>A long track scrolls within that, or half of the other tabs would be empty.</summary>
    const float TrackHeight = 1020;

    /// <summary>So many rewards fit.</summary>
    const int ShortTrack = 9;

    /// <summary>By then the list is laid out.</summary>
    const double SecondsToAppear = 0.5;

    /// <summary>
    /// Leads from the page to the state of the track's tab, which BuildTrack creates with this key.
    /// Current is null while no such tab stands, so callers have to allow for that.
    /// </summary>
    static readonly GlobalKey<TimedEventProgressTabState> ProgressionTabKey = new();

    /// <summary>
    /// One for each list, so that scrolling the track doesn't move the leaderboard.
    /// </summary>
    readonly ScrollController progressionScrollController = new(), leaderboardScrollController = new();

    [Inject] readonly TimedEventsModel events = null!;
    [Inject] readonly TimedEventLeaderboardsModel leaderboards = null!;
    [Inject] readonly TimedEventProgressionsModel tracks = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly UnitZonesModel rings = null!;
    [Inject] readonly IWays ways = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// Set once the running page has been built and never cleared, so that FindInfos can report the
    /// end to somebody who had the page open, whatever IsFinished says.
    /// </summary>
    bool hasRun;

    public Atom<EventMenuTab> CurrentTab { get; } = new(EventMenuTab.Progress);

    public TimedEventModel TimedEvent => events.Get(Widget.EventKey);

    /// <summary>
    /// Null for an event without a leaderboard; its header and its list are then left out.
    /// </summary>
    public TimedEventLeaderboardModel? Leaderboard => leaderboards.TryGet(TimedEvent.Leaderboard, out var board) ? board : null;

    public TimedEventProgressionModel? Progress => tracks.TryGet(TimedEvent.Progression, out var track) ? track : null;

    public bool HasNotifier => Sold.Exists(static upgrade => upgrade is { CanShow: true, UpgradeAvailability.Type: UpgradeAvailabilityType.Available });

    /// <summary>
    /// Empty if the event has no building. Tabs and headers both go by this count, so the upgrade
    /// header and its content appear together, and a count above zero proves that Construction
    /// isn't null.
    /// </summary>
    List<UpgradeModel> Sold => TimedEvent.Construction is { } construction ? upgrades.GetUpgradesByConstruction(construction) : [];

    /// <summary>
    /// With a duration of 0 the list stands at the next reward from the start instead of gliding
    /// there.
    /// </summary>
    protected override void InitState() => ShowNextReward(0).Forget();

    protected override Widget Build(BuildContext context) => new PopupWidget(Widget.EventKey)
    {
        Content = TimedEvent.IsActive ? BuildRunning() : BuildInfo(),
        OnClose = Widget.OnClose,
        ViewReference = TimedEvent.CustomMenuUi ?? UiConstants.Views.TimedEvents.Menu,
    };

    ColumnWidget BuildRunning()
    {
        hasRun = true;
        return new()
        {
            Children = [BuildTabs(), BuildTabHeaders(), new ContainerWidget { Height = ButtonHeight, Child = BuildFoot() }],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 24,
        };
    }

    /// <summary>What can be collected, or else who brings more. Both take the same room, so that no tab ever moves under the finger.</summary>
    Widget BuildFoot() => CurrentTab.Value == EventMenuTab.Progress && Progress is { HasRewardsToCollect: true } track
        ? new PopupButtonWidget("Collect") { ViewReference = UiConstants.Views.TimedEvents.CollectEventRewardButtonView, OnClick = () => Collect(track) }
        : SayNext() is { Length: > 0 } next ? new TextWidget(next) { FontSize = 32 } : new EmptyWidget();

    /// <summary>First what doesn't stay, then what only counts at home.</summary>
    string SayNext() => Progress is { } track && FindPrize(track.TargetCurrency) is { } prize ? LocalizationService.Localize($"EVENT_PRIZE_{prize.UnitKey}")
        : LoadToBring is var load && load > BigDouble.Zero ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("EVENT_BRING"), Amounts.Say(BigString.ToString(Amounts.RoundDown(load)), Progress!.TargetCurrency))
        : LocalizationService.Localize($"EVENT_SOURCE_{Widget.EventKey}", "");

    /// <summary>What he carries for the next reward, if that is worth the way home or wins it.</summary>
    BigDouble LoadToBring => Progress is { } track && ways.Home.Length > 0 && heroes.LocationPlayerOrNone is { } hero && hero.Carried(track.TargetCurrency) is var load
        && (hero.HasGoodFeastLoad || track.Rewards.Exists(reward => !track.IsEnough(reward.progress) && track.TargetCurrencyAmount + load >= reward.progress)) ? load : BigDouble.Zero;

    /// <summary>Somebody rare who brings it is here just now.</summary>
    UnitZoneModel? FindPrize(string currency) => rings.LocationValues.Find(ring => ring is { IsActive: true, UnitCount: > 0, Unit.IsPrize: true } && ring.Unit.PrimaryCurrency.Key == currency
        && ways.To(ring.Pos, ring.Def.maxPatrolArea, ring.Def.location) is { IsOpen: true, Door: null });

    /// <summary>
    /// The command comes first, because ShowNextReward makes its first try at once and reads the
    /// next reward then. The other way round it would aim at the one being collected.
    /// </summary>
    void Collect(TimedEventProgressionModel track)
    {
        world.Execute(new CollectAllEventProgressRewardsCommand(track.Key));
        ShowNextReward(SecondsToNext).Forget();
    }

    /// <summary>As high as the highest, so that the page stays where it is. What the building sells brings its own purse.</summary>
    Widget BuildTabs()
    {
        // The purse stands above track and leaderboard alike, so switching between the two leaves
        // it in place.
        var lists = new ColumnWidget
        {
            Children = [Progress is { } track ? BuildPurse(track.TargetCurrency) : new EmptyWidget(), BuildLists()],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 20,
        };
        // Two cross-fades lie within each other: this one chooses between the upgrades and the
        // rest, the one in BuildLists between track and leaderboard. Without upgrades the outer
        // one is dropped.
        return Sold.Count == 0 ? lists : new CrossFadeWidget(lists, new ConstructionContentWidget(TimedEvent.Construction!, null)) { ShowsSecond = CurrentTab.Value == EventMenuTab.Upgrades };
    }

    /// <summary>What counts for the next reward, and the way to who brings it.</summary>
    RowWidget BuildPurse(string currency) => new()
    {
        Children = [new CurrencyWidget(currency, null) { WithLoad = true }, new PopupButtonWidget("QUEST_SHOW") { ViewReference = UiConstants.Views.PopupButtonSmall, OnClick = () => ShowSource(currency) }],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = 20,
    };

    /// <summary>
    /// Goes through the sources in the order of the foot's text, so that button and text agree: a
    /// rare unit, then the load, then whatever step the guidance knows. If none of them has an
    /// answer, the tap does nothing.
    /// </summary>
    void ShowSource(string currency)
    {
        // A load counts if the hero has a good feast load or if it reaches a reward still out of
        // reach: with 80 owned, 25 carried and a reward at 100, 105 is enough. The target is then
        // that sum, 105. LoadToBring is zero without a track, so above zero Progress can't be null
        // here.
        if (FindPrize(currency) is { } prize) QuestGuide.LeadTo(new NextStep(StepKind.Hunt, "", prize.UnitKey) { Icon = prize.UnitKey, Place = StepFinder.PlaceOf(prize) });
        else if (LoadToBring is var load && load > BigDouble.Zero)
            QuestGuide.LeadTo(new NextStep(StepKind.Sell, "", currency) { Icon = ways.Home, Currency = currency, Target = (Progress!.TargetCurrencyAmount + load).ToDoubleUnsafe(), Place = StepFinder.PlaceOf(constructions.Get(ways.Home)) });
        else if (guidance.StepTo(currency) is { Kind: not StepKind.None } step) QuestGuide.LeadTo(step);
    }

    Widget BuildTrack()
    {
        if (Progress is not { } track) return new EmptyWidget();
        var rewards = new TimedEventProgressTabWidget(Widget.EventKey) { Key = ProgressionTabKey, ScrollController = progressionScrollController };
        // Nine rewards still take their natural height; from ten on the list gets a fixed height
        // and scrolls within it.
        return track.Rewards.Count > ShortTrack ? new ContainerWidget { Height = TrackHeight, Child = rewards } : rewards;
    }

    /// <summary>
    /// Both lists are put into the widget at every build, whichever is shown. While the upgrades
    /// are open the track is the chosen one here.
    /// </summary>
    CrossFadeWidget BuildLists() => new(
        BuildTrack(),
        Leaderboard is null ? new EmptyWidget() : new TimedEventLeaderboardTabWidget(Widget.EventKey) { ScrollController = leaderboardScrollController })
    {
        ShowsSecond = CurrentTab.Value == EventMenuTab.Leaderboard,
    };

    Widget BuildTabHeaders()
    {
        // With a building the order is leaderboard, progress, upgrades, and the leaderboard may be
        // missing. Its header has a view of its own, while the other two share one.
        if (Sold.Count > 0)
        {
            var own = TimedEvent.CustomMenuHeaderTabUi ?? UiConstants.Views.TimedEvents.UpgradeHeaderTab;
            return PopupHeaderTabWidget.Row(
            [
                .. Leaderboard is null ? [] : new[] { BuildTabHeader(EventMenuTab.Leaderboard, TimedEvent.CustomLeaderboardTabUi ?? UiConstants.Views.TimedEvents.LeaderboardHeaderTab) },
                BuildTabHeader(EventMenuTab.Progress, own),
                BuildTabHeader(EventMenuTab.Upgrades, own),
            ]);
        }

        // Without upgrades or leaderboard the track is alone, and a single header would have
        // nothing to switch to.
        if (Leaderboard is null) return new EmptyWidget();
        var view = TimedEvent.CustomMenuHeaderTabUi ?? UiConstants.Views.TimedEvents.MenuHeaderTab;
        return PopupHeaderTabWidget.Row(BuildTabHeader(EventMenuTab.Progress, view), BuildTabHeader(EventMenuTab.Leaderboard, view));
    }

    /// <summary>
    /// Progress is marked only while another tab is open, since the foot offers the button there
    /// already; upgrades are marked even when open. The place is added once the player has some
    /// rating. That read relies on BuildTabHeaders making a leaderboard header only if there is a
    /// leaderboard.
    /// </summary>
    PopupHeaderTabWidget BuildTabHeader(EventMenuTab tab, string view) => new(tab.ToString())
    {
        Key = tab.ToString(),
        ViewReference = view,
        IsActive = CurrentTab.Value == tab,
        HasMention = tab switch
        {
            EventMenuTab.Progress => CurrentTab.Value != tab && Progress is { HasRewardsToCollect: true },
            EventMenuTab.Upgrades => HasNotifier,
            _ => false,
        },
        ExtraTitle = tab == EventMenuTab.Leaderboard && Leaderboard!.PlayerRating > BigDouble.Zero ? Leaderboard.PlayerPositionFormatted : "",
        Icon = Widget.EventKey,
        OnClick = () => CurrentTab.Value = tab,
    };

    ColumnWidget BuildInfo() => new()
    {
        Children = [.. FindInfos().Select(type => new TimedEventInfoWidget(Widget.EventKey, type) { Key = type.ToString() })],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
    };

    /// <summary>Who has just seen it end reads that as well as the next date.</summary>
    IEnumerable<TimedEventInfoWidgetType> FindInfos()
    {
        // An event that is switched off gives no notice at all, so the column stays empty.
        // Otherwise the checks don't exclude each other: one that has ended, has a next date and
        // asks for a higher level gives all three, in this order.
        if (!TimedEvent.IsEnabled) yield break;
        if (hasRun || TimedEvent.IsFinished) yield return TimedEventInfoWidgetType.Ended;
        if (TimedEvent.StartsInFuture) yield return TimedEventInfoWidgetType.Soon;
        if (locations.Main.Level < TimedEvent.MinLevel) yield return TimedEventInfoWidgetType.LevelLocked;
    }

    async Task ShowNextReward(float seconds)
    {
        // Tries at once and then every frame, since the list can't scroll before it is laid out. A
        // missing tab gives null, which counts as not yet. The time limit is needed as well: with
        // no next reward the answer stays false, and the loop would otherwise run until the page
        // closes.
        for (var end = Clock.Time + SecondsToAppear; !Lifetime.IsEnded && Clock.Time < end && ProgressionTabKey.Current?.ScrollToNextReward(seconds) != true;) await Wait.NextFrame();
    }
}

/// <summary>
/// The view receives these names as text through Type, so renaming one changes what it is given.
/// </summary>
public enum TimedEventInfoWidgetType
{
    Ended = 0,
    Soon = 1,
    LevelLocked = 2,
}

/// <summary>Why the event doesn't run now.</summary>
public sealed record TimedEventInfoWidget(string EventKey, TimedEventInfoWidgetType WidgetType) : Widget;

public interface ITimedEventInfoState : IViewState
{
    string EventKey { get; }

    int TimeToStart { get; }

    int RequiredLevel { get; }

    string Type { get; }
}

public sealed class TimedEventInfoState(TimedEventsModel events) : ViewState<TimedEventInfoWidget>, ITimedEventInfoState
{
    public override string View => UiConstants.Views.TimedEvents.Info;

    public TimedEventModel TimedEvent => events.Get(EventKey);

    public string EventKey => Widget.EventKey;

    /// <summary>
    /// A start that has passed gives 0, not a negative time: -30 becomes 0.
    /// </summary>
    public int TimeToStart => Math.Max(TimedEvent.SecondsBeforeStart, 0);

    public int RequiredLevel => TimedEvent.MinLevel;

    public string Type => Widget.WidgetType.ToString();
}

public sealed class TimedEventInfoView : AutoView<ITimedEventInfoState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("time", () => State.TimeToStart)];
}
