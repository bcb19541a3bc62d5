/*
 * Each update points the root of every sign along the line from the first main camera to it.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Turns signs towards the camera. They only tilt: the camera never turns sideways.</summary>
public sealed class CameraLookSystem(World world) : GameSystem
{
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    readonly Filter signs = world.Filter.With<LookAtCameraComponent>().Build();

    public override void Update(float dt)
    {
        if (!cameras.TryFirst(out var main)) return;

        var eye = main.Get<MainCameraComponent>().camera.Transform.Position;
        foreach (var sign in signs)
        {
            var root = sign.Get<LookAtCameraComponent>().root;
            // Root minus eye points away from the camera: eye at Y 20, Z -10 and root at Y 0, Z 10
            // give (0, -20, 20).
            root.Forward = new Vector3(0, root.Position.Y - eye.Y, root.Position.Z - eye.Z);
        }
    }
}
