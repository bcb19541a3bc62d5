namespace Grellix.Domain;

/// <summary>The progression track of an event, driven by a currency.</summary>
[DDEObject]
public sealed class TimedEventProgressionDef
{
    [DDE("key")] public string key;
    /// <summary>Whose track it is.</summary>
    [DDE("event_key"), DDEExternalKey(typeof(TimedEventDef))] public string eventKey;
    /// <summary>What it counts. No other event may count it.</summary>
    [DDE("target_currency"), DDEExternalKey(typeof(CurrencyDef))] public string targetCurrency;
    /// <summary>The item that opens the second side of its stages. The card that sells it has the same key.</summary>
    [DDE("multiprogress_premium_pass_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? multiprogressPremiumPassItem;
    /// <summary>What stands behind its rewards.</summary>
    [DDE("tab_progress_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    /// <summary>One reward.</summary>
    [DDE("item_ui", null), DDEAsset(ContentKind.View)] public string? customItemUi;
    /// <summary>The reward that stands out.</summary>
    [DDE("item_ui_special", null), DDEAsset(ContentKind.View)] public string? customItemUiSpecial;
}
