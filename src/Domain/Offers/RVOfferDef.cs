namespace Grellix.Domain;

/// <summary>One rewarded-ad offer of a pool: a currency amount or a booster.</summary>
[DDEObject]
public sealed class RVOfferDef
{
    [DDE("key")] public string key;
    [DDE("pool"), DDEExternalKey(typeof(RVOfferPoolDef))] public string pool;
    [DDE("condition", null)] public FormulaPredicate? condition;
    [DDE("type", RVOfferType.Currency)] public RVOfferType type;
    [DDE("currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? currency;
    [DDE("amount", null)] public FormulaBigDouble? amount;
    [DDE("booster", null), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string? booster;
    [DDE("weight")] public int weight;
}

public enum RVOfferType
{
    Currency = 0,
    Booster = 1,
}
