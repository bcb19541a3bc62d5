/*
 * Turns what happens in screens, boosters, offers, mail, timed events and the player's profile
 * into analytics reports. A record takes its values in the constructor; Name says which event it
 * is, and Args builds a new collection on every read, so adding to one that was returned leaves
 * the record as it was. Add hands back a collection, which lets the calls be chained, and AddIf
 * ties an argument to a condition. The texts given as names and keys are what the receiving side
 * sees, so changing one changes the reported data even when the C# member keeps its name.
 */
namespace Grellix.Domain;

/// <param name="Type">The kind of element: "popUp", "button", "menu" …</param>
/// <param name="UIName">The screen or element.</param>
/// <param name="Source">What led to it: "automatic", "close_button", "world_button" …</param>
/// <param name="Action">"opened", "closed" …</param>
/// <param name="AdAvailable">Whether a rewarded ad was ready.</param>
/// <param name="RewardTier">From 1.</param>
public record UIInteractionAnalyticsEvent(string? Type, string? UIName, string? Source, string? Action, bool AdAvailable, int RewardTier = 1) : IAnalyticsEvent
{
    /// <summary>
    /// The two records derived from this one inherit the name, and the Galaxy Skirmora and piggy
    /// bank events use it too. The receiver therefore gets differing sets of arguments under a
    /// single event name and has to tell them apart by their keys and values.
    /// </summary>
    public string Name => "ui_interaction";
    /// <summary>
    /// Virtual, so that a derived record can append its own arguments to these. The flag goes out
    /// as the number 1 or 0, not as true or false.
    /// </summary>
    public virtual AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("type", Type).Add("ui_name", UIName).Add("action", Action).Add("source", Source).Add("rv_available", AdAvailable ? 1 : 0).Add("reward_tier", RewardTier);
}

/// <summary>
/// Passes no reward tier to the base, so the default of 1 applies and "reward_tier" is still among
/// the arguments.
/// </summary>
public sealed record DailyMissionsUiInteractionAnalyticsEvent(string? Type, string? UIName, string? Source, string? Action, bool AdAvailable, int MenuDay, int DaysAvailable)
    : UIInteractionAnalyticsEvent(Type, UIName, Source, Action, AdAvailable)
{
    /// <summary>
    /// base.Args is a fresh collection on each read, so the two additions don't pile up when Args
    /// is read more than once.
    /// </summary>
    public override AnalyticsArgCollection Args => base.Args.Add("menu_day", MenuDay).Add("days_available", DaysAvailable);
}

/// <summary>
/// Unlike the daily missions event it hands the reward tier on to the base, and the caller has to
/// state it because there is no default here.
/// </summary>
public sealed record UiInteractionWithTokensAnalyticsEvent(string? Type, string? UIName, string? Source, string? Action, bool AdAvailable, int RewardTier, int ReviveTokens)
    : UIInteractionAnalyticsEvent(Type, UIName, Source, Action, AdAvailable, RewardTier)
{
    public override AnalyticsArgCollection Args => base.Args.Add("revive_tokens", ReviveTokens);
}

public sealed record GalaxySkirmoraUIAnalyticsEvent(string? Type, string? UIName, int TicketsNeeded, string? CurrentPlanet, bool AdAvailable) : IAnalyticsEvent
{
    public string Name => "ui_interaction";
    /// <summary>
    /// Two keys differ from the parameters they report: TicketsNeeded goes out as
    /// "planet_amount_needed" and CurrentPlanet as "available_world". Source and action aren't part
    /// of this variant.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("type", Type)
        .Add("ui_name", UIName)
        .Add("planet_amount_needed", TicketsNeeded)
        .Add("available_world", CurrentPlanet)
        .Add("rv_available", AdAvailable ? 1 : 0);
}

public sealed record PiggyBankAnalyticsEvent(
    string? PiggyBankKey, string? Source, BigDouble PiggyCurrentCapacity, BigDouble PiggyFullCapacity) : IAnalyticsEvent
{
    public string Name => "ui_interaction";
    /// <summary>
    /// The capacities are BigDouble values and are sent as text. The bank's key takes the place of
    /// the screen's name, and there is no "type" or "action" as in the general event.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("ui_name", PiggyBankKey).Add("source", Source).Add("current_capacity", PiggyCurrentCapacity.ToString()).Add("full_capacity", PiggyFullCapacity.ToString());
}

public sealed record UIDazuvudOruzerInteractionAnalyticsEvent(
    string? Type, string? UIName, string? Source, string? Action, int PartnerMilestone) : IAnalyticsEvent
{
    /// <summary>
    /// A name of its own keeps these apart from the "ui_interaction" events, although four of the
    /// five keys are the same.
    /// </summary>
    public string Name => "partner_ui_interaction";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("type", Type).Add("ui_name", UIName).Add("action", Action).Add("source", Source).Add("partner_milestone", PartnerMilestone);
}

/// <param name="Name">"booster_popup" or "booster_activated".</param>
/// <param name="Room">-1 outside of rooms.</param>
/// <param name="IsRVAvailable">Whether a rewarded ad was ready.</param>
/// <param name="BoosterName">The booster that was activated.</param>
/// <param name="ActivationType">What it was paid with.</param>
public sealed record BoosterAnalyticsEvent(
    string Name,
    int Room,
    bool IsRVAvailable,
    string? BoosterName = null,
    BoosterAnalyticsEvent.BoosterAnalyticsActivationType ActivationType = BoosterAnalyticsEvent.BoosterAnalyticsActivationType.None) : IAnalyticsEvent
{
    /// <summary>
    /// A popup without a booster and without a payment sends just "room" and "rv_available". Once
    /// BoosterName is filled and ActivationType isn't None, "booster_name" and "activation_type"
    /// join them. The two conditions are independent, so one can appear without the other. The room
    /// is sent as text, the ad flag as 1 or 0.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .AddIf(!string.IsNullOrEmpty(BoosterName), "booster_name", BoosterName)
        .Add("room", AnalyticsNumbers.Text(Room))
        .Add("rv_available", IsRVAvailable ? 1 : 0)
        .AddIf(ActivationType != BoosterAnalyticsActivationType.None, "activation_type", ActivationType.ToString());

    /// <summary>Reported by these names.</summary>
    public enum BoosterAnalyticsActivationType
    {
        /// <summary>
        /// The default, and the mark for "nothing was paid": it keeps "activation_type" out of the
        /// arguments, so this name isn't reported.
        /// </summary>
        None,
        RV,
        /// <summary>
        /// ToString sends the member's name letter by letter, so the lower case here is part of the
        /// reported value.
        /// </summary>
        crystal,
    }
}

public sealed record OfferRewardEvent(string? OfferName, int Number, string? Payment) : IAnalyticsEvent
{
    public string Name => "offer_reward";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("offer_name", OfferName).Add("number", Number).Add("payment", Payment);
}

public sealed record CouponAnalyticsEvent(
    string? CouponCode, string? Action, int RewardCount, string? RewardTypes, string? ExpiresAt, string? ClaimedAt) : IAnalyticsEvent
{
    public string Name => "coupon";
    /// <summary>
    /// Reward types and both times arrive as finished text and are passed on unchanged; whoever
    /// creates the event decides their format.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("coupon_code", CouponCode)
        .Add("action", Action)
        .Add("reward_count", RewardCount)
        .Add("reward_types", RewardTypes)
        .Add("expires_at", ExpiresAt)
        .Add("claimed_at", ClaimedAt);
}

public sealed record MailBoxAnalyticsEvent(string? MailKey, string? MailGuid, string? State) : IAnalyticsEvent
{
    public string Name => "MailBox";
    /// <summary>
    /// The arguments are nested, not listed side by side: the guid lies under the mail's key, and
    /// the state under the guid. Flattening them would change the path by which a state is found.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(new("key", MailKey) { new AnalyticsArg("guid", MailGuid) { new("state", State) } });
}

/// <param name="MailName">The kind of mail.</param>
/// <param name="MailGuid">This mail.</param>
/// <param name="LeaderboardPosition">From 1. 0 for mails that tell none.</param>
public sealed record MailOpenedAnalyticsEvent(string? MailName, string? MailGuid, int LeaderboardPosition = 0) : IAnalyticsEvent
{
    public string Name => "mail_opened";
    /// <summary>
    /// A position below 1 is left out, so the default of 0 sends no "leaderboard_position", while
    /// first place sends 1.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("mail_name", MailName).Add("MailGuid", MailGuid).AddIf(LeaderboardPosition >= 1, "leaderboard_position", LeaderboardPosition);
}

/// <summary>What the player thinks of the game. Those who give five stars aren't asked for a message.</summary>
public sealed record RateMessageEvent(int Mark, int PlayTimeMinutes, string? Message) : IAnalyticsEvent
{
    public string Name => "UserReviews";
    /// <summary>
    /// The mark is part of the argument's name, and the value depends on it. Mark 5 after 90
    /// minutes gives "5 stars" with the play time as text; mark 3 with the message "too slow" gives
    /// "3 stars" with "too slow". A message that comes with five stars isn't sent.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add($"{AnalyticsNumbers.Text(Mark)} stars", Mark == 5 ? AnalyticsNumbers.Text(PlayTimeMinutes) : Message);
}

public sealed record PushOpenedAnalyticsEvent(string? PushName, long TimeSincePush) : IAnalyticsEvent
{
    public string Name => "push_opened";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("push_name", PushName).Add("time_since_push", TimeSincePush);
}

public sealed record TimedEventStarted(string? EventName, string? UserSegment = null) : IAnalyticsEvent
{
    public string Name => "event_started";
    /// <summary>
    /// Null and empty segments are treated alike: the argument is missing instead of blank.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("event_name", EventName).AddIf(!string.IsNullOrEmpty(UserSegment), "user_segment", UserSegment);
}

/// <param name="EventName">The event's key.</param>
/// <param name="RewardKey">The reward's key.</param>
/// <param name="RewardLevel">From 0. Reported from 1.</param>
/// <param name="Lane">"Regular" or "Premium", if the event has lanes.</param>
public sealed record TimedEventReward(string? EventName, string? RewardKey, long RewardLevel, string? Lane = null) : IAnalyticsEvent
{
    public string Name => "event_reward";
    /// <summary>
    /// Adding one turns the index into a count, so the first reward, level 0, is reported as 1.
    /// Only a null lane is left out; an empty text would be sent.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("event_name", EventName).Add("event_reward_key", RewardKey).Add("event_reward_level", RewardLevel + 1).AddIf(Lane is not null, "lane", Lane);
}

/// <param name="EventName">The event's key.</param>
/// <param name="RewardLevel">How many stages were reached when its pass was bought.</param>
public sealed record EventPremiumStarted(string? EventName, int RewardLevel) : IAnalyticsEvent
{
    public string Name => "event_premium_started";
    /// <summary>
    /// Uses the same key as the reward event but adds nothing, because this value is already a
    /// count: three stages reached are sent as 3, and none as 0.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("event_name", EventName).Add("event_reward_level", RewardLevel);
}

public sealed record MiniGameAnalyticsEvent(
    string? EventName, int Run, string? Planet, int Wave, string? Action, int MiniGameLevel, int RvAvailable, int ReviveTokens) : IAnalyticsEvent
{
    public string Name => "mini_game";
    /// <summary>
    /// RvAvailable is a number already and goes out as given, so the caller has to supply it in the
    /// form the reports expect.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("event_name", EventName)
        .Add("run", Run)
        .Add("planet", Planet)
        .Add("wave", Wave)
        .Add("action", Action)
        .Add("mini_game_level", MiniGameLevel)
        .Add("rv_available", RvAvailable)
        .Add("revive_tokens", ReviveTokens);
}

public sealed record UserLiveOpsAnalyticsEvent(
    bool Payer, string? Experience, string? CurrentEvent, string? CurrentSale, string? CurrentOffers, string? CurrentRVBinge) : IAnalyticsEvent
{
    public string Name => "userLiveOps";
    /// <summary>
    /// Payer is sent as a bool, unlike the ad flags above, which become 1 or 0. CurrentSale is
    /// reported as "sale_name" and CurrentOffers as "special".
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("payer", Payer)
        .Add("experience", Experience)
        .Add("current_event", CurrentEvent)
        .Add("sale_name", CurrentSale)
        .Add("special", CurrentOffers)
        .Add("rv_binge", CurrentRVBinge);
}

/// <param name="CatchingSpeed">Of the creature, as the next two.</param>
/// <param name="CargoCapacity">How much it carries.</param>
/// <param name="MaxHealth">When it is well.</param>
/// <param name="Level">Of the main location, as the experience.</param>
/// <param name="Experience">Since the last level.</param>
/// <param name="Currencies">What the player owns, by key.</param>
/// <param name="TotalCurrencies">What he has ever collected, by key.</param>
public sealed record UserProfileSnapshotAnalyticsEvent(
    long CatchingSpeed, long CargoCapacity, long MaxHealth, int Level, long Experience, IReadOnlyDictionary<string, long> Currencies, IReadOnlyDictionary<string, long> TotalCurrencies)
    : IAnalyticsEvent
{
    public string Name => "user_profile";
    public AnalyticsArgCollection Args
    {
        get
        {
            // The fixed values come first, then the currencies join the same collection. Add
            // changes the collection itself, which is why the loops below can ignore what it
            // returns.
            var args = new AnalyticsArgCollection()
                .Add("CatchingSpeed", CatchingSpeed).Add("CargoCapacity", CargoCapacity).Add("MaxHealth", MaxHealth).Add("Level", Level).Add("Experience", Experience);
            // A currency's key becomes the argument's name as it stands, so the set of arguments
            // grows with the dictionary. An empty dictionary adds nothing; a null one would throw
            // here.
            foreach (var (currency, amount) in Currencies) args.Add(currency, amount);
            // The prefix keeps the total apart from the amount owned: with 5 of "gold" left out of
            // 20 ever collected, "gold" is 5 and "Total_gold" is 20.
            foreach (var (currency, amount) in TotalCurrencies) args.Add($"Total_{currency}", amount);
            return args;
        }
    }
}

public sealed record PlaytimeAfkAnalyticsEvent(int AfkMinutes, string? NearestSpawner) : IAnalyticsEvent
{
    public string Name => "PlaytimeAFK";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("afk_minutes", AfkMinutes).Add("nearest_spawner", NearestSpawner);
}
