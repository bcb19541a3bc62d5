namespace Grellix.Domain;

/// <summary>One segment of a multiprogress event with its pass store items.</summary>
[DDEObject]
public sealed class MultiprogressEventSegmentDef
{
    [DDE("key")] public string key;
    /// <summary>Whose stages they are.</summary>
    [DDE("timed_event"), DDEExternalKey(typeof(TimedEventDef))] public string timedEvent;
    /// <summary>The first segment that holds at the begin of a run is the player's, to its end.</summary>
    [DDE("condition")] public FormulaPredicate? condition;
    /// <summary>Sells pass and compass together.</summary>
    [DDE("store_item_premium_compass", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItemKeyPremiumCompass;
    /// <summary>Sells the pass, which opens the second side of all stages.</summary>
    [DDE("store_item_premium", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItemKeyPremium;
    /// <summary>Sells the compass.</summary>
    [DDE("store_item_compass", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItemKeyCompass;
}
