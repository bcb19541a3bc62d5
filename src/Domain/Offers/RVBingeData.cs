/*
 * Holds the saved progress of one binge, which RVBingeModel reads and which its Start and the
 * binge commands change.
 */
namespace Grellix.Domain;

/// <summary>One series of rewarded videos.</summary>
public sealed class RVBingeData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<bool> IsExpired;
    public readonly UdValue<int> AdsWatched;
    /// <summary>
    /// Counts only for a binge without a date; a dated one begins at its definition's time.
    /// </summary>
    public readonly UdValue<GameTime> StartTime;

    /// <summary>Its page was open since it began.</summary>
    public readonly UdValue<bool> WasSeen;

    public RVBingeData(UdArgs args) : base(args)
    {
        IsActive = Child("is_active");
        IsExpired = Child("is_expired");
        AdsWatched = Child("ads_watched");
        StartTime = Child("start_time");
        WasSeen = Child("was_seen");
    }
}
