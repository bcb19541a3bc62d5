using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>Its object is seen through whatever stands between it and the camera.</summary>
public sealed class KeptInSight : Script
{
    /// <summary>The lowest point that must be seen, from the object, along the axes of the world.</summary>
    public Vector3 offset;

    /// <summary>Of the body, from the middle.</summary>
    public float radius = 5;

    /// <summary>A camera that isn't higher shows a scene, and things hide it. It grows with the object.</summary>
    public float low = 60;

    /// <summary>What looks out at the sides of the body, wherever it turns.</summary>
    public List<Transform> eyes = [];

    /// <summary>Whom it hunts is seen, too: the middle of each, with the radius.</summary>
    public List<Vector4> Prey { get; } = [];

    /// <summary>Of its whole body. Less than 1: one looks through it at what is behind.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>In the world, with the radius. 0: it may be hidden, as the camera doesn't look from above and behind.</summary>
    public Vector4 SeenFrom(Vector3 eye)
    {
        var scale = Transform.Scale.Y;
        var point = Transform.Position + offset * scale;
        var height = eye.Y - point.Y;
        return point.Z > eye.Z && height > point.Z - eye.Z && height > low * scale ? new Vector4(point, radius * scale) : default;
    }

    protected override void OnEnabled() => RenderWorld.Current.AllKeptInSight.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.AllKeptInSight.Remove(this);
}
