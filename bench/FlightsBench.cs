/*
 * Compares the usual time of a frame among fleeing animals with that among grazing ones, and
 * limits the bytes that the fleeing ones cost. Chase builds the same place for either kind, warms
 * it up, times 1,200 turns and then counts bytes over further turns. Only the kind differs between
 * the two calls, so their ratio shows the cost of fleeing.
 */
using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>Four herds that flee at once from a creature which runs among them, round trees and houses.</summary>
static class FlightsBench
{
    const int Herds = 4, Each = 12;

    static readonly KeyCode[] ways = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A];

    public static void Run()
    {
        var (grazing, _) = Chase("hopper");
        var (fleeing, bytes) = Chase("big_hopper");
        Measure.Show(2, fleeing / grazing, $"times as long for a frame among {Herds * Each} animals that flee as among those that graze");
        Measure.AtMost(32, bytes, "bytes for a frame among them");
    }

    static (double Ticks, double Bytes) Chase(string kind)
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 8).With("spring", 2).Save());
        place.Enter("scenes/Main");
        place.Turn(3);
        place.App.Get<HeroesModel>().LocationPlayer.entity.Set<BlockFishingForHeroMarker>();
        for (var herd = 0; herd < Herds; herd++)
        {
            var zone = place.World.CreateEntity();
            // Homes lie on a circle of 14 around (0, -12): herd 0 at (0, 2), herd 1 at (14, -12).
            var (sin, cos) = MathF.SinCos(herd * MathF.Tau / Herds);
            var home = new Vector3(sin * 14, 0, cos * 14 - 12);
            zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = home, patrolBox = new Vector3(12), spawnBox = new Vector3(10), spawnRadius = 10, key = "meadow", units = [] });
            for (var i = 0; i < Each; i++) place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", kind, home, 0));
        }

        var frame = 0;
        for (var i = 0; i < 1200; i++) Turn(); // until all is compiled for good
        var ticks = new long[1200];
        for (var i = 0; i < ticks.Length; i++)
        {
            var started = Stopwatch.GetTimestamp();
            Turn();
            ticks[i] = Stopwatch.GetTimestamp() - started;
        }

        // Sorted to take the middle one, so that a few slow frames don't matter.
        Array.Sort(ticks);
        return (ticks[ticks.Length / 2], Measure.UsualBytes(() => place.Turn(), 600));

        void Turn()
        {
            // Another key every 45 frames, so the creature runs in a square: frame 0 holds W,
            // frame 45 D.
            if (frame++ % 45 == 0) place.Hold(ways[frame / 45 % ways.Length]);
            place.Turn();
        }
    }
}
