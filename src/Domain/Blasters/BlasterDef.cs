namespace Grellix.Domain;

/// <summary>One blaster turret of a hero.</summary>
[DDEObject]
public sealed class BlasterDef
{
    [DDE("key")] public string key;
    [DDE("base_damage")] public BigDouble baseDamage;
    [DDE("base_cooldown")] public BigDouble baseCooldown;
    [DDE("base_range")] public BigDouble baseRange;
    [DDE("base_angle")] public BigDouble baseAngle;
    [DDE("base_attacks_count")] public BigDouble baseAttacksCount;
    [DDE("flight_duration")] public float flightDuration;
    [DDE("projectile_template"), DDEAsset(ContentKind.WorldTemplate)] public string projectileTemplate;
}
