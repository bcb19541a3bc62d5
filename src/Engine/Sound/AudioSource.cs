namespace Grellix.Engine;

/// <summary>Plays one clip, and any number of short sounds over it. Without a sound device everything takes its time in silence.</summary>
public sealed class AudioSource : Script
{
    [ThreadStatic]
    static float? loudness;

    /// <summary>Of all sounds but music, those of places and templates included. What already plays follows at once.</summary>
    public static float Loudness { get => loudness ?? 1; set => loudness = value; }

    public SoundClip? clip;

    /// <summary>From 0 to 1; heard at once, also for what is already playing.</summary>
    public float volume = 1;
    public bool loop;

    /// <summary>It has a volume of its own.</summary>
    public bool isMusic;

    /// <summary>Plays the clip as soon as the object is there.</summary>
    public bool playOnStart;

    readonly List<(SoundVoice Voice, float Scale)> shots = [];
    SoundVoice? voice;

    /// <summary>Whether the clip plays. Short sounds don't count.</summary>
    public bool IsPlaying => voice?.IsPlaying == true;

    /// <summary>How many seconds of the clip have been played.</summary>
    public double Played => voice?.Played ?? 0;

    float Heard => isMusic ? volume : volume * Loudness;

    /// <summary>Plays the clip.</summary>
    /// <param name="from">The second of it with which it begins.</param>
    public void Play(double from = 0)
    {
        voice?.Stop();
        voice = clip is null ? null : Start(clip, Heard, loop, from);
    }

    public void Stop()
    {
        voice?.Stop();
        voice = null;
        foreach (var (shot, _) in shots) shot.Stop();
        shots.Clear();
    }

    /// <summary>Plays a short sound beside all others.</summary>
    public void PlayOneShot(SoundClip clip, float volumeScale = 1) => shots.Add((Start(clip, Heard * volumeScale, false), volumeScale));

    static SoundVoice Start(SoundClip clip, float volume, bool loops, double from = 0)
    {
        var voice = new SoundVoice(clip, volume, loops, from);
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
        if (voice is not null) voice.Volume = Heard;
        for (var i = shots.Count - 1; i >= 0; i--)
        {
            var (shot, scale) = shots[i];
            shot.Volume = Heard * scale;
            if (!shot.IsPlaying) shots.RemoveAt(i);
        }
    }
}
