namespace Grellix.Engine;

/// <summary>How fast scaled time runs. All read it; only pauses, one slow-motion ramp and the developers' factor change it.</summary>
public static class TimeScale
{
    static TimeScaleState State => FrameLoop.Current.Clock.Scale;

    public static float Value => (float)State.Value;

    public static bool IsPaused => State.Pauses.Count > 0;

    /// <summary>The game itself holds or slows the time, whatever speed the developers have chosen.</summary>
    public static bool IsSlowedByGame => State.GameValue < 1;

    /// <summary>Multiplies the speed, for developers.</summary>
    public static float DeveloperFactor { get => State.DeveloperFactor; set => State.DeveloperFactor = Math.Max(0, value); }

    /// <summary>Stops scaled time until the same name resumes. The same name twice counts once.</summary>
    public static void Pause(string name) => State.Pause(name);

    /// <summary>Takes back the pause of this name. Others may still hold.</summary>
    public static void Resume(string name) => State.Pauses.Remove(name);

    public static bool IsPausedBy(string name) => State.Pauses.Contains(name);

    /// <summary>Starts at a standstill and reaches full speed after these seconds of real time. A new pause ends it at once.</summary>
    /// <returns>True when it came to its end, false when a pause or another ramp ended it.</returns>
    public static ValueTask<bool> SlowMotion(float seconds) => State.SlowMotion(seconds);

    /// <summary>Ends the ramp, if there is one: full speed at once.</summary>
    public static void StopSlowMotion() => State.EndRamp(false);
}

sealed class TimeScaleState
{
    double rampSeconds, rampElapsed;
    Completion<bool>? ramp;

    public HashSet<string> Pauses { get; } = [];

    public float DeveloperFactor { get; set; } = 1;

    public double GameValue => Pauses.Count > 0 ? 0 : ramp is null ? 1 : rampElapsed / rampSeconds;

    public double Value => GameValue * DeveloperFactor;

    public void Pause(string name)
    {
        if (Pauses.Add(name)) EndRamp(false);
    }

    public ValueTask<bool> SlowMotion(float seconds)
    {
        EndRamp(false);
        if (seconds <= 0) return new(true);
        (rampSeconds, rampElapsed, ramp) = (seconds, 0, new Completion<bool>());
        return new(ramp.Task);
    }

    public void EndRamp(bool reachedFullSpeed)
    {
        var ended = ramp;
        ramp = null;
        ended?.TrySetResult(reachedFullSpeed);
    }

    public void Move(double seconds)
    {
        if (ramp is null || Pauses.Count > 0) return;
        rampElapsed += seconds;
        if (rampElapsed >= rampSeconds) EndRamp(true);
    }
}
