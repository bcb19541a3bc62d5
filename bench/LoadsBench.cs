using System.Numerics;

namespace Grellix.Bench;

/// <summary>How long somebody stands in a ring who steers no more, wherever on its coloured ground he has stopped.</summary>
static class LoadsBench
{
    const int Places = 6;

    /// <summary>What is owned when the ring is worth the way.</summary>
    static readonly (string Ring, int Minute, int Nest, int Spring, int Burrow)[] stages =
    [
        ("west_meadow", 0, 1, 0, 0), ("blossoms", 1, 3, 0, 0), ("blossoms", 3, 4, 1, 1), ("blossoms", 6, 5, 2, 4), ("ridge", 8, 6, 2, 5),
        ("ridge", 14, 7, 4, 7), ("ridge", 20, 8, 5, 8), ("grown_meadow", 25, 9, 5, 8), ("grown_meadow", 35, 10, 6, 8), ("grown_meadow", 50, 12, 7, 8),
    ];

    public static void Run()
    {
        var loads = new Load[stages.Length];
        var threads = stages.Select((stage, i) => new Thread(() => loads[i] = Stand(stage))).ToList(); // each has a world of its own
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        Console.WriteLine(string.Join('\n', loads.Select(static load => load.Text)));
        Measure.AtMost(5, loads.Max(static load => load.First), "seconds until the first catch");
        Measure.AtMost(18, loads.Where(static load => load.Minute < 15).Max(static load => load.Usual), "seconds for a load in the first quarter of an hour");
        Measure.AtMost(27, loads.Max(static load => load.Usual), "seconds for a load later on");
    }

    static Load Stand((string Ring, int Minute, int Nest, int Spring, int Burrow) stage)
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", stage.Nest).With("spring", stage.Spring).With("burrow", stage.Burrow).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var ring = place.App.Get<UnitZonesModel>().Get(stage.Ring);
        var (firsts, loads) = (new List<double>(), new List<double>());
        for (var i = 0; i < Places; i++)
        {
            var angle = MathF.Tau * i / (Places - 1);
            using (place.App.Saved.BeginTransactionScope()) hero.Data.Cargo.Value = 0;
            hero.Position = ring.Pos + (i == Places - 1 ? default : new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * ring.Def.maxPatrolArea);
            place.Enter("scenes/Main");
            firsts.Add(Wait(place, () => hero.CurrentCargo > 0));
            loads.Add(firsts[^1] + Wait(place, () => !hero.HasEnoughCargoFor(1)));
        }

        return new Load(stage.Minute, firsts.Max(), loads.Average(),
            $"minute {stage.Minute,2}, {stage.Ring,-12} load {hero.CargoSize,3} in {loads.Average(),5:0.0} s, at worst {loads.Max(),5:0.0}; the first catch after {firsts.Max():0.0}");
    }

    static double Wait(PlayedPlace place, Func<bool> until)
    {
        var began = Clock.Time;
        while (!until() && Clock.Time < began + 120) place.Turn();
        return Clock.Time - began;
    }

    sealed record Load(int Minute, double First, double Usual, string Text);
}
