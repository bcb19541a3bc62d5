namespace Grellix.Game;

/// <summary>A bar whose goals stand evenly, however far they are apart.</summary>
static class EvenBar
{
    /// <param name="value">What is reached.</param>
    /// <param name="start">Where the bar begins.</param>
    /// <param name="goals">Rising.</param>
    /// <returns>From 0 to 1.</returns>
    public static float Fill(float value, float start, IReadOnlyList<float> goals)
    {
        for (var i = 0; i < goals.Count; i++)
        {
            if (value < goals[i]) return (i + Math.Max(0, value - start) / (goals[i] - start)) / goals.Count;
            start = goals[i];
        }

        return 1;
    }
}
