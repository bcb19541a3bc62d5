/*
 * Finds places to stand around a building and moves the player's creature there. Stops works out
 * the places, and Stand takes one of them, switching the zone before it asks for the teleport.
 * Sell and KnowAllUnits change the state of the running game beforehand. Everything goes through
 * the current world and app, so a game has to be running.
 */
using System.Numerics;
using Grellix.Domain;
using Grellix.Engine;
using Grellix.Framework;
using Grellix.Game;

namespace Grellix.Tests;

/// <summary>Puts the creature on all sides of a building: close to it, and where its sign just opens.</summary>
public static class RoundWalk
{
    /// <summary>Gives a ring a price, as if nobody had paid it yet.</summary>
    public static Vector3 Sell(string ring, int price)
    {
        var zone = World.Default.Get<UnitZonesModel>().Get(ring);
        zone.Def.unlockPrice = new() { [CurrencyKeys.Money] = price };
        // A price alone doesn't lock the ring again: its mark as unlocked has to go too.
        zone.Entity.Remove<UnitZoneUnlockedMarker>();
        return zone.Pos;
    }

    const int Sides = 8;

    public static IEnumerable<Vector3> Stops(ConstructionModel building) => Stops(building.Pos, building.Radius);

    /// <summary>
    /// Yields at most one stop for each side and distance, so up to 16, and none for a side without
    /// ground in reach. The ground is looked up only once somebody enumerates.
    /// </summary>
    public static IEnumerable<Vector3> Stops(Vector3 middle, float radius)
    {
        var ground = World.Default.Ground;
        foreach (var isClose in (bool[])[true, false])
            for (var side = 0; side < Sides; side++)
            {
                // The sine comes first, so side 0 points to (0, 0, -1) and side 2 to (1, 0, 0).
                var (x, z) = MathF.SinCos(side * MathF.Tau / Sides);
                var direction = new Vector3(x, 0, -z);
                for (var i = 0; i < radius; i++)
                {
                    // With a radius of 5 the close round tries 0, 1, 2, 3, 4 from the middle
                    // outwards, the other one 4 down to 0. The first spot with ground ends the
                    // side.
                    var away = isClose ? i : radius - 1 - i;
                    if (!ground.Nearest(middle + direction * away, 0.5f, out var stop)) continue;
                    yield return stop;
                    break;
                }
            }
    }

    /// <summary>So that no first catch covers the place with its reward.</summary>
    public static void KnowAllUnits()
    {
        using (App.Current!.UserDataService.Root.BeginTransactionScope())
            foreach (var unit in App.Current.Container.Get<UnitsModel>().AllValues)
                unit.Data.CaughtOnce.Value = true;
    }

    public static void Stand(Vector3 stop)
    {
        EnterZone(CoreConstants.LocationZones.At(stop));
        if (World.Default.Filter.With<PlayerHeroMarker>().With<NavMeshAgentComponent>().Build().TryFirst(out var player))
            player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = stop });
    }

    /// <summary>As a teleport that leads there does.</summary>
    static void EnterZone(string zone)
    {
        var game = App.Current!.Container;
        if (game.Get<GameData>().CurrentLocationZone.Value == zone) return;
        // Throws if no teleport leads to the zone.
        var way = game.Get<LookupCollection<TeleportDef>>().Items.First(teleport => teleport.locationZone == zone);
        World.Default.Execute(new SetBiomKeyCommand(way.biomKey, game.Get<HeroesModel>().LocationPlayer));
        World.Default.Execute(new SwitchLocationZoneCommand(zone));
    }
}
