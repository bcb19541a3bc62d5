using System.Numerics;

namespace Grellix.Game;

/// <summary>Buildings stand on closed ground. Who is sent to one goes to the open ground beside it.</summary>
public static class GroundBeside
{
    const float FarthestGround = 1000;

    /// <summary>So far from open ground the creature may stand.</summary>
    const float Aside = 10;

    /// <summary>Of a unit, in the air or behind a stone.</summary>
    const float BesideUnit = 20;

    [ThreadStatic] static GroundPath? way;

    /// <summary>In front of it, where the eye sees who comes, or else on any side.</summary>
    public static Vector3 FindBeside(this World world, ConstructionModel building) => FindBeside(world, building, building.Pos - world.ReachOf(building) / 2 * Vector3.UnitZ);

    /// <summary>On the side of the door that leads on to a place far away.</summary>
    public static Vector3 FindBesideOnWayTo(this World world, ConstructionModel building, Vector3 place)
    {
        var (least, toDoor) = (Vector3.Distance(building.Pos, place) / 2, default(Vector3));
        foreach (var teleport in world.Get<TeleportsModel>().Values)
        {
            if (!world.Get<ConstructionsModel>().TryGet(teleport.Construction, out var door) || !door.IsActive || door.Location != building.Location) continue;
            var length = Vector3.Distance(building.Pos, door.Pos) + Vector3.Distance(teleport.TargetPosition, place);
            if (length < least) (least, toDoor) = (length, door.Pos - building.Pos);
        }

        return toDoor == default ? world.FindBeside(building) : FindBeside(world, building, building.Pos + 0.8f * world.ReachOf(building) * Vector3.Normalize(toDoor));
    }

    static Vector3 FindBeside(World world, ConstructionModel building, Vector3 side)
    {
        var ground = world.Ground;
        if (!ground.Nearest(building.Pos, FarthestGround, out var nearest)) return building.Pos;
        var reach = world.ReachOf(building);
        way ??= new GroundPath();
        return ground.Nearest(side, reach / 2, out var front) && Vector3.Distance(front, building.Pos) < reach
            && ground.Path(nearest, front, way) && way.Status == PathStatus.Complete ? front : nearest;
    }

    /// <summary>Whether no closed gate and no water lies between. A building's own middle is closed, so there is ground within its radius.</summary>
    public static bool CanWalk(this Ground ground, Vector3 from, Vector3 to, float within) => ground.PieceAt(from, Aside) == ground.PieceAt(to, within);

    /// <summary>The same for a unit. One that flies is caught from the ground beside it.</summary>
    public static bool CanWalkToUnit(this Ground ground, Vector3 from, Vector3 unit) => ground.CanWalk(from, unit, BesideUnit);

    /// <summary>So near one sells there.</summary>
    public static float ReachOf(Entity building) => building.Get<ConstructionComponent>().model.Radius * RoomAround(building);

    /// <summary>In a biome buildings are as small as the creature, but the view sees more around them: so one stops farther away than their size would say.</summary>
    public static float RoomAround(Entity building) => building.TryGet<ScaleComponent>(out var own) ? MathF.Max(own.scale, MathF.Sqrt(own.scale)) : 1;

    public static float ReachOf(this World world, ConstructionModel building) =>
        world.System<ConstructionGeneratorSystem>().TryFind(building.Key, out var entity) ? ReachOf(entity) : building.Radius * building.VisualScale;
}
