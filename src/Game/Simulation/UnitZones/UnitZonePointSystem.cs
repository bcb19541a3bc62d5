/*
 * Keeps two markers in step: UnitZoneWorldPointMarker on the chosen ring, and
 * HasActiveUnitZoneMarker on the player, with the template for the pointer. Both go when no
 * compass is available or no ring qualifies.
 */
namespace Grellix.Game;

/// <summary>Chooses the ring to which the compass of an event leads: the nearest with a carrier, of those to which one can walk.</summary>
public sealed class UnitZonePointSystem(World world, TimedEventsModel events, MultiprogressEventSpawnsModel spawns, HeroesModel heroes) : GameSystem
{
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    readonly Filter points = world.Filter.With<UnitZoneComponent>().With<UnitZoneWorldPointMarker>().Build();
    Func<SpawnPoint, bool>? canWalkTo;

    public override void Wake() => canWalkTo = CanWalkTo;

    public override void Update(float dt)
    {
        var compass = events.ActiveMultiprogress is { } shower && spawns.TryGet(shower.MultiprogressSpawn, out var spawn) && spawn is { IsEnabled: true, IsCompassAvailable: true } ? spawn : null;
        // Without a compass the update still goes on while a ring is marked, so that the marks of
        // an ended event are cleared.
        if (compass is null && points.IsEmpty || !players.TryFirst(out var player)) return;

        points.TryFirst(out var current);
        var chosen = compass?.GetNearestSpawnPointToHero(canWalkTo)?.unitZone?.Entity ?? default;
        if (chosen != current)
        {
            if (current.IsAlive) current.Remove<UnitZoneWorldPointMarker>();
            if (chosen.IsAlive) chosen.Set<UnitZoneWorldPointMarker>();
        }

        // The player's marker changes only when a ring is gained or lost; a move from one ring to
        // another leaves it as it is. A live ring comes only from a compass, so compass isn't null
        // below.
        if (chosen.IsAlive == player.Has<HasActiveUnitZoneMarker>()) return;
        if (chosen.IsAlive) player.Set(new HasActiveUnitZoneMarker { template = compass!.PointerTemplate });
        else player.Remove<HasActiveUnitZoneMarker>();
    }

    /// <summary>The player stands somewhere: without him nobody asks.</summary>
    bool CanWalkTo(SpawnPoint point) => point.unitZone is { Entity.IsAlive: true } ring && world.Ground.CanWalkToUnit(heroes.LocationPlayer.Position, ring.Pos);
}
