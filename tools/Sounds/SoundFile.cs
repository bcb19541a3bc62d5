using System.Buffers.Binary;
using System.Runtime.CompilerServices;

namespace Grellix.Sounds;

/// <summary>Writes WAV files into the game's content.</summary>
static class SoundFile
{
    const int Rate = 32_000;

    const double Loudest = 30_000, FadeOut = 0.03;

    /// <param name="name">As the tables name it.</param>
    /// <param name="variant">0 for the first or only one.</param>
    /// <param name="seconds">Its length.</param>
    /// <param name="wave">How far the air is moved at a time.</param>
    /// <param name="loops">What sounds on after the end is heard at the beginning.</param>
    public static void Save(string name, int variant, double seconds, Func<double, double> wave, bool loops = false)
    {
        var samples = new double[(int)(seconds * Rate)];
        for (var i = 0; i < samples.Length; i++)
        {
            var time = i / (double)Rate;
            samples[i] = loops ? wave(time) + wave(time + seconds) : wave(time) * Math.Min((seconds - time) / FadeOut, 1);
        }

        Write(name, variant, samples, 1, Rate);
    }

    /// <param name="name">As the tables name it.</param>
    /// <param name="variant">0 for the first or only one.</param>
    /// <param name="music">For the left and the right ear in turn.</param>
    public static void Save(string name, int variant, double[] music) => Write(name, variant, music, 2, Music.Rate);

    static void Write(string name, int variant, double[] samples, short channels, int rate, [CallerFilePath] string here = "")
    {
        const int Head = 44;
        var file = new byte[Head + samples.Length * 2];
        "RIFF"u8.CopyTo(file);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(4), file.Length - 8);
        "WAVEfmt "u8.CopyTo(file.AsSpan(8));
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(16), 16);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(20), 1); // plain samples
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(22), channels);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(24), rate);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(28), rate * channels * 2);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(32), (short)(channels * 2));
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(34), 16);
        "data"u8.CopyTo(file.AsSpan(36));
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(40), samples.Length * 2);
        var loudest = samples.Max(Math.Abs);
        for (var i = 0; i < samples.Length; i++) BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(Head + i * 2), (short)(samples[i] / loudest * Loudest));

        var path = Path.Combine(Path.GetDirectoryName(here)!, "..", "..", "content", "sounds", variant == 0 ? $"{name}.wav" : $"{name}.{variant}.wav");
        File.WriteAllBytes(path, file);
    }
}
