/*
 * Keeps a pooled shadow for each entity that has a position and a ShadowSourceComponent. Wake sets
 * up the records, with Lay to make a shadow and the pool to take it back, so it must run before
 * Update. Each frame Process comes first, then the shadows are moved to their entities.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Lays a shadow below each entity that throws one. It stays on the ground, however high the entity is.</summary>
public sealed class ShadowsSystem(World world, TemplateCache templates) : GameSystem
{
    static readonly Vector3 outOfSight = new(0, -99_999, 0);

    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<ShadowSourceComponent> sources = world.Store<ShadowSourceComponent>();
    readonly ComponentStore<ScaleComponent> scales = world.Store<ScaleComponent>();
    readonly ComponentStore<UnitAsideComponent> asides = world.Store<UnitAsideComponent>();
    EntityStates<SceneObject>? shadows;

    public override void Wake() => shadows = EntityStates(
        world.Filter.With<PositionComponent>().With<ShadowSourceComponent>().Build(), Lay, static (_, shadow) => SceneObjectPool.Destroy(shadow));

    public override void Update(float dt)
    {
        shadows!.Process();
        foreach (var entry in shadows)
        {
            ref var source = ref sources.Get(entry.Entity);
            var shadow = entry.Record.Transform;
            var place = positions.Get(entry.Entity).position;
            if (asides.TryGet(entry.Entity, out var aside)) place += aside.offset;
            // Y is replaced after the aside offset is added, so only the offset's X and Z count.
            shadow.Position = place with { Y = source.shadowOffsetY };
            // The X of baseScale serves for all three axes: shadowScale 2, baseScale.X 1.5 and
            // scale 2 give 6.
            if (source.scaleWithParent && scales.TryGet(entry.Entity, out var own)) shadow.LocalScale = new Vector3(source.shadowScale * own.baseScale.X * own.scale);
        }
    }

    SceneObject Lay(Entity entity)
    {
        var shadow = SceneObjectPool.Instantiate(templates.Get("Misc/Shadow"), outOfSight, Quaternion.Identity);
        // Sources without scaleWithParent keep this size, as Update leaves it alone.
        shadow.Transform.LocalScale = new Vector3(entity.Get<ShadowSourceComponent>().shadowScale);
        return shadow;
    }
}
