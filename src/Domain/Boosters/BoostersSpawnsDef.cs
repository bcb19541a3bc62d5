namespace Grellix.Domain;

/// <summary>One place and rule where a booster pick-up shows up in the world.</summary>
[DDEObject]
public sealed class BoostersSpawnsDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression")] public FormulaPredicate? trigger;
    /// <summary>What lies there.</summary>
    [DDE("booster"), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string boosterKey;
    /// <summary>Seconds until it vanishes again.</summary>
    [DDE("lifetime")] public float lifetime;
    /// <summary>Until the next one appears.</summary>
    [DDE("cooldown_seconds")] public float cooldown;
    /// <summary>The middle of where it can lie.</summary>
    [DDE("position_x")] public float positionX;
    [DDE("position_z")] public float positionZ;
    /// <summary>How far from there.</summary>
    [DDE("radius")] public float radius;
}
