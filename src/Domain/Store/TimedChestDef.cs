namespace Grellix.Domain;

/// <summary>One timed chest that stacks up over time.</summary>
[DDEObject]
public sealed class TimedChestDef
{
    [DDE("key")] public string key;
    [DDE("location"), DDEExternalKey(typeof(LocationDef))] public string location;
    [DDE("wait_seconds")] public int waitSeconds;
    [DDE("max_stack")] public int maxStack;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
