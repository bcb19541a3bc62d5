/*
 * Adds a button that begins the ranks and one for each of seven days of daily missions. A day's
 * button calls Do, which gathers a progress command for each task and executes them as one batch.
 */
namespace Grellix.Game;

/// <summary>Saves waiting for days.</summary>
sealed class MissionButtons(DailyMissionsModels programmes, DailyMissionTasksModels tasks) : IDeveloperButtons
{
    const int Days = 7;

    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Quests);
        buttons.RegisterAction("Begin ranks", () =>
        {
            world.Execute(new AscendUnlockCommand(1));
            world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.RanksSeen, true)); // there is nothing to take yet
        });
        for (var i = 0; i < Days; i++)
        {
            // The lambda needs its own copy, as i is shared by the whole loop and ends at 7. Days
            // count from 0, labels from 1.
            var day = i;
            buttons.Family("Daily Missions Do Day {0}").RegisterAction($"Daily Missions Do Day {day + 1}", () => Do(world, day));
        }
    }

    /// <summary>The tasks wait to be stamped.</summary>
    void Do(World world, int day)
    {
        // Comparing with true also turns away the case where no programme is available.
        if (programmes.GetFirstAvailable()?.DidFeatureOpen != true) return;
        var batch = new BatchCommand();
        foreach (var task in tasks.GetDailyMissionTasksPerDay(day)) batch.Add(new ProgressDailyMissionTaskCommand(task, task.Goal));
        world.Execute(batch);
    }
}
