using System.Numerics;

namespace Grellix.Game;

/// <summary>A unit that appears does nothing else for a while.</summary>
public sealed class UnitSpawningStateSystem(World world) : GameSystem
{
    readonly Filter appearing = world.Filter.With<UnitComponent>().With<UnitFsmStates.Spawning>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in appearing)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if (unit.model.CanGoToIdle && (entity.Get<UnitFsmStates.Spawning>().spawningTime -= dt) <= 0) UnitFsm.SpawnDone(ref unit.stateMachine);
        }
    }
}

/// <summary>Calls units away from their strolls when they are in danger. After an attack they stay calm for a while.</summary>
public sealed class UnitPatrolStateSystem(World world) : GameSystem
{
    readonly Filter strolling = world.Filter.With<UnitComponent>().With<UnitFsmStates.Patrol>().Build();
    readonly ComponentStore<UnitFsmStates.Patrol> patrols = world.Store<UnitFsmStates.Patrol>();

    public override void Update(float dt)
    {
        foreach (var entity in strolling)
        {
            ref var patrol = ref patrols.Get(entity);
            if (patrol.calmSecondsLeft > 0) patrol.calmSecondsLeft -= dt;
            else if (entity.Has<UnitInDangerMarker>()) UnitFsm.BeginDanger(ref entity.Get<UnitComponent>().stateMachine);
        }
    }
}

public sealed class UnitPatrolIdleStateSystem(World world) : GameSystem
{
    readonly Filter idle = world.Filter.With<UnitComponent>().With<UnitFsmStates.Patrol.Idle>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();
    readonly ComponentStore<UnitFsmStates.Patrol.Idle> states = world.Store<UnitFsmStates.Patrol.Idle>();

    public override void Update(float dt)
    {
        foreach (var entity in idle)
        {
            if (entity.Has<BlowComponent>()) continue; // dazed
            ref var unit = ref units.Get(entity);
            if ((states.Get(entity).progress01 += dt / unit.model.IdleDurationSeconds) >= 1) UnitFsm.PatrolIdleDone(ref unit.stateMachine);
        }
    }
}

/// <summary>Sends units to places in their zone, and slows them down before they arrive.</summary>
public sealed class UnitPatrolWalkStateSystem(World world, HeroesModel heroes, ShynessSystem shyness, FogAreasModel fog) : GameSystem
{
    const float ESCAPE_DISTANCE = 50, GRAZING_DISTANCE = 7;

    /// <summary>From the middle of one that grazes to the next, as a share of how large one sees it.</summary>
    const float Room = 2.3f;

    /// <summary>A place where nobody can walk is hardly worth anything: all who want to go there would meet at the shore before it.</summary>
    const float OffGround = 0.01f;

    /// <summary>Nor is one outside the fog to those who live in it: whoever clears it finds them there.</summary>
    const float OffFog = 0.1f;

    /// <summary>Who has fled out of his ring comes back so many times faster than he strolls, or one would wait for the herd. So does a giant, and one sees that he has given up.</summary>
    const float HasteHome = 2.5f;

    readonly Filter strolling = world.Filter.With<UnitComponent>().With<PositionComponent>().With<UnitFsmStates.Patrol.Walk>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<AccelerationMultComponent> multipliers = world.Store<AccelerationMultComponent>();
    readonly GroundPath wayHome = new();
    EntityStates<Vector3>? targets;

    public override void Wake() => targets = EntityStates(strolling, InitPatrol);

    public override void Update(float dt)
    {
        targets!.Process();
        var hasArrived = false;
        foreach (var entry in targets)
        {
            var entity = entry.Entity;
            ref var unit = ref units.Get(entity);
            var position = positions.Get(entity).position;
            SetSpeed(entity, unit.model, Vector3.Distance(position, entry.Record), IsAway(unit, position) || entity.Has<UnitCuriousMarker>() ? HasteHome : 1);
            if (entity.Has<StartNavigationRequestComponent>() || entity.Has<NavigationInProgressMarker>()) continue;
            entity.Set<ResetNavigationRequestComponent>();
            UnitFsm.PatrolWalkDone(ref unit.stateMachine);
            hasArrived = true;
        }

        if (!hasArrived) return;
        world.Commit();
        targets.Process(); // so that a walk which begins in the next frame is a new one
    }

    static bool IsAway(in UnitComponent unit, Vector3 position)
    {
        if (unit is not { isMinigame: false, model: { IsHuntOnlyOnQuest: false } model } || !(model.BehaviourType == UnitBehaviourType.escaper || model.IsGiant) || !unit.spawnerEntity.IsAlive) return false;
        var spawner = unit.spawnerEntity.Get<UnitSpawnerBaseComponent>();
        return Vector2.Distance(new(position.X, position.Z), new(spawner.position.X, spawner.position.Z)) > spawner.patrolBox.X;
    }

    void SetSpeed(Entity entity, UnitModel unit, float distance, float hurry)
    {
        var haste = multipliers.TryGet(entity, out var multiplier) ? multiplier.value : 1;
        var most = (MathF.Sqrt(haste * distance * unit.NormalAcceleration) * 0.5f + unit.NormalSpeed * 0.1f) * unit.MovementMultiplier;
        entity.Set(new DesiredSpeedComponent { value = MathF.Min(unit.NormalSpeed * hurry, most) });
        entity.Set(new AccelerationComponent { value = unit.NormalAcceleration * unit.MovementMultiplier });
    }

    Vector3 InitPatrol(Entity entity)
    {
        var target = FindTarget(entity);
        entity.Set(new StartNavigationRequestComponent { targetPoint = target });
        return target;
    }

    Vector3 FindTarget(Entity entity)
    {
        var unit = entity.Get<UnitComponent>();
        var position = entity.Get<PositionComponent>().position;
        if (entity.Has<UnitCuriousMarker>()) return shyness.PlaceBeside(position);
        var isAtHome = unit.spawnerEntity.IsAlive;
        var spawner = isAtHome ? unit.spawnerEntity.Get<UnitSpawnerBaseComponent>() : default;
        if (unit.model is { Type: UnitType.flying, IsHuntOnlyOnQuest: false } && entity.Get<UnitFsmStates.Patrol.Walk>().escapingDone)
        {
            var range = new FlightRange(unit, shyness.RadiusFor(unit.model));
            var far = range.TurnAtFog(fog, position, range.TurnAtShore(world.Ground, wayHome, position, range.Limit(position + Maths.Direction(position - heroes.LocationPlayer.Position) * ESCAPE_DISTANCE)));
            return !isAtHome || RoomAt(far, entity, spawner) >= RoomToGraze(unit) ? far : GrazeBeside(entity, unit, far, spawner);
        }

        if (unit.model.BehaviourType == UnitBehaviourType.none || !isAtHome) return position;
        var place = FindFreePlace(entity, unit.model, spawner);
        return shyness.IsAvoidedBy(unit.model) && shyness.Reaches(place) ? GrazeBeside(entity, unit, position, spawner) : place;
    }

    /// <summary>Whoever keeps away from somebody in his ring grazes as near to it as he dares, and as near to where he is as there is room between the others. He looks there first, or the herd would scatter more and more.</summary>
    Vector3 GrazeBeside(Entity entity, in UnitComponent unit, Vector3 position, in UnitSpawnerBaseComponent spawner)
    {
        const int Tries = 16;
        var enough = RoomToGraze(unit);
        var range = new FlightRange(unit, shyness.RadiusFor(unit.model));
        var (best, farthest) = (position, world.Ground.PieceAt(position, 0) < 0 ? -1 : RoomAt(position, entity, spawner)); // over water nobody grazes, however alone he is there
        for (var i = 0; i < Tries; i++)
        {
            var drawn = Chance.InDisc() * (GRAZING_DISTANCE * (1 + i * 3f / Tries));
            var step = new Vector3(drawn.X, 0, drawn.Y);
            var place = Vector3.Dot(step, spawner.position - position) < 0 && (i < Tries / 2 || i % 2 == 0) ? position - step : position + step;
            if (world.Ground.PieceAt(place, 0) < 0 || !shyness.KeepAway(position, ref place) || !range.Allows(position, place) || range.LeadsIntoFog(fog, position, place)) continue;
            var room = RoomAt(place, entity, spawner);
            if (room >= farthest) (best, farthest) = (place, room); // who is alone has as much room anywhere, and strolls on
            if (room >= enough) break;
        }

        return best;
    }

    static float RoomToGraze(in UnitComponent unit) => Room * unit.outline * unit.unitScale;

    /// <summary>The emptiest of some: mere chance gathers a herd in its middle.</summary>
    Vector3 FindFreePlace(Entity entity, UnitModel unit, in UnitSpawnerBaseComponent spawner)
    {
        const int Tries = 16;
        var (best, farthest, livesInFog) = (default(Vector3), -1f, fog.IsCatchingLockedAtPosition(spawner.position));
        for (var i = 0; i < Tries; i++)
        {
            var spot = Chance.InDisc();
            var place = spawner.position + new Vector3(spot.X, 0, spot.Y) * spawner.spawnBox;
            shyness.Lure(unit, ref place);
            var room = RoomAt(place, entity, spawner);
            if (unit.Type != UnitType.flying && world.Ground.PieceAt(place, 0) < 0) room *= OffGround;
            if (livesInFog && !fog.IsCatchingLockedAtPosition(place)) room *= OffFog;
            if (room > farthest) (best, farthest) = (place, room);
        }

        return best;
    }

    /// <summary>How far the nearest of the others is. Who is on his way is already where he goes, or two would meet there.</summary>
    float RoomAt(Vector3 place, Entity entity, in UnitSpawnerBaseComponent spawner)
    {
        var nearest = float.MaxValue;
        foreach (var other in spawner.units)
        {
            if (other == entity || !other.IsAlive || !positions.TryGet(other, out var its)) continue;
            var taken = targets!.Has(other) ? targets[other] : its.position;
            nearest = MathF.Min(nearest, Vector2.DistanceSquared(new Vector2(taken.X, taken.Z), new Vector2(place.X, place.Z)));
        }

        return MathF.Sqrt(nearest);
    }
}
