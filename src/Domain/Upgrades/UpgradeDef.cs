namespace Grellix.Domain;

/// <summary>One upgrade bought with currencies, level by level; its boost groups say what it improves and the key columns say which targets.</summary>
[DDEObject]
[DDEFormula(
    "n", "n_tier", "tier", "unit_level", "{biom_key}_adapt", "*_total_spent", "hero_health", "hero_damage", "hero_speed", "hero_group_fishing",
    "metal_price", "metal_income", "metal_capacity", "metal_price_coef", "metal_income_coef")]
public sealed class UpgradeDef
{
    [DDE("key")] public string key;
    [DDE("order_in_menu", null), DDEFormula] public FormulaBigDouble? orderInMenu;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    [DDE("initial_level", 0)] public int initialLvl;
    /// <summary>The caps of its tiers.</summary>
    [DDE("max_level", DDE.Empty)] public List<int> maxLvl;
    [DDE("show_levels", DDE.Empty)] public List<int> showLevels;
    /// <summary>Sold from this level of its building on.</summary>
    [DDE("required_construction_level", 1)] public int requiredConstructionLevel;
    /// <summary>The building that sells it. Each of its levels opens one more tier.</summary>
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    [DDE("sub_category", null)] public string? subCategory;
    [DDE("store_category", null), DDEExternalKey(typeof(StoreCategoryDef))] public string? storeCategory;
    /// <summary>Of the next level, by currency. "n" is the level that is there.</summary>
    [DDE("price"), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble> price;
    /// <summary>It strengthens this hero. Without it and a group: all.</summary>
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    /// <summary>What it makes better at heroes.</summary>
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
    [DDE("probability_key", null), DDEExternalKey(typeof(ReactorProbabilityDef))] public string? probabilityKey;
    [DDE("probability", null)] public ReactorProbabilityBoostsDef? probabilityUpgrade;
    [DDE("unit_farm_key", null), DDEExternalKey(typeof(UnitFarmDef))] public string? unitFarmKey;
    [DDE("farm", null)] public UnitFarmBoostsDef? unitFarmUpgrade;
    [DDE("crop", null)] public UnitFarmCropBoostsDef? unitFarmCropUpgrade;
    [DDE("freeze_key", null), DDEExternalKey(typeof(FreezeStateDef))] public string? freezeKey;
    [DDE("freeze", null)] public FreezeStateBoostsDef? freezeStateUpgrade;
    [DDE("blaster_key", null), DDEExternalKey(typeof(BlasterDef))] public string? blasterKey;
    [DDE("blaster", null)] public BlasterBoostsDef? blasterUpgrade;
    [DDE("currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? currencyKey;
    [DDE("currency", null)] public CurrencyBoostDef? currencyUpgrade;
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    [DDE("bot", null)] public BotsBoostsDef? botUpgrades;
    [DDE("artefact", null)] public ArtefactPlanBoostsDef? artefactPlanUpgrades;
    [DDE("upgrade_ui", null), DDEAsset(ContentKind.View)] public string? upgradeUi;
    [DDE("upgrade_maxed_ui", null), DDEAsset(ContentKind.View)] public string? upgradeMaxedUi;
    [DDE("upgrade_blocked_ui", null), DDEAsset(ContentKind.View)] public string? upgradeBlockedUi;
    [DDE("upgrade_drop_ui", null), DDEAsset(ContentKind.View)] public string? upgradeDropUi;
    /// <summary>It strengthens all heroes of this group.</summary>
    [DDE("hero_group", null)] public string? heroGroup;
    [DDE("boost_target_tags", null)] public List<BoostTag>? boostTargetTags;
    [DDE("unlock_expression", null)] public FormulaPredicate? unlockPredicate;
    [DDE("condition_expression", null), DDEFormula] public FormulaPredicate? activePredicate;
    [DDE("primary_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? primaryCurrency;
    [DDE("default_value", 0f)] public float defaultValue;
    [DDE("decrease_next_value", 0f)] public float decreaseNextValue;
    /// <summary>Its text is found by this in place of its key.</summary>
    [DDE("upgrade_display_key", null), DDEAsset(ContentKind.Text)] public string? upgradeDisplayKey;
    /// <summary>Names the source that the statistics show.</summary>
    [DDE("upgrade_category_key", null), DDEAsset(ContentKind.Text)] public string? upgradeCategoryKey;
    [DDE("boost_tag_localization_key", null), DDEAsset(ContentKind.Text)] public string? boostTagLocalizationKey;
    [DDE("style", "Default")] public string style;
    /// <summary>Its building doesn't wait for it.</summary>
    [DDE("ignore_for_construction_upgrade", false)] public bool ignoreForConstructionUpgrade;
    [DDE("bg_style", "Default")] public string bgStyle;
    /// <summary>Its value is shown in percent.</summary>
    [DDE("has_percent_output", false)] public bool hasPercentOutput;
    [DDE("boost_zone", null)] public string? boostZone;
    [DDE("reset_on_prestige", false)] public bool resetOnPrestige;
    [DDE("construction_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionKey;
    [DDE("construction_boost", null)] public ConstructionBoostsDef? constructionUpgrade;
    [DDE("hide_in_construction", false)] public bool hideInConstruction;
    [DDE("is_temp_boost", false)] public bool isTempBoost;
    [DDE("ui_multiplier", 1f)] public float uiMultiplier;
    [DDE("visual_group", null)] public string? visualGroup;
    [DDE("leveling_unit_key", null), DDEExternalKey(typeof(UnitDef))] public string? levelingUnitKey;
    [DDE("rv_condition", null), DDEFormula] public FormulaPredicate? rvCondition;
    [DDE("rv_cooldown", 0f)] public float rvCooldown;
    [DDE("rv_cap", 0)] public int rvCap;
    [DDE("unlocks_at_level", 1)] public int unlocksAtLevel;
    [DDE("drop", DDE.Empty)] public List<DropDef> drops;

    /// <summary>The modifier that stands for the upgrade in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(botUpgrades) ?? PrimaryBoost.Of(unitUpgrade) ??
        PrimaryBoost.Of(probabilityUpgrade) ?? PrimaryBoost.Of(freezeStateUpgrade) ?? PrimaryBoost.Of(blasterUpgrade) ??
        PrimaryBoost.Of(unitZoneUpgrade) ?? PrimaryBoost.Of(constructionUpgrade) ?? PrimaryBoost.Of(unitFarmUpgrade) ?? PrimaryBoost.Of(unitFarmCropUpgrade) ?? PrimaryBoost.Of(artefactPlanUpgrades) ??
        PrimaryBoost.Missing(key);
}
