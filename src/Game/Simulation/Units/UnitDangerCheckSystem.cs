using System.Numerics;

namespace Grellix.Game;

/// <summary>Tells units which hero threatens them: one whose tentacle holds them, or the player's creature nearby.</summary>
/// <remarks>
/// Whoever can't be reached from the unit's zone is no danger, except to who runs away and feels his tentacle: that one doesn't wait for the answer. Those that throw come to the help of who is held, so nobody
/// hunts them unhurt from outside the red ground, however long his arms are.
/// </remarks>
public sealed class UnitDangerCheckSystem(World world, ShynessSystem shyness, FogAreasModel fog) : GameSystem
{
    /// <summary>So long an answer about the way to a danger holds.</summary>
    const float REACHABLE_CHECK_RATE = 1.5f;

    /// <summary>Those that graze notice who comes from behind only from so much of the distance.</summary>
    const float ShareBehind = 0.65f;

    /// <summary>So long they remember who has held one of them.</summary>
    const double GrudgeSeconds = 1;

    /// <summary>A giant comes after who has let him go.</summary>
    const double GiantGrudgeSeconds = 4;

    /// <summary>So far from his place a giant follows.</summary>
    const float GiantRange = 45;

    readonly Filter units = world.Filter.With<UnitComponent>().With<PositionComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter spawners = world.Filter.With<UnitSpawnerBaseComponent>().Build();
    readonly ComponentStore<UnitComponent> components = world.Store<UnitComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<UnitInDangerMarker> dangers = world.Store<UnitInDangerMarker>();
    readonly GroundPath way = new();
    EntityStates<SpawnerState>? states;

    struct SpawnerState
    {
        public Entity question;

        /// <summary>When it was asked last: once a frame is enough for all units of a zone.</summary>
        public double askedAt;

        /// <summary>Who has held one of the zone's units last.</summary>
        public Entity holder;
        public double heldAt;

        /// <summary>Where the way to the player was last searched, and what came of it.</summary>
        public Vector3 searchedAt;
        public bool isAcrossWater;
    }

    public override void Wake() => states = EntityStates(
        spawners, _ => new SpawnerState { question = ReachableQuestion.Create(world), askedAt = -1, searchedAt = new Vector3(float.PositiveInfinity) }, static (_, state) => state.question.Destroy());

    public override void Update(float dt)
    {
        states!.Process();
        foreach (var entity in units)
        {
            ref var unit = ref components.Get(entity);
            var isInDanger = dangers.Has(entity);
            if (entity.Has<UnitCuriousMarker>() || (!unit.isMinigame && shyness.Trusts(entity, unit.model)))
            {
                if (isInDanger) dangers.Remove(entity);
                continue;
            }

            var isHeld = TryGetRodDanger(unit, out var hero);
            if (!isHeld && !TryGetNearDanger(unit, positions.Get(entity).position, isInDanger, out hero) && !TryGetDangerOfHerd(unit, out hero) && !TryGetOpponent(entity, unit, out hero)
                || IsOutrun(unit, positions.Get(hero).position))
            {
                if (isInDanger) dangers.Remove(entity);
                continue;
            }

            var position = positions.Get(hero).position;
            if (isInDanger || (isHeld && unit.model.BehaviourType == UnitBehaviourType.escaper) || IsReachable(unit.spawnerEntity, position))
                dangers.Set(entity, new UnitInDangerMarker { dangerPosition = position, dangerHeroEntityId = hero });
        }
    }

    /// <summary>Those that fight turn back there, unless somebody holds one of them: whoever reads a sign beside their ground, or has run out of it, is safe.</summary>
    public static bool IsBeyondRedLine(in UnitComponent unit, Vector3 place) =>
        unit is { isMinigame: false, model.Def.visibleAttackZone: true } && unit.spawnerEntity.IsAlive && unit.spawnerEntity.TryGet<UnitZoneComponent>(out var ring)
        && Vector3.Distance(place with { Y = 0 }, ring.position with { Y = 0 }) > ring.model.Def.maxPatrolArea + unit.model.DetectionRadius;

    /// <summary>A giant stays near his place, so whoever has run out of it is safe. No tentacle holds him from there.</summary>
    public static bool IsOutrun(in UnitComponent giant, Vector3 place) =>
        giant is { isMinigame: false, model.IsGiant: true } && giant.spawnerEntity.IsAlive && giant.spawnerEntity.Has<UnitZoneComponent>()
        && Vector3.Distance(place with { Y = 0 }, giant.spawnerEntity.Get<UnitSpawnerBaseComponent>().position with { Y = 0 }) > GiantRange;

    /// <summary>
    /// Red ground ends at the water: who is on another shore, from which one has to go a long way round, is out of their sight, and they are out of his arms' reach. Or they would run round to him, and he had them unhurt meanwhile.
    /// </summary>
    public bool IsAcrossWater(in UnitComponent unit, Vector3 player)
    {
        if (unit is not { isMinigame: false, model.Def.visibleAttackZone: true } || !states!.Has(unit.spawnerEntity) || !unit.spawnerEntity.TryGet<UnitZoneComponent>(out var ring)) return false;
        ref var state = ref states[unit.spawnerEntity];
        if (Vector3.DistanceSquared(player, state.searchedAt) < 1) return state.isAcrossWater;
        state.searchedAt = player;
        return state.isAcrossWater = world.Ground.Blocked(ring.position, player) && world.Ground.Path(ring.position, player, way)
            && (way.Status == PathStatus.Partial || way.Length > 2 * (ring.model.Def.maxPatrolArea + unit.model.DetectionRadius));
    }

    bool IsReachable(Entity spawner, Vector3 danger)
    {
        if (!states!.Has(spawner)) return false;
        ref var state = ref states[spawner];
        if (state.question.TryGet<NavigationReachableMarker>(out var answer)) return answer.isReachable;
        if (state.askedAt == Clock.Time) return false;
        state.askedAt = Clock.Time;
        world.PublishNextFrame(new NavigationReachableCheckRequestedEvent
        {
            checkEntity = state.question,
            from = spawner.Get<UnitSpawnerBaseComponent>().position,
            to = danger,
            disposeTime = REACHABLE_CHECK_RATE,
        });
        return false;
    }

    bool TryGetRodDanger(in UnitComponent unit, out Entity hero)
    {
        hero = unit.targetedRods is [var rod, ..] && rod.IsAlive ? rod.Get<FishingRodComponent>().heroEntity : default;
        if (!hero.IsAlive) return false;
        if (states!.Has(unit.spawnerEntity))
        {
            ref var state = ref states[unit.spawnerEntity];
            (state.holder, state.heldAt) = (hero, Clock.Time);
        }

        return true;
    }

    bool TryGetDangerOfHerd(in UnitComponent unit, out Entity hero)
    {
        hero = default;
        if (unit.model.AttackType != UnitAttackType.range || unit.isMinigame || !states!.Has(unit.spawnerEntity)) return false;
        ref var state = ref states[unit.spawnerEntity];
        if (!state.holder.IsAlive || Clock.Time > state.heldAt + GrudgeSeconds || state.holder.Get<HeroComponent>().model.CurrentHealth <= BigDouble.Zero) return false;
        hero = state.holder;
        return true;
    }

    bool TryGetOpponent(Entity entity, in UnitComponent unit, out Entity hero)
    {
        hero = Clock.Time < unit.releasedAt + GiantGrudgeSeconds && entity.Has<GiantMarker>() && dangers.TryGet(entity, out var danger) ? danger.dangerHeroEntityId : default;
        return hero.IsAlive && hero.Get<HeroComponent>().model.CurrentHealth > BigDouble.Zero;
    }

    bool TryGetNearDanger(in UnitComponent unit, Vector3 position, bool isInDanger, out Entity hero)
    {
        var radius = unit.model.DetectionRadius;
        var behind = !isInDanger && unit is { isMinigame: false, model: { BehaviourType: UnitBehaviourType.escaper, IsHuntOnlyOnQuest: false } } ? radius * ShareBehind : radius;
        if (!unit.isMinigame) (radius, behind) = (MathF.Max(radius, shyness.RadiusFor(unit.model)), MathF.Max(behind, shyness.RadiusFor(unit.model)));
        if (radius > 0)
            foreach (var player in players)
            {
                var way = positions.Get(player).position - position;
                var sight = behind < radius && Vector3.Dot(Vector3.Transform(Vector3.UnitZ, unit.rotation), way) < 0 ? behind : radius;
                if (way.X * way.X + way.Z * way.Z >= sight * sight || fog.IsCatchingLockedAtPosition(position) || player.Get<HeroComponent>().model.CurrentHealth <= BigDouble.Zero || IsBeyondRedLine(unit, positions.Get(player).position) || IsAcrossWater(unit, positions.Get(player).position)) continue;
                hero = player;
                return true;
            }

        hero = default;
        return false;
    }
}
