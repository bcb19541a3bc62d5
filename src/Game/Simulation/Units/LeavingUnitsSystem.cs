/*
 * Turns each UnitLetGoEvent into a short-lived scene object that runs away from the player in a
 * random level direction. HopOff spawns it and stores its transform, direction and remaining time
 * in a LeavingUnitComponent; Update then moves it until the time runs out and removes object and
 * entity.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Hops out of a full load, a few steps aside, and is gone.</summary>
public struct LeavingUnitComponent
{
    public Transform transform;
    public Vector3 way;
    public float secondsLeft;
}

/// <summary>Shows who leaves the load for a better one.</summary>
public sealed class LeavingUnitsSystem(World world, TemplateCache templates, UnitsModel units, HeroesModel heroes) : GameSystem
{
    /// <summary>
    /// At 18 per second for 0.9 seconds, one covers about 16 units, plus the 2 it starts away from
    /// the player.
    /// </summary>
    const float Speed = 18, Seconds = 0.9f;

    readonly Filter leaving = world.Filter.With<LeavingUnitComponent>().Build();
    readonly EventStream<UnitLetGoEvent> events = world.Events<UnitLetGoEvent>();

    public override void Update(float dt)
    {
        foreach (var one in events) HopOff(units.Get(one.unitKey));
        foreach (var entity in leaving)
        {
            // Taken by ref, so that the countdown below is kept in the component between updates.
            ref var one = ref entity.Get<LeavingUnitComponent>();
            one.transform.Position += one.way * (Speed * dt);
            if ((one.secondsLeft -= dt) > 0) continue;
            SceneObjectPool.Destroy(one.transform.Object);
            if (entity.IsAlive) entity.Destroy();
        }
    }

    public override void Dispose()
    {
        foreach (var entity in leaving) SceneObjectPool.Destroy(entity.Get<LeavingUnitComponent>().transform.Object);
    }

    void HopOff(UnitModel unit)
    {
        var (sin, cos) = MathF.SinCos(Chance.Number(0, MathF.Tau));
        // Has length 1, so Speed alone sets the pace.
        var way = new Vector3(sin, 0, cos);
        var instance = SceneObjectPool.Instantiate(templates.Get(unit.Template), heroes.LocationPlayer.Position + way * 2, Maths.LookRotation(way));
        // Uses the entity that the instance already has, and creates one only if there is none.
        var entity = EntityProvider.TryGetEntity(instance, out var own) ? own : world.CreateEntity();
        if (entity.TryGet<AnimatorComponent>(out var animated))
        {
            animated.animator.Object.Active = true;
            animated.animator.SetFlag("moving", true);
            animated.animator.SetNumber("move_speed", Speed);
        }

        entity.Set(new LeavingUnitComponent { transform = instance.Transform, way = way, secondsLeft = Seconds });
    }
}
