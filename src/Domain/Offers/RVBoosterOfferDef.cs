namespace Grellix.Domain;

/// <summary>One booster offered for a rewarded ad.</summary>
[DDEObject]
public sealed class RVBoosterOfferDef
{
    [DDE("key")] public string key;
    /// <summary>Which.</summary>
    [DDE("booster", null), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string? booster;
    /// <summary>When it may be drawn.</summary>
    [DDE("condition", null)] public FormulaPredicate? condition;
    /// <summary>How often it is drawn, compared with the others.</summary>
    [DDE("weight")] public int weight;
    /// <summary>The text of its name.</summary>
    [DDE("ui_name"), DDEAsset(ContentKind.Text)] public string boosterName;
}
