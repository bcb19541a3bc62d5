namespace Grellix.Domain;

/// <summary>One booster offered for a rewarded ad.</summary>
[DDEObject]
public sealed class RVBoosterOfferDef
{
    [DDE("key")] public string key;
    [DDE("booster", null), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string? booster;
    [DDE("condition", null)] public FormulaPredicate? condition;
    [DDE("weight")] public int weight;
    [DDE("ui_name"), DDEAsset(ContentKind.Text)] public string boosterName;
}
