/*
 * Each update asks for the bounds of what the main camera sees and hands them to the
 * GeneratorCulling scripts, which put up and take away tiles. Without a ground or a camera nothing
 * happens.
 */
namespace Grellix.Game;

/// <summary>Lets the grounds of tiles follow the camera.</summary>
public sealed class MapGenerationSystem(World world) : GameSystem
{
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    List<GeneratorCulling> generators = [];

    public override void Wake() => generators = Scenes.GetAll<GeneratorCulling>();

    public override void Dispose() => generators = [];

    public override void Update(float dt)
    {
        if (generators.Count == 0 || !cameras.TryFirst(out var entity)) return;
        CameraCalcBoundsSystem.GetCameraBounds(entity.Get<MainCameraComponent>().camera, out var min, out var max);
        foreach (var generator in generators) generator.Generate(min, max);
    }
}
