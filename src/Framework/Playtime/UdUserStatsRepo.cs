namespace Grellix.Framework;

/// <summary>How often and since when the player has come, and what ads have earned.</summary>
public sealed class UdUserStatsRepo : UdObject
{
    public readonly UdValue<ProtectedInt> SessionsCount;
    public readonly UdValue<ProtectedInt> GameVersion;

    /// <summary>Days on which the game was started.</summary>
    public readonly UdValue<ProtectedInt> DaysCount;

    /// <summary>The first start of the last such day.</summary>
    public readonly UdValue<GameTime> LastUpdate;

    public readonly UdValue<GameTime> FirstOpenTime;
    public readonly UdValue<int> ImpressionCount;
    public readonly UdValue<double> Revenue;

    /// <summary>Seconds without input.</summary>
    public readonly UdLocalValue<float> AfkSeconds;

    public UdUserStatsRepo(UdArgs args) : base(args)
    {
        SessionsCount = Child("sessions_count");
        GameVersion = Child("game_version");
        DaysCount = Child("days_count");
        LastUpdate = Child("last_update");
        FirstOpenTime = Child("first_open_time");
        ImpressionCount = Child("impression_count");
        Revenue = Child("revenue");
        AfkSeconds = Child("afk_seconds");
    }

    public bool IsFirstSession() => SessionsCount.Value == 1;
}
