namespace Grellix.Game;

/// <summary>Moves the camera once a frame, when its target and offset are set.</summary>
public sealed class CameraRigBrainUpdateSystem(World world) : GameSystem
{
    readonly Filter rigs = world.Filter.With<CameraRigBrainComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var rig in rigs) rig.Get<CameraRigBrainComponent>().brain.Update(dt);
    }
}
