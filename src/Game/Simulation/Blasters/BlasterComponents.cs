using System.Numerics;

namespace Grellix.Game;

/// <summary>A hero's turret.</summary>
public struct BlasterComponent
{
    /// <summary>Until the next volley.</summary>
    public float duration;
    public float lastShootTime;
    public BlasterModel model;
}

/// <summary>Flies to a unit, to wear its armour down.</summary>
public struct BlasterProjectileComponent
{
    public BigDouble damage;
}

public struct BlasterProjectileAidComponent
{
    public float flightDuration;
    public Entity target;
}

public struct BlasterProjectileSpawnRequestedEventData
{
    public BigDouble damage;
    public Vector3 position;
    public float flightDuration;
    public Entity target;
    public string template;
}

public readonly record struct BlasterProjectileDestroyRequestedEventData(Entity projectileEntity);
