namespace Grellix.Domain;

/// <summary>One level of a zone.</summary>
public sealed class ZoneLevelData : UdObject
{
    public readonly UdValue<bool> IsUnlocked;

    public ZoneLevelData(UdArgs args) : base(args)
    {
        IsUnlocked = Child("is_unlocked");
    }
}
