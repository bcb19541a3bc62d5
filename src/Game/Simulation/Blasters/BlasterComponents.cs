namespace Grellix.Game;

/// <summary>A hero's turret.</summary>
public struct BlasterComponent
{
    public float duration;
    public float lastShootTime;
    public BlasterModel model;
}
