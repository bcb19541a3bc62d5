namespace Grellix.Engine;

/// <summary>Plays one clip, and any number of short sounds over it. Without a sound device everything takes its time in silence.</summary>
public sealed class AudioSource : Script
{
    public SoundClip? clip;

    /// <summary>From 0 to 1; heard at once, also for what is already playing.</summary>
    public float volume = 1;
    public bool loop;

    /// <summary>Plays the clip as soon as the object is there.</summary>
    public bool playOnStart;

    public bool IsPlaying => throw new NotImplementedException();

    public void Play() => throw new NotImplementedException();

    public void Stop() => throw new NotImplementedException();

    public void PlayOneShot(SoundClip clip, float volumeScale = 1) => throw new NotImplementedException();
}
