using System.Numerics;

namespace Grellix.Bench;

/// <summary>
/// How long somebody hunts for a load, wherever on a ring's coloured ground he begins. He goes along with his prey: most animals
/// keep away from who stands, and whoever stops just out of reach of all of them would wait for ever.
/// </summary>
static class LoadsBench
{
    /// <summary>He looks six times a second where to go.</summary>
    const int Places = 6, LookFrames = 10;

    /// <summary>What is owned when the ring is worth the way.</summary>
    static readonly (string Ring, int Minute, int Nest, int Spring, int Burrow)[] stages =
    [
        ("west_meadow", 0, 1, 0, 0), ("blossoms", 1, 3, 0, 0), ("blossoms", 3, 4, 1, 1), ("blossoms", 6, 5, 2, 4), ("ridge", 8, 6, 3, 5),
        ("ridge", 14, 7, 4, 7), ("ridge", 20, 8, 5, 8), ("grown_meadow", 25, 9, 5, 8), ("grown_meadow", 35, 10, 6, 8), ("grown_meadow", 50, 12, 7, 8),
    ];

    /// <summary>The first ring of each other place, for who has just come there. Those that flee or have a shell take longer.</summary>
    static readonly (string Place, string Ring, string Scene)[] firstRings =
    [
        ("Steps", "snappers", "scenes/Main"), ("Steps", "slingers", "scenes/Main"), ("Frostcap", "flurries", "scenes/Main"), ("Underroot", "mites", "scenes/Main"),
        ("Underroot", "far_mites", "scenes/Main"), ("Lagoon", "guppies", "scenes/Lagoon"),
    ];

    public static void Run()
    {
        Measure.Repeats = false;
        var loads = new Load[stages.Length];
        Measure.SideBySide(stages.Select((stage, i) => (Action)(() => loads[i] = HuntAtHome(stage))));
        Console.WriteLine(string.Join('\n', loads.Select(static load => load.Text)));
        Measure.AtMost(5, loads.Max(static load => load.First), "seconds until the first catch");
        Measure.AtMost(24, loads.Where(static load => load.Minute < 15).Max(static load => load.Usual), "seconds for a load in the first quarter of an hour");
        Measure.AtMost(50, loads.Max(static load => load.Usual), "seconds for a load later on");

        var firsts = new double[firstRings.Length];
        Measure.SideBySide(firstRings.Select((ring, i) => (Action)(() => firsts[i] = HuntAbroad(ring))));
        for (var i = 0; i < firsts.Length; i++) Measure.AtMost(5, firsts[i], $"seconds until the first catch among the {firstRings[i].Ring}");
    }

    /// <summary>The longest time until the first catch.</summary>
    static double HuntAbroad((string Place, string Ring, string Scene) where)
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read(where.Place)).Save());
        var (hero, ring) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitZonesModel>().Get(where.Ring));
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.PlayerImmortality, true));
        place.App.Write(data =>
        {
            data.UnitZones.Get(ring.Key).UnitCount.Value = ring.MaxUnitCount; // nobody has been there yet
            data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(ring.Pos);
            hero.Data.BiomKey.Value = ring.Unit.Def.biomKey;
        });
        return HuntAround(place, hero, ring, where.Scene).Max(first => first());
    }

    static Load HuntAtHome((string Ring, int Minute, int Nest, int Spring, int Burrow) stage)
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", stage.Nest).With("spring", stage.Spring).With("burrow", stage.Burrow).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var ring = place.App.Get<UnitZonesModel>().Get(stage.Ring);
        var (firsts, loads) = (new List<double>(), new List<double>());
        foreach (var first in HuntAround(place, hero, ring, "scenes/Main"))
        {
            var full = ring.Unit.CaughtCount + hero.CargoSize; // whoever runs past the nest after his prey has sold some by then
            firsts.Add(first());
            loads.Add(firsts[^1] + Hunt(place, ring, () => !hero.HasEnoughCargoFor(1) || ring.Unit.CaughtCount >= full));
        }

        return new Load(stage.Minute, firsts.Max(), loads.Average(),
            $"minute {stage.Minute,2}, {stage.Ring,-12} load {hero.CargoSize,3} in {loads.Average(),5:0.0} s, at worst {loads.Max(),5:0.0}; the first catch after {firsts.Max():0.0}");
    }

    /// <summary>At its edge on all sides, and in its middle. Each gives the time until the first catch.</summary>
    static IEnumerable<Func<double>> HuntAround(PlayedPlace place, HeroModel hero, UnitZoneModel ring, string scene)
    {
        for (var i = 0; i < Places; i++)
        {
            var angle = MathF.Tau * i / (Places - 1);
            place.App.Write(_ => hero.Data.Cargo.Value = 0);
            hero.Position = ring.Pos + (i == Places - 1 ? default : new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * ring.Def.maxPatrolArea);
            place.Enter(scene);
            yield return () => Hunt(place, ring, () => hero.CurrentCargo > 0);
        }
    }

    static double Hunt(PlayedPlace place, UnitZoneModel ring, Func<bool> until)
    {
        var (hunter, began) = (new Hunter(place, CurrencyKeys.Money, PlayedPlace.Step), Clock.Time);
        for (var frame = 0; !until() && Clock.Time < began + 120; frame++)
        {
            if (frame % LookFrames == 0) hunter.Follow(ring);
            place.Turn();
        }

        place.Hold();
        return Clock.Time - began;
    }

    sealed record Load(int Minute, double First, double Usual, string Text);
}
