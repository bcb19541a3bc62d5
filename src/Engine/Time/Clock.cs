namespace Grellix.Engine;

/// <summary>The program's clocks. Scaled time stands still while the world is paused, the others never do.</summary>
public static class Clock
{
    public static float DeltaTime => throw new NotImplementedException();

    public static float UnscaledDeltaTime => throw new NotImplementedException();

    public static double Time => throw new NotImplementedException();

    public static double UnscaledTime => throw new NotImplementedException();

    /// <summary>Seconds since the start, also within a frame.</summary>
    public static double RealTime => throw new NotImplementedException();

    public static long FrameNumber => throw new NotImplementedException();

    /// <summary>The wall clock. Tests and developers move it.</summary>
    public static DateTime UtcNow => throw new NotImplementedException();
}
