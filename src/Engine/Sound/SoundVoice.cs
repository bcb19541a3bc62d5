namespace Grellix.Engine;

/// <summary>A clip while it plays. How long it takes is told by the clock, not by the device, which may be missing.</summary>
/// <param name="clip">What it plays.</param>
/// <param name="volume">From 0 to 1.</param>
/// <param name="loops">Whether it begins anew when it has ended.</param>
/// <param name="from">The second of the clip with which it begins.</param>
sealed class SoundVoice(SoundClip clip, float volume, bool loops, double from)
{
    readonly double startedAt = Clock.RealTime - from;
    volatile bool isStopped;

    public SoundClip Clip { get; } = clip;

    public bool Loops { get; } = loops;

    public float Volume { get; set; } = volume;

    public bool IsStopped => isStopped;

    public bool IsPlaying => !isStopped && (Loops || Clock.RealTime < startedAt + Clip.Length);

    public double Played => Clip.Length > 0 ? (Clock.RealTime - startedAt) % Clip.Length : 0;

    public void Stop() => isStopped = true;

    public double From { get; } = from;

    // Only the mixer uses these. Below 0: it hasn't begun.
    internal double Place = -1;
    internal float Gain = -1;
}
