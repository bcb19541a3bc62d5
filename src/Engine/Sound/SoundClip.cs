using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>A sound that can be played, from a WAV or OGG file.</summary>
public sealed class SoundClip
{
    readonly byte[] file;
    Samples? samples;

    SoundClip(string name, byte[] file)
    {
        Name = name;
        this.file = file;
        if (file.AsSpan().StartsWith("RIFF"u8)) samples = ReadWav(file);
        Length = samples?.Seconds ?? LengthOfOgg(file);
    }

    public string Name { get; }

    /// <summary>In seconds.</summary>
    public float Length { get; }

    /// <summary>Turns an OGG file into samples. The window's sound device brings it; in silence nobody needs it.</summary>
    public static Func<byte[], Samples>? OggDecoder { get; set; }

    public static SoundClip Load(string path) => Read(Path.GetFileNameWithoutExtension(path), File.ReadAllBytes(path));

    public static SoundClip Read(string name, byte[] file)
    {
        try
        {
            return new SoundClip(name, file);
        }
        catch (ArgumentOutOfRangeException)
        {
            throw new InvalidDataException($"The sound '{name}' ends too early");
        }
        catch (InvalidDataException exception)
        {
            throw new InvalidDataException($"The sound '{name}' {exception.Message}");
        }
    }

    /// <summary>Ready to be mixed. Decoding takes a while, so it is done apart, once.</summary>
    internal Samples? Decoded => Volatile.Read(ref samples);

    /// <summary>It can be heard at once. Without a sound device nobody waits for it.</summary>
    public bool IsReady => Decoded is not null || OggDecoder is null;

    /// <summary>Decodes it beside the game, so that it is ready when it is played.</summary>
    public void Prepare()
    {
        if (!IsReady) Task.Run(Decode);
    }

    internal void Decode()
    {
        if (Decoded is not null || OggDecoder is not { } decoder) return;
        try
        {
            Volatile.Write(ref samples, decoder(file));
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The sound '{Name}' can't be decoded");
            Volatile.Write(ref samples, new Samples([], 1, 44100));
        }
    }

    /// <summary>Gives back the room of an OGG file's samples. It is decoded anew when it is played again.</summary>
    public void Forget()
    {
        if (!file.AsSpan().StartsWith("RIFF"u8)) Volatile.Write(ref samples, null);
    }

    static Samples ReadWav(ReadOnlySpan<byte> file)
    {
        var (kind, channels, rate, bits) = (0, 0, 0, 0);
        for (var place = 12; place + 8 <= file.Length;)
        {
            var name = file.Slice(place, 4);
            var length = BinaryPrimitives.ReadInt32LittleEndian(file[(place + 4)..]);
            var data = file[(place + 8)..];
            if (length >= 0 && length < data.Length) data = data[..length]; // some programs leave the last length open
            if (name.SequenceEqual("fmt "u8))
            {
                kind = BinaryPrimitives.ReadUInt16LittleEndian(data);
                channels = BinaryPrimitives.ReadUInt16LittleEndian(data[2..]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(data[4..]);
                bits = BinaryPrimitives.ReadUInt16LittleEndian(data[14..]);
                if (kind == 0xFFFE) kind = BinaryPrimitives.ReadUInt16LittleEndian(data[24..]);
            }
            else if (name.SequenceEqual("data"u8))
            {
                if (channels is < 1 or > 8 || rate is < 1000 or > 400_000) throw new InvalidDataException("has no usable format");
                return new Samples(ToShorts(data, kind, bits), channels, rate);
            }

            place += 8 + data.Length + (data.Length & 1);
        }

        throw new InvalidDataException("holds no samples");
    }

    static short[] ToShorts(ReadOnlySpan<byte> data, int kind, int bits)
    {
        var size = bits / 8;
        if ((kind, bits) is not ((1, 8 or 16 or 24 or 32) or (3, 32))) throw new InvalidDataException($"has samples of kind {kind} with {bits} bits, which nobody reads here");
        if (bits == 16) return MemoryMarshal.Cast<byte, short>(data).ToArray();

        var samples = new short[data.Length / size];
        for (var i = 0; i < samples.Length; i++)
        {
            var one = data.Slice(i * size, size);
            samples[i] = (kind, bits) switch
            {
                (3, _) => (short)(Math.Clamp(BinaryPrimitives.ReadSingleLittleEndian(one), -1, 1) * short.MaxValue),
                (_, 8) => (short)((one[0] - 128) << 8),
                _ => BinaryPrimitives.ReadInt16LittleEndian(one[(size - 2)..]), // the upper bytes are enough
            };
        }

        return samples;
    }

    /// <summary>The last page says how many samples there were, the first one how many make a second.</summary>
    static float LengthOfOgg(ReadOnlySpan<byte> file)
    {
        var head = file.IndexOf("\x01vorbis"u8);
        var last = file.LastIndexOf("OggS"u8);
        if (!file.StartsWith("OggS"u8) || head < 0) throw new InvalidDataException("is neither WAV nor OGG");
        var rate = BinaryPrimitives.ReadInt32LittleEndian(file[(head + 12)..]);
        var count = BinaryPrimitives.ReadInt64LittleEndian(file[(last + 6)..]);
        if (rate <= 0 || count < 0) throw new InvalidDataException("has no usable format");
        return (float)((double)count / rate);
    }

    /// <summary>The samples of all channels, one after the other.</summary>
    public sealed record Samples(short[] Values, int Channels, int Rate)
    {
        public int Count => Values.Length / Channels;

        public float Seconds => (float)Count / Rate;
    }
}

sealed class SoundClipReader() : AssetReader<SoundClip>(AssetKind.Sounds)
{
    public override SoundClip Read(string address, string path) => SoundClip.Load(path);
}
