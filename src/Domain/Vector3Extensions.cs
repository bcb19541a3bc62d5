using System.Numerics;

namespace Grellix.Domain;

public static class Vector3Extensions
{
    /// <summary>The point on the ground below or above.</summary>
    public static Vector3 XOZ(this Vector3 position) => position with { Y = 0 };
}
