using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>One event: when its run begins and ends, whether it may begin now, and what belongs to it.</summary>
public sealed partial class TimedEventModel : Model<TimedEventDef, TimedEventData>
{
    /// <summary>A contextual event tells formulas which day it is, so far.</summary>
    const int CountedDays = 4;

    readonly AppSharedFormulaContext formulas;
    readonly ITimeService time;
    readonly LocationsModel locations;
    readonly List<MultiprogressEventSegmentDef> segments;
    readonly Computed<bool> isEnabled, finishedCurrentEvent, startsInFuture, canBeAnnounced;
    readonly Computed<int> secondsBeforeStart, secondsBeforeEnd;

    public TimedEventModel(
        Lifetime lifetime, TimedEventDef def, TimedEventData data, AppSharedFormulaContext formulas, ITimeService time, LocationsModel locations,
        LookupCollection<MultiprogressEventSegmentDef> segments) : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.time = time;
        this.locations = locations;
        this.segments = segments.Items.FindAll(segment => segment.timedEvent == Key);
        GenericActiveProperty = GetGenericActiveProperty(Def.activeProperty);
        isEnabled = new Computed<bool>(lifetime, () => Holds(Def.enabledExpression) && Holds(Def.sequentialEventCondition));
        finishedCurrentEvent = new Computed<bool>(lifetime, () => Data.FinishedDates.ContainsKey(StartDate.ToString()) || HasFixedDate && Data.WasFinishedOnce.Value);

        // Each frame, as long as somebody looks. Only when one of them changes something is drawn anew.
        startsInFuture = new Computed<bool>(lifetime, () => time.InFuture(StartDate));
        secondsBeforeStart = new Computed<int>(lifetime, () => ToSeconds(TimeBeforeStart));
        secondsBeforeEnd = new Computed<int>(lifetime, () => ToSeconds(FinishDate - time.Now));
        canBeAnnounced = new Computed<bool>(lifetime, () =>
            !IsActive && Def.announceHours != 0 && !IsFinished && TimeBeforeStart.TotalHours < Def.announceHours && !FinishedCurrentEvent
            && locations.Main.Level >= MinLevel && IsEnabled);

        static int ToSeconds(TimeSpan span) => (int)Math.Clamp(span.TotalSeconds, int.MinValue, int.MaxValue);
    }

    /// <summary>The collection that the event belongs to.</summary>
    internal TimedEventsModel? Events { get; set; }

    public string Key => Def.key;
    public string? OldPassedKey => Def.oldPassedKey;
    public string MessageKey => Def.messageKey ?? Key;
    public int MinLevel => Def.minPlayerLevel.Calc(formulas).RoundToIntUnsafe();
    public int MinXp => Def.minPlayerXp;
    public string? Leaderboard => Def.leaderboard;
    public string? Progression => Def.progression;
    public string? Construction => Def.construction;
    public string? MultiprogressSpawn => Def.multiprogressSpawn;
    public bool HasLeaderboard => Leaderboard is not null;
    public bool HasProgression => Progression is not null;
    public bool HasConstruction => Construction is not null;
    public TimedEventType Type => Def.type;
    public bool IsContextualEvent => Def.isContextualEvent;
    public string? InfoPopupTemplate => Def.infoPopupTemplate;
    public float InfoPopupShowDelay => Def.infoPopupShowDelay;
    public string? CustomButtonUi => Def.customButtonUi;
    public string? CustomMenuUi => Def.customMenuUi;
    public string? CustomMenuHeaderTabUi => Def.customMenuHeaderTabUi;
    public string? CustomLeaderboardTabUi => Def.leaderboardTabUi;
    public string? EffectWhenEatUnit => Def.effectWhenEatUnit;

    /// <summary>Which players' stages this run has.</summary>
    public string? MultiprogressSegment => Data.MultiprogressSegment.Value;

    public bool IsActive => Data.IsActive.Value;

    /// <summary>Saved, so it is set in a command.</summary>
    public bool DidShowIntroductoryScreen { get => Data.DidShowIntroductoryScreen.Value; set => Data.DidShowIntroductoryScreen.Value = value; }

    /// <summary>The player knows what it is.</summary>
    public bool IsIntroduced => InfoPopupTemplate is null || DidShowIntroductoryScreen;

    /// <summary>Its page is due: the stages are complete, the time is up. Never saved, as the two below.</summary>
    public bool ShouldPopUp { get; set; }

    /// <summary>That page was asked for in this run.</summary>
    public bool PopupTriggeredOnce { get; set; }

    /// <summary>And again when the time was up, if that was for the last stage.</summary>
    public bool PopupTriggeredAtEnd { get; set; }

    /// <summary>The table says when it begins. Such an event never returns once somebody took part.</summary>
    public bool HasFixedDate => Def.startDate is not null;

    /// <summary>The first run waits for the player only, each later one for a date.</summary>
    public bool HasRun => Data.LastStartedDate.Value != default;

    public TimeSpan Length => TimeSpan.FromHours(Def.hours);

    public GameTime StartDate => Def.startDate ?? Data.StartDate.Value;

    public GameTime FinishDate => StartDate.Add(Length);

    /// <summary>How long the run lasts already. It stands still at the end.</summary>
    public TimeSpan TimeFromStart => IsFinished ? Length : time.Now - StartDate;

    public int CurrentDay => TimeFromStart.Days;

    /// <summary>Less than a second is left.</summary>
    public bool IsFinished => SecondsBeforeEnd <= 0;

    /// <summary>Negative after the end.</summary>
    public int SecondsBeforeEnd => secondsBeforeEnd.Value;

    public bool StartsInFuture => startsInFuture.Value;

    public TimeSpan TimeBeforeStart => StartDate - time.Now;

    /// <summary>The same for a countdown. Negative after the begin.</summary>
    public int SecondsBeforeStart => secondsBeforeStart.Value;

    public bool Expired => StartsInFuture || time.InPast(FinishDate);

    /// <summary>The run of this date has been.</summary>
    public bool FinishedCurrentEvent => finishedCurrentEvent.Value;

    public bool IsEnabled => isEnabled.Value;

    public bool CanBeStarted => !FinishedCurrentEvent && (!HasFixedDate && !HasRun || !Expired && StartDate != time.Now) && HasEnoughLevelAndXp() && IsEnabled;

    public bool CanBeAnnounced => canBeAnnounced.Value;

    /// <summary>The variable that all events of its family share.</summary>
    public string GenericActiveProperty { get; }

    /// <summary>One of its family runs.</summary>
    public bool IsAnyActive
    {
        get
        {
            foreach (var other in Events!.Values)
                if (other.IsActive && other.GenericActiveProperty == GenericActiveProperty)
                    return true;
            return false;
        }
    }

    /// <summary>The first segment that the player belongs to now. An event with stages doesn't begin without one.</summary>
    public string? OpenSegment
    {
        get
        {
            foreach (var segment in segments)
                if (Holds(segment.condition))
                    return segment.key;
            return null;
        }
    }

    public override void Initialize()
    {
        base.Initialize();
        if (!formulas.HasVariable(Def.activeProperty))
        {
            formulas.RegisterVariable(Def.activeProperty, () => IsActive ? 1 : 0);
            if (IsContextualEvent)
                for (var day = 0; day < CountedDays; day++)
                    RegisterDay(day);
        }

        if (!formulas.HasVariable(GenericActiveProperty)) formulas.RegisterVariable(GenericActiveProperty, () => IsAnyActive ? 1 : 0);

        void RegisterDay(int day) => formulas.RegisterVariable(DayVariable(Key, day), () => CurrentDay == day ? 1 : 0);
    }

    public bool HasEnoughLevelAndXp() => locations.Main.Level > MinLevel || locations.Main.Level == MinLevel && locations.Main.Exp >= MinXp;

    /// <summary>All that formulas can read of it.</summary>
    internal static IEnumerable<string> VariablesOf(TimedEventDef def) =>
        [def.activeProperty, GetGenericActiveProperty(def.activeProperty), .. def.isContextualEvent ? Enumerable.Range(0, CountedDays).Select(day => DayVariable(def.key, day)) : []];

    bool Holds(FormulaPredicate? condition) => condition?.Calc(formulas) ?? true;

    static string DayVariable(string key, int day) => $"{key}_day{day + 1}";

    /// <summary>"Winter2_Contextual_active" and "Winter3_active" both give "any_Winter_active".</summary>
    static string GetGenericActiveProperty(string activeProperty) =>
        "any_" + Underscores().Replace(Digits().Replace(activeProperty, "").Replace("Contextual", "", StringComparison.Ordinal), "_").Trim('_');

    [GeneratedRegex("[0-9]")]
    private static partial Regex Digits();

    [GeneratedRegex("__+")]
    private static partial Regex Underscores();
}

/// <summary>All events.</summary>
public sealed class TimedEventsModel : KeyedSingleInstanceModel<TimedEventDef, TimedEventData, TimedEventModel>
{
    readonly GameData gameData;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<List<TimedEventModel>> byRank;
    readonly Computed<TimedEventModel?> activeMultiprogress;

    public TimedEventsModel(
        Lifetime lifetime, Func<TimedEventDef, TimedEventData, TimedEventModel> factory, LookupCollection<TimedEventDef> defs, GameData gameData, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.TimedEvents.Lookup)
    {
        (this.gameData, this.formulas) = (gameData, formulas);
        byRank = new Computed<List<TimedEventModel>>(lifetime, () => [.. Values.OrderBy(one => defs.Items.IndexOf(one.Def))]);
        activeMultiprogress = new Computed<TimedEventModel?>(lifetime, () => Values.Find(static one => one is { Type: TimedEventType.Multiprogress, IsActive: true }));
    }

    public new List<TimedEventModel> Values => base.Values;

    /// <summary>Whose date comes first. Nobody waits for a sky: there is always one.</summary>
    public TimedEventModel? NextFeast => Values.Where(static one => one is { HasRun: true, IsActive: false, IsContextualEvent: false, StartsInFuture: true } && one.Type != TimedEventType.GalaxySkirmora).MinBy(static one => one.StartDate);

    /// <summary>In the order of the table: if only one may begin, it is the first.</summary>
    public List<TimedEventModel> ByRank => byRank.Value;

    /// <summary>Of those that may begin, the one that was open longest ago: none comes again before the others.</summary>
    public TimedEventModel? NextSky => ByRank.Where(static one => one is { Type: TimedEventType.GalaxySkirmora, CanBeStarted: true }).MinBy(static one => one.Data.LastStartedDate.Value);

    /// <summary>The event with stages that runs. There is never more than one.</summary>
    public TimedEventModel? ActiveMultiprogress => activeMultiprogress.Value;

    public bool TryGetOrLog(string key, [NotNullWhen(true)] out TimedEventModel? timedEvent)
    {
        if (TryGet(key, out timedEvent)) return true;
        Log.Error($"Event {key} can't be found");
        return false;
    }

    public override void Initialize()
    {
        ProcessEach(Lifetime, timedEvent => timedEvent.Events = this);
        base.Initialize();
        formulas.RegisterVariable("ContextualEventsCompletedCount", () => gameData.ContextualEventsCompletedCount.Value);
        formulas.RegisterVariable(static name =>
            name.StartsWith("any_", StringComparison.Ordinal) && name.EndsWith("_active", StringComparison.Ordinal) ? static () => BigDouble.Zero : null);
    }
}

public sealed class TimedEventsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.ProvidesKeyedModel<TimedEventDef, TimedEventData, TimedEventModel, TimedEventsModel>();
        module.ProvidesKeyedModel<TimedEventProgressionDef, TimedEventProgressionData, TimedEventProgressionModel, TimedEventProgressionsModel>();
        module.ProvidesKeyedModel<TimedEventLeaderboardDef, TimedEventLeaderboardData, TimedEventLeaderboardModel, TimedEventLeaderboardsModel>();
        module.ProvidesKeyedModel<MultiprogressEventSegmentDef, MultiprogressEventSegmentData, MultiprogressEventSegmentModel, MultiprogressEventSegmentsModel>();
        module.ProvidesKeyedModel<MultiprogressEventProgressDef, MultiprogressEventProgressData, MultiprogressEventProgressModel, MultiprogressEventProgressesModel>();
        module.ProvidesKeyedModel<MultiprogressEventSpawnDef, MultiprogressEventSpawnData, MultiprogressEventSpawnModel, MultiprogressEventSpawnsModel>();
        module.Provides<EventsCalendar>();
        module.Provides<LiveOpsAnalytics>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.RegisterKeyedModel<TimedEventDef, TimedEventData, TimedEventModel, TimedEventsModel>();
        await resolver.RegisterKeyedModel<TimedEventProgressionDef, TimedEventProgressionData, TimedEventProgressionModel, TimedEventProgressionsModel>();
        await resolver.RegisterKeyedModel<TimedEventLeaderboardDef, TimedEventLeaderboardData, TimedEventLeaderboardModel, TimedEventLeaderboardsModel>();
        await resolver.RegisterKeyedModel<MultiprogressEventSegmentDef, MultiprogressEventSegmentData, MultiprogressEventSegmentModel, MultiprogressEventSegmentsModel>();
        await resolver.RegisterKeyedModel<MultiprogressEventProgressDef, MultiprogressEventProgressData, MultiprogressEventProgressModel, MultiprogressEventProgressesModel>();
        await resolver.RegisterKeyedModel<MultiprogressEventSpawnDef, MultiprogressEventSpawnData, MultiprogressEventSpawnModel, MultiprogressEventSpawnsModel>();
        await resolver.Register<EventsCalendar>().ToAsync<EventsCalendar>();
        await resolver.Register<LiveOpsAnalytics>().ToAsync<LiveOpsAnalytics>();
    }
}
