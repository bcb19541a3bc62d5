/*
 * Keeps what SubscriptionModel reads to tell whether a plan runs, whether its instant gift was
 * given and whether today's present is due.
 */
namespace Grellix.Domain;

/// <summary>What one subscription has given so far.</summary>
public sealed class SubscriptionData : UdObject
{
    public readonly UdValue<GameTime> LastRewardTime;
    public readonly UdValue<bool> RewardedInstantly;
    public readonly UdValue<bool> IsActive;

    public SubscriptionData(UdArgs args) : base(args)
    {
        LastRewardTime = Child("last_reward_time");
        RewardedInstantly = Child("rewarded_instantly");
        IsActive = Child("is_active");
    }
}
