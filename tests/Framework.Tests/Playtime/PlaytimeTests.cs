namespace Grellix.Framework.Tests;

public sealed class PlaytimeTests : IDisposable, IAnalytics, ITimeService
{
    readonly TestApp<PlayerRecords> app = new(static args => new PlayerRecords(args));
    readonly List<string> events = [];
    GameTime now = new(new DateTime(2024, 2, 28, 23, 0, 0, DateTimeKind.Utc));

    public PlaytimeTests()
    {
        app.Provide(World.Default);
        app.Provide<IAnalytics>(this);
        app.Provide<ITimeService>(this);
    }

    GameTime ITimeService.Now => now;

    GameTime ITimeService.Tomorrow => throw new NotSupportedException();

    GameTime ITimeService.Yesterday => throw new NotSupportedException();

    TimeSpan ITimeService.CheatOffset => default;

    public void Dispose() => app.Dispose();

    [Fact]
    public void Each_frame_counts_at_most_a_second_and_each_minute_is_reported()
    {
        var system = app.Get<PlayTimeSystem>();
        var playtime = app.Data.Playtime;
        for (var i = 0; i < 3; i++) system.Update(0.4f);
        Assert.Equal((1, 0.2f), (playtime.Seconds.Value, MathF.Round(playtime.Elapsed.Value, 3)));
        system.Update(2.5f);
        Assert.Equal(2, playtime.Seconds.Value);
        system.Update(0);
        Assert.Equal(3, playtime.Seconds.Value);

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 56; i++) system.Update(1);
        Assert.Equal((0, 0, 59), (GC.GetAllocatedBytesForCurrentThread() - before, app.Saved.TransactionVersion, playtime.Seconds.Value));

        system.Update(1);
        Assert.Equal((1, 1), (playtime.Minutes.Value, app.Saved.TransactionVersion));
        Assert.Equal(["playTime 1"], events);
    }

    [Fact]
    public void Starts_are_counted_and_each_day_once()
    {
        var stats = app.Data.Stats;
        app.Execute(new UpdateUserStatsCommand(12));
        Assert.True(stats.IsFirstSession());
        now = now.AddSeconds(60);
        app.Execute(new UpdateUserStatsCommand(13));
        Assert.Equal("2 1 13", $"{stats.SessionsCount} {stats.DaysCount} {stats.GameVersion}");
        now = now.AddSeconds(3600);
        app.Execute(new UpdateUserStatsCommand(13));
        Assert.Equal("3 2", $"{stats.SessionsCount} {stats.DaysCount}");
    }

    void IAnalytics.Send(IAnalyticsEvent evt) => events.Add($"{evt.Name} {evt.Args.First().Value}");

    void IAnalytics.Send(string name, params AnalyticsArg[] args) => throw new NotSupportedException();

    void IAnalytics.Flush()
    {
    }

    bool ITimeService.InPast(GameTime time) => time < now;

    bool ITimeService.InFuture(GameTime time) => time > now;

    int ITimeService.TotalDays(GameTime time) => throw new NotSupportedException();

    public sealed class PlayerRecords : UdObject
    {
        public readonly UdPlaytimeRepo Playtime;
        public readonly UdUserStatsRepo Stats;

        public PlayerRecords(UdArgs args) : base(args)
        {
            Playtime = new(Child("playtime"));
            Stats = new(Child("user_stats"));
        }
    }
}
