/*
 * Moves the test clock by hand or by frames and checks where days begin and how a countdown
 * reaches its readers.
 */
namespace Grellix.Framework.Tests;

public class TimeServiceTests : IDisposable
{
    readonly TestApp<PurseData> app = new(args => new PurseData(args));

    public void Dispose() => app.Dispose();

    [Fact]
    public void Days_change_at_midnight_of_universal_time()
    {
        var time = app.Get<ITimeService>();

        Assert.Equal(TimeSpan.FromHours(12), time.Tomorrow - time.Now);
        // Yesterday is the last tick before today's midnight, hence the one tick beyond twelve
        // hours.
        Assert.Equal(TimeSpan.FromHours(12) + TimeSpan.FromTicks(1), time.Now - time.Yesterday);
        var today = time.Now;
        Assert.Equal(time.TotalDays(today), time.TotalDays(time.Yesterday) + 1);

        // From noon to one o'clock at night: only 13 hours, yet the day number grows by one.
        Clock.UtcNow = Clock.UtcNow.AddHours(13);
        Assert.Equal(1, time.TotalDays(time.Now) - time.TotalDays(today));
        Assert.True(time.InPast(today));
        Assert.False(time.InFuture(today));
    }

    [Fact]
    public void A_countdown_is_asked_each_frame_and_wakes_its_readers_each_second()
    {
        var time = app.Get<ITimeService>();
        var end = time.Now.AddSeconds(10);
        var (asked, shown) = (0, new List<int>());
        var secondsLeft = new Computed<int>(app.Lifetime, () =>
        {
            asked++;
            return (int)Math.Ceiling((end - time.Now).TotalSeconds);
        });
        _ = new Reaction(app.Lifetime, () => shown.Add(secondsLeft.Value));

        for (var frame = 0; frame < 25; frame++) Frame.Turn(0.1);

        // One reading at the start and one in each of 25 frames. After 2.5 seconds 7.5 are left,
        // rounded up to 8, and the reaction ran only when the whole number changed.
        Assert.Equal(26, asked);
        Assert.Equal([10, 9, 8], shown);
    }
}
