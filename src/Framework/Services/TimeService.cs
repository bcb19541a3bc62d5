namespace Grellix.Framework;

/// <summary>What time the game thinks it is. Whoever computes with it is asked again each frame, as long as somebody reads the result.</summary>
public interface ITimeService
{
    GameTime Now { get; }

    /// <summary>The next midnight. Days change at midnight of universal time.</summary>
    GameTime Tomorrow { get; }

    /// <summary>The last moment of the day before.</summary>
    GameTime Yesterday { get; }

    /// <summary>How far the developers have moved the clock.</summary>
    TimeSpan CheatOffset { get; }

    bool InPast(GameTime time);

    bool InFuture(GameTime time);

    /// <summary>Numbers the days: two moments with the same number lie on the same day.</summary>
    int TotalDays(GameTime time);
}

public sealed class TimeService : ITimeService
{
    readonly GamePropertiesModel properties;
    readonly Computed<TimeSpan> cheatOffset;

    public TimeService(Lifetime lifetime, GamePropertiesModel properties)
    {
        this.properties = properties;
        cheatOffset = new Computed<TimeSpan>(lifetime, GetOffset, name: "Time offset");
    }

    public GameTime Now => Shift(UtcNow);

    public GameTime Tomorrow => Shift(UtcNow.Date.AddDays(1));

    public GameTime Yesterday => Shift(UtcNow.Date.AddTicks(-1));

    public TimeSpan CheatOffset => cheatOffset.Value;

    /// <summary>The first day there is.</summary>
    public GameTime Min => CheatOffset > TimeSpan.Zero ? Shift(DateTime.MinValue) : new GameTime(DateTime.MinValue);

    static DateTime UtcNow
    {
        get
        {
            Ticker.TickEveryFrame();
            return Clock.UtcNow;
        }
    }

    public bool InPast(GameTime time) => time < Now;

    public bool InFuture(GameTime time) => time > Now;

    public int TotalDays(GameTime time) => (time - Min).Days;

    GameTime Shift(DateTime time) => new(DateTime.SpecifyKind(time + CheatOffset, DateTimeKind.Utc));

    TimeSpan GetOffset() =>
        Span(TimeGameProperties.SecondsOffset, 1000) + Span(TimeGameProperties.MinutesOffset, 60_000)
        + Span(TimeGameProperties.HoursOffset, 3_600_000) + Span(TimeGameProperties.DaysOffset, 86_400_000);

    TimeSpan Span(FloatGamePropertyName property, double milliseconds) =>
        TimeSpan.FromMilliseconds(Math.Round(properties.Get(property) * milliseconds, MidpointRounding.AwayFromZero));
}

public static class TimeGameProperties
{
    public static readonly FloatGamePropertyName SecondsOffset = "time_seconds_offset";
    public static readonly FloatGamePropertyName MinutesOffset = "time_minutes_offset";
    public static readonly FloatGamePropertyName HoursOffset = "time_hours_offset";
    public static readonly FloatGamePropertyName DaysOffset = "time_days_offset";
}

/// <summary>Changes once per frame. All that depends on the time reads it.</summary>
public static class Ticker
{
    [ThreadStatic] static Atom<int>? frameTicker;

    /// <summary>Whatever is being computed now is out of date in the next frame.</summary>
    public static void TickEveryFrame() => _ = (frameTicker ??= Create()).Value;

    static Atom<int> Create()
    {
        var ticker = new Atom<int>(0);
        Frame.On(FrameStep.Clock, Lifetime.Eternal, ticker.Invalidate);
        return ticker;
    }
}

public sealed class TimeModule : IScriptableModule
{
    const int MOST_DAYS = 100_000;

    public string Name => "Time";

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<ITimeService>();

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var variables = (await resolver.Get<ICheatGamePropertiesRegistry>()).In(ConsoleGroups.Clock);
        await resolver.Register<ITimeService>().ToAsync<TimeService>();
        variables.Register(TimeGameProperties.DaysOffset, static value => RefuseFar(value));
        variables.Register(TimeGameProperties.HoursOffset, static value => RefuseFar(value / 24));
        variables.Register(TimeGameProperties.MinutesOffset, static value => RefuseFar(value / 24 / 60));
        variables.Register(TimeGameProperties.SecondsOffset, static value => RefuseFar(value / 24 / 60 / 60));
    }

    /// <summary>All four together stay within the calendar, with room for what is planned from then on.</summary>
    static string? RefuseFar(float days) => Math.Abs(days) > MOST_DAYS ? $"the clock goes no farther than {MOST_DAYS} days" : null;
}
