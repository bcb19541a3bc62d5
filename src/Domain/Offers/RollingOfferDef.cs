namespace Grellix.Domain;

/// <summary>One step of a rolling offer chain.</summary>
[DDEObject]
public sealed class RollingOfferDef
{
    [DDE("key")] public string key;
    [DDE("ro_type", RollingOfferType.Free)] public RollingOfferType type;
    [DDE("linker", null), DDEExternalKey(typeof(ContextualOfferDef), Column = "linker")] public string? linker;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    [DDE("store_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItem;
    [DDE("points_rewarded", 0)] public int pointsReward;
}

public enum RollingOfferType
{
    Free = 0,
    Paid = 1,
    RV = 2,
}
