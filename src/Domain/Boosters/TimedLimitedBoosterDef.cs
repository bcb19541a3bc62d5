namespace Grellix.Domain;

/// <summary>One timed booster: a temporary hero boost with its price and looks.</summary>
[DDEObject]
public sealed class TimedLimitedBoosterDef
{
    [DDE("key")] public string key;
    /// <summary>Nothing asks for it.</summary>
    [DDE("dynamic")] public bool isDynamic;
    /// <summary>How many seconds it works.</summary>
    [DDE("duration")] public int duration;
    /// <summary>Its time only passes while he catches somebody: a reward may come where there is nobody to catch.</summary>
    [DDE("waits_for_catch", false)] public bool waitsForCatch;
    /// <summary>What it costs in place of a video.</summary>
    [DDE("price", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble>? price;
    /// <summary>At whom.</summary>
    [DDE("hero_key"), DDEExternalKey(typeof(HeroDef))] public string heroKey;
    /// <summary>What it makes better.</summary>
    [DDE("hero", null), DDEFormula(IsShared = false)] public HeroBoostsDef? heroBoosterDef;
    [DDE("template", null), DDEAsset(ContentKind.WorldTemplate)] public string? template;
    /// <summary>The offer that opens beside it.</summary>
    [DDE("template_ui", null), DDEAsset(ContentKind.View)] public string? templateUI;
    /// <summary>Without one the picture has its key.</summary>
    [DDE("icon", null), DDEAsset(ContentKind.Picture)] public string? icon;
    /// <summary>The booster that it looks like on the creature. Without one it has looks of its own.</summary>
    [DDE("effect", null), DDEAsset(ContentKind.Effect)] public string? effect;
    /// <summary>From how far the creature takes it.</summary>
    [DDE("activation_distance", 5f)] public float activationRadius;
}
