using System.Globalization;
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Short messages over the place, one at a time. They wait while a page covers it.</summary>
public sealed record UINotificationMessageWidget : Widget;

public interface IUINotificationsMessageState : IViewState
{
    string CurrentMessage { get; }

    string CurrentMessageKey { get; }

    /// <summary>Shows the next message. The view sets it.</summary>
    Action? MessageChanged { get; set; }

    void NotifyGetNext();

    /// <summary>He hunts or fights a giant, or has the card of a building there: then words stand at the top, clear of the prey and of the thumb that steers.</summary>
    bool IsAtTop { get; }

    /// <summary>What he loses if he faints now. Empty: hardly anything.</summary>
    string AtStake { get; }

    /// <summary>It says what he may lose: whoever runs reads it late.</summary>
    bool IsOfLoss { get; }

    /// <summary>Whoever is about to faint sees at a glance that it is urgent.</summary>
    float Urgency { get; }

    bool IsOnPlanet { get; }

    /// <summary>A building's card lies where words usually stand.</summary>
    bool IsBesideCard { get; }

    /// <summary>The place below the line is taken.</summary>
    bool IsBesideGate { get; }

    /// <summary>He has had time to read it.</summary>
    bool IsRead { get; }

    /// <summary>Where the words else stand, names of its buttons are read.</summary>
    bool IsMenuOpen { get; }
}

public sealed class UINotificationsMessageState : ViewState<UINotificationMessageWidget>, IUINotificationsMessageState
{
    /// <summary>Older news is worth nothing any more.</summary>
    const double SecondsOfNews = 5;

    /// <summary>So long one still knows whom he has caught.</summary>
    const double SecondsToRecall = 15;

    /// <summary>So long a message stands if another one waits. A long one is never cut.</summary>
    const double SecondsToRead = 2.5;

    /// <summary>So long a giant waits for who reads of him.</summary>
    const double SecondsOfGiant = 3;

    /// <summary>Whoever opens a page later has seen what it says.</summary>
    const double SecondsToSee = 1;

    /// <summary>So long a page that closes is still seen.</summary>
    const double SecondsToClose = 0.4;

    /// <summary>After that, and once he is so far from where he heard of it, he has left it behind.</summary>
    const double SecondsToLeave = 10;
    const float LeftBehind = 60;

    const int LongText = 60, DaysOfWeek = 7;

    /// <summary>Whoever has read advice so often in a week knows it.</summary>
    const int MostTimes = 2;

    /// <summary>So long nobody hears the same words again, unless they answer a tap, which may be so long ago.</summary>
    const double SecondsToRemember = 180, SecondsToAnswer = 1;

    /// <summary>Whoever has followed advice needs no more of it that day.</summary>
    const double SecondsOfDay = 86_400;

    /// <summary>Nobody minds losing less of what he can carry.</summary>
    const double LittleLoad = 0.1;

    const float LargeNews = 1.3f;

    static readonly string[] adviceOnGiants = [UiConstants.Messages.GIANT_STRIKES, UiConstants.Messages.GIANT_QUAKE, UiConstants.Messages.GIANT_WAITS, UiConstants.Messages.GIANT_FAR];

    readonly World world;
    readonly List<(UINotificationMessageEventData Message, double Time)> waiting = [];
    readonly Atom<UINotificationMessageEventData?> currentShowingMessage;
    readonly GamePropertiesModel properties;
    readonly FreezeStatesModel cold;
    readonly GuidanceModel guidance;
    readonly Dictionary<string, double> silentUntil = [];

    /// <summary>Where he was, and when, as he got what a message is about.</summary>
    readonly Dictionary<string, (Vector3 Place, double Time)> heardAt = [];
    double shownAt, tappedAt = double.NegativeInfinity, coveredAt = double.NegativeInfinity;
    bool isSafe, isNearFighters, isSignOpen, isBusy, isBesideCard;

    /// <summary>What has happened while he hunted, and warns of nothing. He reads only the last of it, once he has stopped, if that is soon.</summary>
    (UINotificationMessageEventData Message, double Time)? later;

    [Inject] readonly MinigamesModel minigames = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    /// <summary>What sets a message apart. Other news are said in their turn, and forgotten if that comes too late.</summary>
    [Flags]
    enum Traits
    {
        None = 0,

        /// <summary>What helps is said once a week, as far as nothing else has just been said.</summary>
        Hint = 1,

        /// <summary>It answers what he does in vain, and waits for no long pause.</summary>
        Answer = 2,

        /// <summary>It fits only the moment. Soon after something else it is left out.</summary>
        Passing = 4,

        /// <summary>He has asked for it, or might never notice it. So it waits for its time, and comes again if a page has covered it.</summary>
        Kept = 8,

        /// <summary>What hurts the creature can't wait, nor why its arms do nothing, nor how it holds the first one that tires, nor what a tapped clock counts.</summary>
        Urgent = 16,

        /// <summary>Nothing urgent cuts it short: one has to read who hurts the creature.</summary>
        Uncut = 32,

        /// <summary>Each time anew he may faint, and has earned a reward.</summary>
        Repeated = 64,

        /// <summary>What a new button is for is said only once.</summary>
        Introduction = 128,

        /// <summary>What a currency is, when a feast begins, what the load has room for, or what the crab at it does, for whoever taps it.</summary>
        Asked = 256,
    }

    public UINotificationsMessageState(World world, GamePropertiesModel properties, FreezeStatesModel cold, GuidanceModel guidance)
    {
        (this.world, this.properties, this.cold, this.guidance) = (world, properties, cold, guidance);
        currentShowingMessage = new Atom<UINotificationMessageEventData?>(Lifetime, null);
        world.Events<HeroCargoSoldEventData>().Subscribe(Lifetime, sales =>
        {
            foreach (var sale in sales)
                if (sale.isPlayer) TakeBack(UiConstants.Messages.CARGO_FULL, UiConstants.Messages.HEALTH_LOW, UiConstants.Messages.LOAD_WORTH, UiConstants.Messages.GIANT_STAKE);
        });
        world.Events<UnitCatchEvent>().Subscribe(Lifetime, catches =>
        {
            foreach (var caught in catches)
            {
                if (!caught.entityId.IsAlive || !caught.entityId.Has<GiantMarker>()) continue;
                TakeBack(adviceOnGiants);
                foreach (var advice in adviceOnGiants) silentUntil[LocalizationService.Localize(advice)] = Clock.Time + SecondsOfDay;
            }
        });
    }

    /// <summary>After a sale nobody is full any more, nor has a load to lose, beside a fire nobody freezes, from a won planet nobody tears away, and a caught giant needs no advice.</summary>
    void TakeBack(params string[] keys)
    {
        waiting.RemoveAll(one => keys.Contains(one.Message.messageKey));
        if (keys.Contains(CurrentMessageKey)) NotifyGetNext();
    }

    public override string View => UiConstants.Views.UINotificationMessageView;

    /// <summary>What he would lose grows while he reads it.</summary>
    public string CurrentMessage => currentShowingMessage.Value is not { } message ? ""
        : message.messageKey == UiConstants.Messages.LOAD_WORTH && heroes.LocationPlayerOrNone is { } hero && SayLoad(hero, currencies) is { Length: > 0 } load ? TextOf(new(message.messageKey, load)) : TextOf(message);

    public string CurrentMessageKey => currentShowingMessage.Value?.messageKey ?? "";

    public Action? MessageChanged { get; set; }

    public bool IsAtTop => CurrentMessageKey == UiConstants.Messages.GIANT_RULE || adviceOnGiants.Contains(CurrentMessageKey)
        || !IsOnPlanet && (IsBesideCard || !IsBesideGate && IsHunting && !Is(CurrentMessageKey, Traits.Asked)); // that is long, and would have to make way for a sign

    public bool IsOfLoss => CurrentMessageKey is UiConstants.Messages.LOAD_AT_STAKE or UiConstants.Messages.LOAD_WORTH or UiConstants.Messages.GIANT_STAKE;

    public string AtStake
    {
        get
        {
            if (CurrentMessageKey != UiConstants.Messages.HEALTH_LOW || heroes.LocationPlayerOrNone is not { } hero || hero.CurrentCargo < hero.CargoSize * LittleLoad) return "";
            return SayLoad(hero, currencies) is { Length: > 0 } all ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("HEALTH_LOW_STAKE"), all) : "";
        }
    }

    /// <summary>What a knock-out takes.</summary>
    public static string SayLoad(HeroModel hero, CurrenciesModel currencies) => string.Join(' ', hero.CurrentCurrencies.Where(carried => carried.Value >= 1 && currencies.Get(carried.Key).LoseOnDeath)
        .Select(static carried => $"<sprite name={carried.Key}>{BigString.ToString(Amounts.RoundDown(carried.Value))}"));

    public float Urgency => CurrentMessageKey == UiConstants.Messages.HEALTH_LOW && heroes.LocationPlayerOrNone is { } hero && hero.CurrentHealth < hero.Health * (HeroModel.UrgentShare / 2) ? LargeNews : 1;

    public bool IsMenuOpen => Context.Find<IMainMenuContainerState>() is { IsMenuOpen: true };

    bool IsHunting => world.System<ConstructionUiDynamicDataSystem>() is { IsHunting: true };

    public bool IsOnPlanet => gameData.IsPlayingGalaxySkirmora;

    public bool IsBesideCard => isBesideCard;

    public bool IsBesideGate => !isBesideCard && Context.IsBesideSignOrGate();

    public bool IsRead => Clock.Time > shownAt + SecondsToRead && CurrentMessage.Length <= LongText;

    /// <summary>A film has words of its own.</summary>
    bool IsInSight => !Showing.IsViewElsewhere && !Context.IsCovered() && Clock.UnscaledTime > coveredAt + SecondsToClose;

    /// <summary>It would say what some money is for, and he has paid with it meanwhile.</summary>
    bool IsLearnt(string key) => key.StartsWith(CurrencyState.About, StringComparison.Ordinal) && currencies.TryGet(key[CurrencyState.About.Length..], out var money) && money.IsMoney && money.TotalCollected > money.Amount;

    /// <summary>It is about something where he was then.</summary>
    static bool IsOfPlace(string key) => IsOfNewcomer(key) || key.StartsWith(CurrencyState.About, StringComparison.Ordinal);

    bool IsLeftBehind(string key) => heardAt.TryGetValue(key, out var heard) && Clock.Time > heard.Time + SecondsToLeave
        && heroes.LocationPlayerOrNone is { } hero && Vector3.Distance(hero.Position, heard.Place) > LeftBehind;

    /// <summary>The page that he has just closed has said it.</summary>
    bool IsSaidByPage(string key) => key == UiConstants.Messages.TICKET && Clock.UnscaledTime < coveredAt + SecondsToLeave;

    static int Today => DateOnly.FromDateTime(Clock.UtcNow).DayNumber;

    public void NotifyGetNext()
    {
        if (waiting.Count > 0) waiting.RemoveAll(one => one.Message.isOver?.Invoke() == true || IsLeftBehind(one.Message.messageKey) || Clock.Time > one.Time + (CanWait(one.Message.messageKey) || IsBeforeGiant(one.Message.messageKey) || one.Message.messageKey.StartsWith("ZONE_OPENED_", StringComparison.Ordinal) ? SecondsToRecall : SecondsOfNews) && (!Is(one.Message.messageKey, Traits.Kept) || IsLearnt(one.Message.messageKey)));
        var next = FindNext();
        if (next < 0 || !IsInSight)
        {
            currentShowingMessage.Value = null;
            return;
        }

        (currentShowingMessage.Value, shownAt) = (waiting[next].Message, Clock.Time);
        waiting.RemoveAt(next);
        if (IsOfFight(CurrentMessageKey) || CurrentMessageKey is UiConstants.Messages.TOO_STRONG or UiConstants.Messages.LOAD_AT_STAKE or UiConstants.Messages.LOAD_WORTH)
        {
            waiting.RemoveAll(static one => IsOfFight(one.Message.messageKey));
            world.System<RightMomentSystem>().Advised();
        }

        silentUntil[CurrentMessage] = Math.Max(silentUntil.GetValueOrDefault(CurrentMessage), Clock.Time + SecondsToRemember);
        if (CurrentMessageKey == UiConstants.Messages.REWARD) world.System<RightMomentSystem>().SpokeOfReward();
        else if (CurrentMessageKey != UiConstants.Messages.CARGO_FULL) world.System<RightMomentSystem>().Spoke(); // who hunts hears that all the time
        if (Is(CurrentMessageKey, Traits.Introduction)) HudNews.Repeat();
        if (IsAdvice(CurrentMessageKey)) world.Execute(new SetIntGamePropertyCommand(TimesOf(CurrentMessageKey), IsOfThisWeek(CurrentMessageKey) ? properties.Get(TimesOf(CurrentMessageKey)) + 1 : 1));
        if (IsAdvice(CurrentMessageKey) || Is(CurrentMessageKey, Traits.Hint)) world.Execute(new SetIntGamePropertyCommand(DayOf(CurrentMessageKey), Today));
        MessageChanged?.Invoke();
    }

    static Traits TraitsOf(string key) => key switch
    {
        UiConstants.Messages.UNITS_RUN_AWAY or UiConstants.Messages.OUTRUN or UiConstants.Messages.TOO_WEAK
            or UiConstants.Messages.COLD_ARMS or UiConstants.Messages.RUN_ALONG or UiConstants.Messages.RUN_IN => Traits.Hint | Traits.Answer,
        UiConstants.Messages.UPGRADES_WAIT or UiConstants.Messages.WARDROBE_SELLS or UiConstants.Messages.CARGO_SWAPPED => Traits.Hint,
        UiConstants.Messages.NO_SWIMMING or UiConstants.Messages.ONLY_BOAT or UiConstants.Messages.UNITS_KEEP_AWAY => Traits.Answer | Traits.Passing,
        UiConstants.Messages.CAME_HOME or UiConstants.Messages.HELPER_BRINGS or UiConstants.Messages.RESEARCHED => Traits.Passing,
        UiConstants.Messages.PLANETS_AT_HOME or UiConstants.Messages.PART_FOUND or UiConstants.Messages.PART_FLIES or UiConstants.Messages.GATE_EARNED or UiConstants.Messages.FAR_GATE_OPENED => Traits.Kept,
        UiConstants.Messages.FOG_HURTS or UiConstants.Messages.UNITS_TOO_LARGE or UiConstants.Messages.UNITS_ARMORED or UiConstants.Messages.TIRES or UiConstants.Messages.LURE_ONE or UiConstants.Messages.BOOSTER_LEFT or UiConstants.Messages.GIANT_LEAVES or UiConstants.Messages.RARE_HELD => Traits.Urgent,
        UiConstants.Messages.TOO_STRONG or UiConstants.Messages.UNITS_ATTACK or UiConstants.Messages.UNITS_HIT_HARDER or UiConstants.Messages.LOAD_AT_STAKE or UiConstants.Messages.LOAD_WORTH or UiConstants.Messages.GIANT_STAKE => Traits.Urgent | Traits.Uncut,
        UiConstants.Messages.HEALTH_LOW => Traits.Urgent | Traits.Uncut | Traits.Repeated,
        UiConstants.Messages.GIANT_QUAKE => Traits.Urgent | Traits.Repeated,
        UiConstants.Messages.REWARD => Traits.Repeated,
        UiConstants.Messages.EVENT_BEGINS => Traits.Kept | Traits.Asked,
        _ when key.StartsWith("NEW_BUTTON_", StringComparison.Ordinal) => Traits.Kept | Traits.Introduction,
        _ when key.StartsWith("BOOSTER_ABOUT_", StringComparison.Ordinal) || IsOfNewcomer(key) => Traits.Kept, // or what a film would have shown
        UiConstants.Messages.CARRIER_ABOUT => Traits.Kept | Traits.Asked,
        UiConstants.Messages.CARGO_ABOUT or UiConstants.Messages.CARGO_ROOM or UiConstants.Messages.CARGO_SELL or UiConstants.Messages.COLD_ABOUT => Traits.Urgent | Traits.Asked | Traits.Repeated,
        _ when key.StartsWith(CurrencyState.About, StringComparison.Ordinal) => Traits.Kept | Traits.Asked,
        _ => Traits.None,
    };

    /// <param name="key">Of the message.</param>
    /// <param name="traits">One of them is enough.</param>
    static bool Is(string key, Traits traits) => (TraitsOf(key) & traits) != 0;

    /// <summary>The saved property that says when a hint was last given.</summary>
    static IntGamePropertyName DayOf(string hint) => $"Day_Of_{hint}";

    static IntGamePropertyName TimesOf(string advice) => $"Times_Of_{advice}";

    bool IsOfThisWeek(string advice) => properties.Get(DayOf(advice)) > Today - DaysOfWeek;

    /// <summary>How to fight, and what that means for his crab: one of them is enough for a while, also after a warning of the same animals.</summary>
    static bool IsOfFight(string key) => SaysToCircle(key) || key is UiConstants.Messages.LURE_ONE or UiConstants.Messages.RUN_IN or UiConstants.Messages.CARRIER_WAITS;

    /// <summary>It is of use only before the first blow.</summary>
    static bool IsBeforeGiant(string key) => key is UiConstants.Messages.GIANT_RULE or UiConstants.Messages.GIANT_STAKE;

    static bool SaysToCircle(string key) => key is UiConstants.Messages.UNITS_ATTACK or UiConstants.Messages.UNITS_HIT_HARDER or UiConstants.Messages.WET_ARMS;

    /// <summary>What he can do better, or had better not do. Hints have a rule of their own.</summary>
    static bool IsAdvice(string key) => !Is(key, Traits.Hint) && (IsOfFight(key) || adviceOnGiants.Contains(key) && key != UiConstants.Messages.GIANT_QUAKE || key is UiConstants.Messages.LOAD_AT_STAKE or UiConstants.Messages.GIANT_RULE
        or UiConstants.Messages.NO_SWIMMING or UiConstants.Messages.ONLY_BOAT or UiConstants.Messages.UNITS_KEEP_AWAY or UiConstants.Messages.SURROUNDED);

    /// <summary>He has read it often enough, or does so already.</summary>
    bool IsFollowed(string key) => (IsAdvice(key) && IsOfThisWeek(key) && properties.Get(TimesOf(key)) >= MostTimes) || (SaysToCircle(key) && world.System<LoiteringSystem>() is { IsCircling: true });

    /// <summary>It speaks neither of the hunt nor of a fight, and waits until they pause.</summary>
    static bool CanWait(string key) => Is(key, Traits.Kept)
        || key is UiConstants.Messages.READY or UiConstants.Messages.PASSED or UiConstants.Messages.MISSIONS_OVER or UiConstants.Messages.RESEARCH_HELD or UiConstants.Messages.RESEARCH_HELD_FOR_LABORATORY;

    /// <summary>Somebody or something has just come, most often from where he stands.</summary>
    static bool IsOfNewcomer(string key) => key.StartsWith("FOCUS_", StringComparison.Ordinal);

    /// <summary>Over the opened menu only what he has tapped for is read.</summary>
    bool IsBehindMenu(string key) => IsMenuOpen && !Is(key, Traits.Asked);

    /// <summary>Beside a building only its card speaks, and what can't wait. Whoever has tapped for it reads it at once.</summary>
    bool IsHeldBack((UINotificationMessageEventData Message, double Time) one) => IsBehindMenu(one.Message.messageKey) || (isBusy ? CanWait(one.Message.messageKey) : isBesideCard && Is(one.Message.messageKey, Traits.Kept) && !Is(one.Message.messageKey, Traits.Introduction) && !IsOfNewcomer(one.Message.messageKey)) && !(one.Time >= tappedAt && one.Time <= tappedAt + SecondsToAnswer);

    /// <summary>Less than 0: nothing is to be said now.</summary>
    int FindNext()
    {
        for (var i = 0; i < waiting.Count; i++)
            if (!IsHeldBack(waiting[i])) return i;
        return -1;
    }

    /// <summary>The line at the top already leads home with the load.</summary>
    bool IsSaidAbove(string key) => key == UiConstants.Messages.CARGO_FULL && guidance.IsSendingHome;

    bool HasHeard(UINotificationMessageEventData message) => !Is(message.messageKey, Traits.Repeated)
        && Clock.Time > tappedAt + SecondsToAnswer && Clock.Time < silentUntil.GetValueOrDefault(TextOf(message));

    bool MaySay(string key) => Is(key, Traits.Answer) ? world.System<RightMomentSystem>().MayAnswer : world.System<RightMomentSystem>().MaySpeak;

    bool IsLeftOut(string key) => IsSaidAbove(key) || Is(key, Traits.Hint | Traits.Passing)
        && (FindNext() >= 0 || CurrentMessageKey.Length > 0 || !world.System<HeroRestSystem>().IsSafe || !MaySay(key) || Is(key, Traits.Hint) && IsOfThisWeek(key));

    protected override void InitState()
    {
        world.Events<UINotificationMessageEventData>().Subscribe(Lifetime, AddNotification);
        Frame.On(FrameStep.Interface, Lifetime, ShowWaiting);
        Reaction.On(Lifetime, () => minigames.CurrentModel is { IsFinished: false }, hasGiant =>
        {
            if (!hasGiant) TakeBack(UiConstants.Messages.TORN_AWAY);
        });
        Reaction.On(Lifetime, () => heroes.LocationPlayerOrNone?.IsInPeril == true, isInPeril =>
        {
            if (isInPeril) TakeBack(UiConstants.Messages.GIANT_WAITS, UiConstants.Messages.GIANT_FAR); // the line at the top sends him away from the giant
        });
        Reaction.On(Lifetime, () => cold.TryGet(FreezeStateKeys.Grellix, out var state) && state.ColdDps > BigDouble.Zero, isFreezing =>
        {
            if (!isFreezing) TakeBack(UiConstants.Messages.COLD_BEGINS, UiConstants.Messages.COLD_BITES);
        });
    }

    /// <summary>What waits already isn't said twice, but with its newest numbers.</summary>
    void AddNotification(ReadOnlySpan<UINotificationMessageEventData> batch)
    {
        foreach (var message in batch)
        {
            var key = message.messageKey;
            if (IsOfPlace(key) && heroes.LocationPlayerOrNone is { } hero) heardAt[key] = (hero.Position, Clock.Time);
            if (IsSaidByPage(key) || HasHeard(message) || IsFollowed(key) || IsOfFight(key) && !world.System<RightMomentSystem>().MayAdvise) continue;
            if (Is(key, Traits.Asked) && key == CurrentMessageKey) continue; // who taps twice reads it once
            if (Is(key, Traits.Urgent))
            {
                waiting.RemoveAll(other => other.Message.messageKey == key);
                waiting.Insert(0, (message, Clock.Time));
                if (CurrentMessageKey.Length > 0 && !Is(CurrentMessageKey, Traits.Uncut) && CurrentMessageKey != key) NotifyGetNext();
            }
            else if (IsHunting && Is(key, Traits.Passing) && !Is(key, Traits.Answer)) later = (message, Clock.Time);
            else if (IsLeftOut(key)) continue;
            else if (waiting.FindIndex(other => other.Message.messageKey == key) is >= 0 and var at) waiting[at] = (message, Clock.Time);
            else waiting.Add((message, Clock.Time));
        }
    }

    void ShowWaiting()
    {
        if (Steering.IsTapped) tappedAt = Clock.Time;
        isBusy = IsOnPlanet || world.System<RightMomentSystem>().IsBusy; // what can wait is read at home
        isBesideCard = Context.IsBesideSign();
        if (Context.IsCovered()) coveredAt = Clock.UnscaledTime;
        if (later is { } old && Clock.Time > old.Time + SecondsToRecall) later = null;
        if (later is { } last && !IsHunting && world.System<RightMomentSystem>().MaySpeak)
        {
            later = null;
            AddNotification([last.Message]);
        }

        var wasSafe = isSafe;
        isSafe = world.System<HeroRestSystem>().IsSafe;
        if (isSafe && !wasSafe) TakeBack(UiConstants.Messages.HEALTH_LOW); // he has got away
        if (CurrentMessageKey == UiConstants.Messages.HEALTH_LOW && world.System<PlayerHealthUiDynamicDataSystem>() is { HasWon: true }) TakeBack(UiConstants.Messages.HEALTH_LOW);
        var wasNearFighters = isNearFighters;
        isNearFighters = world.System<PlayerHealthUiDynamicDataSystem>() is { IsNearFighters: true };
        if (wasNearFighters && !isNearFighters) TakeBack(UiConstants.Messages.UNITS_ATTACK, UiConstants.Messages.UNITS_HIT_HARDER, UiConstants.Messages.LOAD_AT_STAKE, UiConstants.Messages.LOAD_WORTH);
        var wasSignOpen = isSignOpen;
        isSignOpen = world.System<WorldViewUpdateSystem>() is { IsSignOpen: true };
        if (isSignOpen && !wasSignOpen) TakeBack(UiConstants.Messages.UNITS_ARMORED, UiConstants.Messages.UNITS_TOO_LARGE); // it says what to do, and stays
        if (CurrentMessageKey == UiConstants.Messages.GIANT_RULE && world.System<GiantAdviceSystem>() is { IsGiantInSight: false }) TakeBack(UiConstants.Messages.GIANT_RULE);
        if (CurrentMessageKey == UiConstants.Messages.GIANT_FAR && world.System<GiantAdviceSystem>() is { IsTooFar: false }) TakeBack(UiConstants.Messages.GIANT_FAR); // the giant has come to him
        if (adviceOnGiants.Contains(CurrentMessageKey) && world.System<GiantAdviceSystem>() is { } fight && fight.IsQuakeComing != (CurrentMessageKey == UiConstants.Messages.GIANT_QUAKE)) TakeBack(CurrentMessageKey); // another blow, other words
        if (CurrentMessageKey is UiConstants.Messages.UNITS_RUN_AWAY or UiConstants.Messages.RUN_ALONG or UiConstants.Messages.RUN_IN && guidance.IsSendingHome) NotifyGetNext(); // he has caught enough
        if (currentShowingMessage.Value is { } covered && (!IsInSight || IsBehindMenu(CurrentMessageKey)))
        {
            if (Is(CurrentMessageKey, Traits.Kept) && Clock.Time < shownAt + SecondsToSee && tappedAt < shownAt) waiting.Insert(0, (covered, Clock.Time));
            if (Is(CurrentMessageKey, Traits.Kept) || Context.IsCovered() || IsMenuOpen) currentShowingMessage.Value = null; // pages of a run are read over the place, so no words may stand behind them
        }

        if (CurrentMessageKey == UiConstants.Messages.GIANT_LEAVES && world.System<GiantAdviceSystem>() is { IsFighting: true }) TakeBack(UiConstants.Messages.GIANT_LEAVES); // he has gone back
        if (waiting.Count > 0 && (currentShowingMessage.Value is null || IsRead) && FindNext() >= 0) NotifyGetNext();
        if (world.System<GiantAdviceSystem>() is { } giants) giants.IsBeingRead = IsBeforeGiant(CurrentMessageKey) && Clock.Time < shownAt + SecondsOfGiant || waiting.Exists(static one => IsBeforeGiant(one.Message.messageKey));
    }

    /// <summary>A text whose places don't fit its values is shown without them.</summary>
    static string TextOf(UINotificationMessageEventData message)
    {
        var text = message.isBrief ? RewardUses.FirstSentence(message.messageKey) : LocalizationService.Localize(message.messageKey);
        try
        {
            return string.Format(CultureInfo.InvariantCulture, text, message.messageArgs ?? []);
        }
        catch (FormatException)
        {
            Log.Error($"The values don't fit the text '{message.messageKey}'");
            return text;
        }
    }
}

public sealed class UINotificationMessageView : AutoView<IUINotificationsMessageState>
{
    const float Beat = 0.5f, LargestBeat = 1.1f, FadeIn = 0.4f, FadeOut = 0.6f;

    /// <summary>These are read at a glance, and those in three seconds. Whatever is longer takes one more.</summary>
    const int ShortText = 16, UsualText = 48;

    /// <summary>Below the line at the top, between the quests and the counters.</summary>
    static readonly (Anchor Anchor, Vector2 At, float Width) above = (Anchor.Top, new Vector2(105, 230), 540);

    /// <summary>Left of the names of the buttons that lie behind "More", and above those at the left edge.</summary>
    static readonly (Anchor Anchor, Vector2 At, float Width) besideMenu = (Anchor.BottomLeft, new Vector2(24, -440), 590);

    /// <summary>There a giant may be all around, but the lower edge is free.</summary>
    static readonly (Anchor Anchor, Vector2 At, float Width) onPlanet = (Anchor.Bottom, new Vector2(0, -60), 620);

    /// <summary>Large words leave the line at the top free.</summary>
    const float RoomToGrow = 30;

    public Element message = null!, place = null!;

    (Anchor? Anchor, Vector2 At, Extent? Width) usual;

    /// <summary>Words stand below the line at the top. What else comes there makes room for them.</summary>
    [field: ThreadStatic] public static bool IsAtTop { get; private set; }

    /// <summary>Where words are read, from the middle of the screen. What can stand elsewhere makes way.</summary>
    [field: ThreadStatic] public static (Vector2 At, Vector2 Half)? Read { get; private set; }

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("message", () => State.CurrentMessage),
        this.Variable("message_key", () => State.CurrentMessageKey),
        this.Variable("at_stake", () => State.AtStake),
    ];

    protected override void Activate()
    {
        base.Activate();
        usual = (place.anchor, place.at, place.width);
        message.Opacity = 0;
        State.MessageChanged = Show;
        if (State.CurrentMessageKey.Length > 0) Show();
    }

    protected override void Render()
    {
        base.Render();
        if (State.CurrentMessageKey.Length > 0) return;
        Tween.StopAll(message);
        message.Opacity = 0;
        IsAtTop = false;
    }

    protected override void Deactivate()
    {
        Tween.StopAll(message);
        Put(isAbove: false);
        Read = null;
        if (HasState) State.MessageChanged = null;
        base.Deactivate();
    }

    protected override void Update()
    {
        if (!HasState) return;
        Read = message.Opacity > 0 ? PlaceOf(message) : null;
        if (State.IsMenuOpen != (place.anchor == besideMenu.Anchor)) Put(isAbove: false, State.IsMenuOpen);
        else if (Read is null || State.IsMenuOpen || (IsAtTop ? !State.IsBesideGate : !State.IsBesideCard)) StepBesideStick();
        else if (State.IsRead) State.NotifyGetNext(); // once more at another place it would look like news
        else Put(isAbove: State.IsBesideCard);
    }

    void Put(bool isAbove, bool isBesideMenu = false)
    {
        (place.anchor, place.at, place.width) = isBesideMenu ? besideMenu : !isAbove ? usual : State.IsOnPlanet ? onPlanet : above;
        IsAtTop = place.anchor == above.Anchor;
        if (IsAtTop && State.Urgency > 1) place.at.Y += RoomToGrow;
        if (place.width is { Units: var width }) place.width = width / State.Urgency; // large words don't reach the buttons at both sides, either
        place.ChangeLayout();
    }

    /// <summary>Nothing covers the stick while it is pressed: words stand above it, or at their usual place if that is below.</summary>
    void StepBesideStick()
    {
        if (IsAtTop || Read is not { } words || MainMenuJoystickView.Pressed is not { } stick) return;
        var (way, room) = (words.At.Y - stick.At.Y, words.Half.Y * LargestBeat + stick.Half.Y);
        if (MathF.Abs(way) >= room || MathF.Abs(words.At.X - stick.At.X) >= words.Half.X + stick.Half.X) return;
        place.at.Y += place.at.Y + room - way <= usual.At.Y ? room - way : -room - way;
        place.ChangeLayout();
    }

    static (Vector2 At, Vector2 Half) PlaceOf(Element words) => (words.ToCanvas(words.Size / 2) - ScreenLayers.Size / 2, words.Size / 2);

    void Show()
    {
        Put(State.IsAtTop && !State.IsMenuOpen, State.IsMenuOpen);
        Tween.StopAll(message);
        message.Scale = new Vector2(State.Urgency);
        Tween.Sequence()
            .Append(message.ScaleTo(new Vector2(LargestBeat * State.Urgency), Beat).Loop((State.CurrentMessage.Length + State.AtStake.Length) switch { _ when State.IsOfLoss => 12, <= ShortText => 4, <= UsualText => 6, _ => 8 }, LoopKind.Yoyo))
            .Join(message.FadeTo(1, FadeIn))
            .Append(message.FadeTo(0, FadeOut))
            .OnCompleted(State.NotifyGetNext);
    }
}
