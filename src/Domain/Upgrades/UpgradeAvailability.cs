/*
 * Carries a verdict together with the one detail that explains it: a currency or a category of
 * upgrades, and null for the rest. Verdicts without a detail are shared values, the other two come
 * from factory methods.
 */
namespace Grellix.Domain;

public enum UpgradeAvailabilityType
{
    /// <summary>
    /// Being zero, it is also what a default UpgradeAvailability says.
    /// </summary>
    Available = 0,
    NoEnoughCurrency = 1,
    AtMaxLvl = 2,
    Blocked = 3,
    NoEnoughUpgrades = 4,
}

/// <summary>Whether something can be upgraded now, and if not, what is missing.</summary>
public readonly record struct UpgradeAvailability(UpgradeAvailabilityType Type, string? UpgradesCategory, string? Currency)
{
    public static readonly UpgradeAvailability Available = new(UpgradeAvailabilityType.Available, null, null);
    public static readonly UpgradeAvailability AtMaxLvl = new(UpgradeAvailabilityType.AtMaxLvl, null, null);
    public static readonly UpgradeAvailability Blocked = new(UpgradeAvailabilityType.Blocked, null, null);

    /// <summary>It takes only its price.</summary>
    public bool IsOnSale => Type is UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency;

    /// <summary>
    /// UpgradeModel passes the first currency that falls short, so others may be lacking too.
    /// </summary>
    public static UpgradeAvailability NoEnoughCurrency(string currency) => new(UpgradeAvailabilityType.NoEnoughCurrency, null, currency);

    public static UpgradeAvailability NoEnoughUpgrades(string upgradesCategory) => new(UpgradeAvailabilityType.NoEnoughUpgrades, upgradesCategory, null);
}
