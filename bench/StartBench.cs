using System.Diagnostics;
using System.Globalization;
using System.Runtime;

namespace Grellix.Bench;

/// <summary>
/// What the start is made of, without the window. Alone in its process ("Start") it also compiles, as each start of the program does.
/// How long a real start takes stands in the log: <c>./play --log</c>.
/// </summary>
static class StartBench
{
    const string Mark = "[DT] boot/";

    public static void Run()
    {
        Measure.Repeats = false;
        var parts = new List<(string Name, double Milliseconds)>();
        using var log = Log.Listen(entry =>
        {
            if (entry.Message.StartsWith(Mark, StringComparison.Ordinal) && entry.Message[Mark.Length..].Split(' ') is [var name, _, _, var time, ..] && name != "Boot")
                parts.Add((name, double.Parse(time, CultureInfo.InvariantCulture)));
        });
        var (started, compiled) = (Stopwatch.GetTimestamp(), JitInfo.GetCompilationTime());
        var taken = TimeSpan.Zero;
        WholeGame.Play([_ => taken = Stopwatch.GetElapsedTime(started)], content: "");
        Console.WriteLine($"       {taken.TotalMilliseconds,10:0} ms to start, {(JitInfo.GetCompilationTime() - compiled).TotalMilliseconds:0} ms of compiling on all threads");
        foreach (var (name, time) in parts.Where(static part => part.Milliseconds >= 10).OrderByDescending(static part => part.Milliseconds)) Console.WriteLine($"       {time,10:0} ms {name}");
    }
}
