namespace Grellix.Domain;

/// <summary>One shop item; its type says which purchase key column applies.</summary>
[DDEObject]
public sealed class StoreItemDef
{
    [DDE("key")] public string key;
    [DDE("location", null), DDEExternalKey(typeof(LocationDef))] public string? location;
    /// <summary>How it is paid, and which of the keys below counts.</summary>
    [DDE("item_type")] public StoreItemType itemType;
    /// <summary>Where it stands.</summary>
    [DDE("category"), DDEExternalKey(typeof(StoreCategoryDef))] public string category;
    /// <summary>The counters of currencies with the same group lead here.</summary>
    [DDE("store_group", null)] public string? storeGroup;
    /// <summary>A card of its own, where the usual one of its type doesn't do.</summary>
    [DDE("ui_template", null), DDEAsset(ContentKind.View)] public string? uiTemplate;
    /// <summary>What money buys.</summary>
    [DDE("iap_purchase_key", null), DDEExternalKey(typeof(PurchaseDef))] public string? iapPurchaseKey;
    /// <summary>The pack of currency.</summary>
    [DDE("currency_purchase_key", null), DDEExternalKey(typeof(CurrencyPurchaseDef))] public string? currencyPurchaseKey;
    /// <summary>What a currency of the game buys.</summary>
    [DDE("purchase_for_currency_key", null), DDEExternalKey(typeof(PurchaseForCurrencyDef))] public string? purchaseForCurrencyKey;
    /// <summary>The card that works for a time.</summary>
    [DDE("timed_card_key", null), DDEExternalKey(typeof(TimedCardDef))] public string? timedCardKey;
    /// <summary>The gift.</summary>
    [DDE("store_gift_key", null), DDEExternalKey(typeof(StoreGiftDef))] public string? storeGiftKey;
    /// <summary>The upgrade.</summary>
    [DDE("upgrade_key", null), DDEExternalKey(typeof(UpgradeDef))] public string? upgradeKey;
    /// <summary>What one gets besides what is bought.</summary>
    [DDE("extra_drops", DDE.Empty)] public List<DropDef> extraDrops;
    /// <summary>So many seconds after it was first seen it goes. 0: it stays.</summary>
    [DDE("life_time", 0f)] public float lifeTime;
    /// <summary>It can be bought so often. 0: always.</summary>
    [DDE("can_buy_count", 0)] public int canBuyCount;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>Its card says that it is new.</summary>
    [DDE("has_new_mention", false)] public bool hasNewMention;
    [DDE("currency_ui_template", null), DDEAsset(ContentKind.View)] public List<string>? currencyUiTemplate;
    /// <summary>The picture of its card, where its own key has none.</summary>
    [DDE("icon_key", null), DDEAsset(ContentKind.Picture)] public string? iconKey;
    /// <summary>It isn't offered where a price can't be paid.</summary>
    [DDE("ignore_in_offer", false)] public bool ignoreInOffer;
}

public enum StoreItemType
{
    None = 0,
    CurrencyPurchase = 1,
    IapPurchase = 2,
    IapWithBonusPurchase = 3,
    KeyIapPurchase = 4,
    Gift = 5,
    PowerUp = 6,
    IapTimedCard = 7,
    BundleIapPurchase = 8,
    FreeItem = 9,
    PurchaseForCurrency = 10,
}
