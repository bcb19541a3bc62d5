/*
 * Sizes marked units each frame by their share of health, with the root making the area they
 * cover, not their width, shrink evenly.
 */
namespace Grellix.Game;

/// <summary>Some units shrink as they are drained.</summary>
public sealed class UnitScaleByHealthSystem(World world) : GameSystem
{
    const float SmallestArea = 0.1f, LeastChange = 0.0001f;

    readonly Filter shrinking = world.Filter.With<UnitComponent>().With<UnitScaleByHealthMarker>().With<ScaleComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in shrinking)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            var health = (unit.currentHealth / unit.model.MaxHealth).ToFloatUnsafe();
            // Full health gives a root of 1, half gives sqrt(0.55), about 0.74, and none
            // sqrt(0.1), about 0.32, each times the visual scale.
            var scale = MathF.Sqrt((1 - SmallestArea) * health + SmallestArea) * unit.model.VisualScale;
            ref var current = ref entity.Get<ScaleComponent>().scale;
            if (MathF.Abs(scale - current) > LeastChange) current = scale;
        }
    }
}
