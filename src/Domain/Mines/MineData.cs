namespace Grellix.Domain;

/// <summary>One mine: what it had produced when it was last looked at, and its rewarded-video windows.</summary>
public sealed class MineData : UdObject
{
    public readonly UdValue<GameTime> LastUpdateDate;

    /// <summary>Produced until <see cref="LastUpdateDate"/>.</summary>
    public readonly UdValue<BigDouble> Amount;

    /// <summary>Fixed when an investment mine is started, as is <see cref="Investment"/>.</summary>
    public readonly UdValue<BigDouble> ProductionCapacity;

    public readonly UdValue<BigDouble> Investment;
    public readonly UdValue<bool> IsStarted;
    public readonly UdValue<int> RVSkips;

    /// <summary>When the running window of rewarded-video skips began.</summary>
    public readonly UdValue<GameTime> RVSkipTime;

    public readonly UdValue<int> RVMultipliers;

    /// <summary>When the running window of rewarded-video multipliers began.</summary>
    public readonly UdValue<GameTime> RVMultiplierTime;

    public MineData(UdArgs args) : base(args)
    {
        LastUpdateDate = Child("last_update");
        Amount = Child("amount");
        ProductionCapacity = Child("capacity");
        Investment = Child("investment");
        IsStarted = Child("started");
        RVSkips = Child("rv_skips");
        RVSkipTime = Child("rv_skip_time");
        RVMultipliers = Child("rv_multipliers");
        RVMultiplierTime = Child("rv_multiplier_time");
    }
}
