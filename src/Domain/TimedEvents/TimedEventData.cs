/*
 * Keeps one event's state under named child nodes, which TimedEventModel reads to tell whether a
 * run is on or may begin.
 */
namespace Grellix.Domain;

/// <summary>One timed event.</summary>
public sealed class TimedEventData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<bool> WasFinishedOnce;
    /// <summary>
    /// A start date in the def takes precedence over this one.
    /// </summary>
    public readonly UdValue<GameTime> StartDate;
    /// <summary>
    /// The default value means that the event has not run yet.
    /// </summary>
    public readonly UdValue<GameTime> LastStartedDate;
    public readonly UdDict<TimeEventDate> FinishedDates;
    public readonly UdValue<bool> DidShowIntroductoryScreen;
    public readonly UdValue<string?> MultiprogressSegment;

    public TimedEventData(UdArgs args) : base(args)
    {
        IsActive = Child("is_active");
        WasFinishedOnce = Child("was_finished_once");
        StartDate = Child("start_date");
        LastStartedDate = Child("last_started_date");
        FinishedDates = new(Child("dates"), static args => new TimeEventDate(args));
        DidShowIntroductoryScreen = Child("did_show_introductory_screen");
        MultiprogressSegment = Child("multiprogress_segment");
    }

    /// <summary>
    /// The key is the date's text, which the model looks up from its StartDate, so repeating a date
    /// adds no second entry.
    /// </summary>
    public void UpdateFinishedDates(GameTime gameTime) => FinishedDates.GetOrCreate(gameTime.ToString(), out _);

    public void ForgetFinishedDates()
    {
        foreach (var date in FinishedDates.Keys()) FinishedDates.Remove(date);
    }
}
