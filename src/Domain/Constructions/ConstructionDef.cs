namespace Grellix.Domain;

/// <summary>One construction of a location: where it stands, how it looks, its levels, prices, boosts, prestige and investigations.</summary>
[DDEObject, DDEFormula("n", "has_any_active_mine_in_construction", "roll_count", "{biom_key}_Ratio")]
public sealed class ConstructionDef
{
    [DDE("key")] public string key;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    [DDE("location_zone", null), DDEConstant(typeof(CoreConstants.LocationZones))] public string? locationZone;
    /// <summary>It buys what this other building buys. Without it: what currencies name it as their "sale_construction".</summary>
    [DDE("sale_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? saleConstructionKey;
    /// <summary>How other features find it.</summary>
    [DDE("category", ConstructionCategory.None)] public ConstructionCategory category;
    [DDE("pos_x")] public float posX;
    [DDE("pos_z")] public float posZ;
    /// <summary>From how far its sign opens and a load is sold.</summary>
    [DDE("radius")] public float radius;
    [DDE("visual_scale", 1f)] public float visualScale;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    /// <summary>A sign with a template of its own, in place of "world_UI_key".</summary>
    [DDE("world_UI", null), DDEAsset(ContentKind.View)] public string? worldUiTemplate;
    /// <summary>Which sign hovers over it. Without one there is none.</summary>
    [DDE("world_UI_key", null), DDEConstant(typeof(CoreConstants.WorldUIKeys))] public string? worldUiKey;
    /// <summary>How a level of it looks among rewards.</summary>
    [DDE("upgrade_drop_ui", null), DDEAsset(ContentKind.View)] public string? upgradeDropUi;
    [DDE("world_UI_offset_Y", 0f)] public float worldUiOffsetY;
    /// <summary>Further signs below the first one.</summary>
    [DDE("additional_world_UI_keys", DDE.Empty), DDEConstant(typeof(CoreConstants.WorldUIKeys))] public List<string> additionalWorldUIKeys;
    /// <summary>The panel at the top of its popup.</summary>
    [DDE("header_ui_key", null), DDEConstant(typeof(CoreConstants.HeaderUIKeys))] public string? headerUiKey;
    /// <summary>In a new game.</summary>
    [DDE("initial_level")] public int initialLvl;
    /// <summary>The level at which nothing more can be bought.</summary>
    [DDE("max_level")] public int maxLvl;
    /// <summary>What the player carries also pays its first level, as if it were sold: nobody is there yet who could take it home for him.</summary>
    [DDE("takes_load", false)] public bool takesLoad;
    /// <summary>The price of each level by currency, the first one first.</summary>
    [DDE("upgrade_cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDoubleList> upgradePrice;
    [DDE("upgrade_subcategory_requirements", DDE.Empty), DDEExternalKey(typeof(UpgradeDef), Column = "sub_category")] public Dictionary<string, FormulaBigDoubleList> upgradeSubcategoriesRequirements;
    /// <summary>What it makes better at heroes, by their keys. "n" is its level.</summary>
    [DDE("hero", DDE.Empty), DDEExternalKey(typeof(HeroDef)), DDEFormula("n", "has_any_active_mine_in_construction", "prestige")] public Dictionary<string, HeroBoostsDef> heroUpgrades;
    /// <summary>How much it helps the creature to adapt to the biome of "biom_key".</summary>
    [DDE("biom", null), DDEFormula("n", "has_any_active_mine_in_construction", "prestige")] public BiomBoostsDef? biomUpgrade;
    /// <summary>The biome in which it stands, and to which it helps to adapt.</summary>
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    /// <summary>Its sign opens this other building.</summary>
    [DDE("open_construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? openConstruction;
    /// <summary>What it makes better at its mines.</summary>
    [DDE("mine", null), DDEFormula("n", "has_any_active_mine_in_construction", "prestige")] public MineBoostsDef? mineUpgrade;
    [DDE("currency", null), DDEFormula("n", "has_any_active_mine_in_construction", "prestige")] public CurrencyBoostDef? currencyBoostDef;
    [DDE("currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? currencyKey;
    /// <summary>What each level brings beside its effects, from the first one on.</summary>
    [DDE("drop_rewards", DDE.Empty)] public List<DropDef> dropRewards;
    /// <summary>What each level changes about kinds of units.</summary>
    [DDE("unit", DDE.Empty), DDEExternalKey(typeof(UnitDef)), DDEFormula("n", "has_any_active_mine_in_construction", "prestige")] public Dictionary<string, UnitBoostsDef> unitsUpgrades;
    [DDE("condition_expression", null)] public FormulaPredicate? activePredicate;
    /// <summary>Its first level can be bought while this holds.</summary>
    [DDE("build_condition", null), DDEFormula] public FormulaPredicate? buildCondition;
    /// <summary>Which special rows its popup gets.</summary>
    [DDE("feature_type", FeatureType.Default)] public FeatureType featureType;
    [DDE("upgrade_expression", null), DDEFormula] public FormulaPredicate? upgradeExpression;
    /// <summary>Its popup shows how many upgrades the next level still wants while this holds.</summary>
    [DDE("show_progress_condition", null), DDEFormula] public FormulaPredicate? showProgressCondition;
    /// <summary>Its next level doesn't wait for the upgrades that it sells.</summary>
    [DDE("ignore_upgrades_on_upgrade", false)] public bool ignoreUpgradesOnUpgrade;
    /// <summary>An arrow can lead to it.</summary>
    [DDE("has_world_pointer", false)] public bool hasWorldPointer;
    [DDE("scale_expression", null)] public FormulaBigDouble? scaleExpression;
    /// <summary>What it makes, and what can be turned into lasting goods.</summary>
    [DDE("prestige_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? prestigeCurrency;
    /// <summary>The lasting goods.</summary>
    [DDE("prestige_reward_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? prestigeRewardCurrency;
    /// <summary>So much must have been made since the last time.</summary>
    [DDE("min_amount_for_prestige", null)] public FormulaBigDouble? minAmountForPrestige;
    /// <summary>How much one gets for it.</summary>
    [DDE("prestige_reward_amount", null)] public FormulaBigDouble? prestigeRewardAmount;
    /// <summary>How fast they run. 1 is as long as their tables say.</summary>
    [DDE("investigation_speed", null)] public FormulaBigDouble? investigationSpeed;
    /// <summary>How many researches run in it side by side.</summary>
    [DDE("active_investigation_count", null)] public FormulaBigDouble? activeInvestigationCount;
    /// <summary>What new parts of its computer bring that cost nothing.</summary>
    [DDE("drop_on_pc_assemble", null)] public DropDef? dropOnPCAssemble;
    /// <summary>The tab with its computer opens at this level.</summary>
    [DDE("required_computer_level", null)] public int requiredComputerLevel;
    /// <summary>Of a whole new computer. "roll_count" counts those since the last choice.</summary>
    [DDE("roll_price", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble> rollPrice;
    /// <summary>The ring into which it calls its boss.</summary>
    [DDE("spawn_unit_zone_key", null), DDEExternalKey(typeof(UnitZoneDef))] public string? spawnUnitZoneKey;
    /// <summary>How large it is for the view that shows it, along each axis: "x;y;z". From larger things the view stays farther away.</summary>
    [DDE("focus_scale", null)] public string? focusScale;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.OfFirst(heroUpgrades.Values) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.OfFirst(unitsUpgrades.Values) ??
        PrimaryBoost.Of(currencyBoostDef) ?? PrimaryBoost.Of(biomUpgrade) ?? PrimaryBoost.Missing(key);

    /// <summary>How large the creature is in the biome with that level, in per cent. Null: it doesn't grow by it.</summary>
    public BigDouble? SizeAt(int level)
    {
        if (biomUpgrade?.adaptationPercent?.additive is not { } size) return null;
        var context = new FormulaContext<BigDouble>(null, static _ => static () => BigDouble.Zero);
        context.RegisterVariable("n", () => level);
        return size.Calc(context);
    }

    /// <summary>The first level with which it is so large, or else the last one.</summary>
    public int LevelOfSize(int size, int from = 1)
    {
        var level = from;
        while (level < maxLvl && SizeAt(level) < size) level++;
        return level;
    }
}

public enum ConstructionCategory
{
    None = 0,
    Quest = 1,
    Mine = 2,
    MedalShop = 3,
    Campfire = 4,
    EventBase = 5,
    LabBase = 6,
}

public enum FeatureType
{
    Default = 0,
    Draymor = 1,
    Rocket = 2,
    Winter = 3,
    ManualMine = 4,
    LevelBosses = 5,
}
