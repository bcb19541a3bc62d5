namespace Grellix.Domain;

/// <summary>One exchange of a currency for another in the shop.</summary>
[DDEObject]
public sealed class CurrencyPurchaseDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("price_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? priceCurrency;
    [DDE("price")] public BigDouble price;
    [DDE("reward_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? rewardCurrency;
    [DDE("reward", null)] public FormulaBigDouble? reward;
    [DDE("min_reward_currency", 0)] public BigDouble minRewardCurrency;
    [DDE("min_reward_gps", 0)] public BigDouble minRewardGps;
}
