namespace Grellix.Domain;

/// <summary>One upgrade.</summary>
public sealed class UpgradeData : UdObject
{
    public readonly UdValue<ProtectedInt> Lvl;

    /// <summary>When the last level was bought, in universal time.</summary>
    public readonly UdValue<DateTime> TimeAtUpgrade;

    public UpgradeData(UdArgs args) : base(args)
    {
        Lvl = Child("lvl");
        TimeAtUpgrade = Child("time_at_upgrade");
    }
}
