namespace Grellix.Simulators;

/// <summary>Says how far a run is, once it takes longer than a second. Of runs within runs only the outermost speaks.</summary>
static class Progress
{
    const int Pause = 1000;

    static bool isWatched;

    public static IEnumerable<int> Of(int count)
    {
        var isOutermost = !isWatched;
        var next = Environment.TickCount64 + Pause;
        var hasSpoken = false;
        isWatched = true;
        try
        {
            for (var i = 0; i < count; i++)
            {
                yield return i;
                if (!isOutermost || Environment.TickCount64 < next) continue;
                Console.Error.Write($"\r{(i + 1L) * 100 / count} %  ");
                next += Pause;
                hasSpoken = true;
            }
        }
        finally
        {
            if (isOutermost) isWatched = false;
            if (hasSpoken) Console.Error.WriteLine();
        }
    }
}
