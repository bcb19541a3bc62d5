namespace Grellix.Tests;

/// <summary>What is allocated on the thread of a test.</summary>
public static class Allocated
{
    /// <summary>The bytes that something takes each time. The least of some rounds, as a collection on another thread lets room count that nobody has used yet.</summary>
    public static long By(Action action, int rounds = 5)
    {
        var least = long.MaxValue;
        for (var round = 0; round < rounds; round++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            action();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }

        return least;
    }
}
