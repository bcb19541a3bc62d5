using System.Diagnostics;

namespace Grellix.Engine;

/// <summary>The program's clocks. Scaled time stands still while the world is paused, the others never do.</summary>
public static class Clock
{
    /// <summary>Scaled seconds of this frame, at most 0.25.</summary>
    public static float DeltaTime => FrameLoop.Current.Clock.DeltaTime;

    public static float UnscaledDeltaTime => FrameLoop.Current.Clock.UnscaledDeltaTime;

    /// <summary>Seconds between the last two pictures. Where these take long, several frames make one.</summary>
    public static float PictureSeconds => FrameLoop.Current.Clock.PictureSeconds;

    /// <summary>Pictures have taken long for a while. What only makes them finer can wait then.</summary>
    public static bool IsLate => FrameLoop.Current.Clock.IsLate;

    /// <summary>Scaled seconds since the start.</summary>
    public static double Time => FrameLoop.Current.Clock.Time;

    public static double UnscaledTime => FrameLoop.Current.Clock.UnscaledTime;

    /// <summary>Seconds since the start, also within a frame. When frames are turned by hand, it moves with them only.</summary>
    public static double RealTime => FrameLoop.Nearest.Clock.RealTime;

    public static long FrameNumber => FrameLoop.Nearest.Clock.FrameNumber;

    /// <summary>The wall clock. Tests and developers set it; it runs on from there.</summary>
    public static DateTime UtcNow
    {
        get => FrameLoop.Nearest.Clock.UtcNow;
        set => FrameLoop.Nearest.Clock.UtcNow = value;
    }
}

/// <summary>The clocks of one thread.</summary>
sealed class Clocks
{
    const double MostScaledSeconds = 0.25;

    /// <summary>Where pictures take longer, the world moves on in several steps, so a hunt goes as it does elsewhere. But not in many, or they would make it slower still.</summary>
    const double LongestStep = 0.04;
    internal const int MostSteps = 4;

    /// <summary>Pictures that take longer are late, and in time again when they take no longer than the other one. The gap is wider than what becomes finer then costs, or it would come and go.</summary>
    const double Late = 0.065, InTime = 0.05;

    /// <summary>Share of one picture in how long they usually take.</summary>
    const double Weight = 0.05;

    /// <summary>Nobody plays through a longer pause.</summary>
    const double LongestPicture = 0.5;

    /// <summary>Part of the time between two pictures of the screen.</summary>
    const double Spare = 0.1;

    readonly Stopwatch watch = Stopwatch.StartNew();
    readonly DateTime start = DateTime.UtcNow;
    double lastTurn, pending, usual;
    bool isByHand = true;
    long utcOffset;

    public float DeltaTime { get; private set; }

    public float UnscaledDeltaTime { get; private set; }

    public float PictureSeconds { get; private set; }

    public bool IsLate { get; private set; }

    public double Time { get; private set; }

    public double UnscaledTime { get; private set; }

    public double RealTime => isByHand ? UnscaledTime : watch.Elapsed.TotalSeconds;

    public long FrameNumber { get; set; }

    public DateTime UtcNow
    {
        get => SystemUtcNow.AddTicks(Volatile.Read(ref utcOffset));
        set => Volatile.Write(ref utcOffset, (value - SystemUtcNow).Ticks);
    }

    public TimeScaleState Scale { get; } = new();

    /// <summary>A machine that slept has moved its wall clock, but not its stopwatch.</summary>
    DateTime SystemUtcNow => isByHand ? start.AddSeconds(UnscaledTime) : DateTime.UtcNow;

    /// <summary>Sleeps until the next frame may begin.</summary>
    public void WaitForFrame(int rate, int screenRate)
    {
        var left = SecondsLeft(rate, screenRate, watch.Elapsed.TotalSeconds - lastTurn);
        if (left > 0) Thread.Sleep(TimeSpan.FromSeconds(left));
    }

    /// <summary>How long the next frame has to wait, if the last one began so many seconds ago and the screen has just taken its picture.</summary>
    internal static double SecondsLeft(int rate, int screenRate, double sinceBegin)
    {
        if (screenRate <= 0) return 1.0 / rate - sinceBegin;

        // Begins soon after the screen took a picture, to be ready for the next one.
        var pictures = Math.Max(1, Math.Ceiling((double)screenRate / rate - 0.5));
        return Math.Max(pictures > 1 ? pictures - 1 + Spare : 0, pictures - Spare - sinceBegin * screenRate) / screenRate;
    }

    /// <summary>A new picture is due, but the clocks tick in a step of each frame.</summary>
    /// <returns>How many frames make up for the time since the last one.</returns>
    public int Begin(double? seconds)
    {
        isByHand = seconds is not null;
        var now = watch.Elapsed.TotalSeconds;
        var passed = seconds ?? now - lastTurn;
        lastTurn = now;
        var frames = isByHand ? 1 : FramesFor(passed);
        PictureSeconds = (float)passed;
        usual += (Math.Min(passed, LongestStep * 2) - usual) * Weight; // a single long one, as after a pause, doesn't count
        IsLate = usual > (IsLate ? InTime : Late);
        pending = passed / frames;
        return frames;
    }

    internal static int FramesFor(double seconds) => seconds > LongestPicture ? 1 : Math.Clamp((int)Math.Ceiling(seconds / LongestStep), 1, MostSteps);

    public void Tick()
    {
        Scale.Move(pending);
        var scaled = Math.Min(pending * Scale.Value, MostScaledSeconds);
        DeltaTime = (float)scaled;
        UnscaledDeltaTime = (float)pending;
        Time += scaled;
        UnscaledTime += pending;
    }
}
