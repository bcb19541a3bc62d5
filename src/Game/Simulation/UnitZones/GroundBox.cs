using System.Numerics;

namespace Grellix.Game;

/// <summary>A rectangle on the ground, such as the one that the camera sees.</summary>
public readonly record struct GroundBox(Vector3 Centre, Vector3 HalfSize)
{
    public static GroundBox SeenBy(in MainCameraComponent camera) =>
        new((camera.boundsMin + camera.boundsMax) / 2, (camera.boundsMax - camera.boundsMin) / 2);

    /// <summary>Touching doesn't count.</summary>
    public bool Meets(Vector3 centre, Vector3 halfSize, float margin = 0) =>
        MathF.Abs(Centre.X - centre.X) < HalfSize.X + halfSize.X + margin && MathF.Abs(Centre.Z - centre.Z) < HalfSize.Z + halfSize.Z + margin;

    public bool Contains(Vector3 point) => Meets(point, default);
}
