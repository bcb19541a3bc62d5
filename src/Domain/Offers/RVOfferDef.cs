namespace Grellix.Domain;

/// <summary>One rewarded-ad offer of a pool: a currency amount or a booster.</summary>
[DDEObject]
public sealed class RVOfferDef
{
    [DDE("key")] public string key;
    /// <summary>Which says when it comes and how long it stays.</summary>
    [DDE("pool"), DDEExternalKey(typeof(RVOfferPoolDef))] public string pool;
    /// <summary>When it may be drawn.</summary>
    [DDE("condition", null)] public FormulaPredicate? condition;
    /// <summary>Whether it gives an amount or a booster.</summary>
    [DDE("type", RVOfferType.Currency)] public RVOfferType type;
    /// <summary>What it gives.</summary>
    [DDE("currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? currency;
    /// <summary>So much of it. 0: it isn't drawn.</summary>
    [DDE("amount", null)] public FormulaBigDouble? amount;
    /// <summary>Which booster.</summary>
    [DDE("booster", null), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string? booster;
    /// <summary>How often it is drawn, compared with the others.</summary>
    [DDE("weight")] public int weight;
}

public enum RVOfferType
{
    Currency = 0,
    Booster = 1,
}
