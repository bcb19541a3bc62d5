/*
 * Schedules the notifications as a leaving player would and compares their keys and their delays
 * in seconds, sorted by key.
 */
namespace Grellix.Domain.Tests;

public class ReminderTests
{
    [Fact]
    public void Who_leaves_is_reminded_of_the_next_full_mine_and_ever_more_rarely_of_the_game() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game["Fruit"] = 300; // the press would be full first, if somebody had started it
        Assert.Equal([("Farm_Is_Full", 100), ("Return_1", 24 * 3600), ("Return_2", 72 * 3600), ("Return_3", 168 * 3600)], Leave());

        // The running press is full after 55 seconds, sooner than the 100 from before, and there
        // is still one reminder for both.
        game.Execute(new StartMineCommand("Press"));
        Assert.Equal(("Farm_Is_Full", 55), Leave()[0]);

        game.Wait(3600);
        Assert.Equal("Return_1", Leave()[0].Key); // all are full

        List<(string Key, double Seconds)> Leave()
        {
            game.Execute(new ScheduleAllActiveNotificationsCommand());
            // The scheduled times are local, so the clock is converted before subtracting.
            var now = Clock.UtcNow.ToLocalTime();
            return [.. ((TestNotifications)game.Get<IGameNotifications>()).Scheduled.Select(one => (one.Key, Math.Round((one.Value - now).TotalSeconds))).OrderBy(static one => one.Key)];
        }
    });
}
