using System.Numerics;

namespace Grellix.Engine;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>Sees the world from its object's place, along its forward axis. Several draw one over the other, by order.</summary>
[OwnObject]
public sealed class Camera : Script
{
    /// <summary>So much of the picture's width and height counts as its edge.</summary>
    const float Edge = 0.1f;

    /// <summary>Vertical, in degrees.</summary>
    public float angle = 50;

    /// <summary>More than 0: no perspective, and so many units from bottom to top.</summary>
    public float height;
    public float near = 1;
    public float far = 1000;
    public int order;

    /// <summary>Layers it shows, all if empty.</summary>
    public List<string> layers = [];

    /// <summary>Fills its picture first. Without one the first camera begins with the sky, others draw over what is there.</summary>
    public Color? background;

    internal int Number;

    Matrix4x4 matrix;
    (int Version, float Angle, float Height, float Near, float Far, float Aspect) matrixOf;

    /// <summary>The enabled camera that is drawn first, or none.</summary>
    public static Camera? Main => RenderWorld.Current.Cameras is [var first, ..] ? first : null;

    /// <summary>Width of the picture, divided by its height.</summary>
    public float Aspect => RenderWorld.Current.PictureSize.X / RenderWorld.Current.PictureSize.Y;

    /// <summary>From the world to the picture: x and y from -1 to 1, to the right and up, after the division by w.</summary>
    public Matrix4x4 Matrix
    {
        get
        {
            var now = (Transform.Version, angle, height, near, far, Aspect);
            if (now != matrixOf) (matrix, matrixOf) = (View * Projection, now); // dozens of points are looked for in each frame
            return matrix;
        }
    }

    Matrix4x4 View => Matrix4x4.CreateLookToLeftHanded(Transform.Position, Transform.Forward, Vector3.Transform(Vector3.UnitY, Transform.Rotation));

    Matrix4x4 Projection
    {
        get
        {
            var depth = far - near;
            if (height > 0)
            {
                var flat = Matrix4x4.CreateScale(2 / (height * Aspect), 2 / height, 2 / depth);
                flat.M43 = -(far + near) / depth;
                return flat;
            }

            var scale = 1 / MathF.Tan(angle * MathF.PI / 360);
            var matrix = Matrix4x4.CreateScale(scale / Aspect, scale, (far + near) / depth);
            (matrix.M34, matrix.M43, matrix.M44) = (1, -2 * far * near / depth, 0);
            return matrix;
        }
    }

    /// <summary>Where a point of the world is seen: x and y from 0 to 1, from the lower left; z is its distance along the view.</summary>
    public Vector3 ToViewport(Vector3 point)
    {
        var seen = Vector4.Transform(new Vector4(point, 1), Matrix);
        var away = Vector3.Dot(point - Transform.Position, Transform.Forward);
        return new Vector3(seen.X / seen.W / 2 + 0.5f, seen.Y / seen.W / 2 + 0.5f, away);
    }

    /// <summary>Whether a point of the world is well in the picture, not at its edge.</summary>
    public bool Shows(Vector3 point)
    {
        var seen = ToViewport(point);
        return seen.Z > near && MathF.Abs(seen.X - 0.5f) < 0.5f - Edge && MathF.Abs(seen.Y - 0.5f) < 0.5f - Edge;
    }

    /// <summary>The line of sight through a point of the picture: 0 to 1 each, from the lower left.</summary>
    public Ray RayThrough(Vector2 viewportPoint)
    {
        var x = (viewportPoint.X * 2 - 1) * Aspect;
        var y = viewportPoint.Y * 2 - 1;
        var rotation = Transform.Rotation;
        if (height > 0)
            return new Ray(Transform.Position + Vector3.Transform(new Vector3(x, y, 0) * height / 2, rotation), Transform.Forward);

        var reach = MathF.Tan(angle * MathF.PI / 360);
        return new Ray(Transform.Position, Vector3.Normalize(Vector3.Transform(new Vector3(x * reach, y * reach, 1), rotation)));
    }

    /// <summary>The point of the ground plane that is seen at a point of the picture, or none above the horizon.</summary>
    public Vector3? GroundAt(Vector2 viewportPoint)
    {
        var ray = RayThrough(viewportPoint);
        return ray.Direction.Y < -1e-4f ? ray.At(-ray.Origin.Y / ray.Direction.Y) : null;
    }

    protected override void OnEnabled() => RenderWorld.Current.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Remove(this);
}
