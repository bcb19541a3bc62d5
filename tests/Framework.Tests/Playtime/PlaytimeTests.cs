/*
 * Drives PlayTimeSystem and UpdateUserStatsCommand against a small record tree in a test app.
 * Frame times are passed to Update by hand and the days go by through Clock.UtcNow, so no test
 * waits for real time. The results are read from the records, the transaction version and the
 * analytics events.
 */
namespace Grellix.Framework.Tests;

public sealed class PlaytimeTests : IDisposable
{
    readonly TestApp<PlayerRecords> app = new(static args => new PlayerRecords(args));
    readonly SentEvents events = new();

    public PlaytimeTests() => app.Provide<IAnalytics>(events.Analytics);

    public void Dispose() => app.Dispose();

    [Fact]
    public void Each_frame_counts_at_most_a_second_and_each_minute_is_reported()
    {
        var system = app.Get<PlayTimeSystem>();
        var playtime = app.Data.Playtime;
        // Three frames of 0.4 make 1.2 seconds: one is counted and 0.2 stays in Elapsed.
        for (var i = 0; i < 3; i++) system.Update(0.4f);
        Assert.Equal((1, 0.2f), (playtime.Seconds.Value, MathF.Round(playtime.Elapsed.Value, 3)));
        // 0.2 and 2.5 make 2.7, but one call counts one second at most. The rest waits in Elapsed,
        // so the next frame counts another second although it lasts 0.
        system.Update(2.5f);
        Assert.Equal(2, playtime.Seconds.Value);
        system.Update(0);
        Assert.Equal(3, playtime.Seconds.Value);

        // Eight frames in seven rounds add 56 seconds to the 3 before. Up to second 59 nothing may
        // be allocated or committed; the 60th makes the minute, the transaction and the event.
        var bytes = Allocated.By(() =>
        {
            for (var i = 0; i < 8; i++) system.Update(1);
        }, rounds: 7);
        Assert.Equal((0, 0, 59), (bytes, app.Saved.TransactionVersion, playtime.Seconds.Value));

        system.Update(1);
        Assert.Equal((1, 1), (playtime.Minutes.Value, app.Saved.TransactionVersion));
        Assert.Equal(["playTime playTime=1"], events.All);
    }

    [Fact]
    public void Starts_are_counted_and_each_day_once()
    {
        var stats = app.Data.Stats;
        app.Execute(new UpdateUserStatsCommand(12));
        Assert.True(stats.IsFirstSession());
        Clock.UtcNow = Clock.UtcNow.AddHours(11);
        app.Execute(new UpdateUserStatsCommand(13));
        Assert.Equal("2 1 13", $"{stats.SessionsCount} {stats.DaysCount} {stats.GameVersion}");
        // Eleven hours after the first start it was still the same day; thirteen hours after it a
        // second one is counted.
        Clock.UtcNow = Clock.UtcNow.AddHours(2);
        app.Execute(new UpdateUserStatsCommand(13));
        Assert.Equal("3 2", $"{stats.SessionsCount} {stats.DaysCount}");
        Clock.UtcNow = Clock.UtcNow.AddDays(-3); // a clock that was put back is no new day
        app.Execute(new UpdateUserStatsCommand(13));
        Assert.Equal("4 2", $"{stats.SessionsCount} {stats.DaysCount}");
    }

    public sealed class PlayerRecords : UdObject
    {
        public readonly UdPlaytimeRepo Playtime;
        public readonly UdUserStatsRepo Stats;
        public readonly UdGamePropertiesData Properties;

        public PlayerRecords(UdArgs args) : base(args)
        {
            Playtime = new(Child("playtime"));
            Stats = new(Child("user_stats"));
            Properties = new(Child("properties"));
        }
    }
}
