namespace Grellix.Engine;

/// <summary>A clip while it plays. How long it takes is told by the clock, not by the device, which may be missing.</summary>
sealed class SoundVoice(SoundClip clip, float volume, bool loops)
{
    readonly double startedAt = Clock.RealTime;
    volatile bool isStopped;

    public SoundClip Clip { get; } = clip;

    public bool Loops { get; } = loops;

    public float Volume { get; set; } = volume;

    public bool IsStopped => isStopped;

    public bool IsPlaying => !isStopped && (Loops || Clock.RealTime < startedAt + Clip.Length);

    public void Stop() => isStopped = true;

    // Only the mixer uses these.
    internal double Place;
    internal float Gain = -1;
}
