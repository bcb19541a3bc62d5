namespace Grellix.Domain;

/// <summary>One step of a more-for-the-same-price offer.</summary>
[DDEObject]
public sealed class MoreSamePriceOfferDef
{
    public enum OfferType
    {
        Free = 0,
        Paid = 1,
        RV = 2,
    }

    [DDE("key")] public string key;
    /// <summary>How it is paid.</summary>
    [DDE("offer_type", OfferType.Paid)] public OfferType type;
    /// <summary>The offer to which it belongs.</summary>
    [DDE("linker", null), DDEExternalKey(typeof(ContextualOfferDef), Column = "linker")] public string? linker;
    /// <summary>What it gives.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    /// <summary>How much more that is than the first step gives. Only shown.</summary>
    [DDE("multiplier", 0f)] public float multiplier;
}
