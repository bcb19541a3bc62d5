/*
 * Carries blaster shots from the request to the hit. BlasterProjectilesSpawnSystem turns spawn
 * events into entities that hold the damage, the target and the flight time.
 * BlasterProjectileAidStateSystem moves them by their progress from 0 to 1, takes the damage off
 * the target's armour, and asks by an event for their removal, which the first system carries out
 * in a later frame.
 */
using System.Numerics;

namespace Grellix.Game;

public sealed class BlasterProjectilesSpawnSystem(World world, TemplateCache templates) : GameSystem
{
    readonly Filter flying = world.Filter.With<BlasterProjectileComponent>().Build();
    readonly EventStream<BlasterProjectileSpawnRequestedEventData> shots = world.Events<BlasterProjectileSpawnRequestedEventData>();
    readonly EventStream<BlasterProjectileDestroyRequestedEventData> ends = world.Events<BlasterProjectileDestroyRequestedEventData>();

    public override void Update(float dt)
    {
        foreach (var end in ends) Shots.Remove(end.projectileEntity);
        foreach (var shot in shots)
        {
            var entity = Shots.Make(world, templates.Get(shot.template), shot.position);
            entity.Set(new BlasterProjectileComponent { damage = shot.damage });
            entity.Set(new BlasterProjectileAidComponent { flightDuration = shot.flightDuration, target = shot.target });
        }
    }

    /// <summary>
    /// Shots still in the air have no end event yet, so they are destroyed here.
    /// </summary>
    public override void Dispose()
    {
        foreach (var entity in flying) entity.Destroy();
    }
}

/// <summary>Leads shots to their units, however those run. There they wear the armour down.</summary>
public sealed class BlasterProjectileAidStateSystem(World world, ISoundEffectService sounds) : GameSystem
{
    const float TurnSpeed = 5, BarSeconds = 3;

    readonly Filter flying = world.Filter.With<BlasterProjectileComponent>().With<BlasterProjectileAidComponent>().Build();
    EntityStates<Flight>? flights;

    struct Flight
    {
        public float progress;
        public Vector3 startPosition;
    }

    /// <summary>
    /// The start is noted before Fly first moves the shot, since Process runs ahead of the loop.
    /// Each later position is reckoned from it.
    /// </summary>
    public override void Wake() => flights = EntityStates(flying, static entity => new Flight { startPosition = entity.Get<PositionComponent>().position });

    public override void Update(float dt)
    {
        flights!.Process();
        foreach (var entry in flights)
        {
            var aid = entry.Entity.Get<BlasterProjectileAidComponent>();
            // Flight is a struct: without the ref, progress would be added to a copy and the shot
            // would never arrive.
            ref var flight = ref entry.Record;
            // The frame that brings progress to 1 still flies; the hit follows in the next Update.
            // If the target dies on the way, the shot ends without a hit.
            if (flight.progress < 1 && aid.target.IsAlive) Fly(entry.Entity, aid, ref flight, dt);
            else
            {
                world.PublishNextFrame(new BlasterProjectileDestroyRequestedEventData(entry.Entity));
                if (aid.target.IsAlive) Hit(aid.target, entry.Entity.Get<BlasterProjectileComponent>().damage);
                // The entity lives on until its destroy event is read. Without this component it
                // leaves the filter at once.
                entry.Entity.Remove<BlasterProjectileAidComponent>(); // it hits once
            }
        }
    }

    void Hit(Entity target, BigDouble damage)
    {
        ref var unit = ref target.Get<UnitComponent>();
        var before = unit.currentArmor;
        unit.currentArmor = BigDouble.Max(before - damage, BigDouble.Zero);
        unit.lastArmorDamageTime = (float)Clock.Time;
        target.Set(new UnitHealthVisibleMarker { duration = BarSeconds });
        // Only the shot that takes the last armour is heard. With 5 left, a damage of 8 leaves 0
        // and cracks; a second shot finds 0 and stays silent.
        if (before > BigDouble.Zero && unit.currentArmor == BigDouble.Zero) sounds.PlayOneShot(SoundKeys.Crack);
    }

    /// <summary>Level, at the height where it began.</summary>
    static void Fly(Entity entity, in BlasterProjectileAidComponent aid, ref Flight flight, float dt)
    {
        // A duration of 0 would divide by zero, so such a shot arrives at once. With 0.5 seconds
        // and a dt of 0.1, progress grows by 0.2.
        flight.progress = aid.flightDuration > 0 ? Math.Clamp(flight.progress + dt / aid.flightDuration, 0, 1) : 1;
        // Taken anew each frame from where the target is now, so at progress 1 the shot is at its
        // place, wherever it has run.
        var way = (aid.target.Get<PositionComponent>().position - flight.startPosition) with { Y = 0 };
        entity.Get<PositionComponent>().position = flight.startPosition + way * flight.progress;
        entity.Set(new RotationComponent { rotation = Maths.LookRotation(way) });
        entity.Set(new RotationSpeedComponent { value = TurnSpeed });
    }
}
