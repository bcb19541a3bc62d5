namespace Grellix.Domain;

/// <summary>One reward step of an event progression; steps are grouped by "group".</summary>
[DDEObject]
public sealed class TimedEventRewardDef
{
    [DDE("key")] public string key;
    [DDE("old_key", null)] public string? oldKey;
    /// <summary>So much of the currency reaches it.</summary>
    [DDE("progress")] public BigDouble progress;
    /// <summary>This upgrade gains a level.</summary>
    [DDE("upgrade_key", null), DDEExternalKey(typeof(UpgradeDef))] public string? upgradeKey;
    /// <summary>The track that it stands on.</summary>
    [DDE("group"), DDEExternalKey(typeof(TimedEventProgressionDef))] public string group;
    /// <summary>It stands out.</summary>
    [DDE("is_special", false)] public bool isSpecial;
    /// <summary>What it gives.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
