using System.Numerics;

namespace Grellix.Domain;

/// <summary>Knows two areas of a place that the camera doesn't glide into or out of. There is one in each place.</summary>
public sealed class ZoneInfoHelper : Script
{
    [ThreadStatic] static ZoneInfoHelper? instance;

    public BoxCollider? utilityRoomCollider, world3Collider;

    public static ZoneInfoHelper? Instance => instance is { IsAlive: true } ? instance : null;

    /// <summary>At whatever height.</summary>
    public bool IsInUtilityRoom(Vector3 position) => IsIn(utilityRoomCollider, position);

    /// <summary>At whatever height.</summary>
    public bool IsInWorld3(Vector3 position) => IsIn(world3Collider, position);

    protected override void OnCreated()
    {
        if (Instance is null) instance = this;
        else Object.Destroy();
    }

    static bool IsIn(BoxCollider? area, Vector3 position)
    {
        if (area is null) return false;
        var local = area.Transform.ToLocal(position with { Y = area.Transform.Position.Y });
        return Math.Abs(local.X) <= area.width / 2 && Math.Abs(local.Z) <= area.depth / 2;
    }
}
