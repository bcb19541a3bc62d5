namespace Grellix.Game;

/// <summary>What comes in many small parts is told in one number now and then. It is whole: the rest comes with the next one.</summary>
struct GatheredNumber
{
    const float Pause = 0.7f;

    /// <summary>Whoever rests watches nothing, and wants no number before his eyes all the time.</summary>
    public const float PauseAtRest = 4;

    BigDouble sum;
    float wait;

    public void Add(BigDouble part) => sum += part;

    /// <summary>Once a frame.</summary>
    /// <param name="dt">Seconds since the last time.</param>
    /// <param name="rests">Nobody hunts for it: it comes less often.</param>
    /// <returns>The number that is due; 0: none is.</returns>
    public BigDouble Take(float dt, bool rests = false)
    {
        var pause = rests ? PauseAtRest : Pause;
        wait = Math.Clamp(wait - dt, 0, pause);
        if (wait > 0 || sum < 1) return BigDouble.Zero;
        wait = pause;
        var whole = BigDouble.Floor(sum);
        sum -= whole;
        return whole;
    }
}
