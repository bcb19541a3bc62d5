namespace Grellix.Domain;

/// <summary>One free shop gift that refills after a delay.</summary>
[DDEObject]
public sealed class StoreGiftDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("currency"), DDEExternalKey(typeof(CurrencyDef))] public string currency;
    [DDE("delay_seconds")] public float delaySeconds;
    [DDE("amount")] public FormulaBigDouble amount;
    [DDE("min_currency")] public BigDouble minCurrency;
    [DDE("min_gps")] public BigDouble minGps;
}
