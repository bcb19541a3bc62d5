namespace Grellix.Domain;

/// <summary>One card that works for a while.</summary>
public sealed class TimedCardData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<GameTime> DeactivationTime;

    /// <summary>Until then its time has been counted. An earlier clock was put back.</summary>
    public readonly UdValue<GameTime> SeenAt;

    public TimedCardData(UdArgs args) : base(args)
    {
        IsActive = Child("active");
        DeactivationTime = Child("deactivation_time");
        SeenAt = Child("seen_at");
    }
}
