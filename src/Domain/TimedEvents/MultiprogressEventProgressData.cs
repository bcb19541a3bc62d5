/*
 * Holds one stage's claim flags and fixed reward slots, which MultiprogressEventProgressModel
 * reads, fills and resets together in its Clear.
 */
namespace Grellix.Domain;

/// <summary>One stage of an event with several tracks.</summary>
public sealed class MultiprogressEventProgressData : UdObject
{
    public readonly UdValue<bool> FreeRewardClaimed;
    public readonly UdValue<bool> PremiumRewardClaimed;
    /// <summary>
    /// SetPending in the model replaces the whole list; a claim sets only the flag and leaves the
    /// slots here.
    /// </summary>
    public readonly UdListValue<RewardSlot> FreeRewardPendingToClaim;
    public readonly UdListValue<RewardSlot> PremiumRewardPendingToClaim;

    public MultiprogressEventProgressData(UdArgs args) : base(args)
    {
        FreeRewardClaimed = Child("free_reward_claimed");
        PremiumRewardClaimed = Child("premium_reward_claimed");
        FreeRewardPendingToClaim = Child("free_reward_pending_to_claim");
        PremiumRewardPendingToClaim = Child("premium_reward_pending_to_claim");
    }

    public void ClaimFree() => FreeRewardClaimed.Value = true;

    public void ClaimPremium() => PremiumRewardClaimed.Value = true;
}
