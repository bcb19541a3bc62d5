namespace Grellix.Domain;

/// <summary>One reward step of an event progression; steps are grouped by "group".</summary>
[DDEObject]
public sealed class TimedEventRewardDef
{
    [DDE("key")] public string key;
    [DDE("old_key", null)] public string? oldKey;
    [DDE("progress")] public BigDouble progress;
    [DDE("upgrade_key", null), DDEExternalKey(typeof(UpgradeDef))] public string? upgradeKey;
    [DDE("group"), DDEExternalKey(typeof(TimedEventProgressionDef))] public string group;
    [DDE("is_special", false)] public bool isSpecial;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
