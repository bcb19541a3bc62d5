namespace Grellix.Playtest;

/// <summary>Hears what the game's mixer gives, in step with the game.</summary>
sealed class Recording
{
    /// <summary>A tenth of a second, for both ears.</summary>
    const int Window = 8820;

    /// <summary>From here on the mixer bends what is too loud.</summary>
    const float Distorted = 0.8f;

    readonly SoundMixer mixer = new();
    readonly float[] step;
    readonly Dictionary<string, (double Average, double Loud, float Peak)> levels = [];
    readonly List<float> heard = [];

    public Recording()
    {
        step = new float[mixer.Rate / GameInWindow.StepsPerSecond * 2];
        mixer.Use(Lifetime.Eternal);
    }

    public void Step()
    {
        mixer.Mix(step);
        heard.AddRange(step);
    }

    /// <summary>Writes all since the last call as a sound file, and notes how loud it was on average, and in the loudest twentieth of the time.</summary>
    public void Save(string name, string file)
    {
        if (heard.Count < Window) throw new PlaytestException("Nothing was heard for a tenth of a second; does the script begin with 'listen'?");
        var energies = heard.Chunk(Window).Select(static window => window.Average(static sample => (double)sample * sample)).OrderDescending().ToList();
        levels[name] = (energies.Average(), energies.Take(energies.Count / 20 + 1).Average(), heard.Max(MathF.Abs));
        using var writer = new BinaryWriter(File.Create(file));
        var length = heard.Count * 2;
        writer.Write("RIFF"u8);
        writer.Write(36 + length);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)2);
        writer.Write(mixer.Rate);
        writer.Write(mixer.Rate * 4);
        writer.Write((short)4);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(length);
        foreach (var sample in heard) writer.Write((short)(Math.Clamp(sample, -1, 1) * short.MaxValue));
        heard.Clear();
    }

    /// <summary>By how many decibels short sounds rise over the average of something that goes on.</summary>
    public double Rise(string sounds, string music) => 10 * Math.Log10(levels[sounds].Loud / levels[music].Average);

    public bool IsClean(string name) => levels[name].Peak < Distorted;
}
