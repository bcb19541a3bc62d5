/*
 * Plays simulated hunts and holds the seconds they take to limits. Run goes through three kinds:
 * Chase for eight Scamps, with a slow and a fast creature, ChaseSpark for a single unit, and
 * Arrive for the first catch in each ring listed in arrivals. Each game has its own PlayedPlace
 * and a seed from 1 to 6, writes its result into its own slot, and steers by keys that stay held
 * between looks. A hunt that brings nothing stops at a time far beyond the allowed seconds, so it
 * fails the measure instead of running on.
 */
using System.Numerics;

namespace Grellix.Bench;

/// <summary>
/// Scamps run away. Somebody who steers clumsily, in eight directions and for a third of each second, must catch some all the same. Once the creature is fast, long pushes must do, too: who looks less than half as often may take a second longer.
/// Whoever has just come to a land looks even less often, and half a minute must bring him something there.
/// Spark comes alone and rarely, in the cold: whoever has stiff arms, looks once a second and stands a quarter of the time must win that chase.
/// </summary>
static class ChaseBench
{
    const int Games = 6, Catches = 8;

    public static void Run()
    {
        var slow = new Beginning().With("upgrades", 4).With("spring", 1);
        var first = Chase(slow, isFast: false);
        Measure.AtMost(20, first.Max(static game => game[0]), "seconds until the first Scamp");
        Measure.AtMost(60, first.Max(static game => game[^1]), "seconds until the eighth");
        // Both sides of this comparison start from a game that knows Scamps well, so that what
        // earlier catches bring is not mistaken for a gain from speed.
        var before = Chase(Known(slow), isFast: false);
        var fast = Chase(Known(new Beginning().With("upgrades", 8).With("spring", 1).With("burrow", 6)), isFast: true);
        Measure.AtMost(before.Average(static game => game[^1]) + 1, fast.Average(static game => game[^1]), "seconds until the eighth, once the creature is fast");

        var sparks = new double[Games];
        Measure.SideBySide(Enumerable.Range(0, Games).Select(i => (Action)(() => sparks[i] = ChaseSpark(i + 1))));
        Console.WriteLine(string.Join(' ', sparks.Select(static time => $"{time,5:0.0}")));
        Measure.AtMost(40, sparks.Max(), "seconds until Spark is caught");

        foreach (var (ring, begin) in arrivals)
        {
            var times = new double[Games];
            Measure.SideBySide(Enumerable.Range(0, Games).Select(i => (Action)(() => times[i] = Arrive(i + 1, begin(), ring))));
            Console.WriteLine(string.Join(' ', times.Select(static time => $"{time,5:0.0}")));
            Measure.AtMost(30, times.Max(), $"seconds until a newcomer has caught somebody: {ring}");
        }
    }

    /// <summary>
    /// Each entry holds a function rather than a Beginning, so every game builds its own and none
    /// sees what another has changed.
    /// </summary>
    static readonly (string Ring, Func<Beginning> Begin)[] arrivals =
    [
        ("leaf_glade", AtBridge),
        ("gate_lamp", static () => AtBridge().Doing("Quest_Rocket_2_0")),
        ("skidders", static () => new Beginning(KeptGame.Read("Frostcap"))),
        ("flurry_magpies", static () => new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).Doing("Quest_Rocket_3").Doing("Quest_Rocket_3_1")),
        ("lobber_magpies", static () => new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).Doing("Quest_Rocket_3").Doing("Quest_Rocket_3_1")),
    ];

    /// <summary>The first Scamps are caught with any creature. By the time it is fast they know it.</summary>
    static Beginning Known(Beginning beginning) => beginning.With(static data => data.Units.Lookup.GetOrCreate("scamp", out _).CaughtCount.Value = 1000);

    static Beginning AtBridge() => new Beginning().With("upgrades", 6).With("black_market", 1).With("spring", 3).With("burrow", 3).BehindEastGate();

    static double Arrive(int seed, Beginning beginning, string key)
    {
        using var place = new PlayedPlace(seed: seed, savedGame: beginning.Save());
        var ring = place.App.Get<UnitZonesModel>().Get(key);
        var hunter = new Hunter(place, CurrencyKeys.Money, PlayedPlace.Step);
        // Looks for ground 12 beyond the patrol area, along x. If none is found, beside stays
        // default and the hunter starts at the ring's centre instead.
        place.World.Ground.Nearest(ring.Pos + new Vector3(ring.Def.maxPatrolArea + 12, 0, 0), 30, out var beside);
        place.App.Write(data => (data.CurrentLocationZone.Value, data.UnitZones.Get(key).UnitCount.Value) = (CoreConstants.LocationZones.At(ring.Pos), ring.MaxUnitCount));
        hunter.Hero.Position = beside == default ? ring.Pos : beside;
        place.Enter("scenes/Main");
        place.Turn(3);
        var (began, before, looks, rests, random) = (Clock.Time, ring.Unit.CaughtCount, 0.0, 0.0, new Random(seed));
        while (ring.Unit.CaughtCount == before && Clock.Time < began + 90)
        {
            if (Clock.Time >= looks)
            {
                // Looks come every 1 to 2.5 seconds and a push lasts 0.5 to 1.2. He then stands
                // until the next look, but with draws of 1.0 and 1.2 the look comes first and he
                // runs on without a stop.
                looks = Clock.Time + 1 + random.NextDouble() * 1.5;
                rests = Clock.Time + 0.5 + random.NextDouble() * 0.7;
                hunter.Follow(ring);
            }
            else if (Clock.Time >= rests) place.Hold();
            place.Turn();
        }

        return Clock.Time - began;
    }

    static double ChaseSpark(int seed)
    {
        var beginning = new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 4).With("campfire_1", 1).With("campfire_2", 1);
        using var place = new PlayedPlace(seed: seed, savedGame: beginning.Save());
        var (ring, jar) = (place.App.Get<UnitZonesModel>().Get("spark"), place.App.Get<ConstructionsModel>().Get("Reactor"));
        var hunter = new Hunter(place, "Metall2", PlayedPlace.Step);
        place.App.Write(data => data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(jar.Pos));
        hunter.Hero.Position = jar.Pos + new Vector3(0, 0, -jar.Def.radius);
        place.Enter("scenes/Main");
        place.Turn(3);
        ring.WaitToSpawn = true;
        place.App.Execute(new UpdateUnitZoneRespawnCountCommand(ring.Key));
        place.Wait(2);
        var (began, looks, random, cold) = (Clock.Time, 0.0, new Random(seed), place.App.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix));
        while (ring.Unit.CaughtCount == 0 && Clock.Time < began + 120)
        {
            cold.ColdDamageAmount = cold.TemperatureCapacity; // he has waited there for the jar
            if (Clock.Time >= looks)
            {
                // Looks come every 0.6 to 1.4 seconds, one second on average. About one in four
                // ends in standing still until the next; after the others he keeps running, as
                // there is no separate end to a push here.
                looks = Clock.Time + 0.6 + random.NextDouble() * 0.8;
                if (random.NextDouble() < 0.25) place.Hold();
                else hunter.Follow(ring);
            }

            place.Turn();
        }

        return Clock.Time - began;
    }

    static List<double>[] Chase(Beginning beginning, bool isFast)
    {
        // Saved once and handed to all games as bytes, so that the seeds alone set them apart.
        var save = beginning.Save();
        var times = new List<double>[Games];
        Measure.SideBySide(Enumerable.Range(0, Games).Select(i => (Action)(() => times[i] = Chase(i + 1, save, isFast))));
        foreach (var game in times) Console.WriteLine(string.Join(' ', game.Select(static time => $"{time,5:0.0}")));
        return times;
    }

    /// <summary>After how many seconds each was caught.</summary>
    static List<double> Chase(int seed, byte[] save, bool isFast)
    {
        using var place = new PlayedPlace(seed: seed, savedGame: save);
        if (isFast) place.App.Execute(new ActivateTimedLimitedBoosterCommand(place.App.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed")));
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var ring = place.App.Get<UnitZonesModel>().Get("thicket");
        hero.Position = ring.Pos + new Vector3(30, 0, 0);
        place.Enter("scenes/Main");
        var scamps = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();
        var (began, times) = (Clock.Time, new List<double>());
        // Frames between looks and frames of pushing: 20 of 60 is a third, 60 of 150 two fifths.
        // Since push is smaller than look, each round steers at remainder 0 and lets go later.
        var (look, push) = isFast ? (150, 60) : (60, 20);
        for (var frame = 0; times.Count < Catches && Clock.Time < began + 600; frame++)
        {
            if (frame % look == 0) Steer(place, hero.Position, scamps);
            if (frame % look == push) place.Hold();
            place.Turn();
            while (hero.CurrentCargo > times.Count && times.Count < Catches) times.Add(Clock.Time - began);
        }

        while (times.Count < Catches) times.Add(600);
        // The list now has exactly Catches entries. Missing ones were filled with 600, so game[^1]
        // is always the eighth, and an unfinished chase breaks the limit instead of passing with a
        // short list.
        return times;
    }

    static void Steer(PlayedPlace place, Vector3 from, Filter scamps)
    {
        // From this start the distance overflows to infinity, so any real Scamp is nearer. If none
        // is found, X stays huge and the method returns with the held keys unchanged.
        var nearest = new Vector3(float.MaxValue);
        foreach (var scamp in scamps)
            if (scamp.Get<UnitComponent>().model.Key == "scamp" && scamp.Get<PositionComponent>().position is var position && Vector3.Distance(position, from) < Vector3.Distance(nearest, from)) nearest = position;
        if (nearest.X > 1e6f) return;
        // Rounds the direction to eighths of a turn, -4 to 4, and & 7 wraps the negative ones. A
        // Scamp straight towards negative z gives -0.25 * 8 = -2, which becomes 6, the Down key.
        var eighth = (int)MathF.Round(MathF.Atan2(nearest.Z - from.Z, nearest.X - from.X) / MathF.Tau * 8) & 7;
        place.Hold(eighth switch
        {
            0 => [KeyCode.Right],
            1 => [KeyCode.Right, KeyCode.Up],
            2 => [KeyCode.Up],
            3 => [KeyCode.Up, KeyCode.Left],
            4 => [KeyCode.Left],
            5 => [KeyCode.Left, KeyCode.Down],
            6 => [KeyCode.Down],
            _ => [KeyCode.Down, KeyCode.Right],
        });
    }
}
