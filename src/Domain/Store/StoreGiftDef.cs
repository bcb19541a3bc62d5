namespace Grellix.Domain;

/// <summary>One free shop gift that refills after a delay.</summary>
[DDEObject]
public sealed class StoreGiftDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>What is in it.</summary>
    [DDE("currency"), DDEExternalKey(typeof(CurrencyDef))] public string currency;
    /// <summary>Until the next one is there.</summary>
    [DDE("delay_seconds")] public float delaySeconds;
    /// <summary>So much of it. "gps_Money" is a minute's income.</summary>
    [DDE("amount")] public FormulaBigDouble amount;
    /// <summary>It comes once he has ever collected so much of it,</summary>
    [DDE("min_currency")] public BigDouble minCurrency;
    /// <summary>and earns so much of it in a minute.</summary>
    [DDE("min_gps")] public BigDouble minGps;
}
