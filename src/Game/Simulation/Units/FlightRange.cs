using System.Numerics;

namespace Grellix.Game;

/// <summary>Where a unit flees to: not far from home and not over the sea, so that one can follow it.</summary>
readonly struct FlightRange
{
    const float Farthest = 45, WidestShore = 2, FarthestGroundOfHome = 100;

    /// <summary>From one look at what is below to the next, and what isn't worth flying.</summary>
    const float Stride = 3, LeastFlight = 8;

    /// <summary>Who arrives at full speed needs so much to turn.</summary>
    const float RoomToTurn = 4;

    /// <summary>Who has stolen what a quest asks for stays round its place, in so many times the range of its strolls.</summary>
    const float StrollsOfThieves = 3.2f;

    /// <summary>Who is out of range already runs wherever it comes so much nearer to home.</summary>
    const float NearerHome = 5;

    /// <summary>So much room they have beyond the reach of who stands at home, however long his arms are.</summary>
    const float RoomBeyondReach = 16;

    readonly Vector3 home;
    readonly float range, attention;

    /// <param name="unit">Who flees.</param>
    /// <param name="attention">From so far away it notices who stands. 0: he moves.</param>
    public FlightRange(in UnitComponent unit, float attention = 0)
    {
        this.attention = attention;
        range = float.PositiveInfinity;
        if (!unit.spawnerEntity.IsAlive) return;
        var spawner = unit.spawnerEntity.Get<UnitSpawnerBaseComponent>();
        home = spawner.position with { Y = 0 };
        range = unit.spawnerEntity.TryGet<UnitZoneComponent>(out var ring) && ring.model?.Def.flightRange is { } own ? own
            : unit.model.IsHuntOnlyOnQuest ? spawner.patrolBox.X * StrollsOfThieves : Farthest;
        if (attention > 0) range = MathF.Max(range, attention + RoomBeyondReach);
    }

    public bool Allows(Vector3 from, Vector3 to) => FromHome(to) <= MathF.Max(range, FromHome(from) - NearerHome);

    /// <summary>The place itself, or the last one before it that is in range.</summary>
    public Vector3 Limit(Vector3 target) =>
        FromHome(target) <= range ? target : (home + Maths.Direction(target with { Y = 0 } - home) * range) with { Y = target.Y };

    /// <summary>For those that fly: as far towards the place as one can follow them on foot, trees apart. Who has no room that way turns home, or along the shore if somebody stands there.</summary>
    /// <param name="way">For the way home, if water lies between.</param>
    public Vector3 TurnAtShore(Ground ground, GroundPath way, Vector3 from, Vector3 target)
    {
        if (!ground.IsThere || float.IsPositiveInfinity(range)) return target;
        var dry = DryShare(ground, from, target);
        return dry * Vector3.Distance(from, target) >= LeastFlight ? Vector3.Lerp(from, target, dry)
            : attention > 0 && TryTurnAside(ground, from, target, out var aside) ? aside : TurnHome(ground, way, from) with { Y = target.Y };
    }

    /// <summary>Who is already over the water comes to the shore first.</summary>
    Vector3 TurnHome(Ground ground, GroundPath way, Vector3 start)
    {
        if (DryShare(ground, start, home) == 1 || !ground.Nearest(start with { Y = 0 }, FarthestGroundOfHome, out var shore)) return home;
        return ground.Path(shore, home, way) && way.Status == PathStatus.Complete ? way.At(LeastFlight) : home;
    }

    bool TryTurnAside(Ground ground, Vector3 from, Vector3 target, out Vector3 place)
    {
        var way = Maths.Direction((target - from) with { Y = 0 }) * attention;
        var side = new Vector3(-way.Z, 0, way.X);
        var (left, right) = (DryShare(ground, from, from + side), DryShare(ground, from, from - side));
        place = left > right ? from + side * left : from - side * right;
        return MathF.Max(left, right) * attention >= LeastFlight;
    }

    /// <summary>The place itself, or home, if the way there leads into fog.</summary>
    public Vector3 TurnAtFog(FogAreasModel fog, Vector3 from, Vector3 target) => LeadsIntoFog(fog, from, target) ? home with { Y = target.Y } : target;

    /// <summary>Nobody hides where one can't follow him, nor behind it, unless he lives there. Who was too fast to turn at its edge comes home.</summary>
    public bool LeadsIntoFog(FogAreasModel fog, Vector3 from, Vector3 to) =>
        fog.LocationValues.Count > 0 && !fog.IsCatchingLockedAtPosition(home) && (LiesInFog(fog, from, to) || LiesInFog(fog, home, to));

    static bool LiesInFog(FogAreasModel fog, Vector3 from, Vector3 to)
    {
        var (way, length) = (Maths.Direction(to - from), Vector3.Distance(from, to) + RoomToTurn);
        for (var gone = 0f; gone < length + Stride; gone += Stride)
            if (fog.IsCatchingLockedAtPosition(from + way * MathF.Min(gone, length))) return true;
        return false;
    }

    /// <summary>They never cross the water, however near the other shore is.</summary>
    public bool IsOverLand(Ground ground, Vector3 from, Vector3 to) => float.IsPositiveInfinity(range) || DryShare(ground, from, to) == 1;

    /// <summary>So much of the straight way lies over the ground on which the herd lives.</summary>
    float DryShare(Ground ground, Vector3 from, Vector3 to)
    {
        var piece = ground.PieceAt(home, FarthestGroundOfHome);
        if (piece < 0) return 0;
        var steps = (int)(Vector3.Distance(from, to) / Stride) + 1;
        for (var i = 1; i <= steps; i++)
            if (ground.PieceAt(Vector3.Lerp(from, to, (float)i / steps), WidestShore) != piece) return (i - 1f) / steps;
        return 1;
    }

    float FromHome(Vector3 place) => Vector3.Distance(place with { Y = 0 }, home);
}
