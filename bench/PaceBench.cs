using System.Diagnostics;

namespace Grellix.Bench;

/// <summary>When three simulated players buy what in the first place. Alone ("Pace") it prints the whole list, to tune the tables with.</summary>
static class PaceBench
{
    const int Games = 3;

    public static void Run()
    {
        var games = new Game[Games];
        var threads = Enumerable.Range(0, Games).Select(i => new Thread(() => games[i] = Play(seed: i + 1))).ToList(); // each has a world of its own
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());

        if (Environment.GetCommandLineArgs().Contains("Pace")) Console.WriteLine(string.Join('\n', games[0].Purchases));
        var minutes = games.Select(static game => game.Purchases.ConvertAll(static purchase => purchase.Time / 60)).ToList();
        Measure.AtMost(10, minutes.Max(static all => all[11]), "minutes until the twelfth purchase");
        Measure.AtMost(5, minutes.Max(static all => all.Prepend(0).Zip(all).Max(static pair => pair.Second - pair.First)), "minutes from one purchase to the next");
        Measure.AtMost(60, minutes.Max(static all => all[^1]), "minutes until everything is bought");
        Measure.AtMost(0, minutes.Max(static all => Math.Max(40 - all[^1], 0)), "minutes too early");
        Measure.AtMost(0, games.Count(static game => !game.HasEverything), "players who never get there");
        Measure.AtMost(0, games.Sum(static game => game.Errors), "errors and warnings in the log");
        Measure.AtMost(100, games.Max(static game => game.DrawCalls), "draw calls for the place when everything has grown");
        Measure.AtMost(1 / 60.0, games.Average(static game => game.Share), "of the time that a real player takes");
    }

    static Game Play(int seed)
    {
        using var place = new PlayedPlace(seed: seed);
        using var log = new LogCapture();
        place.Enter("scenes/Main");
        var player = new SimulatedPlayer(place);
        var (watch, began) = (Stopwatch.StartNew(), Clock.Time);
        player.Play(90 * 60);
        var share = watch.Elapsed.TotalSeconds / (Clock.Time - began);
        return new Game(player.Purchases, player.HasEverything, log.Messages.Count(), share, CountDrawCalls(place));
    }

    static int CountDrawCalls(PlayedPlace place)
    {
        for (var i = 0; i < 60; i++) // what has come to rest is merged after a while
        {
            place.Turn();
            RenderWorld.Current.Update();
        }

        return RenderWorld.Current.See(Camera.Main!).CallCount;
    }

    sealed record Game(List<SimulatedPlayer.Purchase> Purchases, bool HasEverything, int Errors, double Share, int DrawCalls);
}
