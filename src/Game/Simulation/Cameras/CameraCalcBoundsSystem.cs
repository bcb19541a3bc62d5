using System.Numerics;

namespace Grellix.Game;

/// <summary>Keeps the rectangle of ground that the camera sees. It decides what lives near the screen.</summary>
public sealed class CameraCalcBoundsSystem(World world) : GameSystem
{
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in cameras)
        {
            ref var main = ref entity.Get<MainCameraComponent>();
            GetCameraBounds(main.camera, out main.boundsMin, out main.boundsMax);
        }
    }

    public static void GetCameraBounds(Camera camera, out Vector3 min, out Vector3 max)
    {
        min = max = GetGroundPos(camera.RayThrough(new Vector2(0, 0)));
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 1), new(1, 1), new(1, 0)])
        {
            var point = GetGroundPos(camera.RayThrough(corner));
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }
    }

    /// <summary>Where the ray's line meets the ground. One along the ground gives its own origin.</summary>
    public static Vector3 GetGroundPos(Ray ray) =>
        Maths.IsNearly(ray.Direction.Y, 0) ? ray.Origin : ray.At(-ray.Origin.Y / ray.Direction.Y);
}
