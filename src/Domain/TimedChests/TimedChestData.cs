namespace Grellix.Domain;

/// <summary>One chest that fills up with time.</summary>
public sealed class TimedChestData : UdObject
{
    public readonly UdValue<GameTime> LastCollectTime;

    public TimedChestData(UdArgs args) : base(args)
    {
        LastCollectTime = Child("last_collect_time");
    }
}
