/*
 * Simulates fights of up to 30 seconds against units that hurt the hero, limiting the health he
 * loses and asking for a minimum of catches. For each entry of fights and each Style, Run plays
 * four games with seeds 1 to 4, prints the results and, except for the stompers, judges the
 * averages. Fight plays one game: it fills the ring, places the hero at its edge, empties his
 * cargo and steers him frame by frame. It returns the catches, the share of health lost and the
 * time of the first catch.
 */
using System.Numerics;

namespace Grellix.Bench;

/// <summary>
/// Who fights back is caught by whoever does as he is told: he runs round them, in strokes of a second, and looks between them, or in small circles. For each herd: what half a minute brings, and what it costs. It takes a minute, so it runs only when it is named.
/// </summary>
static class FightBench
{
    const int Games = 4;
    const double Seconds = 30, MostHurt = 0.4, LeastCaught = 15;

    static readonly (string Name, string Ring, Func<Beginning> Begin, string Scene)[] fights =
    [
        ("minute 19", "snappers", static () => Island().With("upgrades", 8).With("black_market", 4).With("spring", 5).With("burrow", 4), "scenes/Main"),
        ("Steps", "slingers", static () => Kept("Steps"), "scenes/Main"),
        ("Lagoon", "croakers", static () => Kept("Lagoon").With("raft", 7).Owning(3000, "Pearl"), "scenes/Lagoon"),
        ("evening 7", "stompers", static () => Kept("Evening 7"), "scenes/Main"),
    ];

    enum Style
    {
        /// <summary>Round them, for a second at a time.</summary>
        Strokes,

        /// <summary>Small circles, without a pause.</summary>
        Tight,
    }

    public static void Run()
    {
        if (!Environment.GetCommandLineArgs().Contains("Fight", StringComparer.OrdinalIgnoreCase)) return;
        Measure.Repeats = false;
        foreach (var (name, key, begin, scene) in fights)
            foreach (var style in Enum.GetValues<Style>())
            {
                var results = new (int Caught, double Lost, double First)[Games];
                var about = "";
                // Each game writes only its own slot, and only the first is given the callback
                // that fills about, so the description is made once.
                Measure.SideBySide(Enumerable.Range(0, Games).Select(i => (Action)(() => results[i] = Fight(i + 1, begin(), key, scene, style, i == 0 ? text => about = text : null))));
                Console.WriteLine($"{name}, {key}, {style} ({about}): {string.Join(" · ", results.Select(static one => $"{one.Caught} for {one.Lost:0%}, first after {one.First:0}"))}");
                if (key == "stompers") continue; // whoever stays near a giant is hit, however he runs
                Measure.AtMost(MostHurt, results.Average(static one => one.Lost), "of his health he loses");
                // AtMost sets an upper limit, so the lower one is turned round: 15 / 12 = 1.25
                // fails, 15 / 20 = 0.75 passes, and no catch at all gives infinity, which fails.
                Measure.AtMost(1, LeastCaught / results.Average(static one => one.Caught), "times as many as he catches he should have caught");
            }
    }

    static (int, double, double) Fight(int seed, Beginning beginning, string key, string scene, Style style, Action<string>? tell)
    {
        using var place = new PlayedPlace(seed: seed, savedGame: beginning.Save());
        var ring = place.App.Get<UnitZonesModel>().Get(key);
        var hunter = new Hunter(place, CurrencyKeys.Money, PlayedPlace.Step);
        var hero = hunter.Hero;
        // The hero starts on ground near the edge of the patrol area, or at the ring's centre if
        // edge stays default.
        place.World.Ground.Nearest(ring.Pos + new Vector3(-ring.Def.maxPatrolArea, 0, 0), 30, out var edge);
        place.App.Write(data =>
        {
            (data.UnitZones.Get(key).UnitCount.Value, data.UnitZones.Get(key).RespawnUnitCount.Value, data.UnitZones.Get(key).IsUnlocked.Value) = (ring.MaxUnitCount, 0, true);
            data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(ring.Pos);
            hero.Data.BiomKey.Value = ring.Unit.Def.biomKey;
        });
        hero.Position = edge == default ? ring.Pos : edge;
        place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));
        place.Enter(scene);
        place.Turn(3);
        var (began, before, looks, rests, random, first, lost, health) = (Clock.Time, ring.Unit.CaughtCount, 0.0, 0.0, new Random(seed), double.PositiveInfinity, BigDouble.Zero, hero.CurrentHealth);
        KeyCode[] square = [KeyCode.Up, KeyCode.Right, KeyCode.Down, KeyCode.Left];
        var stroke = 0;
        while (Clock.Time < began + Seconds)
        {
            if (Clock.Time >= looks)
            {
                // Strokes last 0.8 to 1.2 seconds, with a rest of 0.5 to 1 after them. With Tight,
                // looks equals rests, so the first branch is taken again as soon as a push ends
                // and the releasing one is never reached: the hero turns to the next side of the
                // square without a pause.
                rests = Clock.Time + (style == Style.Tight ? 0.2 : 0.8) + random.NextDouble() * (style == Style.Tight ? 0.1 : 0.4);
                looks = rests + (style == Style.Tight ? 0 : 0.5 + random.NextDouble() * 0.5);
                if (style != Style.Tight) hunter.Circle(ring, hero.CatchingRadius.ToFloatUnsafe() * 0.65f);
                else place.Hold(square[stroke++ % 4]);
            }
            else if (Clock.Time >= rests) place.Hold();

            place.Turn();
            // Adds up only the falls; healing takes nothing back. From 100 to 60, up to 90 and
            // down to 50 makes 80 lost, so the share can pass 100%.
            if (hero.CurrentHealth < health) lost += health - hero.CurrentHealth;
            health = hero.CurrentHealth;
            if (double.IsInfinity(first) && ring.Unit.CaughtCount > before) first = Clock.Time - began;
            if (hero.IsDead) break;
        }

        tell?.Invoke($"speed {hero.MovementSpeed.ToFloatUnsafe():0}, reach {hero.CatchingRadius.ToFloatUnsafe():0}, health {hero.Health.ToFloatUnsafe():0}, arms {hero.RodsCount.ToFloatUnsafe():0}, room {hero.CargoSize.ToFloatUnsafe():0}, each {string.Join(' ', ring.Unit.CurrentCost.Select(static one => $"{one.Key} {one.Value.ToDoubleUnsafe():0}"))}");
        // The loss is divided by hero.Health as it stands at the end. Without a catch, first is
        // still infinite.
        return (ring.Unit.CaughtCount - before, (lost / hero.Health).ToDoubleUnsafe(), first);
    }

    static Beginning Island() => new Beginning().BehindEastGate();

    static Beginning Kept(string name) => new(KeptGame.Read(name));
}
