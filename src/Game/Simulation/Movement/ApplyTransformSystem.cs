/*
 * Copies position and rotation from the components into the scene transforms, one way only, in
 * three passes chosen by which of the two components an entity has.
 */
namespace Grellix.Game;

/// <summary>Puts the parts of the scene where their entities are.</summary>
public sealed class ApplyTransformSystem(World world) : GameSystem
{
    /// <summary>
    /// The three filters don't overlap: an entity with both values is written once through Place,
    /// and one with neither is in no filter, so its transform is left as it is.
    /// </summary>
    readonly Filter placed = world.Filter.With<TransformComponent>().With<PositionComponent>().With<RotationComponent>().Build();
    readonly Filter moved = world.Filter.With<TransformComponent>().With<PositionComponent>().Without<RotationComponent>().Build();
    readonly Filter turned = world.Filter.With<TransformComponent>().With<RotationComponent>().Without<PositionComponent>().Build();
    readonly ComponentStore<TransformComponent> transforms = world.Store<TransformComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<RotationComponent> rotations = world.Store<RotationComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in placed) transforms.Get(entity).transform.Place(positions.Get(entity).position, rotations.Get(entity).rotation);
        foreach (var entity in moved) transforms.Get(entity).transform.Position = positions.Get(entity).position;
        foreach (var entity in turned) transforms.Get(entity).transform.Rotation = rotations.Get(entity).rotation;
    }
}
