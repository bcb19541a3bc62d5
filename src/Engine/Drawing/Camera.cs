using System.Numerics;

namespace Grellix.Engine;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>Sees the world from its object's place, along its forward axis. Several draw one over the other, by order.</summary>
public sealed class Camera : Script
{
    /// <summary>Vertical, in degrees.</summary>
    public float angle = 50;

    /// <summary>More than 0: no perspective, and so many units from bottom to top.</summary>
    public float height;
    public float near = 1;
    public float far = 1000;
    public int order;

    /// <summary>Layers it shows, all if empty.</summary>
    public List<string> layers = [];

    /// <summary>Fills its picture first. Without one it draws over the cameras before it.</summary>
    public Color? background;

    /// <summary>The enabled camera that is drawn first, or none.</summary>
    public static Camera? Main => throw new NotImplementedException();

    /// <summary>Width of the window, divided by its height.</summary>
    public float Aspect => throw new NotImplementedException();

    /// <summary>From the world to the picture: x and y from -1 to 1, to the right and up.</summary>
    public Matrix4x4 Matrix => throw new NotImplementedException();

    /// <summary>Where a point of the world is seen: x and y from 0 to 1, from the lower left; z is its distance along the view.</summary>
    public Vector3 ToViewport(Vector3 point) => throw new NotImplementedException();

    /// <summary>The line of sight through a point of the picture: 0 to 1 each, from the lower left.</summary>
    public Ray RayThrough(Vector2 viewportPoint) => throw new NotImplementedException();
}
