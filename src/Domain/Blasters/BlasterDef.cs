namespace Grellix.Domain;

/// <summary>One blaster turret of a hero.</summary>
[DDEObject]
public sealed class BlasterDef
{
    [DDE("key")] public string key;
    /// <summary>Of one shot.</summary>
    [DDE("base_damage")] public BigDouble baseDamage;
    /// <summary>Seconds between two shots.</summary>
    [DDE("base_cooldown")] public BigDouble baseCooldown;
    /// <summary>How far it shoots.</summary>
    [DDE("base_range")] public BigDouble baseRange;
    /// <summary>How wide it strikes, in degrees.</summary>
    [DDE("base_angle")] public BigDouble baseAngle;
    /// <summary>How many it shoots at together.</summary>
    [DDE("base_attacks_count")] public BigDouble baseAttacksCount;
    /// <summary>Seconds until a shot arrives.</summary>
    [DDE("flight_duration")] public float flightDuration;
    /// <summary>What flies.</summary>
    [DDE("projectile_template"), DDEAsset(ContentKind.WorldTemplate)] public string projectileTemplate;
}
