using System.Numerics;

namespace Grellix.Game;

/// <summary>Where a unit flees to: not far from home and not over the sea, so that one can follow it.</summary>
readonly struct FlightRange
{
    const float Farthest = 45, WidestShore = 2, FarthestGroundOfHome = 100;

    /// <summary>Who has stolen what a quest asks for stays round its place, in so many times the range of its strolls.</summary>
    const float StrollsOfThieves = 3.2f;

    /// <summary>Who is out of range already runs wherever it comes so much nearer to home.</summary>
    const float NearerHome = 5;

    readonly Vector3 home;
    readonly float range;

    public FlightRange(in UnitComponent unit)
    {
        range = float.PositiveInfinity;
        if (!unit.spawnerEntity.IsAlive) return;
        var spawner = unit.spawnerEntity.Get<UnitSpawnerBaseComponent>();
        home = spawner.position with { Y = 0 };
        range = unit.model.IsHuntOnlyOnQuest ? spawner.patrolBox.X * StrollsOfThieves : Farthest;
    }

    public bool Allows(Vector3 from, Vector3 to) => FromHome(to) <= MathF.Max(range, FromHome(from) - NearerHome);

    /// <summary>The place itself, or the last one before it that is in range.</summary>
    public Vector3 Limit(Vector3 target) =>
        FromHome(target) <= range ? target : (home + Maths.Direction(target with { Y = 0 } - home) * range) with { Y = target.Y };

    /// <summary>For those that fly: the place itself, or home, where there is no way to it on foot.</summary>
    public Vector3 TurnAtShore(Ground ground, Vector3 target)
    {
        if (!ground.IsThere || float.IsPositiveInfinity(range)) return target;
        var piece = ground.PieceAt(target, WidestShore);
        return piece >= 0 && piece == ground.PieceAt(home, FarthestGroundOfHome) ? target : home with { Y = target.Y };
    }

    float FromHome(Vector3 place) => Vector3.Distance(place with { Y = 0 }, home);
}
