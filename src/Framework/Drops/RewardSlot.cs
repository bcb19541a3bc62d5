namespace Grellix.Framework;

public enum RewardType
{
    Empty = 0,
    Currency = 1,
    Upgrade = 2,
}

/// <summary>One reward as a cell on screen shows it.</summary>
public record struct RewardSlot(RewardType Type, string? Key, string? DisplayKey, BigDouble Amount, bool UpgradeIsPercent)
{
    public static readonly RewardSlot Empty;
}
