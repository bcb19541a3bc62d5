using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// A creature that has become fast obeys as finely as at first, so a short push is a short step: what it has gained comes softly, with a long push,
/// and not towards prey that it holds or could hold, where the line at the top leads, the end of a bridge, a building or closed gate to which it runs straight, a sign at
/// which something waits, or red ground. Through a herd it goes hardly faster than ever.
/// </summary>
public sealed class GentleSteeringSystem(World world, GuidanceModel guidance, UpgradeConstructionsModel buildings, QuestGiversModel givers, MinesModel mines) : GameSystem
{
    const float SecondsToRun = 1, SecondsToBrake = 0.2f;

    /// <summary>Whoever changes from one key to another lets go of both for a moment. He runs on.</summary>
    const float SecondsToStop = 0.2f;

    /// <summary>So much of what it has gained is left where it should arrive, and so far before a goal that begins.</summary>
    const float Arriving = 0.3f, BeforeGoal = 15;

    /// <summary>So far before red ground it brakes: one still has time to turn back.</summary>
    const float BeforeRed = 18;

    /// <summary>At a place it is at most so many times as fast as at first, however fast it is by then, and so many seconds before that it brakes.</summary>
    const float AtPlace = 1.5f, SecondsBefore = 0.45f;

    /// <summary>Among a herd it is so much faster than a new creature, however large it is by then: whoever passes them has nearly as long to catch some.</summary>
    const float AmongHerd = 1.1f;

    /// <summary>One that has shrunk needs to be only so many times as fast as its prey.</summary>
    const float AfterPrey = 1.5f;

    /// <summary>This power of its size is what one that has shrunk has left of its speed, as its biome says.</summary>
    const float Shrunk = 0.6f;

    /// <summary>So many times as far as he reaches he still runs after somebody, and so straight.</summary>
    const float ChasedWithin = 3, Ahead = 0.7f;

    /// <summary>Whoever runs to a building passes its middle no farther away.</summary>
    const float Straight = 5;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter guests = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();
    readonly Filter signs = world.Filter.With<ConstructionComponent>().With<PlayerNearbyTrackerComponent>().Build();
    readonly Filter rings = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().With<UnitZoneUnlockedMarker>().Build();
    readonly Filter boards = world.Filter.With<GateDescriptionComponent>().With<PlayerNearbyTrackerComponent>().Without<OpenedMarker>().Build();

    /// <summary>Whoever pushes on at the wall of a building wants to get past it.</summary>
    const float AtWall = 2;

    Vector3 way;

    /// <summary>From 0 to 1. Its square is how much the creature uses of what it has gained, so the first steps are as short as ever.</summary>
    float haste;

    /// <summary>He steers at what he wants, and it is near.</summary>
    public bool IsArriving { get; private set; }

    public override void Update(float dt)
    {
        IsArriving = false;
        if (!players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var hero = player.Get<HeroComponent>();
        if (input == default) haste = MathF.Max(haste - dt / SecondsToStop, 0);
        else if (Vector3.Dot(input, way) < 0) haste = 0;
        if (input == default || !hero.active) return;
        way = input;
        var isChasing = IsAfterThief(hero, input);
        var isInHerd = IsInHerd(hero, input, out var prey) && !isChasing;
        var isAtPrey = !isChasing && IsNearPrey(hero, input);
        var isAtPlace = !isInHerd && !isAtPrey && IsNearPlace(hero, input);
        IsArriving = isInHerd || isAtPrey || isAtPlace;

        var (whole, speed) = (hero.model.Def.baseMoveSpeed.ToFloatUnsafe(), hero.model.MovementSpeed.ToFloatUnsafe());
        var first = whole * MathF.Pow(hero.scale, Shrunk);
        if (speed <= first) return;
        var share = IsAtGoal(hero.position) ? 0 : isInHerd ? Math.Clamp((MathF.Min(AmongHerd * whole, MathF.Max(AmongHerd * first, AfterPrey * prey)) - first) / (speed - first), 0, Arriving)
            : isAtPlace ? MathF.Min((AtPlace - 1) * first / (speed - first), Arriving) : isAtPrey || IsBeforeBridge(hero.position, input) || IsBeforeRed(hero.position, input) ? Arriving : 1;
        var goal = MathF.Sqrt(MathF.Min(input.Length(), 1) * share);
        haste = Maths.Step(haste, goal, dt / (goal > haste ? SecondsToRun * whole / first : SecondsToBrake));
        input *= (first + (speed - first) * haste * haste) / speed;
    }

    /// <summary>One that the line wants flees before him, just out of reach: nobody whom he passes holds him up.</summary>
    bool IsAfterThief(in HeroComponent hero, Vector3 input)
    {
        if (guidance.Target?.Unit is not { Length: > 0 } wanted) return false;
        var (reach, way) = (hero.model.CatchingRadius.ToFloatUnsafe(), Maths.Direction(input));
        foreach (var entity in units)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if (unit.model.IsHuntOnlyOnQuest && unit.model.Key == wanted && (unit.position - hero.position) with { Y = 0 } is var there && there.Length() is var distance
                && distance > reach && distance < reach * ChasedWithin && Vector3.Dot(there, way) > distance * Ahead) return true;
        }

        return false;
    }

    /// <summary>Those that he is catching, others of their kinds, or those to whom the line leads are before him. If all whom his arms hold are behind him, he waits for them, too: at full speed he would lose them.</summary>
    /// <param name="prey">How fast they flee.</param>
    bool IsInHerd(in HeroComponent hero, Vector3 input, out float prey)
    {
        prey = 0;
        var near = MathF.Max(hero.model.CatchingRadius.ToFloatUnsafe(), hero.model.Def.baseCatchingRadius.ToFloatUnsafe()); // short arms would be past them before it has slowed down
        var (far, isChasing, isPassing) = (near * FishingRodsHuntSystem.HoldingReach, false, false);
        foreach (var entity in units)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if (Vector3.DistanceSquared(unit.position, hero.position) is var distance && distance >= far * far || unit.model.FightsBack) continue;
            var ((isHeld, isOfHeld), isAhead) = (FindHeld(hero, entity, unit.model), Vector3.Dot(unit.position - hero.position, input) > 0);
            isChasing |= isHeld && isAhead;
            if (isAhead ? distance >= near * near || !(isOfHeld || unit.model.Key == guidance.Target?.Unit) : !isHeld) continue;
            prey = unit.model.ActiveSpeed + unit.model.AdditionalSpeedFromFormula;
            if (isAhead) return true;
            isPassing = true;
        }

        return isPassing && !isChasing;
    }

    /// <summary>Whether his arms hold this one, and whether they hold any of its kind.</summary>
    static (bool IsHeld, bool IsOfHeld) FindHeld(in HeroComponent hero, Entity unit, UnitModel kind)
    {
        var isOfHeld = false;
        foreach (var rod in hero.currentRods)
        {
            if (rod.Get<FishingRodComponent>().fishingTarget is not { IsAlive: true } held) continue;
            if (held == unit) return (true, true);
            isOfHeld |= held.Get<UnitComponent>().model == kind;
        }

        return (false, isOfHeld);
    }

    /// <summary>Or on it, before its other end. Over a long one it runs as fast as on land.</summary>
    bool IsBeforeBridge(Vector3 place, Vector3 input)
    {
        foreach (var entity in crossings)
            if (entity.Get<CrossingComponent>() is var bridge && (IsBefore(bridge.start) || IsBefore(bridge.end))) return true;
        return false;

        bool IsBefore(Vector3 end) => Vector3.DistanceSquared(end, place) < BeforeGoal * BeforeGoal && Vector3.Dot(end - place, input) > 0;
    }

    /// <summary>Nobody runs into it with a single push. Who is on it already is as fast as ever.</summary>
    bool IsBeforeRed(Vector3 place, Vector3 input)
    {
        var way = Vector3.Normalize(input);
        foreach (var entity in rings)
        {
            var zone = entity.Get<UnitZoneComponent>();
            if (zone.model is not { HasActiveUnits: true, Unit: { Def.visibleAttackZone: true } biter }) continue;
            var (middle, radius) = ((zone.position - place) with { Y = 0 }, zone.model.Def.maxPatrolArea + biter.DetectionRadius);
            if (middle.LengthSquared() > radius * radius && Vector3.Distance(middle, way * Math.Clamp(Vector3.Dot(middle, way), 0, BeforeRed)) < radius) return true;
        }

        return false;
    }

    bool IsNearPrey(in HeroComponent hero, Vector3 input)
    {
        var place = hero.position;
        foreach (var rod in hero.currentRods)
            if (rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } prey && prey.Get<UnitComponent>().currentHealth > BigDouble.Zero && IsAhead(prey.Get<PositionComponent>().position))
                return true;
        foreach (var guest in guests)
            if (guest.Get<UnitComponent>().position is var there && IsAhead(there) && Vector3.Distance(there, place) < hero.model.CatchingRadius.ToFloatUnsafe())
                return true;
        return false;

        bool IsAhead(Vector3 point) => Vector3.Dot(point - place, input) > 0;
    }

    /// <summary>At the building that the line names it is as slow as at first, on both sides of its middle: nobody runs past its sign.</summary>
    bool IsAtGoal(Vector3 place) => guidance.Target is { Unit.Length: 0, Building.Length: > 0 } goal && Vector3.DistanceSquared(goal.Position, place) < goal.Radius * goal.Radius;

    bool IsNearPlace(in HeroComponent hero, Vector3 input)
    {
        var (place, scale, braking) = (hero.position, hero.scale, hero.model.MovementSpeed.ToFloatUnsafe() * SecondsBefore);
        if (guidance.Target is { Unit.Length: 0 } goal && IsAhead(goal.Position) && IsWithin(goal.Position, goal.Radius + MathF.Max(BeforeGoal, braking))) return true;
        if (world.Ground.Blocked(place, place + Vector3.Normalize(input) * AtWall)) return false;
        foreach (var sign in signs)
            if (sign.Get<ConstructionComponent>() is var building && IsAhead(building.position) && (sign.Has<PlayerNearbyMarker>() || IsWithin(building.position, sign.Get<PlayerNearbyTrackerComponent>().activationDistance + braking)) && ((building.model.Lvl > 0 && IsStraightAhead(building.position)) || IsSomethingWaiting(building.labelModel.Key))) // an empty site is only on his way
                return true;
        foreach (var board in boards)
            if (board.Get<GateDescriptionComponent>().position is var gate && IsAhead(gate) && IsStraightAhead(gate) && IsWithin(gate, board.Get<PlayerNearbyTrackerComponent>().activationDistance + braking)) return true;
        return false;

        bool IsStraightAhead(Vector3 point) => Vector3.Cross((point - place) with { Y = 0 }, Vector3.Normalize(input)).LengthSquared() < Straight * Straight * scale * scale;

        bool IsAhead(Vector3 point) => Vector3.Dot(point - place, input) > 0;

        bool IsWithin(Vector3 point, float distance) => Vector3.DistanceSquared(point, place) < distance * distance;
    }

    bool IsSomethingWaiting(string building) =>
        buildings.HasLevelNotifier(building) || givers.Get(building).Notice == QuestNotice.CanFinish || mines.GetByConstruction(building).Any(static mine => mine.CanCollect);
}
