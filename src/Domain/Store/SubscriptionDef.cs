namespace Grellix.Domain;

/// <summary>One subscription: daily drops and an instant drop.</summary>
[DDEObject]
public sealed class SubscriptionDef
{
    [DDE("key")] public string key;
    [DDE("drops")] public List<DropDef> drops;
    [DDE("instant_drop")] public DropDef instantDrop;
    [DDE("max_days")] public int maxDays;
}
