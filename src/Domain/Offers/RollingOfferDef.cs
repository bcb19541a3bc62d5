namespace Grellix.Domain;

/// <summary>One step of a rolling offer chain.</summary>
[DDEObject]
public sealed class RollingOfferDef
{
    [DDE("key")] public string key;
    /// <summary>How it is paid.</summary>
    [DDE("ro_type", RollingOfferType.Free)] public RollingOfferType type;
    /// <summary>The offer to whose chain it belongs.</summary>
    [DDE("linker", null), DDEExternalKey(typeof(ContextualOfferDef), Column = "linker")] public string? linker;
    /// <summary>What it gives.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    /// <summary>What is bought for it.</summary>
    [DDE("store_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItem;
    /// <summary>Its stars for the bar of the chain.</summary>
    [DDE("points_rewarded", 0)] public int pointsReward;
}

public enum RollingOfferType
{
    Free = 0,
    Paid = 1,
    RV = 2,
}
