namespace Grellix.Domain;

/// <summary>One task of a daily mission.</summary>
public sealed class DailyMissionTasksData : UdObject
{
    public readonly UdValue<int> Id;
    public readonly UdValue<int> DayIndex;
    public readonly UdValue<int> CurrentGoalAmount;
    /// <summary>What the table's minutes came to when the programme began.</summary>
    public readonly UdValue<int> EarnedGoal;
    public readonly UdValue<bool> IsClaimed;
    public readonly UdValue<bool> IsGoalAchieved;

    public DailyMissionTasksData(UdArgs args) : base(args)
    {
        Id = Child("daily_mission_task_id");
        DayIndex = Child("daily_mission_day_index");
        CurrentGoalAmount = Child("daily_mission_task_goal_amount");
        EarnedGoal = Child("daily_mission_task_earned_goal");
        IsClaimed = Child("daily_mission_task_is_claimed");
        IsGoalAchieved = Child("is_goal_achieved");
    }

    /// <summary>As new, but it stays where it is on its card.</summary>
    public void Reset() => (CurrentGoalAmount.Value, IsGoalAchieved.Value, IsClaimed.Value) = (0, false, false);
}
