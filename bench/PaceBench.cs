using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>When a simulated player buys what in the first place. Alone ("Pace") three of them play, and it prints the whole list, to tune the tables with.</summary>
static class PaceBench
{
    /// <summary>Seconds: so long everything is new, and so long each new thing has to itself later on.</summary>
    const int Beginning = 180, Apart = 120;

    static readonly string[] island = ["upgrades", "black_market", "spring", "burrow", "pond"];

    public static void Run()
    {
        Measure.Repeats = false;
        var isAlone = Environment.GetCommandLineArgs().Contains("Pace");
        var games = new Game[isAlone ? 3 : 1];
        Measure.SideBySide(Enumerable.Range(0, games.Length).Select(i => (Action)(() => games[i] = Play(seed: i + 1))));

        if (isAlone)
            Console.WriteLine($"{games[0].Timeline}\n{string.Join('\n', games[0].Purchases)}\n{string.Join('\n', games.SelectMany(static game => game.Warnings.Concat(game.Crowded)).Distinct())}");
        var gaps = games.SelectMany(static (game, i) => game.Purchases.Zip(game.Purchases.Skip(1)).Select(pair => (Seconds: pair.Second.Time - pair.First.Time, Text: $"player {i + 1}: {pair.First}, then {pair.Second}")));
        Console.WriteLine($"the longest waits:\n{string.Join('\n', gaps.OrderByDescending(static gap => gap.Seconds).Take(3).Select(static gap => gap.Text))}");
        foreach (var game in games.Where(static game => !game.HasEverything)) Console.WriteLine($"He never gets there: {game.Player}");
        var minutes = games.Select(static game => game.Purchases.ConvertAll(static purchase => purchase.Time / 60)).ToList();
        Measure.AtMost(10, minutes.Max(static all => all[11]), "minutes until the twelfth purchase");
        Measure.AtMost(5, minutes.Max(static all => all.Prepend(0).Zip(all).Max(static pair => pair.Second - pair.First)), "minutes from one purchase to the next");
        Measure.AtMost(60, minutes.Max(static all => all[^1]), "minutes until everything is bought");
        Measure.AtMost(0, minutes.Max(static all => Math.Max(18 - all[^1], 0)), "minutes too early");
        Measure.AtMost(0, games.Count(static game => !game.HasEverything), "players who never get there");
        Measure.AtMost(0, games.Sum(static game => game.Warnings.Count), "errors and warnings in the log");
        Measure.AtMost(110, games.Max(static game => game.DrawCalls), "draw calls for the place at any time"); // each kind of animal needs one for its shape and one for its face
        Measure.AtMost(0, games.Max(static game => game.Bytes), "bytes for a frame when everything has grown and nobody moves the creature");
        Measure.Show(1 / 60.0, games.Average(static game => game.Share), "of the time that a real player takes");
    }

    static Game Play(int seed)
    {
        Game? played = null;
        WholeGame.Play([game =>
        {
            var (calls, least, isOver) = (0, int.MaxValue, false);
            Frame.On(FrameStep.Draw, game.Lifetime, () =>
            {
                if (isOver) return;
                if (Clock.Time % 60 > 2) // it looks for two seconds of each minute
                {
                    if (least < int.MaxValue) (calls, least) = (Math.Max(calls, least), int.MaxValue);
                    return;
                }

                RenderWorld.Current.Update();
                if (Clock.Time % 60 > 1) least = Math.Min(least, RenderWorld.Current.See(Camera.Main!).CallCount); // what has come to rest is merged by now, unless it was built just then
            });
            var player = new SimulatedPlayer(game) { Stretch = island, Learns = true };
            var (watch, began) = (Stopwatch.StartNew(), Clock.Time);
            var timeline = new Timeline(game, player);
            player.Play(90 * 60);
            timeline.IsOver = true;
            var share = watch.Elapsed.TotalSeconds / (Clock.Time - began);
            isOver = true; // looking takes bytes
            played = new Game(player.Purchases, player.HasEverything, player.ToString(), [.. game.Warnings], share, calls, CountBytes(game), timeline.ToString(), [.. timeline.Crowded(Beginning, Apart)]);
        }], content: "", seed: seed);
        return played!;
    }

    /// <summary>For a frame in which the creature stands still with a full load, where no ring lies at the edge of the view: units that come into it take some.</summary>
    static long CountBytes(WholeGame game)
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Cargo.Value = hero.CargoSize;
        RoundWalk.Stand(new Vector3(50, 0, -50));
        for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);
        return Measure.UsualBytes(static () => Frame.Turn(PlayedPlace.Step), 600);
    }

    sealed record Game(List<SimulatedPlayer.Purchase> Purchases, bool HasEverything, string Player, List<string> Warnings, double Share, int DrawCalls, long Bytes, string Timeline, List<string> Crowded);
}
