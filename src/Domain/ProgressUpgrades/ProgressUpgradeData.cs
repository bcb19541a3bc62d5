/*
 * Keeps claimed rewards by their key; that a key is present is all that marks a claim.
 */
namespace Grellix.Domain;

/// <summary>One progress-upgrade track: the rewards claimed from it.</summary>
public sealed class ProgressUpgradeData : UdObject
{
    public readonly UdDict<ProgressUpgradeRewardData> ClaimedRewards;

    public ProgressUpgradeData(UdArgs args) : base(args)
    {
        ClaimedRewards = new(Child("claimed_rewards"), static args => new ProgressUpgradeRewardData(args));
    }

    /// <summary>
    /// Claiming again finds the same record, so the count doesn't grow.
    /// </summary>
    public void Claim(ProgressUpgradeRewardDef progressUpgradeDef) => ClaimedRewards.GetOrCreate(progressUpgradeDef.key, out _);
}
