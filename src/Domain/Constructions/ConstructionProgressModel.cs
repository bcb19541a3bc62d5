namespace Grellix.Domain;

/// <summary>A build that takes its time by the wall clock, or a price for each minute that is left.</summary>
public sealed class ConstructionProgressModel(
    Lifetime lifetime, ConstructionProgressDef def, ConstructionProgressData data, ITimeService time, CurrenciesModel currencies)
    : Model<ConstructionProgressDef, ConstructionProgressData>(lifetime, def, data)
{
    /// <summary>So many seconds one stands there and looks. What is built then begins by itself.</summary>
    public const int Moment = 10;

    public string Key => Def.key;

    public int ProgressSeconds => Def.progressSeconds;
    public int ProgressMinutes => Minutes(ProgressSeconds);
    public string SkipCurrency => Def.skipCurrency;
    public Dictionary<string, BigDouble> StartCost => Def.startCost;
    public GameTime FinishTime => Data.FinishTime.Value;
    public bool IsStarted => Data.IsStarted.Value;
    public bool IsFinished => Data.IsFinished.Value;

    /// <summary>The camera has shown the finished build.</summary>
    public bool IsFocused => Data.IsFocused.Value;

    public TimeSpan TimeUntilFinish => FinishTime - time.Now;
    public int SecondsUntilFinish => (int)SecondsLeft;
    public int MinutesUntilFinish => Minutes(SecondsUntilFinish);

    /// <summary>One of the skip currency for each minute that has begun.</summary>
    public int SkipAmount => MinutesUntilFinish;

    public Dictionary<string, BigDouble> SkipCost => new() { [SkipCurrency] = SkipAmount };
    public bool CanBeStarted => !IsStarted && !IsFinished && CanPayStart;
    public bool CanBeFinished => IsStarted && SecondsLeft <= 0;

    /// <summary>Its time is over, and it waits for the player.</summary>
    public bool IsReady => CanBeFinished && !IsFinished;

    /// <summary>The same, and it doesn't begin by itself, or would have done so long ago.</summary>
    public bool NeedsTap => IsReady && (ProgressSeconds > Moment || time.SecondsSince(FinishTime) > Moment);

    public bool InProgress => IsStarted && !CanBeFinished && !IsFinished;
    public bool CanBeSkipped => InProgress && currencies.TryGet(SkipCurrency, out var currency) && currency.IsEnough(SkipAmount);
    public bool CanBeRestarted => !InProgress && CanPayStart;

    bool CanPayStart => currencies.CanPay(StartCost);
    double SecondsLeft => time.SecondsUntil(FinishTime, ProgressSeconds);

    static int Minutes(int seconds) => (int)MathF.Ceiling(seconds / 60f);
}

/// <summary>All builds that take their time.</summary>
public sealed class ConstructionsProgressModel(
    Lifetime lifetime, Func<ConstructionProgressDef, ConstructionProgressData, ConstructionProgressModel> factory, LookupCollection<ConstructionProgressDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<ConstructionProgressDef, ConstructionProgressData, ConstructionProgressModel>(lifetime, factory, defs, gameData.ConstructionsProgress.Lookup)
{
    public new List<ConstructionProgressModel> Values => base.Values;
}
