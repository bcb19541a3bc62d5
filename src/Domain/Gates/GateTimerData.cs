namespace Grellix.Domain;

/// <summary>One gate. Its timer runs from the moment it was paid for.</summary>
public sealed class GateTimerData : UdObject
{
    public readonly UdValue<GameTime> CloseDate;
    public readonly UdValue<bool> IsUnlocked;
    public readonly UdValue<bool> IsOpened;

    public GateTimerData(UdArgs args) : base(args)
    {
        CloseDate = Child("close_date");
        IsUnlocked = Child("is_unlocked");
        IsOpened = Child("is_opened");
    }
}
