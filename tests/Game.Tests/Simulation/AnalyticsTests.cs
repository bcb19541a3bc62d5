/*
 * Plays a glade with SentEvents in place of the real analytics and compares the collected lines
 * with expected texts. One test turns frames of known length until an fps report comes; the other
 * pushes the playtime on by hand, a second per turn, and watches the idle and profile reports.
 */
using Grellix.Framework.Tests;

namespace Grellix.Game.Tests;

public class AnalyticsTests
{
    [Fact]
    public void Each_minute_tells_how_smooth_the_game_was_and_what_was_sold() => OwnThread.Run(() =>
    {
        var sent = new SentEvents();
        using var place = new PlayedPlace("glade", setUp: app => app.Provide<IAnalytics>(sent.Analytics));
        place.Enter("scenes/Glade");
        var collected = place.App.Get<CargoCollectModel>();

        for (var frame = 0; frame < 19; frame++) place.Turn(); // the first batch must not count below
        SendMinute();
        collected.Add("Money", 1234.5678);
        foreach (var key in "abcdefg") collected.Add($"{key}", 2);
        SendMinute();
        SendMinute();

        var reports = sent.All.Where(static one => one.StartsWith("fps ")).ToList();
        Assert.Equal(3, reports.Count);
        // Money is rounded to two decimals. Of the seven other currencies, which have equal sums,
        // five are listed in whatever order.
        Assert.Matches(@"^fps location=Main fps=60 stability99=150 stability75=83 amount_Money=1234\.57 additional_currencies=\[([a-g]:2,){4}[a-g]:2\]$", reports[1]);
        Assert.Equal("fps location=Main fps=60 stability99=150 stability75=83", reports[2]);

        // Ten frames at 10, 20 … 100 frames per second, again and again.
        void SendMinute()
        {
            // Turns whole rounds of ten frames until one more fps report has come. A round lasts
            // about 0.29 seconds, a mean of 34 frames per second, so the 60 expected above isn't
            // the mean.
            for (var before = sent.All.Count(static one => one.StartsWith("fps ")); sent.All.Count(static one => one.StartsWith("fps ")) == before;)
                for (var rate = 10; rate <= 100; rate += 10)
                    Frame.Turn(1d / rate);
        }
    });

    [Fact]
    public void An_idle_player_is_reported_each_minute_until_he_comes_back() => OwnThread.Run(() =>
    {
        var sent = new SentEvents();
        using var place = new PlayedPlace("glade", setUp: app => app.Provide<IAnalytics>(sent.Analytics));
        place.Enter("scenes/Glade");
        var idle = place.App.Get<UdUserStatsRepo>().AfkSeconds;

        Play(130);
        Assert.Equal(130, idle.Value);
        place.Hold(KeyCode.Escape);
        Play(1);
        place.Hold();
        Assert.Equal(0, idle.Value);
        Play(59);
        // He was idle for 130 seconds, then for 59, so only 60 and 120 were reached. The long play
        // below would add more reports.
        Assert.Equal(["PlaytimeAFK afk_minutes=1 nearest_spawner=meadow", "PlaytimeAFK afk_minutes=2 nearest_spawner=meadow"], Reports("PlaytimeAFK"));

        // 190 seconds are over, so this ends at 1800, and the next profile comes one second later.
        Play(1800 - 190);
        Assert.Single(Reports("user_profile")); // that of the start
        Play(1);
        Assert.Equal(2, Reports("user_profile").Count());

        void Play(int seconds)
        {
            for (var second = 0; second < seconds; second++)
            {
                place.App.Get<UdPlaytimeRepo>().Seconds.Value++;
                place.Turn();
            }
        }

        IEnumerable<string> Reports(string name) => sent.All.Where(one => one.StartsWith(name));
    });
}
