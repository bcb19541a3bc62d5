/*
 * Zeroes the direction of every entity with an `InputComponent`; it has to run before the systems
 * that steer, or it would wipe out theirs.
 */
namespace Grellix.Game;

/// <summary>Begins each frame without input.</summary>
public sealed class PrepareInputSystem(World world) : GameSystem
{
    readonly Filter steered = world.Filter.With<InputComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in steered) entity.Get<InputComponent>().input = default;
    }
}
