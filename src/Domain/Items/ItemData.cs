namespace Grellix.Domain;

/// <summary>One item.</summary>
public sealed class ItemData : UdObject
{
    public readonly UdValue<bool> IsCollected;

    /// <summary>When an item that is only lent goes.</summary>
    public readonly UdValue<GameTime> EndTime;

    /// <summary>What the clock said when somebody last looked at an item that is only lent.</summary>
    public readonly UdValue<GameTime> SeenAt;

    /// <summary>Nobody can use it now, so its time stands still since then.</summary>
    public readonly UdValue<bool> IsWaiting;

    public ItemData(UdArgs args) : base(args)
    {
        IsCollected = Child("is_collected");
        EndTime = Child("end_time");
        SeenAt = Child("seen_at");
        IsWaiting = Child("is_waiting");
    }
}
