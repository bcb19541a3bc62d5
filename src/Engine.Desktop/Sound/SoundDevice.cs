using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using static Raylib_cs.Raylib;

namespace Grellix.Engine.Desktop;

/// <summary>Plays what the engine's mixer sums up. On a machine without a sound device the game goes on in silence.</summary>
public static unsafe class SoundDevice
{
    static SoundMixer? mixer;

    /// <summary>Whether there is a device.</summary>
    public static bool Open(Lifetime lifetime)
    {
        SoundClip.OggDecoder = DecodeOgg;
        if (OperatingSystem.IsLinux()) SilenceAlsa();
        InitAudioDevice();
        if (!IsAudioDeviceReady())
        {
            Log.Information("There is no sound device: the game is silent");
            return false;
        }

        mixer = new SoundMixer();
        mixer.Use(lifetime);
        var stream = LoadAudioStream((uint)mixer.Rate, 32, 2);
        SetAudioStreamCallback(stream, &Fill);
        PlayAudioStream(stream);
        lifetime.Register(() =>
        {
            UnloadAudioStream(stream);
            CloseAudioDevice();
            mixer = null;
        });
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames) => mixer?.Mix(new Span<float>(buffer, (int)frames * 2));

    /// <summary>Where there is no device, ALSA writes forty lines about it to the terminal.</summary>
    static void SilenceAlsa()
    {
        if (!NativeLibrary.TryLoad("libasound.so.2", out var alsa)) return;
        if (NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var setHandler))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore()
    {
    }

    static SoundClip.Samples DecodeOgg(byte[] file)
    {
        var wave = LoadWaveFromMemory(".ogg", file);
        if (!IsWaveValid(wave)) throw new InvalidDataException("The file is no OGG sound");
        WaveFormat(ref wave, (int)wave.SampleRate, 16, (int)wave.Channels);
        // SampleCount counts those of one channel.
        var samples = new ReadOnlySpan<short>(wave.Data, (int)(wave.SampleCount * wave.Channels)).ToArray();
        var (channels, rate) = ((int)wave.Channels, (int)wave.SampleRate);
        UnloadWave(wave);
        return new SoundClip.Samples(samples, channels, rate);
    }
}
