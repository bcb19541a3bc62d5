namespace Grellix.Domain;

/// <summary>One shop item bought with a currency.</summary>
[DDEObject]
public sealed class PurchaseForCurrencyDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>What is paid with.</summary>
    [DDE("price_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? priceCurrency;
    /// <summary>So much of it.</summary>
    [DDE("price")] public BigDouble price;
    /// <summary>What one gets.</summary>
    [DDE("extra_drops", DDE.Empty)] public List<DropDef> extraDrops;
}
