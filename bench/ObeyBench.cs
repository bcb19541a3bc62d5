namespace Grellix.Bench;

/// <summary>Plays by the line at the top alone, which takes long, so it runs only when it is named: "Obey New 60 1 clumsy" is a new game of an hour with that seed; instead of "New" any kept game. It prints each line, and what stands too long.</summary>
static class ObeyBench
{
    /// <summary>Without further arguments.</summary>
    const double UsualMinutes = 30;

    /// <summary>Every ten minutes another herd pays best.</summary>
    const double LongestPrey = 10;

    internal const string SlowLines = "goals that stood for more than five minutes in the first hour of a game, or ten later";

    /// <summary>Whatever the line may lead to.</summary>
    internal static readonly string[] All = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat", "carousel"];

    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("Obey", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false; // the same would come out
        var name = args.ElementAtOrDefault(at + 1) ?? "New";
        var minutes = args.Length > at + 2 ? double.Parse(args[at + 2]) : UsualMinutes;
        var (faults, slow, prey) = (new List<string>(), new List<string>(), (Minutes: 0.0, Unit: ""));
        WholeGame.Play([game =>
        {
            var currency = Stretch.All.FirstOrDefault(stretch => stretch.Name == name)?.Currency ?? CurrencyKeys.Money;
            var (log, purse) = (new LineLog(game, currency: currency), new CurrencyLog(game, currency));
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, IsClumsy = args.Contains("clumsy"), Stretch = All, Watch = () => log.Look(player) };
            player.Play(minutes * 60);
            (faults, slow, prey) = (log.Faults, [.. log.Slow], log.LongestPrey);
            Console.WriteLine($"{string.Join("\n", game.Warnings.Distinct().Take(8))}\n{log.Curve}\n{string.Join("\n", player.Flights)}\n{log.Prey}\n{purse}\nlongest: {log.Longest.Minutes:0.0} minutes, {log.Longest.Line}\n{prey.Unit} for {prey.Minutes:0.0} minutes");
        }], content: "", seed: args.Length > at + 3 ? int.Parse(args[at + 3]) : 1, beginning: name == "New" ? null : new Beginning(KeptGame.Read(name)));
        Console.WriteLine(string.Join("\n", [.. faults, .. slow]));
        Measure.AtMost(LongestPrey, prey.Minutes, "minutes for which the same animal pays best");
        Measure.AtMost(0, slow.Count, SlowLines);
        Measure.AtMost(0, faults.Count, "times something led elsewhere, or another quest stood there without a reason");
    }
}
