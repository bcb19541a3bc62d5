namespace Grellix.Domain;

/// <summary>One currency: what the player holds, and what was ever collected.</summary>
public sealed class CurrencyData : UdObject
{
    /// <summary>Seconds of hunting that count for the income.</summary>
    public const float HuntMemory = 300;

    /// <summary>The same for what he earns by now. Shorter, so that it soon knows of new tentacles and richer prey.</summary>
    public const float ShortMemory = 120;

    public readonly UdValue<ProtectedBigDouble> Amount;
    public readonly UdValue<ProtectedBigDouble> TotalCollected;

    /// <summary>Collected since the last prestige.</summary>
    public readonly UdValue<ProtectedBigDouble> CollectedBeforeReset;

    /// <summary>Income per minute, as the simulation last measured it.</summary>
    public readonly UdLocalValue<ProtectedBigDouble> Gps;

    /// <summary>What the player has lately caught himself, and in how many seconds. The longer he has hunted since, the less a catch counts in both.</summary>
    public readonly UdValue<BigDouble> Caught;
    public readonly UdValue<float> HuntSeconds;
    public readonly UdValue<BigDouble> JustCaught;

    /// <summary>The most that a minute of his hunting brought since helpers last worked through a night.</summary>
    public readonly UdLocalValue<BigDouble> BestHunt;

    /// <summary>The same of his last two minutes. Of Coins a night halves it, so that a lucky hour doesn't count for ever. Prizes go by it.</summary>
    public readonly UdLocalValue<BigDouble> BestPace;

    /// <summary>The same of what catchers have sold. It is what they bring in <see cref="HuntMemory"/>.</summary>
    public readonly UdValue<BigDouble> HelpersCatch;

    public CurrencyData(UdArgs args) : base(args)
    {
        Amount = Child("amount");
        TotalCollected = Child("total_collected");
        CollectedBeforeReset = Child("collected_before_reset");
        Gps = Child("gps");
        Caught = Child("caught");
        HuntSeconds = Child("hunt_seconds");
        HelpersCatch = Child("helpers_catch");
        JustCaught = Child("just_caught");
        BestHunt = Child("best_hunt");
        BestPace = Child("best_pace");
    }

    public void AddAmount(BigDouble amount)
    {
        Amount.Value += amount;
        TotalCollected.Value += amount;
        CollectedBeforeReset.Value += amount;
    }

    /// <summary>Adds no more than fits below the maximum. What is already above it stays.</summary>
    public void AddAmount(BigDouble amount, BigDouble maxAmount)
    {
        if (Amount.Value + amount > maxAmount) amount = BigDouble.Max(maxAmount - Amount.Value, BigDouble.Zero);
        AddAmount(amount);
    }

    /// <summary>What a minute of his hunting brought lately.</summary>
    public BigDouble EarnedLately => BigDouble.Max(Gps.Value, Caught.Value * 60 / MathF.Max(HuntSeconds.Value, HuntMemory));

    /// <summary>The player has caught something that pays it.</summary>
    /// <param name="amount">What it will bring at home.</param>
    /// <param name="seconds">How long he has hunted for it.</param>
    public void AddCatch(BigDouble amount, float seconds)
    {
        var rest = MathF.Exp(-seconds / HuntMemory);
        Caught.Value = Caught.Value * rest + amount;
        HuntSeconds.Value = HuntSeconds.Value * rest + seconds;
        JustCaught.Value = JustCaught.Value * MathF.Exp(-seconds / ShortMemory) + amount;
        NoteBest();
    }

    /// <summary>The income has changed.</summary>
    public void NoteBest()
    {
        BestHunt.Value = BigDouble.Max(BestHunt.Value, EarnedLately);
        BestPace.Value = BigDouble.Max(BestPace.Value, BigDouble.Max(BestHunt.Value, JustCaught.Value * 60 / ShortMemory));
    }

    /// <summary>What is left of a memory of catches.</summary>
    public static BigDouble Fade(BigDouble caught, float seconds) => caught < 1 ? BigDouble.Zero : caught * MathF.Exp(-seconds / HuntMemory);

    /// <summary>Takes the amount away, held or not: the caller has checked the balance.</summary>
    public BigDouble RemoveAmount(BigDouble amount)
    {
        Amount.Value -= amount;
        return amount;
    }

    /// <summary>Begins anew after a prestige.</summary>
    public void ResetAmount()
    {
        Amount.Value = BigDouble.Zero;
        CollectedBeforeReset.Value = BigDouble.Zero;
    }
}
