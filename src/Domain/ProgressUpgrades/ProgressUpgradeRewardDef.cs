namespace Grellix.Domain;

/// <summary>One reward step of a progress-upgrade track.</summary>
[DDEObject]
public sealed class ProgressUpgradeRewardDef
{
    [DDE("key")] public string key;
    /// <summary>How much of the track's currency it takes in all.</summary>
    [DDE("progress")] public BigDouble progress;
    [DDE("upgrade_key", null), DDEExternalKey(typeof(UpgradeDef))] public string? upgradeKey;
    /// <summary>Its track.</summary>
    [DDE("progress_upgrade_key"), DDEExternalKey(typeof(ProgressUpgradeDef))] public string progressUpgradeKey;
    /// <summary>It stands out on the track.</summary>
    [DDE("is_special", false)] public bool isSpecial;
    /// <summary>What one gets.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
