namespace Grellix.Domain;

/// <summary>One stage of a multiprogress event with its free and premium drops.</summary>
[DDEObject]
public sealed class MultiprogressEventProgressDef
{
    [DDE("key")] public string key;
    /// <summary>The track whose currency counts.</summary>
    [DDE("progression"), DDEExternalKey(typeof(TimedEventProgressionDef))] public string progression;
    /// <summary>Who climbs it.</summary>
    [DDE("segment"), DDEExternalKey(typeof(MultiprogressEventSegmentDef))] public string segment;
    /// <summary>So much reaches it, counted from the begin.</summary>
    [DDE("progress")] public int progress;
    /// <summary>Currencies or single levels of upgrades.</summary>
    [DDE("free_drops", DDE.Empty)] public List<DropDef> freeDrops;
    /// <summary>The same, for who has the pass.</summary>
    [DDE("premium_drops", DDE.Empty)] public List<DropDef> premiumDrops;
}
