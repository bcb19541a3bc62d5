/*
 * Builds the column of event buttons for the main menu, and each button in it.
 * MainMenuEventButtonState keeps a bit mask of the events that run or are announced, registers
 * every event with Context, and makes a TimedEventButtonWidget for those that have come.
 * TimedEventButtonState finds its event by key, chooses the extra content by type, and decides
 * what a tap does. Both judge rewards through the same static HasRewards. TimedEventProgressState
 * turns an amount of currency into the way between two stages.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>The button of an event that runs or is announced: how long, how far, and whether a reward waits.</summary>
public sealed record TimedEventButtonWidget(string EventKey) : Widget;

public interface ITimedEventButtonState : IViewState
{
    string EventKey { get; }

    int SecondsBeforeStart { get; }

    int SecondsBeforeEnd { get; }

    bool IsActive { get; }

    /// <summary>Behind "More" one reads how long it lasts. Elsewhere that would be one clock more.</summary>
    bool TellsTime { get; }

    bool HasProgressionRewards { get; }

    bool HasAnnounce { get; }

    /// <summary>One flies there.</summary>
    bool IsSky { get; }

    /// <summary>The button of the planets has one name, whichever sky is open. Of those that come later it says which one.</summary>
    string NameKey { get; }

    WidgetState ExtraState { get; }

    void Open();
}

public sealed class TimedEventButtonState : ViewState<TimedEventButtonWidget>, ITimedEventButtonState
{
    [Inject] readonly TimedEventsModel events = null!;
    [Inject] readonly TimedEventProgressionsModel tracks = null!;
    [Inject] readonly MultiprogressEventProgressesModel progresses = null!;
    [Inject] readonly MinigameEventsModel skies = null!;
    [Inject] readonly World world = null!;

    readonly ChildHolder extra;

    public TimedEventButtonState() => extra = Child(BuildContent);

    public override string View => TimedEvent.CustomButtonUi ?? UiConstants.Views.TimedEvents.Button;

    public TimedEventModel TimedEvent => events.Get(EventKey);

    public string EventKey => Widget.EventKey;

    public int SecondsBeforeStart => Math.Max(TimedEvent.SecondsBeforeStart, 0);

    public int SecondsBeforeEnd => Math.Max(TimedEvent.SecondsBeforeEnd, 0);

    public bool IsActive => TimedEvent.IsActive;

    /// <summary>
    /// The time is held back only where a container has a fold and its menu is closed. No container
    /// at all, or one without a fold, lets it show.
    /// </summary>
    public bool TellsTime => IsActive && SecondsBeforeEnd > 0 && Context.Find<IMainMenuContainerState>() is not { HasFold: true, IsMenuOpen: false };

    public bool HasAnnounce => TimedEvent.CanBeAnnounced;

    public bool IsSky => TimedEvent.Type == TimedEventType.GalaxySkirmora;

    public string NameKey => IsSky && IsActive ? "MENU_SKY" : EventKey;

    public bool HasProgressionRewards => HasRewards(TimedEvent, tracks, progresses);

    bool IsNew => StartEventFlowRunner.IsNew(TimedEvent, skies);

    public TimedEventProgressionModel? Progress => tracks.TryGet(TimedEvent.Progression, out var track) ? track : null;

    public WidgetState ExtraState => extra.State;

    /// <summary>
    /// An event that doesn't run has no rewards here, and neither has a type without a case, such
    /// as GalaxySkirmora. It is static and gets its models handed in, so that the column can ask
    /// about an event without its button.
    /// </summary>
    internal static bool HasRewards(TimedEventModel one, TimedEventProgressionsModel tracks, MultiprogressEventProgressesModel progresses) => one.IsActive && one.Type switch
    {
        TimedEventType.Normal => tracks.TryGet(one.Progression, out var track) && track.HasRewardsToCollect,
        TimedEventType.Multiprogress => progresses.HasUnclaimedRewards(one),
        _ => false,
    };

    /// <summary>
    /// The order matters. An event that doesn't run only gets a notice. A new one is introduced,
    /// unless rewards wait: then its page opens at once, and OpenEventMenuFlowRunner.Meet marks the
    /// introduction as shown.
    /// </summary>
    public void Open()
    {
        // At least one second is named, so an event that is due but not yet active doesn't claim
        // to begin in 0.
        if (!IsActive) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.EVENT_BEGINS, LocalizationService.Localize(EventKey), StepWording.TimeOf(Math.Max(SecondsBeforeStart, 1)), About));
        else if (IsNew && !HasProgressionRewards) world.InitiateFlowOfTap(new StartEventsFlow(EventKey)).Forget();
        else world.InitiateFlowOfTap(new OpenEventMenuFlow(EventKey)).Forget();
    }

    /// <summary>What one does there, and what lasts of it.</summary>
    string About => string.Join(' ', new[]
    {
        LocalizationService.Localize($"EVENT_SOURCE_{EventKey}", ""),
        LastPrize is { } prize ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("EVENT_LAST_PRIZE"), LocalizationService.Localize($"EVENT_REWARD_{prize}")) : "",
    }.Where(static text => text.Length > 0));

    /// <summary>
    /// The last upgrade in the order of the stages, or of the track's rewards for other types. Null
    /// if there is none, and then About leaves that sentence out.
    /// </summary>
    string? LastPrize => TimedEvent.Type == TimedEventType.Multiprogress
        ? progresses.GetProgressBySegment(TimedEvent.OpenSegment).SelectMany(static stage => stage.FreeDrops).OfType<UpgradeDropDef>().LastOrDefault()?.key
        : Progress?.Rewards.FindLast(static reward => !string.IsNullOrEmpty(reward.upgradeKey))?.upgradeKey;

    Widget BuildContent()
    {
        if (!IsActive) return new EmptyWidget();
        switch (TimedEvent.Type)
        {
            case TimedEventType.GalaxySkirmora:
                return new MinigameTicketCountWidget();
            case TimedEventType.Multiprogress:
                return new MultiprogressProgressWidget(TimedEvent, Progress!);
            default:
                // The leaderboard goes before the track: an event that has both shows only the
                // leaderboard. With neither, the button stays without extra content.
                if (TimedEvent.HasLeaderboard) return new TimedEventLeaderboardCompactWidget(EventKey);
                return Progress is { } track ? new TimedEventProgressWidget(TimedEvent, track) : new EmptyWidget();
        }
    }
}

public sealed class TimedEventButtonView : AutoView<ITimedEventButtonState>
{
    public ViewPanel leaderboardCompactPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    protected override void Render()
    {
        base.Render();
        // Despite its name the panel takes whatever BuildContent has chosen: tickets, progress, a
        // leaderboard or nothing.
        leaderboardCompactPanel.Render(State.ExtraState);
        Element.Find("leaderboardCompactPanel")?.IsInert = true; // a tap on it is one on the button
    }

    protected override void Update() => Element.HopIfNew(State.EventKey);
}

/// <summary>How far a track is towards its next reward, within the button.</summary>
public sealed record TimedEventProgressWidget(TimedEventModel Event, TimedEventProgressionModel Progression) : Widget;

public interface ITimedEventProgressState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    float Progress { get; }

    int StageIndex { get; }
}

public sealed class TimedEventProgressState(CurrenciesModel currencies) : ViewState<TimedEventProgressWidget>, ITimedEventProgressState
{
    public override string View => UiConstants.Views.TimedEvents.TimedEventProgressView;

    public int StageIndex => Widget.Progression.CurrentStage;

    public string CurrencyKey => Widget.Progression.TargetCurrency;

    public CurrencyModel CurrencyModel => currencies.Get(CurrencyKey);

    public BigDouble Amount => CurrencyModel.Amount;

    public float Progress
    {
        get
        {
            var rewards = Widget.Progression.Rewards;
            // Must come before the next check, which would call an empty list complete, as 0 >= 0.
            if (rewards.Count == 0) return 0;
            // Past the last stage the track is full, and there is no reward left to index.
            if (StageIndex >= rewards.Count) return 1;
            var previous = StageIndex == 0 ? 0 : rewards[StageIndex - 1].progress.ToFloatUnsafe();
            var next = rewards[StageIndex].progress.ToFloatUnsafe();
            // With rewards at 100 and 300, stage 1 and an amount of 150, this is (150 - 100) /
            // (300 - 100) = 0.25. Two stages at the same amount give 0 instead of a division by
            // zero.
            return next <= previous ? 0 : (Amount.ToFloatUnsafe() - previous) / (next - previous);
        }
    }
}

public sealed class TimedEventProgressView : AutoView<ITimedEventProgressState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("stage", () => State.StageIndex)];
}

/// <summary>One button for each event that runs or is announced.</summary>
public sealed record MainMenuEventButtonWidget : Widget;

public sealed class MainMenuEventButtonState : BuildState<MainMenuEventButtonWidget>
{
    readonly TimedEventsModel events;
    readonly LocationsModel locations;

    [Inject] readonly MinigameEventsModel skies = null!;
    [Inject] readonly TimedEventProgressionsModel tracks = null!;
    [Inject] readonly MultiprogressEventProgressesModel progresses = null!;

    /// <summary>In the snow, in Underroot or in another place, where nobody carries anything for a feast, and no Comet lands.</summary>
    readonly Computed<bool> isFar;

    /// <summary>A bit for each. They are looked through each frame, and only a change may cost something.</summary>
    readonly Computed<ulong> available;

    public MainMenuEventButtonState(TimedEventsModel events, LocationsModel locations, GameData gameData)
    {
        (this.events, this.locations) = (events, locations);
        isFar = new Computed<bool>(Lifetime, () => !locations.Current.IsMain || gameData.IsInWinter || gameData.CurrentLocationZone.Value == CoreConstants.LocationZones.WORLD_3);
        // Bit i stands for events.Values[i], so with the first and third available the mask is 101
        // in binary, or 5. Whoever reads it must use the same order of events. There is room for
        // 64: a shift by 64 would wrap round to bit 0.
        available = new Computed<ulong>(Lifetime, () =>
        {
            var (found, all) = (0UL, events.Values);
            for (var i = 0; i < all.Count; i++)
                if (all[i].IsActive || all[i].CanBeAnnounced)
                    found |= 1UL << i;
            return found;
        });
    }

    /// <summary>Whose button has come. For all others no room is kept.</summary>
    public int AvailableEvents
    {
        get
        {
            var count = 0;
            // Each round clears the lowest set bit. From 5 it looks at index 0, then 5 & 4 leaves
            // 4 for index 2, then 4 & 3 leaves 0 and ends the loop.
            for (var left = available.Value; left != 0; left &= left - 1)
                if (Context.HasCome(events.Values[BitOperations.TrailingZeroCount(left)].Key)) count++;
            return count;
        }
    }

    protected override void InitState()
    {
        Context.Register(HudCall.Feast, HasRewards);
        // The callbacks hold on to their own event and read it when asked, so later changes count.
        // A new event must also pass MayBegin. One that is only announced is never new, as IsNew
        // needs it to run, and so skips that check. A running feast is never elsewhere, however
        // far away the player is.
        foreach (var one in events.Values)
            Context.Register(one.Key, () => (one.IsActive || one.CanBeAnnounced) && (!StartEventFlowRunner.IsNew(one, skies) || MayBegin(one)), () => !StartEventFlowRunner.IsNew(one, skies), () => new(NewsOf(one), LocalizationService.Localize(one.Key)), isElsewhere: () => isFar.Value && !StartEventFlowRunner.IsFeast(one), passes: () => one.IsActive);
    }

    /// <summary>A feast that he doesn't know yet waits until he is home from the snow or Underroot, and then stays.</summary>
    bool MayBegin(TimedEventModel one) => StartEventFlowRunner.IsFeast(one) ? !isFar.Value || !locations.Current.IsMain || Context.HasCome(one.Key) : locations.Current.IsMain;

    bool HasRewards()
    {
        // A reward counts only if its button has come, so the call doesn't ask for a tap on
        // something that isn't there.
        foreach (var one in events.Values)
            if (TimedEventButtonState.HasRewards(one, tracks, progresses) && Context.HasCome(one.Key)) return true;
        return false;
    }

    /// <summary>
    /// Whether it runs is asked first, so planets that are only announced are told as coming soon
    /// and not as new.
    /// </summary>
    static string NewsOf(TimedEventModel one) => !one.IsActive ? UiConstants.Messages.EVENT_SOON : one.Type == TimedEventType.GalaxySkirmora ? UiConstants.Messages.NEW_PLANETS : UiConstants.Messages.EVENT_NOW;

    /// <summary>Each that runs has a button of its own. What is only announced leaves them the edge, and lies behind "More".</summary>
    protected override Widget Build(BuildContext context) => AvailableEvents == 0 ? new EmptyWidget() : new ColumnWidget
    {
        Children =
        [
            .. events.Values.Where((_, i) => (available.Value >> i & 1) == 1).Where(one => context.HasCome(one.Key) && (one.IsActive || context.IsUnfolded()))
                .OrderByDescending(static one => one.IsActive).ThenBy(static one => one.Type == TimedEventType.GalaxySkirmora).ThenBy(events.Values.IndexOf) // each keeps its place
                .Select(static one => new TimedEventButtonWidget(one.Key) { Key = one.Key }),
        ],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = 24,
    };
}
