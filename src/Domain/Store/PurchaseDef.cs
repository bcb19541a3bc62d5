namespace Grellix.Domain;

/// <summary>One real-money purchase: its kind, its price for analytics and the drops it grants. The shop shows prices as text supplied with the offer.</summary>
[DDEObject]
public sealed class PurchaseDef
{
    [DDE("key")] public string key;
    /// <summary>Whether it can be bought once, often, or for a time.</summary>
    [DDE("type")] public ProductType type;
    /// <summary>Shown until the shop tells the real price.</summary>
    [DDE("price_usd_cents")] public int priceUdsCents;
    /// <summary>What one gets.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}

public enum ProductType
{
    Consumable = 0,
    NonConsumable = 1,
    Subscription = 2,
}
