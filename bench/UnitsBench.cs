/*
 * Measures what crowds of units cost: real time for a played second, changes of the saved game,
 * bytes for a frame, and how the time grows with the number of units. Run builds a new Crowd for
 * each question and hands the results to Measure. A Crowd plays a temporary copy of the test glade
 * with zones of its own, and has to be disposed to remove that copy.
 */
using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>A glade full of units, all of them in the world.</summary>
static class UnitsBench
{
    public static void Run()
    {
        using (var crowd = new Crowd(zones: 30, unitsEach: 10))
        {
            var place = crowd.Place;
            // These 20 seconds stay out of the results, as the transactions and the clock are read
            // only afterwards.
            place.Wait(20);
            var transactions = place.App.Saved.TransactionCount;
            var started = Stopwatch.GetTimestamp();
            place.Wait(60);
            // Real seconds divided by the 60 played ones: if the wait took 3 seconds, this shows
            // 0.05.
            Measure.Show(0.05, Stopwatch.GetElapsedTime(started).TotalSeconds / 60, $"seconds for a second with {crowd.UnitCount} units in 30 zones");
            Measure.AtMost(0, place.App.Saved.TransactionCount - transactions, "changes of the saved game in that time");
            Measure.AtMost(0, Measure.UsualBytes(() => place.Turn(), 600), "bytes for a frame, unless units come into view");
        }

        // The first zone has 10 units, so the crowds hold 10 + 3 * 853 = 2,569 and 10 + 3 * 213 =
        // 649. Work that grows with the units gives about 4, work that grows with their square
        // about 16.
        Measure.Show(6, SecondsOfFrame(unitsEach: 853) / SecondsOfFrame(unitsEach: 213), "times as long for a frame with 2,560 units in four crowded zones instead of 640");
        Measure.Show(2, SecondsToFindUnits(1000) / SecondsToFindUnits(10), "times as long to find the units of a zone with 1,000 units elsewhere instead of 10");
    }

    /// <summary>
    /// Gives the time of the whole Turn(10), which is enough for a ratio. The shortest of 20 rounds
    /// counts, because other work on the machine can only make a round longer.
    /// </summary>
    static double SecondsOfFrame(int unitsEach)
    {
        using var crowd = new Crowd(zones: 4, unitsEach);
        crowd.Place.Wait(8);
        var best = double.MaxValue;
        for (var round = 0; round < 20; round++)
        {
            var started = Stopwatch.GetTimestamp();
            crowd.Place.Turn(10);
            best = Math.Min(best, Stopwatch.GetElapsedTime(started).TotalSeconds);
        }

        return best;
    }

    static double SecondsToFindUnits(int elsewhere)
    {
        using var crowd = new Crowd(zones: 2, unitsEach: elsewhere);
        // Zone 0 has 10 units whatever elsewhere is, so two calls differ only in the units of the
        // other zone.
        var zone = crowd.Place.App.Get<UnitZonesModel>().Get("zone 0").Entity;
        var best = double.MaxValue;
        for (var round = 0; round < 200; round++)
        {
            var started = Stopwatch.GetTimestamp();
            for (var i = 0; i < 100; i++) crowd.Find(zone);
            best = Math.Min(best, Stopwatch.GetElapsedTime(started).TotalSeconds);
        }

        return best;
    }

    sealed class Crowd : IDisposable
    {
        readonly string folder = Directory.CreateTempSubdirectory("grellix-bench-").FullName;

        /// <summary>The first zone has 10 units in any case.</summary>
        public Crowd(int zones, int unitsEach)
        {
            var glade = Path.Combine(Assets.HomeFolder, "..", "tests", "content", "glade");
            foreach (var file in Directory.EnumerateFiles(glade, "*", SearchOption.AllDirectories))
            {
                var copy = Path.Combine(folder, Path.GetRelativePath(glade, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                File.Copy(file, copy);
            }

            string[] kinds = ["hopper", "puffer", "glimmer"];
            // Has to be written before PlayedPlace gets the folder. Six zones stand in a row, 32
            // apart: zone 7 is at x = 1 * 32 - 80 = -48 and z = 1 * 32 - 80 = -48.
            File.WriteAllLines(Path.Combine(folder, "configs", "default", "unit_zones.yaml"), Enumerable.Range(0, zones).Select(zone => $"""
                ---
                key: "zone {zone}"
                pos_x: {zone % 6 * 32 - 80}
                pos_z: {zone / 6 * 32 - 80}
                unit_key: "{kinds[zone % 3]}"
                unit_count: {(zone == 0 ? 10 : unitsEach)}
                spawn_radius: 12
                spawn_time: 8
                max_patrol_area: 14
                always_visible: true
                """));
            Place = new PlayedPlace(folder);
            // Outside the zones: of 30 the nearest centre is (80, 48), about 56 away, and units
            // spawn within 12.
            Place.App.Get<HeroesModel>().LocationPlayer.Position = new Vector3(100, 0, 100);
            Place.Enter("scenes/Glade");
            Place.Wait(1);
        }

        public PlayedPlace Place { get; }

        public int UnitCount => Place.World.Filter.With<UnitComponent>().Build().Count;

        /// <summary>As when a hero comes in.</summary>
        public void Find(Entity zone)
        {
            // Both components go first, so that the repeated calls begin with the zone in the same
            // state.
            zone.Remove<UnitZoneHeroInsideMarker>();
            zone.Remove<UnitZoneScaredCooldownComponent>();
            Place.System<UnitZoneHeroEnterSystem>().Update(0);
        }

        public void Dispose()
        {
            // The place ends before the folder that its content comes from is deleted.
            Place.Dispose();
            Directory.Delete(folder, recursive: true);
        }
    }
}
