/*
 * Divides the desired speed of units being caught by a factor from the hero who owns the first rod
 * in their list.
 */
namespace Grellix.Game;

/// <summary>What a tentacle holds runs more slowly. How much more, its hero decides.</summary>
public sealed class UnitSlowdownSpeedOnCatchSystem(World world) : GameSystem
{
    readonly Filter held = world.Filter.With<UnitComponent>().With<DesiredSpeedComponent>().With<UnitCatchingMarker>().Without<SlowDownResistMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in held)
        {
            if (entity.Get<UnitComponent>().targetedRods is not [{ IsAlive: true } rod, ..]) continue;
            if (!rod.TryGet<FishingRodComponent>(out var fishing) || !fishing.heroEntity.IsAlive || !fishing.heroEntity.TryGet<HeroComponent>(out var hero)) continue;
            // A value of 0.5 divides by 1.5, so a speed of 3 becomes 2. Max keeps a negative value
            // from making the unit faster.
            entity.Get<DesiredSpeedComponent>().value /= MathF.Max(1, hero.model.UnitSlowdownPercent.ToFloatUnsafe() + 1);
        }
    }
}
