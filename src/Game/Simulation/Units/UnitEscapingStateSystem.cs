using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets units run from danger, and back to their zone when there is nowhere to run.</summary>
public sealed class UnitEscapingStateSystem(World world, LoiteringSystem loitering, ShynessSystem shyness, FogAreasModel fog) : GameSystem
{
    /// <summary>With less than this share of the way left, a unit in danger looks for the next place to run to.</summary>
    const float MIN_PATH_PROGRESS = 0.2f;

    /// <summary>Whoever is held by longer arms runs faster, and whoever is caught sooner. Else upgrades alone would be enough, and nobody would have to follow.</summary>
    const float UsualReach = 20, UsualGrip = 85;

    /// <summary>What who tires has left of his speed when he is as good as caught. He recovers slowly, so each try begins with a more tired one.</summary>
    const float TiredSpeed = 0.4f;

    /// <summary>Whoever is pursued tires, too: from the second on at which nobody who stands still holds it any more. Then it runs slower and slower.</summary>
    const float FreshSeconds = 2.2f, SecondsToTire = 2.5f, PursuedSpeed = 0.6f;

    /// <summary>Those of whose kind nobody has been caught yet don't know how fast they must be. So whoever has just come to a land catches some there, too, but not by standing there.</summary>
    const float UnwarySpeed = 0.65f;

    /// <summary>
    /// Whoever runs into the middle of a herd startles those within his reach: they stumble, so his arms are full, also if he stops there to look.
    /// Nobody does so twice within some seconds.
    /// </summary>
    const float StumblingSpeed = 0.2f;

    const double StumblingSeconds = 2, SecondsToStumbleAgain = 3;

    const float FleeingHaste = 4, HomingHaste = 10, LongestEscapeSeconds = 3;

    readonly Filter fleeing = world.Filter.With<UnitComponent>().With<PositionComponent>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly GroundPath tempPath = new();
    EntityStates<Entity>? states;

    public override void Wake() => states = EntityStates(fleeing, InitEscapingUnit);

    public override void Update(float dt)
    {
        states!.Process();
        foreach (var entry in states) Escape(entry.Entity);
    }

    static void InitEscapingUnit(Entity entity)
    {
        entity.Get<UnitComponent>().fleesSince = Clock.Time;
        entity.Remove<NavigationInProgressMarker>();
        entity.Set(new AccelerationMultComponent { value = FleeingHaste });
    }

    void Escape(Entity entity)
    {
        ref var unit = ref entity.Get<UnitComponent>();
        var speed = unit.model.ActiveSpeed * HasteOf(unit);
        speed *= float.Lerp(1, PursuedSpeed, Math.Clamp((float)(Clock.Time - unit.fleesSince - FreshSeconds) / SecondsToTire, 0, 1));
        if (!unit.isMinigame && !shyness.IsStandingAmong(unit.model)) speed *= float.Lerp(UnwarySpeed, 1, unit.model.Wariness);
        if (IsStumbling(entity, ref unit)) speed *= StumblingSpeed;
        if (unit.model.Tires) speed *= float.Lerp(TiredSpeed, 1, (unit.currentHealth / unit.model.MaxHealth).ToFloatUnsafe());
        entity.Set(new DesiredSpeedComponent { value = speed });
        entity.Set(new AccelerationComponent { value = unit.model.ActiveAcceleration });
        if (entity.Has<StartNavigationRequestComponent>() || entity.Has<ResetNavigationRequestComponent>()) return;

        var isInDanger = entity.TryGet<UnitInDangerMarker>(out var danger);
        if (entity.Has<NavigationInProgressMarker>())
        {
            ref var run = ref entity.Get<NavigationInProgressMarker>();
            if (!isInDanger) entity.Set(new DesiredSpeedComponent { value = Math.Clamp(run.progress + MIN_PATH_PROGRESS, 0, 1) * speed });
            else if (run.progress < MIN_PATH_PROGRESS)
            {
                if (!TryGetSmartEscape(entity, unit, danger.dangerPosition, out var next)) next = GetEscapePosition(entity, unit, danger.dangerPosition);
                run.endPoint = next;
                run.updateDestination = true;
                CheckNoEscapePosition(entity, unit, next);
            }

            return;
        }

        if (!isInDanger)
        {
            entity.Set<ResetNavigationRequestComponent>();
            UnitFsm.EscapingDone(ref unit.stateMachine);
            return;
        }

        if (!TryGetSmartEscape(entity, unit, danger.dangerPosition, out var target))
        {
            target = GetEscapePosition(entity, unit, danger.dangerPosition);
            if (CheckNoEscapePosition(entity, unit, target)) return;
        }

        Run(entity, target, FleeingHaste);
    }

    bool IsStumbling(Entity entity, ref UnitComponent unit)
    {
        if (Clock.Time < unit.stumbledAt + StumblingSeconds) return true;
        if (!loitering.IsRushing || Clock.Time < unit.stumbledAt + SecondsToStumbleAgain || unit.isMinigame || unit.model.Tires || unit.model.HasMaxCatchingTime || !players.TryFirst(out var player)) return false;
        var hero = player.Get<HeroComponent>();
        if (FishingRodsHuntSystem.DistanceTo(hero, entity.Get<PositionComponent>().position) > hero.model.CatchingRadius.ToFloatUnsafe()) return false;
        unit.stumbledAt = Clock.Time;
        if (unit.model.Wariness < 1) ShowStumble(entity);
        return true;
    }

    /// <summary>Whoever is still learning how to catch them sees that he has done it right.</summary>
    static void ShowStumble(Entity entity)
    {
        if (entity.TryGet<AnimatorComponent>(out var animated)) animated.animator.SetTrigger("startle");
        entity.Set(new UnitSlippedMarker { reason = SlipReason.Startled, until = Clock.Time + StumblingSeconds / 2 });
    }

    static void Run(Entity entity, Vector3 target, float haste)
    {
        entity.Set(new AccelerationMultComponent { value = haste });
        entity.Set(new StartNavigationRequestComponent { targetPoint = target });
    }

    /// <summary>Straight away from the danger, out of its reach, as far as one flees.</summary>
    Vector3 GetEscapePosition(Entity entity, in UnitComponent unit, Vector3 danger)
    {
        var reach = MathF.Max(MathF.Max(unit.model.DetectionRadius, shyness.RadiusFor(unit.model)), HoldingReach(unit));
        var position = entity.Get<PositionComponent>().position;
        var way = Maths.Direction((position - danger) with { Y = 0 });
        var range = new FlightRange(unit, shyness.RadiusFor(unit.model));
        var target = range.Limit(danger with { Y = position.Y } + way * (reach + unit.model.ActiveSpeed));
        return range.TurnAtFog(fog, position, unit.model.Type == UnitType.flying ? range.TurnAtShore(world.Ground, tempPath, position, target) : target);
    }

    /// <summary>So it gets as far as from somebody who has bought less.</summary>
    static float HasteOf(in UnitComponent unit)
    {
        if (unit.targetedRods is not [var rod, ..] || !rod.IsAlive || rod.Get<FishingRodComponent>().heroEntity is not { IsAlive: true } hero) return 1;
        var holder = hero.Get<HeroComponent>().model;
        return MathF.Max(1, HoldingReach(unit) / UsualReach) * MathF.Max(1, MathF.Max(unit.model.Def.minCatchTimeSeconds, unit.model.MaxHealth.ToFloatUnsafe() / UsualGrip) / (float)unit.model.SecondsToCatch(holder.CatchingSpeed));
    }

    /// <summary>How far those reach that hold it. 0: nobody does.</summary>
    static float HoldingReach(in UnitComponent unit)
    {
        var reach = 0f;
        foreach (var rod in unit.targetedRods)
            if (rod.IsAlive && rod.Get<FishingRodComponent>().heroEntity is { IsAlive: true } hero)
                reach = MathF.Max(reach, hero.Get<HeroComponent>().model.CatchingRadius.ToFloatUnsafe());
        return reach;
    }

    bool TryGetSmartEscape(Entity entity, in UnitComponent unit, Vector3 danger, out Vector3 target)
    {
        target = default;
        return unit.model.Def.enableSmartNavigation && FindSmartNavMeshEscape(entity.Get<PositionComponent>().position, danger, new FlightRange(unit, shyness.RadiusFor(unit.model)), unit.model.Type == UnitType.flying, out target);
    }

    /// <summary>Some open ground farther from the danger: at first on the far side, then anywhere.</summary>
    bool FindSmartNavMeshEscape(Vector3 origin, Vector3 danger, in FlightRange range, bool flies, out Vector3 target)
    {
        origin.Y = danger.Y; // who flies is as free as those on foot
        var away = Vector3.Distance(origin, danger);
        var straight = Maths.Direction(origin - danger);
        for (var attempt = 0; attempt < 10; attempt++)
        {
            var leansAway = attempt < 5;
            var direction = leansAway ? Maths.Direction(straight + Chance.InSphere() * 0.5f) : Chance.InSphere();
            var candidate = origin + direction with { Y = 0 } * (leansAway ? Chance.Number(10, 20) : 20);
            if (!range.Allows(origin, candidate)) continue;
            if (Vector3.Distance(candidate, danger) > away && world.Ground.Nearest(candidate, 2, out target) && !range.LeadsIntoFog(fog, origin, target) && (!flies || range.IsOverLand(world.Ground, origin, candidate))) return true;
        }

        target = default;
        return false;
    }

    /// <summary>A walker that can't get there is sent home.</summary>
    /// <returns>Whether it was.</returns>
    bool CheckNoEscapePosition(Entity entity, in UnitComponent unit, Vector3 target)
    {
        if (!entity.Has<NavMeshAgentComponent>()) return false;
        var position = entity.Get<PositionComponent>().position;
        if (unit.model.Def.allowEscapePath ? HasValidEscapePath(position, target, unit.model.ActiveSpeed) : !world.Ground.Blocked(position, target)) return false;
        ReturnToSpawner(entity, unit);
        return true;
    }

    bool HasValidEscapePath(Vector3 from, Vector3 to, float speed) =>
        world.Ground.Path(from, to, tempPath) && tempPath.Status == PathStatus.Complete && tempPath.Length <= LongestEscapeSeconds * speed;

    static void ReturnToSpawner(Entity entity, in UnitComponent unit)
    {
        if (!unit.spawnerEntity.IsAlive) return;
        var spawner = unit.spawnerEntity.Get<UnitSpawnerBaseComponent>();
        Run(entity, spawner.position + Chance.OnSphere() with { Y = 0 } * spawner.spawnRadius, HomingHaste);
    }
}
