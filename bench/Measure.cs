using System.Diagnostics;

namespace Grellix.Bench;

/// <summary>Measures and says whether it is good enough.</summary>
static class Measure
{
    public static int Held { get; private set; }

    public static int Missed { get; private set; }

    /// <summary>Whether what misses is measured again. Not worth it where the same comes out each time.</summary>
    public static bool Repeats { get; set; } = true;

    /// <summary>
    /// Measures in a world of its own. What misses is measured up to three times, because the runtime allocates now and
    /// then, too, and only the last time counts. One that fails counts as missed, and the others go on.
    /// </summary>
    public static void Run(Action bench)
    {
        var (held, missed) = (Held, Missed);
        Repeats = true;
        for (var left = 3; ; left--)
        {
            RunOnce(bench);
            if (Missed == missed || left == 1 || !Repeats) return;
            (Held, Missed) = (held, missed);
            Console.WriteLine("Once more:");
        }
    }

    static void RunOnce(Action bench)
    {
        var thread = new Thread(() =>
        {
            try
            {
                bench();
            }
            catch (Exception exception)
            {
                Missed++;
                Console.WriteLine(exception);
            }
        });
        thread.Start();
        thread.Join();
    }

    /// <summary>Plays them side by side, each in a world of its own.</summary>
    public static void SideBySide(IEnumerable<Action> games)
    {
        var threads = games.Select(static game => new Thread(new ThreadStart(game))).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
    }

    /// <summary>A line of the report: at most so much.</summary>
    public static void AtMost(double limit, double value, string what)
    {
        var holds = value <= limit;
        if (holds) Held++;
        else Missed++;
        Console.WriteLine($"{(holds ? "ok    " : "MISSED")} {value,10:0.##} of {limit,-8:0.##} {what}");
    }

    /// <summary>A line for a time or a ratio of times. It depends on the machine and on what else runs there, so it is only printed.</summary>
    public static void Show(double usual, double value, string what) => Console.WriteLine($"{(value <= usual ? "usual " : "SLOWER")} {value,10:0.##} of {usual,-8:0.##} {what}");

    /// <summary>Bytes that one run allocates once everything is warm. The least of three, as something may still happen for the first time.</summary>
    public static double Bytes(Action action, int runs = 1000)
    {
        for (var i = 0; i < 100; i++) action();
        var least = long.MaxValue;
        for (var round = 0; round < 3; round++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < runs; i++) action();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }

        return (double)least / runs;
    }

    /// <summary>Bytes that no more than one run in ten exceeds: now and then something comes into view.</summary>
    public static long UsualBytes(Action action, int runs)
    {
        var bytes = new long[runs];
        for (var i = 0; i < runs; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            action();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        Array.Sort(bytes);
        return bytes[runs * 9 / 10];
    }

    /// <summary>How many times as long the first takes as the second. Taken by turns, the best of many, so that a busy machine doesn't matter.</summary>
    public static double Ratio(Action one, Action other, int runs = 1000)
    {
        // The compiler improves what runs often, but a moment later.
        for (var started = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(started).TotalSeconds < 0.4;)
        {
            Time(one, runs);
            Time(other, runs);
        }

        var (best, otherBest) = (double.MaxValue, double.MaxValue);
        for (var i = 0; i < 40; i++)
        {
            best = Math.Min(best, Time(one, runs));
            otherBest = Math.Min(otherBest, Time(other, runs));
        }

        return best / otherBest;
    }

    static double Time(Action action, int runs)
    {
        var started = Stopwatch.GetTimestamp();
        for (var i = 0; i < runs; i++) action();
        return Stopwatch.GetElapsedTime(started).TotalMicroseconds;
    }
}
