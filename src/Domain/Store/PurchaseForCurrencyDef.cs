namespace Grellix.Domain;

/// <summary>One shop item bought with a currency.</summary>
[DDEObject]
public sealed class PurchaseForCurrencyDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("price_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? priceCurrency;
    [DDE("price")] public BigDouble price;
    [DDE("extra_drops", DDE.Empty)] public List<DropDef> extraDrops;
}
