/*
 * Ties an amount of progress on one track to what is given there; the track must be named, while
 * the upgrade may be null.
 */
namespace Grellix.Domain;

/// <summary>One reward step of a progress-upgrade track.</summary>
[DDEObject]
public sealed class ProgressUpgradeRewardDef
{
    [DDE("key")] public string key;
    [DDE("progress")] public BigDouble progress;
    [DDE("upgrade_key", null), DDEExternalKey(typeof(UpgradeDef))] public string? upgradeKey;
    [DDE("progress_upgrade_key"), DDEExternalKey(typeof(ProgressUpgradeDef))] public string progressUpgradeKey;
    [DDE("is_special", false)] public bool isSpecial;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
