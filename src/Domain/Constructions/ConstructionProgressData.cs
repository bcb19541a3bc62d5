namespace Grellix.Domain;

/// <summary>The building of one construction.</summary>
public sealed class ConstructionProgressData : UdObject
{
    public readonly UdValue<bool> IsStarted;
    public readonly UdValue<bool> IsFinished;
    public readonly UdValue<bool> IsFocused;
    public readonly UdValue<GameTime> FinishTime;

    public ConstructionProgressData(UdArgs args) : base(args)
    {
        IsStarted = Child("is_started");
        IsFinished = Child("is_finished");
        IsFocused = Child("is_focused");
        FinishTime = Child("start_time"); // the key is older than its meaning
    }
}
