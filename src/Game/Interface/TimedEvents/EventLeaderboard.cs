/*
 * Shows an event's leaderboard twice: in short on the event's button, and as a scrolling list of
 * rows, each covering a range of places with one prize. A widget carries just keys, and its state
 * looks the models up by those keys at each read, so nothing here keeps a copy of place or rating
 * but the compact view. The tab state turns the model's ranges into row widgets and gives each the
 * key of the row above and the player's place. From these the row state works out its look, the
 * rating still missing and the rival to pass. Rivals turns the model's rival number into a name
 * and a face.
 */
namespace Grellix.Game;

/// <summary>Place, rating and track in short, within the button of the event.</summary>
public sealed record TimedEventLeaderboardCompactWidget(string TimedEventKey) : Widget;

public interface ITimedEventLeaderboardCompactState : IViewState
{
    BigDouble Position { get; }

    BigDouble Rating { get; }

    float Progress { get; }
}

public sealed class TimedEventLeaderboardCompactState(TimedEventsModel events, TimedEventLeaderboardsModel leaderboards, TimedEventProgressionsModel tracks)
    : ViewState<TimedEventLeaderboardCompactWidget>, ITimedEventLeaderboardCompactState
{
    public override string View => UiConstants.Views.TimedEvents.LeaderboardCompactView;

    public TimedEventModel EventModel => events.Get(Widget.TimedEventKey);

    /// <summary>
    /// Needs an event that has a leaderboard: the exclamation mark silences the compiler and
    /// supplies no key.
    /// </summary>
    public TimedEventLeaderboardModel LeaderboardModel => leaderboards.Get(EventModel.Leaderboard!);

    public BigDouble Position => LeaderboardModel.PlayerRatingPosition;

    public BigDouble Rating => LeaderboardModel.PlayerRating;

    /// <summary>
    /// An event whose track isn't found shows an empty bar instead of failing.
    /// </summary>
    public float Progress => tracks.TryGet(EventModel.Progression, out var track) ? track.Progress01ToNextReward : 0;
}

public sealed class TimedEventLeaderboardCompactView : AutoView<ITimedEventLeaderboardCompactState>
{
    /// <summary>
    /// The place at the last update, kept to tell a climb from a fall. Zero means that none has
    /// been seen yet.
    /// </summary>
    BigDouble before = BigDouble.Zero;

    protected override void Update()
    {
        // A smaller number is a better place. The first place seen, say 12, isn't below the zero
        // at the start, so it is stored without the trigger. From 12 to 9 fires it, from 9 to 11
        // is merely stored.
        if (!HasState || State.Position == before) return;
        if (State.Position < before) Element.SetTrigger("climbed");
        before = State.Position;
    }
}

/// <summary>All places of an event, with their prizes. The player's own is always in view.</summary>
public sealed record TimedEventLeaderboardTabWidget(string EventKey) : Widget
{
    public ScrollController? ScrollController { get; set; }
}

public interface ITimedEventLeaderboardTabState : IViewState
{
    string EventKey { get; }

    string LeaderboardKey { get; }

    int RemainingTime { get; }

    WidgetState PositionsState { get; }
}

public sealed class TimedEventLeaderboardTabState : ViewState<TimedEventLeaderboardTabWidget>, ITimedEventLeaderboardTabState
{
    /// <summary>
    /// Replaces the row's own key on the player's row, so that Pinned and OpensAt can name that row
    /// without knowing which range it is. The three must use the same key.
    /// </summary>
    static readonly WidgetKey PlayerPositionKey = "player";

    readonly TimedEventsModel events;
    readonly TimedEventLeaderboardsModel leaderboards;
    readonly ChildHolder positions;

    public TimedEventLeaderboardTabState(TimedEventsModel events, TimedEventLeaderboardsModel leaderboards)
    {
        (this.events, this.leaderboards) = (events, leaderboards);
        // Passed as a method: the holder gets the list from it, and the view reads the outcome
        // through PositionsState.
        positions = Child(BuildPositions);
    }

    public override string View => LeaderboardModel.CustomMenuUi ?? UiConstants.Views.TimedEvents.LeaderboardTabMenu;

    public string EventKey => Widget.EventKey;

    public TimedEventModel TimedEventModel => events.Get(EventKey);

    public string LeaderboardKey => TimedEventModel.Leaderboard!;

    public TimedEventLeaderboardModel LeaderboardModel => leaderboards.Get(LeaderboardKey);

    /// <summary>
    /// Once the end has passed the seconds go below zero, and the view gets 0 instead: -5 becomes
    /// 0.
    /// </summary>
    public int RemainingTime => Math.Max(TimedEventModel.SecondsBeforeEnd, 0);

    public WidgetState PositionsState => positions.State;

    ScrollGridWidget BuildPositions()
    {
        // Both are read once, so that all rows of one build are measured against the same place.
        var (rows, place) = (LeaderboardModel.Positions, LeaderboardModel.PlayerRatingPosition);
        // A range leaves out its from and includes its to: from 3 to 10 holds the places 4 to 10.
        // The last row has no lower end, so with from 100 and to 200 a player at 250 still gets
        // the player's key there. The row above is the one before it in the list; the first row
        // has none and names itself, as its index stays at 0.
        return new ScrollGridWidget
        {
            Children = [.. rows.Select((row, i) => new TimedEventLeaderboardPositionItemWidget(row.key, rows[Math.Max(i - 1, 0)].key, LeaderboardKey, EventKey, place)
            {
                Key = row.from < place && (place <= row.to || row.isLast) ? PlayerPositionKey : row.key, // who has nothing yet begins at the last one
            })],
            MostPerLine = 1,
            CrossAlignment = Alignment.Center,
            Gap = new(0, 14),
            Controller = Widget.ScrollController,
            Pinned = PlayerPositionKey,
            OpensAt = [PlayerPositionKey], // above it stands the next prize
        };
    }
}

public sealed class TimedEventLeaderboardTabView : AutoView<ITimedEventLeaderboardTabState>
{
    public ViewPanel positionsPanel = new();
}

/// <summary>Places with the same prize.</summary>
/// <param name="PositionKey">The row.</param>
/// <param name="NextPositionKey">The one above it.</param>
/// <param name="LeaderboardKey">Whose row it is.</param>
/// <param name="EventKey">Whose leaderboard it is.</param>
/// <param name="PlayerPosition">Where the player stands.</param>
public sealed record TimedEventLeaderboardPositionItemWidget(string PositionKey, string NextPositionKey, string LeaderboardKey, string EventKey, int PlayerPosition) : Widget;

public interface ITimedEventLeaderboardPositionItemState : IViewState
{
    /// <summary>The place before the first of the row.</summary>
    BigDouble From { get; }

    BigDouble To { get; }

    BigDouble PlayerPosition { get; }

    BigDouble PlayerRating { get; }

    bool IsPlayerPosition { get; }

    bool IsLastPosition { get; }

    WidgetState RewardState { get; }

    string RatingCurrency { get; }

    string EventKey { get; }

    /// <summary>So much is missing to the row above.</summary>
    BigDouble RatingDelta { get; }

    /// <summary>The last place of the row above.</summary>
    BigDouble NextTop { get; }

    bool IsSinglePosition { get; }

    /// <summary>Who is to be passed next: on the player's row the one before him, else the last of the row.</summary>
    string Rival { get; }

    string RivalFace { get; }

    BigDouble RivalRating { get; }

    BigDouble RivalDelta { get; }

    /// <summary>What its prize is for. A tap shows and hides it.</summary>
    string About { get; }

    bool IsTold { get; }

    void Tell();
}

/// <summary>Creatures like the player's, each with a name and something to wear.</summary>
static class Rivals
{
    /// <summary>
    /// The order counts, since the rival's number picks the entry. Moving or inserting one gives
    /// the rivals other faces.
    /// </summary>
    static readonly string[] faces = ["Skin_Strawberry", "Skin_Sailor", "Skin_Polar", "Skin_Water_lily", "Skin_Nightlight", "Skin_Lantern_fish", "Skin_Stargazer"];

    /// <summary>
    /// Names don't wrap round as faces do: each rival number needs a localized text of its own.
    /// </summary>
    public static string NameOf(int rival) => LocalizationService.Localize($"EVENT_RIVAL_{rival}");

    /// <summary>
    /// Faces repeat after the seventh: rival 9 gets entry 2, the same as rival 2. The number must
    /// not be negative, as the remainder would be negative too and lie outside the array.
    /// </summary>
    public static string FaceOf(int rival) => faces[rival % faces.Length];
}

public sealed class TimedEventLeaderboardPositionState : ViewState<TimedEventLeaderboardPositionItemWidget>, ITimedEventLeaderboardPositionItemState
{
    readonly TimedEventLeaderboardsModel leaderboards;
    readonly LookupCollection<LeaderboardPositionDef> positions;
    readonly ChildHolder reward;
    /// <summary>
    /// Lives with the state of this row, so opening one row's text leaves the others as they are.
    /// </summary>
    readonly Atom<bool> isTold = new(false);

    public TimedEventLeaderboardPositionState(TimedEventLeaderboardsModel leaderboards, LookupCollection<LeaderboardPositionDef> positions)
    {
        (this.leaderboards, this.positions) = (leaderboards, positions);
        reward = Child(BuildReward);
    }

    public override string View => IsPlayerPosition
        ? LeaderboardModel.CustomPositionPlayerItemUi ?? UiConstants.Views.TimedEvents.LeaderboardItemPlayer
        : LeaderboardModel.CustomPositionItemUi ?? UiConstants.Views.TimedEvents.LeaderboardItem;

    public TimedEventLeaderboardModel LeaderboardModel => leaderboards.Get(Widget.LeaderboardKey);

    public LeaderboardPositionDef PositionDef => positions.Get(Widget.PositionKey);

    public LeaderboardPositionDef NextPositionDef => positions.Get(Widget.NextPositionKey);

    public BigDouble From => PositionDef.from;

    public BigDouble To => PositionDef.to;

    public BigDouble PlayerPosition => Widget.PlayerPosition;

    /// <summary>
    /// From is outside the range and To inside, so that neighbouring rows never both claim a place:
    /// with one row ending at 3 and the next going from 3 to 10, place 3 belongs to the upper one.
    /// </summary>
    public bool IsPlayerPosition => PlayerPosition > From && PlayerPosition <= To;

    public BigDouble PlayerRating => LeaderboardModel.PlayerRating;

    /// <summary>
    /// Measured against the last place of the row above, the easiest one to take there. If that
    /// place has 500 and the player 420, 80 are missing. The first row names itself as its
    /// neighbour, so there it is the row's own last place.
    /// </summary>
    public BigDouble RatingDelta => LeaderboardModel.GetPositionRating(NextPositionDef.to.RoundToIntUnsafe()) - PlayerRating;

    public BigDouble NextTop => NextPositionDef.to;

    public bool IsLastPosition => PositionDef.isLast;

    /// <summary>
    /// From 0 to 1 holds place 1 alone, from 3 to 10 holds seven places.
    /// </summary>
    public bool IsSinglePosition => To - From <= 1;

    /// <summary>
    /// RivalPlace counts without the player. On his own row at place 8 it is 7, and at place 1 it
    /// stays 1. On another row ending at 10 it is 9, because the player at 8 takes up one of the
    /// places before it; on a row ending at 5 it is 5. Name, face and rating must all use this
    /// number, or they would belong to different rivals.
    /// </summary>
    public string Rival => Rivals.NameOf(LeaderboardModel.GetRival(RivalPlace));

    public string RivalFace => Rivals.FaceOf(LeaderboardModel.GetRival(RivalPlace));

    public BigDouble RivalRating => LeaderboardModel.GetPositionRating(RivalPlace);

    /// <summary>
    /// Distance to that one rival, where RatingDelta goes to the row above. It is below zero for a
    /// rival with less than the player has.
    /// </summary>
    public BigDouble RivalDelta => RivalRating - PlayerRating;

    /// <summary>Among the rivals alone: whoever the player has passed stands one place lower.</summary>
    int RivalPlace => IsPlayerPosition ? Math.Max(Widget.PlayerPosition - 1, 1) : To.RoundToIntUnsafe() is var last && last > Widget.PlayerPosition ? last - 1 : last;

    public string RatingCurrency => LeaderboardModel.RatingCurrency;

    public string EventKey => Widget.EventKey;

    public WidgetState RewardState => reward.State;

    public string About => PrizeAbout.Say(PositionDef.rewardDrops);

    public bool IsTold => isTold.Value;

    public void Tell() => isTold.Value = !isTold.Value;

    /// <summary>
    /// Puts just the currency drops into the row. About is given the whole list of drops, so its
    /// text can mention more than is drawn here.
    /// </summary>
    RowWidget BuildReward() => new()
    {
        Children = [.. PositionDef.rewardDrops.OfType<CurrencyDropDef>().Select(BuildCurrencyDrop)],
        MainAlignment = Alignment.End,
        MainSize = AxisSize.Greatest,
    };

    /// <summary>
    /// A drop without a fixed amount takes an empty widget, as there is no number to show.
    /// </summary>
    static Widget BuildCurrencyDrop(CurrencyDropDef drop) =>
        drop.amount is { } amount ? new CurrencyCompactWidget(drop.currency, amount, null) { ViewReference = UiConstants.Views.Currencies.CurrencyNamedView } : new EmptyWidget();
}

public sealed class TimedEventLeaderboardPositionItemView : AutoView<ITimedEventLeaderboardPositionItemState>
{
    public ViewPanel rewardPanel = new();

    /// <summary>
    /// The first value is capped at 2, so the view tells three cases apart: rows that begin after
    /// 0, after 1, and after 2 or more. From 10 gives 2 as well.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("from_key", () => BigDouble.Min(State.From, 2).ToString()),
        this.Variable("is_last", () => State.IsLastPosition),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("tell", () => State.Tell())];
}
