namespace Grellix.Domain;

/// <summary>One exchange of a currency for another in the shop.</summary>
[DDEObject]
public sealed class CurrencyPurchaseDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>What is paid with.</summary>
    [DDE("price_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? priceCurrency;
    /// <summary>So much of it.</summary>
    [DDE("price")] public BigDouble price;
    /// <summary>What one gets.</summary>
    [DDE("reward_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? rewardCurrency;
    /// <summary>So much of it. "gps_Money" is a minute's income.</summary>
    [DDE("reward", null)] public FormulaBigDouble? reward;
    /// <summary>It is offered once he has ever collected so much of it,</summary>
    [DDE("min_reward_currency", 0)] public BigDouble minRewardCurrency;
    /// <summary>and earns so much of it in a minute.</summary>
    [DDE("min_reward_gps", 0)] public BigDouble minRewardGps;
    /// <summary>Until it can be bought again.</summary>
    [DDE("delay_seconds", 0)] public float delaySeconds;
}
