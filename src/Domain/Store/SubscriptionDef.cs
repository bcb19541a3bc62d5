namespace Grellix.Domain;

/// <summary>One subscription: daily drops and an instant drop.</summary>
[DDEObject]
public sealed class SubscriptionDef
{
    /// <summary>The purchase has the same key.</summary>
    [DDE("key")] public string key;
    /// <summary>What each day brings.</summary>
    [DDE("drops")] public List<DropDef> drops;
    /// <summary>What comes at once. An amount is for each day that he has played.</summary>
    [DDE("instant_drop")] public DropDef instantDrop;
    /// <summary>It counts no more days than these.</summary>
    [DDE("max_days")] public int maxDays;
}
