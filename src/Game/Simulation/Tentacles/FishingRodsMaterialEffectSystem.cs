/*
 * Each update gives a tentacle the material that its living target carries in
 * FishingRodMaterialEffect, and puts defaultMaterial back once that target is dead or has no such
 * component; an unchanged material isn't assigned again.
 */
namespace Grellix.Game;

/// <summary>Tentacles take on the look that some units give them.</summary>
public sealed class FishingRodsMaterialEffectSystem(World world) : GameSystem
{
    readonly Filter rods = world.Filter.With<FishingRodComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in rods)
        {
            ref var rod = ref entity.Get<FishingRodComponent>();
            var material = rod.fishingTarget.IsAlive && rod.fishingTarget.TryGet<FishingRodMaterialEffect>(out var effect) ? effect.material : rod.defaultMaterial;
            if (rod.renderer.SharedMaterial != material) rod.renderer.SharedMaterial = material;
        }
    }
}
