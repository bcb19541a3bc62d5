using System.Numerics;

namespace Grellix.Game;

/// <summary>Chooses the home to which the player is shown the way. None is chosen behind a closed gate.</summary>
public sealed class BasePointSystem(World world, HeroesModel heroes, BiomsModel bioms, ReachableConstructions reachable) : GameSystem
{
    /// <summary>Another home must be so much nearer, in squared distances, that the choice never jumps to and fro.</summary>
    const float Difference = 100_000;

    readonly Filter bases = world.Filter.With<ConstructionComponent>().With<BaseMarker>().Build();
    readonly Filter points = world.Filter.With<ConstructionComponent>().With<BasePointMarker>().Build();

    public override void Update(float dt)
    {
        if (bases.IsEmpty) return;
        var player = heroes.LocationPlayer.Position;
        if (bioms.Get(BiomKeys.Caves).PlayerInZone) MoveTo(FindNearest(player));
        else if (!points.TryFirst(out var current))
        {
            foreach (var home in bases)
            {
                if (home.Get<ConstructionComponent>().model.Lvl == 0) continue;
                home.Set<BasePointMarker>();
                return;
            }
        }
        else if (FindClearlyNearer(current, player) is { IsAlive: true } nearer) MoveTo(nearer);
    }

    Entity FindNearest(Vector3 player)
    {
        Entity nearest = default;
        foreach (var home in bases)
            if (!nearest.IsAlive || Distance(home, player) < Distance(nearest, player)) nearest = home;
        return nearest;
    }

    Entity FindClearlyNearer(Entity current, Vector3 player)
    {
        var distance = Distance(current, player);
        foreach (var home in bases)
            if (home != current && home.Get<ConstructionComponent>().model is { Lvl: not 0 } model && distance - Distance(home, player) > Difference && reachable.Contains(model.Key)) return home;
        return default;
    }

    void MoveTo(Entity home)
    {
        foreach (var point in points)
            if (point != home) point.Remove<BasePointMarker>();
        home.Set<BasePointMarker>();
    }

    static float Distance(Entity home, Vector3 player) => Vector3.DistanceSquared(home.Get<ConstructionComponent>().position, player);
}
