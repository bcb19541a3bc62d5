namespace Grellix.Domain;

/// <summary>One upgrade bought with currencies, level by level; its boost groups say what it improves and the key columns say which targets.</summary>
[DDEObject]
[DDEFormula(
    "n", "n_tier", "tier", "unit_level", "{biom_key}_adapt", "*_total_spent", "hero_health", "hero_damage", "hero_speed", "hero_load", "hero_group_fishing",
    "metal_price", "metal_income", "metal_capacity", "metal_price_coef", "metal_income_coef")]
public sealed class UpgradeDef : BoostAimsDef
{
    [DDE("key")] public string key;
    /// <summary>Smaller ones stand first.</summary>
    [DDE("order_in_menu", null), DDEFormula] public FormulaBigDouble? orderInMenu;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    /// <summary>In a new game.</summary>
    [DDE("initial_level", 0)] public int initialLvl;
    /// <summary>The caps of its tiers.</summary>
    [DDE("max_level", DDE.Empty)] public List<int> maxLvl;
    [DDE("show_levels", DDE.Empty)] public List<int> showLevels;
    /// <summary>Sold from this level of its building on.</summary>
    [DDE("required_construction_level", 1)] public int requiredConstructionLevel;
    /// <summary>The building that sells it. Each of its levels opens one more tier.</summary>
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    [DDE("store_category", null), DDEExternalKey(typeof(StoreCategoryDef))] public string? storeCategory;
    /// <summary>Of the next level, by currency. "n" is the level that is there.</summary>
    [DDE("price"), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble> price;
    /// <summary>The chance of a reactor that it makes better.</summary>
    [DDE("probability_key", null), DDEExternalKey(typeof(ReactorProbabilityDef))] public string? probabilityKey;
    /// <summary>And by how much.</summary>
    [DDE("probability", null)] public ReactorProbabilityBoostsDef? probabilityUpgrade;
    /// <summary>The farm that it makes better. Without it: all.</summary>
    [DDE("unit_farm_key", null), DDEExternalKey(typeof(UnitFarmDef))] public string? unitFarmKey;
    /// <summary>And in what.</summary>
    [DDE("farm", null)] public UnitFarmBoostsDef? unitFarmUpgrade;
    /// <summary>What it makes better at that unit in farms.</summary>
    [DDE("crop", null)] public UnitFarmCropBoostsDef? unitFarmCropUpgrade;
    /// <summary>Whose way to freeze it strengthens.</summary>
    [DDE("freeze_key", null), DDEExternalKey(typeof(FreezeStateDef))] public string? freezeKey;
    /// <summary>What it makes better at that.</summary>
    [DDE("freeze", null)] public FreezeStateBoostsDef? freezeStateUpgrade;
    /// <summary>The blaster that it makes better.</summary>
    [DDE("blaster_key", null), DDEExternalKey(typeof(BlasterDef))] public string? blasterKey;
    /// <summary>And in what.</summary>
    [DDE("blaster", null)] public BlasterBoostsDef? blasterUpgrade;
    /// <summary>What it makes better at helpers, and how many there are.</summary>
    [DDE("bot", null)] public BotsBoostsDef? botUpgrades;
    /// <summary>What it adds to the crabs' work while the game is closed, with all its levels: in minutes of the player's own income.</summary>
    [DDE("night_minutes", null)] public FormulaBigDouble? nightMinutes;
    /// <summary>What it makes better at all artefact plans.</summary>
    [DDE("artefact", null)] public ArtefactPlanBoostsDef? artefactPlanUpgrades;
    [DDE("upgrade_ui", null), DDEAsset(ContentKind.View)] public string? upgradeUi;
    [DDE("upgrade_maxed_ui", null), DDEAsset(ContentKind.View)] public string? upgradeMaxedUi;
    [DDE("upgrade_blocked_ui", null), DDEAsset(ContentKind.View)] public string? upgradeBlockedUi;
    [DDE("upgrade_drop_ui", null), DDEAsset(ContentKind.View)] public string? upgradeDropUi;
    [DDE("unlock_expression", null)] public FormulaPredicate? unlockPredicate;
    [DDE("condition_expression", null), DDEFormula] public FormulaPredicate? activePredicate;
    /// <summary>It has no end, so nobody is led to it before its building sells nothing else for the same currency. Else it would take what the others need.</summary>
    [DDE("comes_last", false)] public bool comesLast;
    [DDE("primary_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? primaryCurrency;
    /// <summary>Added to the present value that is shown: what is there without it.</summary>
    [DDE("default_value", 0f)] public float defaultValue;
    /// <summary>Taken from the next value that is shown.</summary>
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
    /// <summary>It begins anew when its building's goods are turned into lasting ones.</summary>
    [DDE("reset_on_prestige", false)] public bool resetOnPrestige;
    /// <summary>Its building's popup has no row for it.</summary>
    [DDE("hide_in_construction", false)] public bool hideInConstruction;
    /// <summary>It ends by itself.</summary>
    [DDE("is_temp_boost", false)] public bool isTempBoost;
    [DDE("ui_multiplier", 1f)] public float uiMultiplier;
    [DDE("visual_group", null)] public string? visualGroup;
    /// <summary>Its level is how often this unit was caught.</summary>
    [DDE("leveling_unit_key", null), DDEExternalKey(typeof(UnitDef))] public string? levelingUnitKey;
    /// <summary>A video gives a level while this holds.</summary>
    [DDE("rv_condition", null), DDEFormula] public FormulaPredicate? rvCondition;
    /// <summary>Seconds until the next video is offered.</summary>
    [DDE("rv_cooldown", 0f)] public float rvCooldown;
    /// <summary>How many levels videos give in a day. One number for all basic upgrades.</summary>
    [DDE("rv_cap", 0)] public int rvCap;
    /// <summary>The level of the place from which it is sold, counted in the old way.</summary>
    [DDE("unlocks_at_level", 1)] public int unlocksAtLevel;
    [DDE("drop", DDE.Empty)] public List<DropDef> drops;

    /// <summary>The most that a level from outside counts. Of an upgrade without an end nobody could ever pay more.</summary>
    internal int HighestLevel => maxLvl.Count == 0 ? 100 : maxLvl.Max();

    /// <summary>The modifier that stands for the upgrade in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(botUpgrades) ?? PrimaryBoost.Of(unitUpgrade) ??
        PrimaryBoost.Of(probabilityUpgrade) ?? PrimaryBoost.Of(freezeStateUpgrade) ?? PrimaryBoost.Of(blasterUpgrade) ??
        PrimaryBoost.Of(unitZoneUpgrade) ?? PrimaryBoost.Of(constructionUpgrade) ?? PrimaryBoost.Of(unitFarmUpgrade) ?? PrimaryBoost.Of(unitFarmCropUpgrade) ?? PrimaryBoost.Of(artefactPlanUpgrades) ??
        PrimaryBoost.Missing(key);
}
