/*
 * Keeps whether a timed booster works, its seconds so far and when they were last noted, so
 * TimedLimitedBoosterModel can add the time since.
 */
namespace Grellix.Domain;

/// <summary>One booster that works for a while.</summary>
public sealed class TimedLimitedBoosterData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<float> TimeActive;
    public readonly UdValue<GameTime> LastTimeActive;

    public TimedLimitedBoosterData(UdArgs args) : base(args)
    {
        IsActive = Child("is_active");
        TimeActive = Child("time_active");
        LastTimeActive = Child("last_time_active");
    }
}
