namespace Grellix.Game;

/// <summary>What comes in many small parts is told in one number now and then. It is whole: the rest comes with the next one.</summary>
struct GatheredNumber
{
    const float Pause = 0.7f;

    BigDouble sum;
    float wait;

    public void Add(BigDouble part) => sum += part;

    /// <summary>Once a frame.</summary>
    /// <param name="dt">Seconds since the last time.</param>
    /// <returns>The number that is due; 0: none is.</returns>
    public BigDouble Take(float dt)
    {
        wait = MathF.Max(wait - dt, 0);
        if (wait > 0 || sum < 1) return BigDouble.Zero;
        wait = Pause;
        var whole = BigDouble.Floor(sum);
        sum -= whole;
        return whole;
    }
}
