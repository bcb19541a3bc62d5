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
    [DDE("offer_type", OfferType.Paid)] public OfferType type;
    [DDE("linker", null), DDEExternalKey(typeof(ContextualOfferDef), Column = "linker")] public string? linker;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    [DDE("multiplier", 0f)] public float multiplier;
}
