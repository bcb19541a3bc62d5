namespace Grellix.Domain;

/// <summary>The progression track of an event, driven by a currency.</summary>
[DDEObject]
public sealed class TimedEventProgressionDef
{
    [DDE("key")] public string key;
    [DDE("event_key"), DDEExternalKey(typeof(TimedEventDef))] public string eventKey;
    [DDE("target_currency"), DDEExternalKey(typeof(CurrencyDef))] public string targetCurrency;
    [DDE("multiprogress_premium_pass_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? multiprogressPremiumPassItem;
    [DDE("tab_progress_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    [DDE("item_ui", null), DDEAsset(ContentKind.View)] public string? customItemUi;
    [DDE("item_ui_special", null), DDEAsset(ContentKind.View)] public string? customItemUiSpecial;
}
