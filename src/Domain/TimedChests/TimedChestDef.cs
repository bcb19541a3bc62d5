namespace Grellix.Domain;

/// <summary>One timed chest that stacks up over time.</summary>
[DDEObject]
public sealed class TimedChestDef
{
    [DDE("key")] public string key;
    [DDE("location"), DDEExternalKey(typeof(LocationDef))] public string location;
    /// <summary>Until the next one is there.</summary>
    [DDE("wait_seconds")] public int waitSeconds;
    /// <summary>How many wait at most.</summary>
    [DDE("max_stack")] public int maxStack;
    /// <summary>What is in each.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}

/// <summary>There must be something to pick.</summary>
sealed class TimedChestsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var chest in tables.Def.Chests.Items)
            if (chest.drops is null or []) tables.Report(chest, "drops", $"{chest.key}: Nothing is in it");
    }
}
