/*
 * Checks the reading of sound files, the playing of sources without a device, and the mixing of
 * several sounds. Files are built in memory by Wav with one constant level, so any sample in the
 * middle of a clip tells the volume. Without a mixer the passing of frames alone decides when a
 * source has finished. With one, the test pulls buffers itself and compares their last value.
 */
using System.Buffers.Binary;

namespace Grellix.Engine.Tests;

public class SoundTests
{
    [Theory]
    [InlineData(1, 8, 1)]
    [InlineData(1, 16, 2)]
    [InlineData(1, 24, 1)]
    [InlineData(3, 32, 2)]
    public void Wav_files_of_all_usual_kinds_are_read(int kind, int bits, int channels) => OwnThread.Run(() =>
    {
        var clip = SoundClip.Read("half", Wav(kind, bits, channels, 4000, 0.5f));
        Assert.Equal(1, clip.Length, 0.001f);
        // Half of the 16-bit range is 16384. The row with 8 bits is the coarsest: 128 + 63.5 is
        // cut to 191, which is 63 steps of 256 or 16128, and so the tolerance has to exceed 256.
        Assert.Equal(16384, clip.Decoded!.Values[100], 300f);
    });

    [Theory]
    [InlineData("RIFF")]
    [InlineData("ID3 something else")]
    [InlineData("OggS without a head")]
    public void A_damaged_file_is_an_error_that_names_it(string text) =>
        Assert.Contains("'Pop'", Assert.Throws<InvalidDataException>(() => SoundClip.Read("Pop", System.Text.Encoding.ASCII.GetBytes(text))).Message);

    [Fact]
    public void Without_a_device_a_sound_takes_its_time() => OwnThread.Run(() =>
    {
        var source = new SceneObject("Music").Add<AudioSource>();
        source.clip = SoundClip.Load(Path.Combine(AppContext.BaseDirectory, "Sound", "half-second.ogg"));
        source.Play();
        // The turns add up to 0.4 and then 0.6 seconds, one on either side of the clip's end.
        Frame.Turn(0.4);
        Assert.True(source.IsPlaying);
        Frame.Turn(0.2);
        Assert.False(source.IsPlaying);

        source.loop = true;
        source.Play();
        // One second in all, twice the length of the clip, so without the loop it would have
        // ended.
        for (var i = 0; i < 5; i++) Frame.Turn(0.2);
        Assert.True(source.IsPlaying);
        source.Object.Active = false;
        Assert.False(source.IsPlaying);
    });

    [Fact]
    public void Sounds_overlap_follow_their_volume_and_end() => OwnThread.Run(() =>
    {
        using var life = new LifetimeController();
        var mixer = new SoundMixer(8000);
        mixer.Use(life.Lifetime);
        var source = new SceneObject("Effects").Add<AudioSource>();
        source.clip = SoundClip.Read("tone", Wav(1, 16, 1, 8000, 0.2f));
        source.loop = true;
        source.Play();
        source.PlayOneShot(SoundClip.Read("shot", Wav(1, 16, 1, 4000, 0.4f, seconds: 0.5f)), 0.5f);
        // The tone gives 0.2 and the shot 0.4 × 0.5 = 0.2. The shot has half the mixer's rate, so
        // it also has to be converted to sound for its full half second.
        Assert.Equal(0.4f, Level(), 0.01f);

        source.volume = 0.5f;
        Frame.Turn(0.01);
        // This buffer is thrown away: the new volume gets one buffer to take hold before it is
        // measured. The same goes for the stop below.
        Level();
        Assert.Equal(0.2f, Level(), 0.01f);
        for (var i = 0; i < 4; i++) Level();
        // The shot is over by now and the tone is left with 0.2 × 0.5. The ten further buffers go
        // beyond the tone's one second and so show that it loops.
        Assert.Equal(0.1f, Level(), 0.01f);
        for (var i = 0; i < 10; i++) Level();
        Assert.Equal(0.1f, Level(), 0.01f);

        source.Stop();
        Level();
        Assert.Equal(0, Level());

        float Level()
        {
            var buffer = new float[1600];
            mixer.Mix(buffer);
            return buffer[^1];
        }
    });

    static byte[] Wav(int kind, int bits, int channels, int rate, float level, float seconds = 1)
    {
        var size = bits / 8;
        var data = new byte[(int)(rate * seconds) * channels * size];
        for (var i = 0; i < data.Length; i += size)
        {
            var sample = data.AsSpan(i, size);
            // Kind 3 holds floating-point numbers. Whole numbers of 8 bits are unsigned with
            // silence at 128. Wider ones get their 16-bit value in the upper two bytes, so with 24
            // bits the lowest byte stays zero.
            if (kind == 3) BinaryPrimitives.WriteSingleLittleEndian(sample, level);
            else if (bits == 8) sample[0] = (byte)(128 + level * 127);
            else BinaryPrimitives.WriteInt16LittleEndian(sample[(size - 2)..], (short)(level * 32767));
        }

        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        // The size leaves out the first 8 bytes of the file: the header has 44, so 36 and the data
        // remain.
        writer.Write(36 + data.Length);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)kind);
        writer.Write((short)channels);
        writer.Write(rate);
        writer.Write(rate * channels * size);
        writer.Write((short)(channels * size));
        writer.Write((short)bits);
        writer.Write("data"u8);
        writer.Write(data.Length);
        writer.Write(data);
        return file.ToArray();
    }
}
