namespace Grellix.Domain;

/// <summary>One contextual offer: when it triggers, for whom, how long it runs, which store item it sells and how it is shown. Rolling, more-same-price and disco offer rows belong to the contextual offer whose "linker" text equals theirs.</summary>
[DDEObject]
public sealed class ContextualOfferDef
{
    [DDE("key")] public string key;
    /// <summary>What must happen for it to begin.</summary>
    [DDE("trigger_point", TriggerCategory.None)] public TriggerCategory triggerPoint;
    /// <summary>What its page looks like and how its parts are taken.</summary>
    [DDE("type", ContextualOfferType.Default)] public ContextualOfferType type;
    /// <summary>On which side of the screen its button stands.</summary>
    [DDE("placement", ContextualOfferPlacement.Default)] public ContextualOfferPlacement placement;
    /// <summary>It ends with this event.</summary>
    [DDE("contextual_event_key", null), DDEExternalKey(typeof(TimedEventDef))] public string? contextualEventKey;
    /// <summary>Of a group only one offer is there at a time.</summary>
    [DDE("group", null)] public string? group;
    /// <summary>Cards, steps and cells with the same text belong to it.</summary>
    [DDE("linker", null)] public string? linker;
    /// <summary>It begins only if this holds at that moment.</summary>
    [DDE("condition_expression", null)] public FormulaPredicate? conditionPredicate;
    /// <summary>The lowest level of the home island at which it begins.</summary>
    [DDE("min_level", null)] public int? minLevel;
    /// <summary>The highest one, unless its group began before.</summary>
    [DDE("max_level", null)] public int? maxLevel;
    /// <summary>Only for those who have bought something, or who never have.</summary>
    [DDE("payer", null)] public bool? payer;
    /// <summary>It ends as soon as this holds.</summary>
    [DDE("end_condition", null)] public FormulaPredicate? endCondition;
    /// <summary>It can begin again once it has ended.</summary>
    [DDE("repeatable", false)] public bool repeatable;
    /// <summary>Only for players for whom this holds.</summary>
    [DDE("user_segmentation", null)] public FormulaPredicate? userSegmentationPredicate;
    /// <summary>Seconds between the right moment and its page.</summary>
    [DDE("delay_after_trigger", 0f)] public float delayAfterTrigger;
    /// <summary>It opens by itself at each start of the game, too.</summary>
    [DDE("show_on_session_start", false)] public bool showOnSessionStart;
    /// <summary>But only at the first one of a day.</summary>
    [DDE("show_only_first_session", false)] public bool showOnlyFirstSession;
    /// <summary>Of several that want to open the highest one does.</summary>
    [DDE("popup_priority", 0)] public int popupPriority;
    /// <summary>Of an offer that begins by the clock.</summary>
    [DDE("start_time", null)] public GameTime? startTime;
    /// <summary>So long it is there.</summary>
    [DDE("duration_hours")] public float durationHours;
    /// <summary>It sells something else each day, and stays until all days are bought.</summary>
    [DDE("day_based", false)] public bool isDayBased;
    /// <summary>How many days it has.</summary>
    [DDE("total_days", 0)] public int totalDays;
    /// <summary>What the second day sells, the third one and so on.</summary>
    [DDE("day_based_following_days_store_item_keys", null), DDEExternalKey(typeof(StoreItemDef), Separator = ",")] public string? dayBasedFollowingDaysStoreItemKeys;
    /// <summary>What it sells. How often that can be bought says how long it is of use.</summary>
    [DDE("store_item_key"), DDEExternalKey(typeof(StoreItemDef))] public string storeItemKey;
    /// <summary>Its price is shown struck out.</summary>
    [DDE("old_purchase_key", ""), DDEExternalKey(typeof(PurchaseDef))] public string oldPurchaseKey;
    /// <summary>Sold beside it. Of a pair: what comes free with it.</summary>
    [DDE("additional_store_items", DDE.Empty), DDEExternalKey(typeof(StoreItemDef))] public List<string> additionalStoreItems;
    /// <summary>Shown when the page is closed.</summary>
    [DDE("focus_construction_on_close", null), DDEExternalKey(typeof(ConstructionDef))] public string? focusConstructionOnClose;
    /// <summary>Said there.</summary>
    [DDE("focus_message", null), DDEAsset(ContentKind.FocusText)] public string? focusMessage;
    /// <summary>Where its button to the shop leads.</summary>
    [DDE("store_category_on_open", null), DDEExternalKey(typeof(StoreCategoryDef))] public string? storeCategoryOnOpen;
    /// <summary>The look of its cards or steps.</summary>
    [DDE("item_template", null), DDEAsset(ContentKind.View)] public string? itemTemplate;
    /// <summary>The look of its button. Without one it has none.</summary>
    [DDE("button_template", null), DDEAsset(ContentKind.View)] public string? buttonTemplate;
    /// <summary>The look of its page.</summary>
    [DDE("popup_template", null), DDEAsset(ContentKind.View)] public string? popupTemplate;
    /// <summary>Its look above the shop.</summary>
    [DDE("store_header_template", null), DDEAsset(ContentKind.View)] public string? storeHeaderTemplate;
    /// <summary>On which page of the shop.</summary>
    [DDE("store_header_page", -1)] public int storeHeaderPage;
    /// <summary>How much more one gets.</summary>
    [DDE("discount_tag_amount", null)] public string? discountTagAmount;
    /// <summary>What one gets for the same price otherwise.</summary>
    [DDE("old_drop_amount", null)] public BigDouble? oldDropAmount;
    [DDE("is_sale", false)] public bool isSale;
    /// <summary>Of an offer that waits for a blow: by this unit.</summary>
    [DDE("killed_by_unit", null), DDEExternalKey(typeof(UnitDef))] public string? killedByUnit;
    /// <summary>Of one that waits for a page to close: this one.</summary>
    [DDE("popup_key", null), DDEAsset(ContentKind.View)] public string? popupKey;
    /// <summary>Of one that waits for a quest: this one.</summary>
    [DDE("quest_key", null), DDEExternalKey(typeof(QuestDef))] public string? questKey;
    /// <summary>Of one that waits for experience: so much.</summary>
    [DDE("exp_needed", 0f)] public float expNeeded;
    /// <summary>Its cards bring stars, which fill a bar.</summary>
    [DDE("has_loading_bar", false)] public bool hasLoadingBar;
    /// <summary>The stars that each level of the bar needs.</summary>
    [DDE("progress_levels", DDE.Empty)] public List<int> progressLevels;
    /// <summary>How many of the following rewards each level pays.</summary>
    [DDE("reward_count_per_level", DDE.Empty)] public List<int> rewardsCountPerLevel;
    /// <summary>Those of all levels, one after the other.</summary>
    [DDE("drops_on_level_completion", DDE.Empty)] public List<DropDef> dropsOnLevelCompletion;
}

public enum TriggerCategory
{
    None = 0,
    Death = 1,
    ResourceCollected = 2,
    DateTime = 3,
    LevelUp = 4,
    KilledBy = 5,
    ExpGained = 6,
    Interstitial = 7,
    TimedEventStarted = 8,
    OnPopupClose = 9,
    OnQuestStarted = 10,
}

public enum ContextualOfferType
{
    Default = 0,
    OnePlusOne = 1,
    Sale = 2,
    Multioffer = 3,
    RollingOffer = 4,
    MoreForSamePrice = 5,
    DiscoOffer = 6,
}

public enum ContextualOfferPlacement
{
    Default = 0,
    Left = 1,
}
