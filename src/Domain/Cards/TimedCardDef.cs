namespace Grellix.Domain;

/// <summary>One timed card: a temporary boost for a number of seconds.</summary>
[DDEObject]
public sealed class TimedCardDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("duration_seconds")] public float durationSeconds;
    [DDE("visual_texts", DDE.Empty)] public List<string> visualTexts;
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    [DDE("hero", null)] public HeroBoostsDef? heroUpgrade;
    [DDE("unit_zone", null)] public UnitZoneBoostsDef? unitZoneUpgrade;
}
