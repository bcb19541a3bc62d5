namespace Grellix.Game;

/// <summary>A light that runs over some cells and stops at one. It slows down: the last steps take longest.</summary>
static class SlowingWheel
{
    /// <summary>How long it stays on each cell: one more than steps, and all together take so many seconds.</summary>
    public static float[] CalculateTimeValues(float desiredTime, int countSteps)
    {
        var waits = new float[Math.Max(countSteps + 1, 0)];
        for (var i = 0; i < waits.Length; i++) waits[i] = 1f / (waits.Length - i);
        var sum = waits.Sum();
        for (var i = 0; i < waits.Length; i++) waits[i] *= desiredTime / sum;
        return waits;
    }
}
