using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>Whatever stands between its object and the camera has a window there, so that one always sees it.</summary>
public sealed class KeptInSight : Script
{
    /// <summary>The lowest point that must be seen, from the object, along the axes of the world.</summary>
    public Vector3 offset;

    /// <summary>On the ground, from its middle.</summary>
    public float radius = 5;

    /// <summary>A camera as low as the first one sees things whole, from the second one on the window is open. Both grow with the object.</summary>
    public float low = 50, high = 85;

    /// <summary>So far before that point its own body may reach, however far the window is open. That isn't left out.</summary>
    public float Depth => radius * Transform.Scale.Y;

    /// <summary>In the world, with the radius. 0: there is no window, as the camera doesn't look from above and behind.</summary>
    public Vector4 SeenFrom(Vector3 eye)
    {
        var scale = Transform.Scale.Y;
        var point = Transform.Position + offset * scale;
        var height = eye.Y - point.Y;
        return point.Z > eye.Z && height > point.Z - eye.Z ? new Vector4(point, Depth * Math.Clamp((height / scale - low) / (high - low), 0, 1)) : default;
    }

    protected override void OnEnabled() => RenderWorld.Current.AllKeptInSight.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.AllKeptInSight.Remove(this);
}
