/*
 * Holds the daily mission tables to rules that their fields can't express one by one, and reports
 * each breach on the record and column concerned. The first loop looks at single tasks: TypeOf
 * gives the type that a goal demands, and CheckBuildings follows for the three goals that are tied
 * to constructions. The second loop looks at programmes, whose days must lead to tasks and whose
 * lists for chests must match in length. The loops share only the tables.
 */
namespace Grellix.Domain;

/// <summary>Tasks that nobody can do or claim, and chests that don't fit together.</summary>
sealed class DailyMissionsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var task in tables.Def.DailyMissionTasksDef.Items)
        {
            // A task with COLLECT_CURRENCY and the type SPEND is reported as belonging to COLLECT.
            if (TypeOf(task.taskGoal) != task.taskType) tables.Report(task, "task_goal", $"{task.key}: This goal belongs to the type {TypeOf(task.taskGoal)}");
            // 0 fails the first test; 2.5 fails the second, since its floor is 2.
            if (task.taskGoalValue < 1 || task.taskGoalValue != MathF.Floor(task.taskGoalValue)) tables.Report(task, "task_goal_value", $"{task.key}: The goal isn't a whole number");
            if (task.taskGoal is TaskGoal.SPEND_SPECIFIC_CURRENCY or TaskGoal.CONSTRUCTION_UNLOCK or TaskGoal.EVOLVE_ZENTHAR)
                CheckBuildings(tables, task, task.constructionKey.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries));
            // The pattern also fails on an empty list. The first reward must stand apart because
            // claiming queues only drops[1..].
            if (task.drops is not [CurrencyDropDef { amount: not null }, ..]) tables.Report(task, "drops", $"{task.key}: The first reward isn't a fixed amount of Stamps");
        }

        foreach (var programme in tables.Def.DailyMissions.Items)
        {
            // Spare lists are allowed: 8 lists for 7 days pass, 6 don't.
            if (programme.dailyMissionTasksKeys.Count < programme.unlockableDays)
                tables.Report(programme, "daily_mission_tasks_keys", $"{programme.key}: There are fewer lists of tasks than days");
            foreach (var day in programme.dailyMissionTasksKeys)
                if (!tables.Def.DailyMissionTasksDef.Items.Any(task => task.connectorKey == day))
                    tables.Report(programme, "daily_mission_tasks_keys", $"{programme.key}: The day '{day}' has no tasks");

            var chests = programme.milestoneRewardsStoreItems;
            if (chests.Distinct().Count() < chests.Count) tables.Report(programme, "milestone_rewards_store_items", $"{programme.key}: A chest is named twice");
            if (new[] { programme.progressForMilestonesNormalized.Count, programme.lootBoxIconKeys.Count, programme.lootBoxOpenIconKeys.Count }.Any(count => count != chests.Count))
                tables.Report(programme, "milestone_rewards_store_items", $"{programme.key}: The lists of chests differ in length");
        }
    }

    /// <summary>
    /// One building that gets high enough will do: for level 25, maximum levels of 10 and 30 pass,
    /// 10 and 20 are reported. An unknown key makes the predicate false, so it prevents this
    /// report.
    /// </summary>
    static void CheckBuildings(CheckedTables tables, DailyMissionTasksDef task, string[] buildings)
    {
        // This comes first because TrueForAll is true for an empty array and would blame the level
        // instead.
        if (buildings.Length == 0) tables.Report(task, "construction_key", $"{task.key}: It names no building");
        else if (Array.TrueForAll(buildings, key => tables.Def.Constructions.TryGet(key, out var building) && building.maxLvl < task.goalLvlToMatch))
            tables.Report(task, "goal_lvl_to_match", $"{task.key}: No building that it names has a level {task.goalLvlToMatch}");
    }

    /// <summary>
    /// A goal that isn't listed counts as CONSUME, so a new goal of another type needs its place
    /// here.
    /// </summary>
    static TaskType TypeOf(TaskGoal goal) => goal switch
    {
        TaskGoal.COLLECT_CURRENCY => TaskType.COLLECT,
        TaskGoal.SPEND_SPECIFIC_CURRENCY or TaskGoal.BUY_SHOP_UPGRADE or TaskGoal.UPGRADE_BOT => TaskType.SPEND,
        TaskGoal.DAILY_LOGIN or TaskGoal.CONSTRUCTION_UNLOCK or TaskGoal.IAP or TaskGoal.BUY_CARGO_BOT or TaskGoal.BUY_CATCHER_BOT or TaskGoal.EVOLVE_ZENTHAR
            or TaskGoal.LEVEL_UP => TaskType.EVENT,
        _ => TaskType.CONSUME,
    };
}
