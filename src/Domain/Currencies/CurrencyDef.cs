namespace Grellix.Domain;

/// <summary>One currency: the resources that constructions pay and prices take.</summary>
[DDEObject]
public sealed class CurrencyDef
{
    [DDE("key")] public string key;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    /// <summary>Primary ones have a counter on the screen, secondary ones stand in the drawer, those of a feature only in its menus.</summary>
    [DDE("category", CurrencyCategory.None)] public CurrencyCategory category;
    /// <summary>The building that buys it.</summary>
    [DDE("sale_construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? saleConstruction;
    /// <summary>The buildings that take it, the most important one first. None: it is the money of a land, or good for everything.</summary>
    [DDE("taken_by", DDE.Empty), DDEExternalKey(typeof(ConstructionDef))] public List<string> takenBy;
    /// <summary>It is lost with the load when the creature dies.</summary>
    [DDE("lose_on_death", false)] public bool loseOnDeath;
    /// <summary>It was given up. What one of it is worth today; whoever still has some gets that at the next start.</summary>
    [DDE("became", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble>? became;
    [DDE("is_special", false)] public bool isSpecial;
    [DDE("instant_drop", false)] public bool instantDrop;
    [DDE("max_amount", 0)] public BigDouble maxAmount;
    /// <summary>What hunting brings of it in a minute to whoever has just come to its land. Fixed prizes are measured by it. 0: nobody hunts for it.</summary>
    [DDE("first_income", 0)] public BigDouble firstIncome;
    /// <summary>The quest that it counts for.</summary>
    [DDE("quest", null), DDEExternalKey(typeof(QuestDef))] public string? quest;
    /// <summary>Its counter leads to the cards of this group in the shop.</summary>
    [DDE("store_group", null)] public string? storeGroup;
    /// <summary>It belongs to a quest.</summary>
    [DDE("is_quest", false)] public bool isQuest;
    /// <summary>An event counts catches in it. So nothing that raises the pay of animals raises it, and each run begins without any.</summary>
    [DDE("is_event", false)] public bool isEvent;
    /// <summary>It says how many were beaten. So nothing that raises the pay of animals raises it.</summary>
    [DDE("counts_catches", false)] public bool countsCatches;
    /// <summary>Whoever pays it pays as much of this one, too: the load shows only that.</summary>
    [DDE("comes_with", null), DDEExternalKey(typeof(CurrencyDef))] public string? comesWith;
    [DDE("affected_by_cheats", false)] public bool affectedByCheats;
    [DDE("affected_by_scale", false)] public bool affectedByScale;
    [DDE("boost_tag", null)] public BoostTag? boostTag;
    /// <summary>What pays for it in place of a short film.</summary>
    [DDE("skip_reward_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? skipRewardCurrency;
    /// <summary>What flies to the player when he gets some.</summary>
    [DDE("world_effect_template", null), DDEAsset(ContentKind.WorldTemplate)] public string? worldEffectTemplate;
    [DDE("drop_ui_template", null), DDEAsset(ContentKind.View)] public string? dropUITemplate;
    /// <summary>The biome in which its counter stands on the screen.</summary>
    [DDE("show_zone", null), DDEExternalKey(typeof(BiomDef))] public string? showZone;
    /// <summary>Its counter stands on the screen in Frostcap, where those of home go into the drawer.</summary>
    [DDE("is_winter", false)] public bool isWinter;

    /// <summary>It buys whatever a land sells. Of such there are few.</summary>
    public bool IsMoney => category == CurrencyCategory.Primary || category == CurrencyCategory.Secondary && takenBy.Count == 0;
}

public enum CurrencyCategory
{
    None = 0,
    Primary = 1,
    Secondary = 2,
    Quest = 3,
    TreasureKey = 4,
    Feature = 5,
}
