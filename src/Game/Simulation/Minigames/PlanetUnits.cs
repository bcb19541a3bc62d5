using System.Numerics;

namespace Grellix.Game;

/// <summary>On a flying unit of a planet: it stays above the land.</summary>
public struct MinigameBoundaryComponent;

/// <summary>Finds places for the units of a planet: around its creature, and one after the other.</summary>
public sealed class PlanetUnits(World world, MinigamesModel minigames, HeroesModel heroes)
{
    const float FarthestGround = 100, NearestToHero = 5, FarthestWhenTooNear = 10;

    /// <summary>Directions in which a giant may come, and how much of his distance must be left when the land ends there.</summary>
    const int BossDirections = 36;
    const float LeastBossDistance = 0.75f;

    /// <summary>From one herd's side to that of the next, in radians.</summary>
    const float HerdTurn = 2.4f;

    readonly Filter grounds = world.Filter.With<PlanetGroundComponent>().Build();

    /// <summary>Its place in the saved game is taken already. If it can't come, or the wave is over by then, the place is free again.</summary>
    public async Task Spawn(Entity spawner, UnitZoneModel zone)
    {
        if (minigames.CurrentModel is not { } planet) return;
        var run = planet.RunNumber;
        if (!zone.Unit.IsMinigameBoss) await Wait.Seconds(Chance.Number(zone.MinSpawnSeconds, zone.MaxSpawnSeconds));
        if (!spawner.IsAlive || planet.RunNumber != run || !zone.IsMiniGameActive) return; // who is missing comes with the next wave
        if (TryFindPlace(zone, heroes.MinigamePlayer.Position with { Y = 0 }, out var place))
            world.PublishNextFrame(new UnitSpawnRequestedEventData(spawner, zone.Key, zone.UnitKey, place, 0));
        else world.Execute(new ConvertUnitToTimerUnitZoneCommand(zone.Key));
        zone.WaitToSpawn = false;
    }

    bool TryFindPlace(UnitZoneModel zone, Vector3 hero, out Vector3 place)
    {
        if (zone.Unit.IsMinigameBoss) return TryFindBossPlace(hero, zone.Def.spawnRadius, out place);
        var direction = RandomDirection();
        var way = zone.CircularFormation && !zone.Unit.IsObstacle ? direction : Chance.InDisc() is var drawn ? new Vector3(drawn.X, 0, drawn.Y) : default;
        if (!zone.CircularFormation && HerdSide() is { } side) way = side + way / 2;
        var wanted = hero + way * zone.Def.spawnRadius;
        if (Vector3.Distance(wanted, hero) <= NearestToHero) wanted = hero + direction * Chance.Number(NearestToHero, FarthestWhenTooNear);
        return world.Ground.Nearest(wanted, FarthestGround, out place);
    }

    /// <summary>From the front: behind the creature nobody sees him. Where the land ends near it, he would stand on it at once, so he comes from where there is room.</summary>
    public bool TryFindBossPlace(Vector3 hero, float distance, out Vector3 place)
    {
        place = hero;
        var (first, farthest) = (Chance.Whole(BossDirections / 2, BossDirections), -1f);
        for (var i = 0; i < BossDirections && farthest < distance * LeastBossDistance; i++)
        {
            var (sin, cos) = MathF.SinCos((first + i) * MathF.Tau / BossDirections);
            if (!world.Ground.Nearest(hero + new Vector3(cos, 0, sin) * distance, FarthestGround, out var open)) continue;
            if (Vector3.Distance(open, hero) <= farthest) continue;
            (place, farthest) = (open, Vector3.Distance(open, hero));
        }

        if (farthest < 0) Log.Error($"The giant has no place: there is no ground near {hero}");
        return farthest >= 0;
    }

    /// <summary>Where a herd comes from now, if they come in herds here. The next one comes from nearly the other side.</summary>
    Vector3? HerdSide()
    {
        if (!grounds.TryFirst(out var ground) || ground.Get<PlanetGroundComponent>().herdSeconds is not (> 0 and var seconds)) return null;
        var (sin, cos) = MathF.SinCos(MathF.Floor((minigames.CurrentModel?.TotalPlaytime ?? 0) / seconds) * HerdTurn);
        return new Vector3(cos, 0, sin) / 2;
    }

    static Vector3 RandomDirection()
    {
        var (sin, cos) = MathF.SinCos(Chance.Number(0, MathF.Tau));
        return new Vector3(cos, 0, sin);
    }
}

/// <summary>Keeps the flying units of a planet above its land: their goals, and those that were pushed off.</summary>
public sealed class MinigameFlyingBoundaryConstraintSystem(World world, GameData gameData) : GameSystem
{
    const float FarthestGround = 500, OnTheEdge = 1;

    readonly Filter flying = world.Filter.With<FlyingAgentComponent>().With<MinigameBoundaryComponent>().With<PositionComponent>().Build();
    readonly Filter starting = world.Filter.With<FlyingAgentComponent>().With<MinigameBoundaryComponent>().With<StartNavigationRequestComponent>().Build();

    public override void Update(float dt)
    {
        if (!gameData.IsPlayingGalaxySkirmora) return;
        foreach (var entity in starting) // a goal is put right once, before the flight begins
        {
            ref var target = ref entity.Get<StartNavigationRequestComponent>().targetPoint;
            target = AboveLand(target);
        }

        foreach (var entity in flying)
        {
            ref var position = ref entity.Get<PositionComponent>().position;
            if (world.Ground.Nearest(position with { Y = 0 }, OnTheEdge, out _)) continue;
            position = AboveLand(position);
            entity.Remove<VelocityComponent>();
            entity.Remove<NavigationInProgressMarker>();
        }
    }

    /// <summary>The nearest open ground, so neither water nor a rock lies there.</summary>
    Vector3 AboveLand(Vector3 point) => world.Ground.Nearest(point with { Y = 0 }, FarthestGround, out var open) ? open with { Y = point.Y } : point;
}

/// <summary>The rings of a planet go with its creature.</summary>
public sealed class UnitZoneMinigameUpdateSpawnerPositionSystem(World world, HeroesModel heroes, GameData gameData) : GameSystem
{
    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<MinigameComponent>().With<UnitSpawnerBaseComponent>().Build();

    public override void Update(float dt)
    {
        if (!gameData.IsPlayingGalaxySkirmora || !heroes.TryGetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID, out var hero)) return;
        var position = hero.Position;
        foreach (var zone in zones) zone.Get<UnitZoneComponent>().position = zone.Get<UnitSpawnerBaseComponent>().position = position;
    }
}
