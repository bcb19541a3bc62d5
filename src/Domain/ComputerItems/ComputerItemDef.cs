namespace Grellix.Domain;

/// <summary>One computer item: a rolled boost with its targets, re-roll price and reset time.</summary>
[DDEObject, DDEFormula("n", "rarity", IsShared = false)]
public sealed class ComputerItemDef
{
    [DDE("key")] public string key;
    /// <summary>The building that holds it.</summary>
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    /// <summary>Of a roll of this slot alone. "n" counts those of the whole computer, "roll_count" all of this slot.</summary>
    [DDE("roll_price"), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n", "roll_count", IsShared = false)] public Dictionary<string, FormulaBigDouble> rollPrice;
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    [DDE("hero", null)] public HeroBoostsDef? heroUpgrade;
    [DDE("mine_key", null), DDEExternalKey(typeof(MineDef))] public string? mineKey;
    [DDE("mine_keys", null), DDEExternalKey(typeof(MineDef), Separator = ";")] public string? mineKeys;
    [DDE("mine_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? mineCurrency;
    [DDE("mine", null)] public MineBoostsDef? mineUpgrade;
    [DDE("unit_key", null), DDEExternalKey(typeof(UnitDef))] public string? unitKey;
    [DDE("unit_keys", null), DDEExternalKey(typeof(UnitDef), Separator = ";")] public string? unitKeys;
    [DDE("unit", null)] public UnitBoostsDef? unitUpgrade;
    [DDE("unit_zone_key", null), DDEExternalKey(typeof(UnitZoneDef))] public string? unitZoneKey;
    [DDE("unit_zone", null)] public UnitZoneBoostsDef? unitZoneUpgrade;
    [DDE("currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? currencyKey;
    [DDE("currency", null)] public CurrencyBoostDef? currencyUpgrade;
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    [DDE("boost_target_tags", null)] public List<BoostTag>? boostTargetTags;
    [DDE("construction_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionKey;
    [DDE("construction_boost", null)] public ConstructionBoostsDef? constructionUpgrade;
    [DDE("boost_zone", null)] public string? boostZone;
    [DDE("sub_category", null)] public string? subCategory;
    /// <summary>Its value is a share, and is shown in percent.</summary>
    [DDE("has_percent_output", false)] public bool hasPercentOutput;
    /// <summary>Seconds from the choice to the next free roll.</summary>
    [DDE("reset_seconds", 0)] public int resetSeconds;
    /// <summary>So often a roll of this slot alone draws. The best draw counts.</summary>
    [DDE("roll_progress", null), DDEFormula("n", "roll_count", IsShared = false)] public FormulaBigDouble? rollProgress;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(unitUpgrade) ??
        PrimaryBoost.Of(unitZoneUpgrade) ?? PrimaryBoost.Of(constructionUpgrade) ?? PrimaryBoost.Missing(key);
}
