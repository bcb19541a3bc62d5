namespace Grellix.Engine;

/// <summary>Sums up all that plays. The sound device asks it for the next samples, on a thread of its own.</summary>
public sealed class SoundMixer(int rate = 44100)
{
    const int MostVoices = 48;

    readonly Lock gate = new();
    readonly List<SoundVoice> voices = [];
    float mainGain = 1;

    [field: ThreadStatic]
    internal static SoundMixer? Current { get; private set; }

    public int Rate { get; } = rate;

    /// <summary>Silent while the window is minimised.</summary>
    public bool IsMuted { get; set; }

    /// <summary>What this thread plays is heard through this mixer until the lifetime ends.</summary>
    public void Use(Lifetime lifetime)
    {
        Current = this;
        WindowEvents.OnPaused(lifetime, paused => IsMuted = paused);
        lifetime.Register(() => Current = null);
    }

    internal void Add(SoundVoice voice)
    {
        if (voice.Clip.Decoded is null) Task.Run(voice.Clip.Decode);
        lock (gate)
            if (voices.Count < MostVoices)
                voices.Add(voice);
    }

    /// <summary>Fills the buffer with the next samples, left and right in turn.</summary>
    public void Mix(Span<float> buffer)
    {
        buffer.Clear();
        lock (gate)
        {
            for (var i = voices.Count - 1; i >= 0; i--)
                if (!Mix(voices[i], buffer))
                    voices.RemoveAt(i);
        }

        // Volumes glide over a buffer, so that nothing clicks; what is too loud is bent, not cut.
        var goal = IsMuted ? 0f : 1f;
        var step = (goal - mainGain) / Math.Max(buffer.Length, 1);
        foreach (ref var sample in buffer)
        {
            mainGain += step;
            var value = sample * mainGain;
            var loud = Math.Abs(value);
            sample = loud <= 0.8f ? value : MathF.CopySign(0.8f + 0.2f * MathF.Tanh((loud - 0.8f) / 0.2f), value);
        }

        mainGain = goal;
    }

    /// <summary>Whether the voice goes on after this buffer.</summary>
    bool Mix(SoundVoice voice, Span<float> buffer)
    {
        if (voice.Clip.Decoded is not { } samples) return !voice.IsStopped; // it joins in as soon as it is decoded
        if (samples.Count == 0) return false;

        var goal = voice.IsStopped ? 0 : Math.Clamp(voice.Volume, 0, 1);
        var gain = voice.Gain < 0 ? goal : voice.Gain;
        var step = (goal - gain) / Math.Max(buffer.Length / 2, 1);
        var stride = (double)samples.Rate / Rate;
        var place = voice.Place < 0 ? voice.From * samples.Rate : voice.Place;
        var right = samples.Channels > 1 ? 1 : 0;
        for (var i = 0; i + 1 < buffer.Length; i += 2)
        {
            if (place >= samples.Count)
            {
                if (!voice.Loops) return false;
                place %= samples.Count;
            }

            var index = (int)place;
            var next = index + 1 < samples.Count ? index + 1 : voice.Loops ? 0 : index;
            var share = (float)(place - index);
            gain += step;
            buffer[i] += Between(samples, index, next, 0, share) * gain;
            buffer[i + 1] += Between(samples, index, next, right, share) * gain;
            place += stride;
        }

        voice.Place = place;
        voice.Gain = goal;
        return !voice.IsStopped;
    }

    static float Between(SoundClip.Samples samples, int index, int next, int channel, float share)
    {
        float from = samples.Values[index * samples.Channels + channel], to = samples.Values[next * samples.Channels + channel];
        return (from + (to - from) * share) / 32768;
    }
}
