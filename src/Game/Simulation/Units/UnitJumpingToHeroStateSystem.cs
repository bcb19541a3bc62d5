/*
 * Moves units in the JumpingToHero state to their hero and then lets them die. InitUnit makes a
 * Flight for each, which keeps where and how large it was at the start. Update then lets it bow
 * while bow time is left, flies it until its progress is 1, and calls Arrive, which publishes that
 * it was eaten. If the hero is gone, bow and flight are skipped and the unit arrives at once.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>A caught unit flies in an arc into the hero and is eaten. A giant who is a prize, or the boss of his place, bows first.</summary>
public sealed class UnitJumpingToHeroStateSystem(World world) : GameSystem
{
    const float JUMP_DURATION = 0.7f, JUMP_DURATION_MINIGAME = 0.4f;

    /// <summary>So small it arrives: several at once would hide who eats them.</summary>
    const float SizeAtEnd = 0.25f;

    const float SecondsOfBow = 1.6f, Bow = 0.7f;

    /// <summary>So much of the way he turns to the hero in a second.</summary>
    const float Haste = 10;

    readonly Filter flying = world.Filter.With<UnitComponent>().With<UnitFsmStates.JumpingToHero>().Build();
    EntityStates<Flight>? flights;

    struct Flight
    {
        public Entity targetHeroEntity;
        public Vector3 startPoint;
        public Vector3 startSize;
        /// <summary>
        /// Runs from 0 to 1 and is capped there. Position and size are worked out from it and the
        /// start values, so no error adds up from frame to frame.
        /// </summary>
        public float progress01;

        /// <summary>So long he still bows.</summary>
        public float bow;
    }

    /// <summary>Nothing may cover him.</summary>
    public bool IsAnyBowing { get; private set; }

    public override void Wake() => flights = EntityStates(flying, InitUnit);

    public override void Update(float dt)
    {
        flights!.Process();
        // Cleared in each update and set again by whoever still bows, so it holds only for the
        // frame just processed.
        IsAnyBowing = false;
        foreach (var entry in flights)
        {
            ref var flight = ref entry.Record;
            var hasTarget = flight.targetHeroEntity.IsAlive;
            if (hasTarget && flight.bow > 0)
            {
                BowTo(entry.Entity, ref flight, dt);
                IsAnyBowing = true;
                continue;
            }

            // Asked before Fly, so a unit that reaches 1 is seen at its goal for a frame and
            // arrives in the next. Fly reads the hero's components and therefore needs him alive.
            if (flight.progress01 >= 1 || !hasTarget) Arrive(entry.Entity, flight.targetHeroEntity);
            if (hasTarget) Fly(entry.Entity, ref flight, dt);
        }
    }

    Flight InitUnit(Entity entity)
    {
        // Velocity and navigation have to go, or they would pull the unit about while Fly sets its
        // position.
        entity.Remove<VelocityComponent>();
        entity.Set<ResetNavigationRequestComponent>();
        var hero = entity.Get<UnitFsmStates.JumpingToHero>().targetHero;
        world.PublishNextFrame(new UnitCaughtEvent(hero, entity));
        ref var unit = ref entity.Get<UnitComponent>();
        return new Flight
        {
            targetHeroEntity = hero,
            startPoint = unit.position,
            startSize = entity.TryGet<ScaleComponent>(out var own) ? own.baseScale : default,
            bow = !unit.isMinigame && unit.model is { IsGiant: true } giant && (giant.IsPrize || giant.Def.isBoss) ? SecondsOfBow : 0,
        };
    }

    void Arrive(Entity entity, Entity hero)
    {
        ref var unit = ref entity.Get<UnitComponent>();
        // The catcher comes from the marker, not from the flight's target, and is default when
        // there is no marker.
        var catcher = entity.TryGet<UnitIsCatchedMarker>(out var caught) ? caught.catcherHeroEntityId : default;
        world.PublishNextFrame(new UnitEatenEvent(unit.model.Key, catcher, entity, unit.model.DisableDeathEffect));
        if (hero.IsAlive && hero.TryGet<HeroComponent>(out var eater) && eater.model.IsMinigamePlayer)
            world.PublishNextFrame(new UnitEatenOnDifferentPlanetEvent(unit.model.Key));
        // Leaving the state ends the flight. Otherwise progress would stay at 1 and the unit would
        // be eaten again in each frame.
        UnitFsm.Die(ref unit.stateMachine);
    }

    static void BowTo(Entity entity, ref Flight flight, float dt)
    {
        flight.bow -= dt;
        if (!entity.Has<RotationComponent>()) return;
        var way = Maths.Direction((flight.targetHeroEntity.Get<HeroComponent>().position - flight.startPoint) with { Y = 0 });
        // A hero exactly above or below leaves no level direction to turn to.
        if (way == default) return;
        // A half sine: upright at both ends and deepest halfway. With 0.8 of 1.6 seconds left the
        // sine is 1, so he leans by the full 0.7 radians, about 40 degrees.
        var depth = MathF.Sin(MathF.PI * Math.Clamp(flight.bow / SecondsOfBow, 0, 1));
        ref var rotation = ref entity.Get<RotationComponent>().rotation;
        // The cap keeps a long frame from turning past the goal: from 0.1 seconds on, the whole
        // turn is made at once.
        rotation = Quaternion.Lerp(rotation, Maths.LookRotation(way, Vector3.UnitY) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, Bow * depth), MathF.Min(Haste * dt, 1));
    }

    static void Fly(Entity entity, ref Flight flight, float dt)
    {
        var duration = entity.Get<UnitComponent>().isMinigame ? JUMP_DURATION_MINIGAME : JUMP_DURATION;
        var progress = flight.progress01 = MathF.Min(flight.progress01 + dt / duration, 1);

        // Read anew in each frame, so the flight follows a hero who moves or grows.
        var hero = flight.targetHeroEntity.Get<HeroComponent>();
        var (goal, scale) = (hero.position, hero.scale);
        // At half the time, 1 + (-0.5)³ = 0.875 of the way is done, and the size is down to about
        // 0.34 of what it was.
        var travelled = 1 + MathF.Pow(progress - 1, 3); // off quickly, a soft arrival
        if (entity.Has<ScaleComponent>()) entity.Get<ScaleComponent>().baseScale = flight.startSize * float.Lerp(1, SizeAtEnd, travelled);
        if (entity.Has<PositionComponent>())
        {
            var end = goal + hero.config.unitJumpAnimationEndOffsetY * scale * Vector3.UnitY;
            // A half circle over the flight: 0 at both ends, 0.6 of the full height at progress
            // 0.1, all of it at 0.5. Progress must stay within 0 and 1, or the root has no value.
            var height = hero.config.unitJumpAnimationHeight * scale * MathF.Sqrt(1 - MathF.Pow(2 * progress - 1, 2));
            entity.Get<PositionComponent>().position = Vector3.Lerp(flight.startPoint, end, travelled) + height * Vector3.UnitY;
        }

        if (!entity.Has<RotationComponent>()) return;
        ref var rotation = ref entity.Get<RotationComponent>().rotation;
        rotation = Quaternion.Lerp(rotation, Maths.LookRotation(Vector3.UnitY, -Maths.Direction(goal - flight.startPoint)), progress); // feet first
    }
}
