namespace Grellix.Domain;

/// <summary>One stage of a multiprogress event with its free and premium drops.</summary>
[DDEObject]
public sealed class MultiprogressEventProgressDef
{
    [DDE("key")] public string key;
    [DDE("progression"), DDEExternalKey(typeof(TimedEventProgressionDef))] public string progression;
    [DDE("segment"), DDEExternalKey(typeof(MultiprogressEventSegmentDef))] public string segment;
    [DDE("progress")] public int progress;
    [DDE("free_drops", DDE.Empty)] public List<DropDef> freeDrops;
    [DDE("premium_drops", DDE.Empty)] public List<DropDef> premiumDrops;
}
