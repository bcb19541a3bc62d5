using System.Numerics;

namespace Grellix.Engine;

/// <summary>Rotations as people write them: degrees about x, y and z. The turn about z comes first, the one about y last.</summary>
public static class Turns
{
    public static Quaternion ToRotation(Vector3 degrees)
    {
        var radians = degrees * (MathF.PI / 180);
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    public static Vector3 ToDegrees(Quaternion rotation)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        var pitch = MathF.Asin(Math.Clamp(-forward.Y, -1, 1));
        var isUpright = MathF.Abs(forward.Y) < 0.99999f;
        var yaw = isUpright ? MathF.Atan2(forward.X, forward.Z) : MathF.Atan2(-right.Z, right.X);
        var roll = isUpright ? MathF.Atan2(right.Y, Vector3.Transform(Vector3.UnitY, rotation).Y) : 0;
        return new Vector3(pitch, yaw, roll) * (180 / MathF.PI);
    }
}
