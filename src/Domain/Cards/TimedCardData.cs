namespace Grellix.Domain;

/// <summary>One card that works for a while.</summary>
public sealed class TimedCardData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<GameTime> DeactivationTime;

    public TimedCardData(UdArgs args) : base(args)
    {
        IsActive = Child("active");
        DeactivationTime = Child("deactivation_time");
    }
}
