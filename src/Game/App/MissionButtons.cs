/*
 * Registers developer buttons that start a flow or execute a command on the world when pressed;
 * the day buttons go through Complete, which reads the models at the press, not at registration.
 */
namespace Grellix.Game;

/// <summary>For trying out missions and ranks without weeks of play.</summary>
sealed class MissionButtons(DailyMissionsModels programmes, DailyMissionTasksModels tasks) : IDeveloperButtons
{
    const int Days = 7;

    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons.RegisterAction("Open Daily Missions", () => world.InitiateFlow(new OpenDailyMissionsPopupFlow(Open: true, Automatic: true)).Forget());
        buttons.RegisterAction("Reset Daily Mission Tasks", () => world.Execute(new ResetDailyMissionTasksCommand()));
        buttons.RegisterAction("Reset Daily Missions Progress and Milestones", () => world.Execute(new ResetDailyMissionMilestonesCommand()));
        buttons.RegisterAction("Begin ranks", () => world.Execute(new AscendUnlockCommand(1)));
        buttons.RegisterAction("Complete Active Ascend Tasks", () => world.Execute(new AscendCompleteCurrentTasksCommand()));
        buttons.RegisterAction("Reset Active Ascend Progress", () => world.Execute(new ResetActiveAscendProgressCommand()));
        buttons.RegisterAction("Reset Full Ascend Progress", () => world.Execute(new ResetFullAscendProgressCommand()));
        for (var i = 0; i < Days; i++)
        {
            // A for loop shares one i among its lambdas, so without this copy each day button
            // would pass 7, the value i has after the loop.
            var day = i;
            buttons.RegisterAction($"Daily Missions Complete Day {day + 1}", () => Complete(world, day));
        }
    }

    void Complete(World world, int day)
    {
        // With no programme available the left side is null, which also differs from true, so the
        // press does nothing.
        if (programmes.GetFirstAvailable()?.DidFeatureOpen != true) return;
        var batch = new BatchCommand();
        // Adds the full goal as progress without looking at what the task has already.
        foreach (var task in tasks.GetDailyMissionTasksPerDay(day)) batch.Add(new ProgressDailyMissionTaskCommand(task, task.Goal));
        world.Execute(batch);
    }
}
