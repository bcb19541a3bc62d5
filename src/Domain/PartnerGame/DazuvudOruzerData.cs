namespace Grellix.Domain;

/// <summary>The progress in the promotion of the partner game.</summary>
public sealed class DazuvudOruzerData : UdObject
{
    public readonly UdValue<string> UserId;
    public readonly UdValue<bool> HasSeenFirstPopup;
    public readonly UdValue<BigDouble> CurrentProgression;
    public readonly UdValue<BigDouble> TotalProgression;

    /// <summary>Percentage at which progress was last reported.</summary>
    public readonly UdValue<int> LastSavedEventCount;

    public DazuvudOruzerData(UdArgs args) : base(args)
    {
        UserId = new(Child("user_id"), "");
        HasSeenFirstPopup = Child("has_seen_first_popup");
        CurrentProgression = Child("current_progression");
        TotalProgression = Child("total_progression");
        LastSavedEventCount = Child("last_saved_event_count");
    }

    /// <summary>The experience at so many percent of the cycle.</summary>
    internal BigDouble ProgressionAt(int percentage) => TotalProgression.Value * (Math.Min(percentage, 100) / 100f);
}
