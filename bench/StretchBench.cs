using System.Buffers;

namespace Grellix.Bench;

/// <summary>
/// How the places behind the island are paced: from a kept game, each for ten minutes. <c>./check pace</c> plays them to
/// the end and prints what was bought and what opened when.
/// </summary>
static class StretchBench
{
    const int Part = 10;

    public static void Run()
    {
        Measure.Repeats = false;
        var args = Environment.GetCommandLineArgs();
        var named = Stretch.All.Where(stretch => args.Contains(stretch.Name)).ToList();
        foreach (var stretch in named.Count > 0 ? named : [.. Stretch.All])
            WholeGame.Play([game => Play(game, stretch, isWhole: args.Contains("whole"))], content: "", beginning: new Beginning(KeptGame.Read(stretch.Name)));
    }

    static void Play(WholeGame game, Stretch stretch, bool isWhole)
    {
        var player = new SimulatedPlayer(game) { Stretch = stretch.Things };
        var diary = new Diary(game, player, stretch);
        while (!player.HasEverything && diary.Minutes < (isWhole ? 1.3 * stretch.Most : Part)) diary.Play();
        Console.WriteLine($"{stretch.Name}:");
        if (isWhole) diary.Print();

        var times = player.Purchases.ConvertAll(static purchase => purchase.Time / 60);
        Measure.AtMost(stretch.First, times.Count > 0 ? times[0] : diary.Minutes, "minutes until the first purchase");
        Measure.AtMost(stretch.Gap, times.Append(diary.Minutes).Prepend(0).Zip(times.Append(diary.Minutes)).Max(static pair => pair.Second - pair.First), "minutes from one purchase to the next");
        Measure.AtMost(0, game.Warnings.Count(), "errors and warnings in the log");
        if (!isWhole) return;
        Measure.AtMost(stretch.Most, player.HasEverything ? diary.Minutes : double.PositiveInfinity, "minutes until everything is bought");
        Measure.AtMost(0, Math.Max(stretch.Least - diary.Minutes, 0), "minutes too early");
        KeepNext(game, stretch);
    }

    static void KeepNext(WholeGame game, Stretch stretch)
    {
        var next = Array.IndexOf(Stretch.All, stretch) + 1;
        if (next == Stretch.All.Length || !Environment.GetCommandLineArgs().Contains("keep")) return;
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(game.App.UserDataService.Root, bytes);
        new KeptGame(Clock.UtcNow, bytes.WrittenSpan.ToArray()).Write(Stretch.All[next].Name);
    }

    /// <summary>What happened when, and what it brought.</summary>
    sealed class Diary(WholeGame game, SimulatedPlayer player, Stretch stretch)
    {
        const int Step = 5, Together = 2;

        readonly CurrencyModel currency = game.Get<CurrenciesModel>().Get(stretch.Currency);
        readonly UnitZonesModel zones = game.Get<UnitZonesModel>();
        readonly ConstructionsModel constructions = game.Get<ConstructionsModel>();
        readonly List<(double Minute, string Text)> lines = [];
        readonly Dictionary<string, double> opened = [];
        readonly double began = Clock.Time;

        public double Minutes => (Clock.Time - began) / 60;

        public void Play()
        {
            var (earned, loads) = (currency.TotalCollected, player.Loads.Count);
            if (opened.Count == 0) Look(isNew: false);
            for (var i = 0; i < Step * 6 && !player.HasEverything; i++)
            {
                player.Play(10);
                Look(isNew: true);
            }

            var hero = game.Get<HeroesModel>().LocationPlayer;
            lines.Add((Minutes, $"                    {(currency.TotalCollected - earned) / Step:0} {currency.Key} a minute, {player.Loads.Count - loads} loads; catching {hero.CatchingSpeed:0}, load {hero.CargoSize:0}, radius {hero.CatchingRadius:0.0}, {player.Where}"));
            if (Environment.GetCommandLineArgs().Contains("whole")) Console.WriteLine(lines[^1].Text);
        }

        void Look(bool isNew)
        {
            foreach (var zone in zones.LocationValues)
                if (zone is { IsActive: true, IsUnlocked: true } && player.CanReach(zone.Pos)) Note($"ring {zone.Key}", isNew);
            foreach (var building in constructions.LocationValues)
                if (building is { IsActive: true, CanBuild: true } && player.CanReach(building.Pos)) Note($"building {building.Key}", isNew);
        }

        void Note(string thing, bool isNew)
        {
            if (!opened.TryAdd(thing, isNew ? Minutes : double.NegativeInfinity) || !isNew) return;
            lines.Add((Minutes, $"new: {thing}"));
        }

        public void Print()
        {
            lines.AddRange(player.Purchases.Select(static purchase => (purchase.Time / 60, $"{purchase.Building} {purchase.Level}")));
            foreach (var (minute, text) in lines.OrderBy(static line => line.Minute)) Console.WriteLine($"{minute,6:0.0} {text}");
            foreach (var warning in game.Warnings.Distinct()) Console.WriteLine(warning);
        }
    }
}
