using System.Numerics;

namespace Grellix.Game;

/// <summary>Chooses the home to which the player is shown the way. It is one to which he can walk, so in a closed room there is none.</summary>
public sealed class BasePointSystem(World world, HeroesModel heroes, BiomsModel bioms, Surroundings surroundings) : GameSystem
{
    /// <summary>Another home must be so much nearer that the choice never jumps to and fro.</summary>
    const float Difference = 40;

    readonly Filter bases = world.Filter.With<ConstructionComponent>().With<BaseMarker>().Build();
    readonly Filter points = world.Filter.With<ConstructionComponent>().With<BasePointMarker>().Build();

    readonly Atom<string> home = new(Lifetime.Eternal, "");

    /// <summary>The building. Empty: there is none.</summary>
    public string Home => home.Value;

    public override void Update(float dt)
    {
        Choose();
        home.Value = points.TryFirst(out var point) ? point.Get<ConstructionComponent>().model.Key : "";
    }

    void Choose()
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
            if ((!nearest.IsAlive || Distance(home, player) < Distance(nearest, player)) && IsReachable(home, player)) nearest = home;
        return nearest;
    }

    Entity FindClearlyNearer(Entity current, Vector3 player)
    {
        var distance = Distance(current, player);
        foreach (var home in bases)
            if (home != current && home.Get<ConstructionComponent>().model.Lvl != 0 && distance - Distance(home, player) > Difference && IsReachable(home, player) && IsKnown(home)) return home;
        return default;
    }

    /// <summary>Nobody is sent to one in a land where he has never been.</summary>
    bool IsKnown(Entity home) => Lands.Of(home.Get<ConstructionComponent>().model) is var land && (land == surroundings.Land || !surroundings.IsNew(land));

    void MoveTo(Entity home)
    {
        foreach (var point in points)
            if (point != home) point.Remove<BasePointMarker>();
        if (home.IsAlive) home.Set<BasePointMarker>();
    }

    bool IsReachable(Entity home, Vector3 player) =>
        home.Get<ConstructionComponent>().model is var model && world.Ground.CanWalk(player, model.Pos, model.Radius);

    static float Distance(Entity home, Vector3 player) => Vector3.Distance(home.Get<ConstructionComponent>().position, player);
}
