/*
 * Stores the flag that must be set for TimedEventLeaderboardModel to offer its reward.
 */
namespace Grellix.Domain;

/// <summary>One leaderboard of an event.</summary>
public sealed class TimedEventLeaderboardData : UdObject
{
    public readonly UdValue<bool> IsActive;

    public TimedEventLeaderboardData(UdArgs args) : base(args)
    {
        IsActive = Child("is_active");
    }
}
