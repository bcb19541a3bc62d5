using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using OggVorbisEncoder;

namespace Grellix.Sounds;

/// <summary>Writes sounds into the game's content: short ones as they are, music in a twentieth of the room.</summary>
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
    public static void Save(string name, int variant, double[] music)
    {
        const int Channels = 2, Chunk = 1024;
        const float Quality = 0.3f;
        var loudest = music.Max(Math.Abs);
        var info = VorbisInfo.InitVariableBitRate(Channels, Music.Rate, Quality);
        var stream = new OggStream(variant + 1);
        using var file = File.Create(PathOf(name, variant, "ogg"));
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        WritePages(force: true);

        var state = ProcessingState.Create(info);
        float[][] samples = [new float[Chunk], new float[Chunk]];
        var length = music.Length + Chunk * Channels; // the encoder keeps the last chunk for itself, so the beginning follows once more
        for (var start = 0; start < length; start += Chunk * Channels)
        {
            var count = Math.Min(Chunk * Channels, length - start);
            for (var i = 0; i < count; i++) samples[i % Channels][i / Channels] = (float)(music[(start + i) % music.Length] / loudest * Loudest / short.MaxValue);
            state.WriteData(samples, count / Channels, 0);
            WritePackets();
        }

        state.WriteEndOfStream();
        WritePackets();
        WritePages(force: true);

        void WritePackets()
        {
            while (!stream.Finished && state.PacketOut(out var packet))
            {
                stream.PacketIn(packet);
                WritePages(force: false);
            }
        }

        void WritePages(bool force)
        {
            while (stream.PageOut(out var page, force))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }

    static void Write(string name, int variant, double[] samples, short channels, int rate)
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

        File.WriteAllBytes(PathOf(name, variant, "wav"), file);
    }

    static string PathOf(string name, int variant, string kind, [CallerFilePath] string here = "") =>
        Path.Combine(Path.GetDirectoryName(here)!, "..", "..", "content", "sounds", variant == 0 ? $"{name}.{kind}" : $"{name}.{variant}.{kind}");
}
