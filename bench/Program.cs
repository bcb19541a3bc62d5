using System.Diagnostics;
using System.Reflection;
using Grellix.Bench;

// Runs what every class "SomethingBench" has to show, or only those named: "Reactive Saved".
// Counts and bytes must hold. Times and their ratios are only printed.
var benches = Assembly.GetExecutingAssembly().GetTypes()
    .Where(type => type.Name.EndsWith("Bench") && (args.Length == 0 || args.Contains(type.Name[..^"Bench".Length], StringComparer.OrdinalIgnoreCase)))
    .OrderBy(type => type.Name);
foreach (var bench in benches)
{
    Console.WriteLine($"\n{bench.Name}");
    var started = Stopwatch.GetTimestamp();
    Measure.Run(bench.GetMethod("Run", BindingFlags.Public | BindingFlags.Static)!.CreateDelegate<Action>());
    Console.WriteLine($"after {Stopwatch.GetElapsedTime(started).TotalSeconds:0} s");
}

Console.WriteLine($"\n{Measure.Held} hold, {Measure.Missed} don't");
return Measure.Missed == 0 ? 0 : 1;
