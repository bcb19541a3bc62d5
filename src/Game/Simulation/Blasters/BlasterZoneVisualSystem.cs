/*
 * Keeps one cone for each blaster under its visual root, made and given up by EntityStates as the
 * blaster comes and goes. BlasterShootSystem writes lastShootTime, and each shot starts the 3
 * seconds of showing again. Angle and range are read anew while the cone is seen, so it follows
 * changes of the model.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On the template of a blaster's cone, which is 1 wide.</summary>
public sealed class BlasterZoneVisualConfig : Script
{
    public Ring zone = null!;
}

/// <summary>Shows for a while after a shot what a blaster reaches.</summary>
public sealed class BlasterZoneVisualSystem(World world, TemplateCache templates) : GameSystem
{
    const float SHOW_ZONE_TIME = 3;

    readonly Filter blasters = world.Filter.With<BlasterComponent>().With<VisualRootComponent>().Build();
    EntityStates<BlasterZoneVisualConfig>? zones;

    public override void Wake() => zones = EntityStates(blasters, InitState, static (_, zone) =>
    {
        // It hangs below the hero's visual root and may already be gone with that.
        if (zone.IsAlive) SceneObjectPool.Destroy(zone.Object);
    });

    public override void Update(float dt)
    {
        zones!.Process();
        foreach (var entry in zones)
        {
            ref var blaster = ref entry.Entity.Get<BlasterComponent>();
            var zone = entry.Record;
            var isShown = Clock.Time - blaster.lastShootTime < SHOW_ZONE_TIME;
            if (zone.Object.Active != isShown) zone.Object.Active = isShown;
            if (!isShown) continue;
            var angle = blaster.model.Angle.ToFloatUnsafe();
            zone.zone.fill = angle / 360;
            // An angle of 90 fills a quarter, and turning it back by 45 puts half on each side of
            // the front, as the targeting measures it.
            zone.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, -angle / 2 * MathF.PI / 180); // it is filled clockwise
            // Twice the range is the width. The parent's scale would enlarge it again, so that is
            // divided out: range 6 at scale 2 gives 6.
            zone.Transform.LocalScale = new Vector3(2 * BlasterTargetingSystem.RangeOf(entry.Entity) / entry.Entity.Get<HeroComponent>().scale);
        }
    }

    BlasterZoneVisualConfig InitState(Entity entity)
    {
        var instance = SceneObjectPool.Instantiate(templates.Get("Misc/BlasterZone"), default, Quaternion.Identity, entity.Get<VisualRootComponent>().visualRoot);
        instance.Transform.LocalPosition = default;
        return instance.Get<BlasterZoneVisualConfig>()!;
    }
}
