namespace Grellix.Domain;

/// <summary>One place and rule where a booster pick-up shows up in the world.</summary>
[DDEObject]
public sealed class BoostersSpawnsDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression")] public FormulaPredicate? trigger;
    [DDE("booster"), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string boosterKey;
    [DDE("lifetime")] public float lifetime;
    [DDE("cooldown_seconds")] public float cooldown;
    [DDE("position_x")] public float positionX;
    [DDE("position_z")] public float positionZ;
    [DDE("radius")] public float radius;
}
