namespace Grellix.Domain;

/// <summary>One timed booster: a temporary hero boost with its price and looks.</summary>
[DDEObject]
public sealed class TimedLimitedBoosterDef
{
    [DDE("key")] public string key;
    [DDE("dynamic")] public bool isDynamic;
    [DDE("duration")] public int duration;
    [DDE("price", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble>? price;
    [DDE("hero_key"), DDEExternalKey(typeof(HeroDef))] public string heroKey;
    [DDE("hero", null), DDEFormula(IsShared = false)] public HeroBoostsDef? heroBoosterDef;
    [DDE("template", null), DDEAsset(ContentKind.WorldTemplate)] public string? template;
    [DDE("template_ui", null), DDEAsset(ContentKind.View)] public string? templateUI;
    [DDE("icon", null), DDEAsset(ContentKind.Picture)] public string? icon;
    [DDE("effect", null), DDEAsset(ContentKind.Effect)] public string? effect;
    [DDE("activation_distance", 5f)] public float activationRadius;
}
