/*
 * Keeps the assigned variants in the user data, one record for each feature key, beside a flag for
 * the player as a whole. Features writes them within transactions and takes a missing record to
 * mean that nothing was assigned.
 */
namespace Grellix.Framework;

/// <summary>Which variant of each feature this player has.</summary>
public sealed class UdFeaturesRepo : UdRepo<UdFeatureData>
{
    public readonly UdValue<bool> IsOldUser;

    public UdFeaturesRepo(UdArgs args) : base(args, static args => new UdFeatureData(args)) => IsOldUser = Child("is_old_user");
}

public sealed class UdFeatureData : UdObject
{
    public readonly UdValue<string?> Variant;
    /// <summary>
    /// Stays 0 at the first assignment; only replacing a variant in Assign raises it.
    /// </summary>
    public readonly UdValue<int> TimesChanged;

    /// <summary>Chosen by a developer.</summary>
    public readonly UdValue<bool> IsOverride;

    public UdFeatureData(UdArgs args) : base(args)
    {
        Variant = Child("variant");
        TimesChanged = Child("times_changed");
        IsOverride = Child("is_override");
    }
}
