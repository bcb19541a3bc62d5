namespace Grellix.Domain;

/// <summary>One reward track of an event: what was promised and claimed in this run.</summary>
public sealed class TimedEventProgressionData : UdObject
{
    public readonly UdDict<TimedEventRewardData> ClaimedRewards;

    /// <summary>Rewards that follow the player's income are worth it as he has seen it: so much of each currency in a minute.</summary>
    public readonly UdDictValue<BigDouble> Promised;

    public TimedEventProgressionData(UdArgs args) : base(args)
    {
        ClaimedRewards = new(Child("claimed_rewards"), static args => new TimedEventRewardData(args));
        Promised = Child("promised");
    }

    public void Claim(TimedEventRewardDef timedEventDef, bool hadCostume = false)
    {
        var claimed = ClaimedRewards.GetOrCreate(timedEventDef.key, out _);
        if (hadCostume) claimed.HadCostume.Value = true;
    }

    public void Remove(TimedEventRewardDef timedEventDef) => ClaimedRewards.Remove(timedEventDef.key);
}
