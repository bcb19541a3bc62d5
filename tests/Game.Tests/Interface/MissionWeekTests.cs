/*
 * Lets a SimulatedPlayer play seven days of missions and checks that the chests of the programme
 * have been opened.
 */
namespace Grellix.Game.Tests;

public class MissionWeekTests
{
    /// <summary>As long as it takes until the missions begin, then twenty minutes a day.</summary>
    [Fact, Trait("Pace", "hours")]
    public void Twenty_minutes_a_day_open_all_chests_of_the_first_week() => WholeGame.Play([static game =>
    {
        const int Patience = 75, Minutes = 20, Days = 7;
        var programmes = game.Get<DailyMissionsModels>();
        var (tasks, player) = (game.Get<DailyMissionTasksModels>(), new SimulatedPlayer(game) { DoesMissions = true, Rests = true });
        // Plays minute by minute until the feature has opened, at most 75 times; as long as there
        // is no programme, null counts as not open.
        for (var minute = 0; minute < Patience && programmes.GetFirstAvailable()?.DidFeatureOpen != true; minute++) player.Play(60);
        var programme = programmes.GetFirstAvailable()!;
        for (var day = 0; day < Days; day++)
        {
            player.Play(Minutes * 60);
            TestContext.Current.TestOutputHelper?.WriteLine($"Day {day + 1}: {tasks.GetProgress(seen: true):0.00}, still to do {string.Join(", ", tasks.Open.Select(static task => $"{task.Key} {task.CurrentGoalAmount}"))}, to claim {string.Join(", ", tasks.GetAllDailies().Where(static task => task.IsReadyToBeClaimed).Select(static task => task.Key))}; he {player}");
            // Skips the 23 hours and 40 minutes that are left of a day. After the last one nothing
            // is skipped, so the chests are judged on that same day.
            if (day < Days - 1) Clock.UtcNow += TimeSpan.FromDays(1) - TimeSpan.FromMinutes(Minutes);
        }

        // The ids run from 1 to TotalMilestones - 1.
        Assert.All(Enumerable.Range(1, programme.TotalMilestones - 1), chest => Assert.True(programme.GetIsMilestoneDataRewardedById(chest), $"Chest {chest} at {tasks.GetProgress(seen: true):0.00}"));
    }], content: "");
}
