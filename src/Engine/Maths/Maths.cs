using System.Numerics;

namespace Grellix.Engine;

/// <summary>What .NET's own mathematics lacks for moving things about.</summary>
public static class Maths
{
    /// <summary>Goes from one value towards another, but no further than the step.</summary>
    public static float Step(float from, float to, float step) =>
        MathF.Abs(to - from) <= step ? to : from + MathF.Sign(to - from) * step;

    public static Vector3 Step(Vector3 from, Vector3 to, float step)
    {
        var way = to - from;
        var length = way.Length();
        return length <= step || length == 0 ? to : from + way * (step / length);
    }

    /// <summary>Turns from one rotation towards another, but no further than the degrees.</summary>
    public static Quaternion Step(Quaternion from, Quaternion to, float degrees)
    {
        var angle = Degrees(from, to);
        return angle <= degrees ? to : Quaternion.Slerp(from, to, degrees / angle);
    }

    /// <summary>What lies between two values. The share is kept from 0 to 1.</summary>
    public static float Blend(float from, float to, float share) => from + (to - from) * Math.Clamp(share, 0, 1);

    public static Vector3 Blend(Vector3 from, Vector3 to, float share) => from + (to - from) * Math.Clamp(share, 0, 1);

    public static Quaternion Blend(Quaternion from, Quaternion to, float share) => Quaternion.Slerp(from, to, Math.Clamp(share, 0, 1));

    /// <summary>Swings one vector round to another; the length changes evenly.</summary>
    public static Vector3 BlendDirections(Vector3 from, Vector3 to, float share)
    {
        share = Math.Clamp(share, 0, 1);
        var (one, other) = (Direction(from), Direction(to));
        if (one == default || other == default) return from + (to - from) * share;

        var length = from.Length() * (1 - share) + to.Length() * share;
        var angle = MathF.Acos(Math.Clamp(Vector3.Dot(one, other), -1, 1));
        var axis = Direction(Vector3.Cross(one, other));
        if (axis == default)
        {
            if (angle < 1) return one * length;
            axis = Direction(Vector3.Cross(one, MathF.Abs(one.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX)); // opposite: any way round
        }

        return Vector3.Transform(one, Quaternion.CreateFromAxisAngle(axis, angle * share)) * length;
    }

    /// <summary>Where a value lies between two others, from 0 to 1.</summary>
    public static float Share(float from, float to, float value) => from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);

    /// <summary>The vector with length 1. One shorter than 1e-5 has no direction: zero.</summary>
    public static Vector3 Direction(Vector3 vector)
    {
        var length = vector.Length();
        return length > 1e-5f ? vector / length : default;
    }

    public static Vector2 Direction(Vector2 vector)
    {
        var length = vector.Length();
        return length > 1e-5f ? vector / length : default;
    }

    /// <summary>The turn that looks along a vector, with its head up. A vector without direction looks ahead.</summary>
    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.UnitY);

    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        var z = Direction(forward);
        if (z == default) return Quaternion.Identity;

        var x = Direction(Vector3.Cross(up, z));
        if (x == default) x = Direction(Vector3.Cross(MathF.Abs(z.Y) > 0.9f ? -Vector3.UnitZ * MathF.Sign(z.Y) : Vector3.UnitY, z));
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>The angle between two turns, from 0 to 180.</summary>
    public static float Degrees(Quaternion one, Quaternion other) =>
        MathF.Acos(Math.Min(MathF.Abs(Quaternion.Dot(one, other)), 1)) * (360 / MathF.PI);

    /// <summary>The angle between two vectors, from 0 to 180.</summary>
    public static float Degrees(Vector3 one, Vector3 other) =>
        MathF.Acos(Math.Clamp(Vector3.Dot(Direction(one), Direction(other)), -1, 1)) * (180 / MathF.PI);

    /// <summary>The nearest whole number; a half goes to the even one.</summary>
    public static int Round(float value) => (int)MathF.Round(value, MidpointRounding.ToEven);

    /// <summary>Equal but for what calculating with floats loses.</summary>
    public static bool IsNearly(float one, float other) =>
        MathF.Abs(one - other) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(one), MathF.Abs(other)), float.Epsilon * 8);
}
