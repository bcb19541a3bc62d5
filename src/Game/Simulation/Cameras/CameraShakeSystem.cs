/*
 * Each update scales the maximum amplitude by the current power: 0.5 of 2 gives 1.
 */
namespace Grellix.Game;

/// <summary>Lets the player's view tremble.</summary>
public sealed class CameraShakeSystem(World world) : GameSystem
{
    readonly Filter cameras = world.Filter.With<PlayerCameraComponent>().With<CameraShakeComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in cameras)
        {
            var shake = entity.Get<CameraShakeComponent>();
            // This overwrites, so zero power sets zero; without its shake component an entity's
            // amplitude is no longer written here.
            entity.Get<PlayerCameraComponent>().camera.shakeAmplitude = shake.currentPower * shake.maxAmplitude;
        }
    }
}
