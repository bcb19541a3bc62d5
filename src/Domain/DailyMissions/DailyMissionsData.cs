/*
 * Holds what is saved of one programme, each field bound in the constructor to a child by a fixed
 * name; a renamed child would no longer find its saved value.
 */
namespace Grellix.Domain;

/// <summary>One programme of daily missions.</summary>
public sealed class DailyMissionsData : UdObject
{
    /// <summary>
    /// Stays true once the programme has begun, not just at the first opening.
    /// </summary>
    public readonly UdValue<bool> IsLocalEventFirstOpen;
    /// <summary>
    /// Only its calendar day counts towards the passed days.
    /// </summary>
    public readonly UdValue<GameTime> LocalTimeStart;
    public readonly UdValue<bool> IsFinished;
    /// <summary>
    /// The last open day, counted from 0.
    /// </summary>
    public readonly UdValue<int> CurrentDayIndex;
    public readonly UdValue<string> LastFinishedTaskKey;
    public readonly UdValue<string> LastFinishedTaskIconKey;

    /// <summary>1 for each milestone whose reward was given.</summary>
    public readonly UdDictValue<int> Milestones;

    public readonly UdValue<bool> IsShownIntro;

    public DailyMissionsData(UdArgs args) : base(args)
    {
        IsLocalEventFirstOpen = Child("is_daily_missions_first_open");
        LocalTimeStart = Child("daily_missions_start_date");
        IsFinished = Child("is_daily_missions_finished");
        CurrentDayIndex = Child("daily_miss_curr_daily_ind");
        LastFinishedTaskKey = new(Child("daily_miss_curr_task_key"), "");
        LastFinishedTaskIconKey = new(Child("daily_miss_curr_task_icon_key"), "");
        Milestones = Child("milestone_states");
        IsShownIntro = Child("daily_missions_is_shown_intro");
    }
}
