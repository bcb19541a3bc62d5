/*
 * Checks two app commands on a new app each: pausing, which shares the static TimeScale with other
 * holders, and noting the first start, which depends on the seconds played.
 */
namespace Grellix.Domain.Tests;

public class AppCommandsTests
{
    [Fact]
    public void Pausing_twice_is_one_pause_and_others_keep_theirs() => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(static args => new GameData(args));
        TimeScale.DeveloperFactor = 3;
        _ = TimeScale.SlowMotion(10);
        app.Execute(new PauseCommand());
        app.Execute(new PauseCommand());
        TimeScale.Pause("question");
        // Two holders stop the time now, the app and "question". The first resume below removes
        // only the app's, so the speed stays 0.
        Assert.Equal(0, TimeScale.Value);

        app.Execute(new ResumeCommand());
        Assert.Equal(0, TimeScale.Value);
        TimeScale.Resume("question");
        app.Execute(new ResumeCommand());
        // Neither the developer factor 3 nor the slow motion from the beginning is left in the
        // speed.
        Assert.Equal(1, TimeScale.Value);
    });

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void The_first_start_is_noted_until_a_second_was_played(int secondsPlayed, bool isNoted)
    {
        using var app = new TestApp<GameData>(static args => new GameData(args));
        app.Write(data => data.Playtime.Seconds.Value = secondsPlayed);
        app.Execute(new RegisterFirstOpenTimeCommand());
        Assert.Equal(isNoted ? new GameTime(Clock.UtcNow) : default, app.Data.UserStats.FirstOpenTime.Value);
    }
}
