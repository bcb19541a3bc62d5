namespace Grellix.Domain;

/// <summary>Marks a reward of an event as known or, on its track, as claimed.</summary>
public sealed class TimedEventRewardData : UdObject
{
    /// <summary>What one wears of it the player had from an earlier run.</summary>
    public readonly UdValue<bool> HadCostume;

    public TimedEventRewardData(UdArgs args) : base(args) => HadCostume = Child("had_costume");
}
