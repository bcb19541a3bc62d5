namespace Grellix.Domain;

/// <summary>One timed card: a temporary boost for a number of seconds.</summary>
[DDEObject]
public sealed class TimedCardDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>How long one card works. Several add up.</summary>
    [DDE("duration_seconds")] public float durationSeconds;
    /// <summary>The keys of up to three lines that say what it does.</summary>
    [DDE("visual_texts", DDE.Empty)] public List<string> visualTexts;
    /// <summary>At which of them. Without it: all.</summary>
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    /// <summary>What it makes better at heroes.</summary>
    [DDE("hero", null)] public HeroBoostsDef? heroUpgrade;
    /// <summary>What it makes better at rings.</summary>
    [DDE("unit_zone", null)] public UnitZoneBoostsDef? unitZoneUpgrade;
}
