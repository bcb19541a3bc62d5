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

    readonly List<(SoundVoice Voice, float Scale)> shots = [];
    SoundVoice? voice;

    /// <summary>Whether the clip plays. Short sounds don't count.</summary>
    public bool IsPlaying => voice?.IsPlaying == true;

    /// <summary>Plays the clip from its beginning.</summary>
    public void Play()
    {
        voice?.Stop();
        voice = clip is null ? null : Start(clip, volume, loop);
    }

    public void Stop()
    {
        voice?.Stop();
        voice = null;
        foreach (var (shot, _) in shots) shot.Stop();
        shots.Clear();
    }

    /// <summary>Plays a short sound beside all others.</summary>
    public void PlayOneShot(SoundClip clip, float volumeScale = 1) => shots.Add((Start(clip, volume * volumeScale, false), volumeScale));

    static SoundVoice Start(SoundClip clip, float volume, bool loops)
    {
        var voice = new SoundVoice(clip, volume, loops);
        SoundMixer.Current?.Add(voice);
        return voice;
    }

    protected override void OnEnabled()
    {
        if (playOnStart) Play();
    }

    protected override void OnDisabled() => Stop();

    protected override void OnFrame()
    {
        if (voice is not null) voice.Volume = volume;
        for (var i = shots.Count - 1; i >= 0; i--)
        {
            var (shot, scale) = shots[i];
            shot.Volume = volume * scale;
            if (!shot.IsPlaying) shots.RemoveAt(i);
        }
    }
}
