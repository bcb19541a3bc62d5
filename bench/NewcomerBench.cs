/*
 * Lets clumsy simulated players play the beginning of a new game side by side, each with its own
 * seed, and judges how steadily they buy something. Run takes the worst game for both limits, but
 * prints the timeline of the first one only.
 */
namespace Grellix.Bench;

/// <summary>The first half hour of somebody who steers badly, minute by minute. It takes some minutes, so it runs only when it is named.</summary>
static class NewcomerBench
{
    const int Games = 3, Minutes = 28;

    public static void Run()
    {
        if (!Environment.GetCommandLineArgs().Contains("Newcomer", StringComparer.OrdinalIgnoreCase)) return;
        Measure.Repeats = false;
        var games = new Game[Games];
        Measure.SideBySide(Enumerable.Range(0, Games).Select(i => (Action)(() => games[i] = Play(seed: i + 1))));

        Console.WriteLine(games[0].Timeline);
        // Counts what is missing to 18: a game with 20 purchases gives 0, one with 15 gives 3 and
        // misses.
        Measure.AtMost(0, games.Max(static game => Math.Max(18 - game.Purchases.Count, 0)), "purchases too few in the first half hour");
        // Minute 0 stands before the first purchase, so purchases at 2, 5 and 11 give gaps of 2, 3
        // and 6. The time after the last one isn't counted.
        Measure.AtMost(5.5, games.Max(static game => game.Purchases.Prepend(0).Zip(game.Purchases).Max(static pair => pair.Second - pair.First)), "minutes from one purchase to the next");
    }

    static Game Play(int seed)
    {
        Game? played = null;
        WholeGame.Play([game =>
        {
            var player = new SimulatedPlayer(game) { IsClumsy = true };
            var timeline = new Timeline(game, player);
            player.Play(Minutes * 60);
            played = new Game(player.Purchases.ConvertAll(static purchase => purchase.Time / 60), timeline.ToString());
        }], content: "", seed: seed);
        return played!;
    }

    sealed record Game(List<double> Purchases, string Timeline);
}
