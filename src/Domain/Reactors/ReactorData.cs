namespace Grellix.Domain;

/// <summary>One reactor. An activation has two phases: rolls, then the start.</summary>
public sealed class ReactorData : UdObject
{
    public readonly UdValue<bool> WasActivated;
    public readonly UdValue<GameTime> LastTryTime;

    /// <summary>This reactor was the last one started.</summary>
    public readonly UdValue<bool> LastTry;

    /// <summary>The rolls are made, the start is still to come.</summary>
    public readonly UdValue<bool> NeedStart;

    /// <summary>All rolls of the last attempt were good.</summary>
    public readonly UdValue<bool> Result;

    public ReactorData(UdArgs args) : base(args)
    {
        WasActivated = Child("is_activated");
        LastTryTime = Child("last_try_time");
        LastTry = Child("last_try");
        NeedStart = Child("need_start");
        Result = Child("result");
    }
}
