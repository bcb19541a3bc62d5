/*
 * Counts down pending frights, then holds frightened units still and turned to a hero until their
 * time is up. Update picks the hero's position first, because the turning and the effects read it
 * from the shared field. The commit stands between the countdown and Process, so that a fright
 * begun in this frame can be taken up at once.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Timid units freeze and stare at the hero that has come into their zone.</summary>
public sealed class UnitScaredSystem(World world) : GameSystem
{
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter heroes = world.Filter.With<HeroComponent>().With<PositionComponent>().Build();
    readonly Filter pending = world.Filter.With<UnitComponent>().With<PendingScaredComponent>().Build();
    readonly Filter scared = world.Filter.With<UnitComponent>().With<UnitFsmStates.Scared>().Build();
    readonly Filter withEffects = world.Filter.With<UnitComponent>().With<UnitScaredEffectComponent>().Build();
    EntityStates<Entity>? states;
    Vector3? priorityHero;

    public override void Wake() => states = EntityStates(scared, InitScared);

    public override void Update(float dt)
    {
        // A player's hero comes first, else any hero with a position serves. With none it is null:
        // nobody turns and no effect plays, but frights still run out.
        priorityHero = players.TryFirst(out var hero) || heroes.TryFirst(out hero) ? hero.Get<PositionComponent>().position : null;
        foreach (var entity in pending) AwaitFright(entity);

        world.Commit();
        states!.Process();
        foreach (var entry in states) Stare(entry.Entity, dt);

        if (priorityHero is null) return;
        foreach (var entity in withEffects) PlayEffect(entity, dt);
    }

    static void AwaitFright(Entity entity)
    {
        // A unit that is dead or being caught loses its pending fright without ever freezing.
        if (!entity.Has<UnitDeadMarker>() && !entity.Has<UnitCatchingMarker>())
        {
            // The value is tested before it is lowered: with 2 the fright begins on the third
            // pass, with 0 on the first.
            if (entity.Get<PendingScaredComponent>().framesRemaining-- > 0) return;
            UnitFsm.BeginScared(ref entity.Get<UnitComponent>().stateMachine);
        }

        entity.Remove<PendingScaredComponent>();
    }

    void InitScared(Entity entity)
    {
        Stop(entity, true);
        FacePriorityHero(entity);
    }

    void Stare(Entity entity, float dt)
    {
        FacePriorityHero(entity);
        if ((entity.Get<UnitFsmStates.Scared>().remainingTime -= dt) > 0) return;
        // The agent must be let go before the state changes, or the unit would stay stopped in its
        // next one.
        Stop(entity, false);
        ref var machine = ref entity.Get<UnitComponent>().stateMachine;
        if (entity.Has<UnitInDangerMarker>()) UnitFsm.BeginDanger(ref machine);
        else UnitFsm.ScaredDone(ref machine);
    }

    static void Stop(Entity entity, bool stops)
    {
        if (entity.TryGet<NavMeshAgentComponent>(out var walker) && walker.agent.IsOnGround) walker.agent.Stopped = stops;
    }

    void FacePriorityHero(Entity entity)
    {
        if (priorityHero is not { } hero || !entity.Has<RotationComponent>()) return;
        var way = (hero - entity.Get<UnitComponent>().position) with { Y = 0 };
        // Nearer than about 0.03 on the ground there is no clear direction, so the old rotation
        // stays.
        if (way.LengthSquared() >= 0.001f) entity.Get<RotationComponent>().rotation = Maths.LookRotation(way);
    }

    static void PlayEffect(Entity entity, float dt)
    {
        ref var effect = ref entity.Get<UnitScaredEffectComponent>();
        var unit = entity.Get<UnitComponent>();
        if (unit.model.isScared == true && unit.spawnerEntity.IsAlive && unit.spawnerEntity.Has<UnitZoneHeroInsideMarker>())
        {
            if ((effect.timeUntilNextEffect -= dt) > 0) return;
            effect.particles.Play();
        }

        // Reached after playing, but also in each frame in which the conditions fail. The wait is
        // then drawn anew, so a full interval passes once they hold again.
        effect.timeUntilNextEffect = Chance.Number(effect.minInterval, effect.maxInterval);
    }
}
