namespace Grellix.Domain;

/// <summary>One currency: what the player holds, and what was ever collected.</summary>
public sealed class CurrencyData : UdObject
{
    public readonly UdValue<ProtectedBigDouble> Amount;
    public readonly UdValue<ProtectedBigDouble> TotalCollected;

    /// <summary>Collected since the last prestige.</summary>
    public readonly UdValue<ProtectedBigDouble> CollectedBeforeReset;

    /// <summary>Gain per second, as the simulation last measured it.</summary>
    public readonly UdLocalValue<ProtectedBigDouble> Gps;

    public CurrencyData(UdArgs args) : base(args)
    {
        Amount = Child("amount");
        TotalCollected = Child("total_collected");
        CollectedBeforeReset = Child("collected_before_reset");
        Gps = Child("gps");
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
