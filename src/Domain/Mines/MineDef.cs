namespace Grellix.Domain;

/// <summary>One mine that produces a currency over wall-clock time.</summary>
[DDEObject]
public sealed class MineDef
{
    [DDE("key")] public string key;
    /// <summary>What it makes.</summary>
    [DDE("currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? minesCurrencyKey;
    /// <summary>How much it holds.</summary>
    [DDE("capacity", 0)] public BigDouble baseMinesCapacity;
    /// <summary>How much it makes in the time that "rate_type" names.</summary>
    [DDE("rate", 0)] public BigDouble baseMinesRate;
    /// <summary>Seconds, minutes, hours or days.</summary>
    [DDE("rate_type", RateType.Minutes)] public RateType rateType;
    [DDE("max_price", 0)] public BigDouble maxPrice;
    [DDE("max_income", 0)] public BigDouble maxIncome;
    [DDE("condition_expression", null)] public FormulaPredicate? activePredicate;
    /// <summary>Its row in the popup of its building.</summary>
    [DDE("UI_template"), DDEAsset(ContentKind.View)] public string UiTemplate;
    [DDE("title_key", null), DDEAsset(ContentKind.Text)] public string? titleKey;
    [DDE("currency_icon", null), DDEAsset(ContentKind.Picture)] public string? currencyIcon;
    /// <summary>The building in which it works.</summary>
    [DDE("construction_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionKey;
    /// <summary>What is put in and turned into its currency.</summary>
    [DDE("investment_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? investmentCurrency;
    [DDE("production_time", 0f)] public float productionTime;
    /// <summary>How much of what was put in it turns in a second.</summary>
    [DDE("production_speed", 0f)] public float productionSpeed;
    /// <summary>What it makes belongs to the player at once.</summary>
    [DDE("auto_collect", false)] public bool autoCollect;
    /// <summary>It has no row in the popup.</summary>
    [DDE("hide_in_construction", false)] public bool hideInConstruction;
    /// <summary>What skipping one minute costs.</summary>
    [DDE("skip_price", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble>? skipPrice;
    /// <summary>A video brings what it makes in so many seconds.</summary>
    [DDE("skip_seconds_by_ad", 0)] public int skipSecondsByAd;
    [DDE("ad_offer_amount", null)] public FormulaBigDouble? adOfferAmountFormula;
    [DDE("pin_to_footer", false)] public bool pinToFooter;
    [DDE("rv_skip_time", null)] public FormulaBigDouble? rvSkipTimeFormula;
    [DDE("rv_skip_cap", null)] public FormulaBigDouble? rvSkipCapFormula;
    [DDE("rv_skip_cooldown", null)] public FormulaBigDouble? rvSkipCooldownFormula;
    /// <summary>For a short film the mine brings so many times as much of what lies there.</summary>
    [DDE("rv_multiplier", null)] public FormulaBigDouble? rvMultiplierFormula;
    /// <summary>So many such films in the time below.</summary>
    [DDE("rv_multiplier_cap", null)] public FormulaBigDouble? rvMultiplierCapFormula;
    /// <summary>In seconds, from the first of them on.</summary>
    [DDE("rv_multiplier_cooldown", null)] public FormulaBigDouble? rvMultiplierCooldownFormula;
}

public enum RateType
{
    Seconds = 1,
    Minutes = 2,
    Hours = 3,
    Days = 86400,
}
