namespace Grellix.Framework;

/// <summary>How long the game was played. Only whole minutes need a transaction.</summary>
public sealed class UdPlaytimeRepo : UdObject
{
    public readonly UdValue<int> Minutes;

    /// <summary>All seconds, not those of the running minute.</summary>
    public readonly UdLocalValue<int> Seconds;

    /// <summary>The part of the running second that has passed.</summary>
    public readonly UdLocalValue<float> Elapsed;

    /// <summary>When the last whole minute ended.</summary>
    public readonly UdValue<GameTime> LastPlayed;

    public UdPlaytimeRepo(UdArgs args) : base(args)
    {
        Minutes = Child("minutes");
        Seconds = Child("seconds");
        Elapsed = Child("elapsed");
        LastPlayed = Child("last_played");
    }
}
