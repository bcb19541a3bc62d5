namespace Grellix.Domain;

/// <summary>One piggy bank: it fills from a currency and is opened by buying its store item.</summary>
[DDEObject]
public sealed class PiggyBankDef
{
    [DDE("key")] public string key;
    /// <summary>Nothing asks for it.</summary>
    [DDE("category"), DDEExternalKey(typeof(StoreCategoryDef))] public string category;
    /// <summary>How much it holds.</summary>
    [DDE("capacity")] public int capacity;
    /// <summary>When it begins.</summary>
    [DDE("condition_expression", null)] public FormulaPredicate? conditionPredicate;
    [DDE("user_segmentation", null)] public FormulaPredicate? userSegmentation;
    /// <summary>What the store sells it as. The contents come on top of that.</summary>
    [DDE("store_item"), DDEExternalKey(typeof(StoreItemDef))] public string storeItemKey;
    /// <summary>From this amount on it is sold.</summary>
    [DDE("milestone")] public BigDouble milestone;
    /// <summary>What is earned of this fills it.</summary>
    [DDE("currency_input_key"), DDEExternalKey(typeof(CurrencyDef))] public string currencyInputKey;
    /// <summary>What lies in it.</summary>
    [DDE("currency_output_key"), DDEExternalKey(typeof(CurrencyDef))] public string currencyOutputKey;
    /// <summary>The share of all that is earned which goes in.</summary>
    [DDE("currency_exchange_rate")] public float currencyExchangeRate;
    /// <summary>From when on it can begin.</summary>
    [DDE("start_date")] public GameTime startDate;
    /// <summary>Until so long after that date.</summary>
    [DDE("lifetime_hours", 48f)] public float lifetime;
    [DDE("button_template", null), DDEAsset(ContentKind.View)] public string? customButtonUi;
    [DDE("info_popup", null), DDEAsset(ContentKind.View)] public string? infoPopupUi;
    [DDE("popup", null), DDEAsset(ContentKind.View)] public string? popupUi;
    [DDE("next_piggy_bank", null), DDEExternalKey(typeof(PiggyBankDef))] public string? nextPiggyBank;
    /// <summary>Comes on top if it is full.</summary>
    [DDE("extra_drop_if_cap", null)] public DropDef? extraDropsIfCap;
    [DDE("contextual_event_key", null), DDEExternalKey(typeof(TimedEventDef))] public string? contextualEventKey;
}
