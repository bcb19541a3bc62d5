namespace Grellix.Domain;

/// <summary>One contextual offer: when it triggers, for whom, how long it runs, which store item it sells and how it is shown. Rolling, more-same-price and disco offer rows belong to the contextual offer whose "linker" text equals theirs.</summary>
[DDEObject]
public sealed class ContextualOfferDef
{
    [DDE("key")] public string key;
    [DDE("trigger_point", TriggerCategory.None)] public TriggerCategory triggerPoint;
    [DDE("type", ContextualOfferType.Default)] public ContextualOfferType type;
    [DDE("placement", ContextualOfferPlacement.Default)] public ContextualOfferPlacement placement;
    [DDE("contextual_event_key", null), DDEExternalKey(typeof(TimedEventDef))] public string? contextualEventKey;
    [DDE("group", null)] public string? group;
    [DDE("linker", null)] public string? linker;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionPredicate;
    [DDE("min_level", null)] public int? minLevel;
    [DDE("max_level", null)] public int? maxLevel;
    [DDE("payer", null)] public bool? payer;
    [DDE("end_condition", null)] public FormulaPredicate? endCondition;
    [DDE("repeatable", false)] public bool repeatable;
    [DDE("user_segmentation", null)] public FormulaPredicate? userSegmentationPredicate;
    [DDE("delay_after_trigger", 0f)] public float delayAfterTrigger;
    [DDE("show_on_session_start", false)] public bool showOnSessionStart;
    [DDE("show_only_first_session", false)] public bool showOnlyFirstSession;
    [DDE("popup_priority", 0)] public int popupPriority;
    [DDE("start_time")] public GameTime startTime;
    [DDE("duration_hours")] public float durationHours;
    [DDE("day_based", false)] public bool isDayBased;
    [DDE("total_days", 0)] public int totalDays;
    [DDE("day_based_following_days_store_item_keys", null), DDEExternalKey(typeof(StoreItemDef), Separator = ",")] public string? dayBasedFollowingDaysStoreItemKeys;
    [DDE("store_item_key"), DDEExternalKey(typeof(StoreItemDef))] public string storeItemKey;
    [DDE("old_purchase_key", ""), DDEExternalKey(typeof(PurchaseDef))] public string oldPurchaseKey;
    [DDE("additional_store_items", DDE.Empty), DDEExternalKey(typeof(StoreItemDef))] public List<string> additionalStoreItems;
    [DDE("focus_construction_on_close", null), DDEExternalKey(typeof(ConstructionDef))] public string? focusConstructionOnClose;
    [DDE("focus_message", null), DDEAsset(ContentKind.FocusText)] public string? focusMessage;
    [DDE("store_category_on_open", null), DDEExternalKey(typeof(StoreCategoryDef))] public string? storeCategoryOnOpen;
    [DDE("item_template", null), DDEAsset(ContentKind.View)] public string? itemTemplate;
    [DDE("button_template", null), DDEAsset(ContentKind.View)] public string? buttonTemplate;
    [DDE("popup_template", null), DDEAsset(ContentKind.View)] public string? popupTemplate;
    [DDE("store_header_template", null), DDEAsset(ContentKind.View)] public string? storeHeaderTemplate;
    [DDE("store_header_page", -1)] public int storeHeaderPage;
    [DDE("discount_tag_amount", null)] public string? discountTagAmount;
    [DDE("old_drop_amount", null)] public BigDouble? oldDropAmount;
    [DDE("is_sale", false)] public bool isSale;
    [DDE("killed_by_unit", null), DDEExternalKey(typeof(UnitDef))] public string? killedByUnit;
    [DDE("popup_key", null), DDEAsset(ContentKind.View)] public string? popupKey;
    [DDE("quest_key", null), DDEExternalKey(typeof(QuestDef))] public string? questKey;
    [DDE("exp_needed", 0f)] public float expNeeded;
    [DDE("has_loading_bar", false)] public bool hasLoadingBar;
    [DDE("progress_levels", DDE.Empty)] public List<int> progressLevels;
    [DDE("reward_count_per_level", DDE.Empty)] public List<int> rewardsCountPerLevel;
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
