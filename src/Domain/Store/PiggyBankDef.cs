namespace Grellix.Domain;

/// <summary>One piggy bank: it fills from a currency and is opened by buying its store item.</summary>
[DDEObject]
public sealed class PiggyBankDef
{
    [DDE("key")] public string key;
    [DDE("category"), DDEExternalKey(typeof(StoreCategoryDef))] public string category;
    [DDE("capacity")] public int capacity;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionPredicate;
    [DDE("user_segmentation", null)] public FormulaPredicate? userSegmentation;
    [DDE("store_item"), DDEExternalKey(typeof(StoreItemDef))] public string storeItemKey;
    [DDE("milestone")] public BigDouble milestone;
    [DDE("currency_input_key"), DDEExternalKey(typeof(CurrencyDef))] public string currencyInputKey;
    [DDE("currency_output_key"), DDEExternalKey(typeof(CurrencyDef))] public string currencyOutputKey;
    [DDE("currency_exchange_rate")] public float currencyExchangeRate;
    [DDE("start_date")] public GameTime startDate;
    [DDE("lifetime_hours", 48f)] public float lifetime;
    [DDE("button_template", null), DDEAsset(ContentKind.View)] public string? customButtonUi;
    [DDE("info_popup", null), DDEAsset(ContentKind.View)] public string? infoPopupUi;
    [DDE("popup", null), DDEAsset(ContentKind.View)] public string? popupUi;
    [DDE("next_piggy_bank", null), DDEExternalKey(typeof(PiggyBankDef))] public string? nextPiggyBank;
    [DDE("extra_drop_if_cap", null)] public DropDef? extraDropsIfCap;
    [DDE("contextual_event_key", null), DDEExternalKey(typeof(TimedEventDef))] public string? contextualEventKey;
}
