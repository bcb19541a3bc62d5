/*
 * Binds one row of the ad offer table to fields, with the attributes giving the column, its
 * fallback and, for keys, the table they point into.
 */
namespace Grellix.Domain;

/// <summary>One ad offer: a currency amount granted for watching a rewarded ad, with its conditions and timing.</summary>
[DDEObject]
public sealed class AdOfferContentDef
{
    [DDE("key")] public string key;
    [DDE("is_needable", false)] public bool isNeedable;
    [DDE("offer_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? offerCurrency;
    [DDE("min_playtime")] public BigDouble minPlaytime;
    [DDE("min_currency", 0)] public BigDouble minCurrency;
    /// <summary>
    /// A formula, like the two times below, so there is no amount until it is evaluated.
    /// </summary>
    [DDE("offer")] public FormulaBigDouble offer;
    /// <summary>
    /// Null without a condition, so check before evaluating.
    /// </summary>
    [DDE("condition_expression", null)] public FormulaPredicate? availablePredicate;
    [DDE("active_time")] public FormulaBigDouble activeTime;
    [DDE("delay_after")] public FormulaBigDouble delayAfter;
    [DDE("ad_offer_key")] public string adOfferKey;
    [DDE("needable_upgrades", DDE.Empty), DDEExternalKey(typeof(UpgradeDef))] public List<string> needableUpgrades;
    [DDE("needable_currencies", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public List<string> needableCurrencies;
}
