/*
 * Each update makes the first marked target both what the first player camera follows and what it
 * looks at.
 */
namespace Grellix.Game;

/// <summary>Keeps the player's view on whom it shall follow.</summary>
public sealed class CameraPlayerFollowSystem(World world) : GameSystem
{
    readonly Filter cameras = world.Filter.With<PlayerCameraComponent>().Build();
    readonly Filter targets = world.Filter.With<CameraTargetMarker>().With<SceneObjectComponent>().Build();

    public override void Update(float dt)
    {
        // Without a camera or a target nothing is assigned, so the last target stays set.
        if (!cameras.TryFirst(out var entity) || !targets.TryFirst(out var target)) return;

        var camera = entity.Get<PlayerCameraComponent>().camera;
        camera.follow = camera.lookAt = target.Get<SceneObjectComponent>().sceneObject.Transform;
    }
}
