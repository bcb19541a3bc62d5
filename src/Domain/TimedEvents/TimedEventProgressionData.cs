namespace Grellix.Domain;

/// <summary>One reward track of an event: the rewards claimed in this run.</summary>
public sealed class TimedEventProgressionData : UdObject
{
    public readonly UdDict<TimedEventRewardData> ClaimedRewards;

    public TimedEventProgressionData(UdArgs args) : base(args)
    {
        ClaimedRewards = new(Child("claimed_rewards"), static args => new TimedEventRewardData(args));
    }

    public void Claim(TimedEventRewardDef timedEventDef) => ClaimedRewards.GetOrCreate(timedEventDef.key, out _);

    public void Remove(TimedEventRewardDef timedEventDef) => ClaimedRewards.Remove(timedEventDef.key);
}
