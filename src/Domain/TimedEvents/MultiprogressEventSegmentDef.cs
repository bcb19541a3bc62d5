namespace Grellix.Domain;

/// <summary>One segment of a multiprogress event with its pass store items.</summary>
[DDEObject]
public sealed class MultiprogressEventSegmentDef
{
    [DDE("key")] public string key;
    [DDE("timed_event"), DDEExternalKey(typeof(TimedEventDef))] public string timedEvent;
    [DDE("condition")] public FormulaPredicate? condition;
    [DDE("store_item_premium_compass", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItemKeyPremiumCompass;
    [DDE("store_item_premium", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItemKeyPremium;
    [DDE("store_item_compass", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItemKeyCompass;
}
