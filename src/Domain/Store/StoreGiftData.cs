namespace Grellix.Domain;

/// <summary>One free gift of the shop.</summary>
public sealed class StoreGiftData : UdObject
{
    public readonly UdValue<GameTime> LastCollect;

    public StoreGiftData(UdArgs args) : base(args)
    {
        LastCollect = Child("last_collect");
    }
}
