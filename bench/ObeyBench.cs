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
        var (faults, slow, prey, money) = (new List<string>(), new List<string>(), (Minutes: 0.0, Unit: ""), 0);
        WholeGame.Play([game =>
        {
            var currency = Stretch.All.FirstOrDefault(stretch => stretch.Name == name)?.Currency ?? CurrencyKeys.Money;
            var (log, purse, kinds) = (new LineLog(game, currency: currency), new CurrencyLog(game, currency), new KindsLog(game));
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, IsClumsy = args.Contains("clumsy"), Stretch = All, Watch = Look };
            player.Play(minutes * 60);
            (faults, slow, prey, money) = (log.Faults, [.. log.Slow], log.LongestPrey, kinds.Money);
            Console.WriteLine($"{string.Join("\n", game.Warnings.Distinct().Take(8))}\n{log.Curve}\n{string.Join("\n", player.Flights)}\n{log.Prey}\n{purse}\n{kinds}\nlongest: {log.Longest.Minutes:0.0} minutes, {log.Longest.Line}\n{prey.Unit} for {prey.Minutes:0.0} minutes");

            void Look()
            {
                log.Look(player);
                kinds.Look(log.Minutes);
            }
        }], content: "", seed: args.Length > at + 3 ? int.Parse(args[at + 3]) : 1, beginning: name == "New" ? null : new Beginning(KeptGame.Read(name)));
        Console.WriteLine(string.Join("\n", [.. faults, .. slow]));
        Measure.AtMost(LongestPrey, prey.Minutes, "minutes for which the same animal pays best");
        Measure.AtMost(0, slow.Count, SlowLines);
        if (name == "New" && minutes <= 60) Measure.AtMost(KindsLog.MostMoney, money, "kinds of money in the first hour");
        Measure.AtMost(0, faults.Count, "times something led elsewhere, or another quest stood there without a reason");
    }
}
