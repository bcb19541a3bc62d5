using System.Text.RegularExpressions;

namespace Grellix.Bench;

/// <summary>Plays by the line at the top alone, which takes long, so it runs only when it is named: "Obey New 60 1 clumsy" is a new game of an hour with that seed; instead of "New" any kept game. It prints each line, and what stands too long.</summary>
static partial class ObeyBench
{
    /// <summary>Without further arguments.</summary>
    const double UsualMinutes = 30;

    /// <summary>So long one line may stand.</summary>
    const double LongestLine = 5;

    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("Obey", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false; // the same would come out
        var name = args.ElementAtOrDefault(at + 1) ?? "New";
        var minutes = args.Length > at + 2 ? double.Parse(args[at + 2]) : UsualMinutes;
        var (longest, faults) = ((Minutes: 0d, Line: ""), new List<string>());
        WholeGame.Play([game =>
        {
            var (start, last, since, told) = (Clock.Time, "", 0d, 0d);
            var watch = new GuidanceWatch(game);
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, IsClumsy = args.Contains("clumsy"), Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"], Watch = Watch };
            player.Play(minutes * 60);
            faults = watch.Faults;
            Console.WriteLine(string.Join("\n", game.Warnings.Distinct().Take(8)));

            void Watch()
            {
                var (line, now) = (QuestReworkToastWidget.GlobalKey.Current is { } toast ? $"{toast.Title} | {toast.Detail}" : "", (Clock.Time - start) / 60);
                var guidance = game.Get<GuidanceModel>();
                watch.Look();
                var text = $"{Numbers().Replace(line, "#")} {guidance.Target?.Key}";
                if (now - since > longest.Minutes) longest = (now - since, last);
                if (text != last)
                {
                    Console.WriteLine($"{now,6:0.0} {game.Get<CurrenciesModel>().Get(CurrencyKeys.Money).TotalCollected.ToDoubleUnsafe(),7:0} {line} -> {guidance.Target?.Key}   [{guidance.Next}]");
                    (last, since, told) = (text, now, now);
                }
                else if (now > told + LongestLine)
                {
                    told = now;
                    Console.WriteLine($"{now,6:0.0}         ... still: {player}");
                }
            }
        }], content: "", seed: args.Length > at + 3 ? int.Parse(args[at + 3]) : 1, beginning: name == "New" ? null : new Beginning(KeptGame.Read(name)));
        Console.WriteLine(string.Join("\n", faults));
        Measure.AtMost(0, faults.Count, "times something led elsewhere, or another quest stood there without a reason");
        Console.WriteLine($"longest: {longest.Minutes:0.0} minutes, {longest.Line}");
    }

    [GeneratedRegex(@"[\d,.\u00a0]+K?")]
    private static partial Regex Numbers();
}
