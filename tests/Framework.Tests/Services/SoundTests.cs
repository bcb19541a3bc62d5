/*
 * Drives the music and effect services frame by frame and reads the result from the audio source:
 * its clip, its volume and how long it has played. The constructor fills the tables, provides a
 * cache of made-up clips, starts "Music" and lets 1.2 seconds pass, so a test begins with
 * "Music.1" at full volume. From there a test gives its orders and calls Turn to let time go on.
 * Scenes are reached through static members, so Dispose leaves them after each test.
 */
namespace Grellix.Framework.Tests;

public class SoundTests : IDisposable
{
    readonly TestApp<PurseData> app = new(args => new PurseData(args));
    readonly Sounds sounds = new();
    readonly SingleSoundTrackService tracks;

    public SoundTests()
    {
        app.Provide(new LookupCollection<SoundTrackDef>([Track("Music"), Track("Battle"), Track("Rest"), Track("Silent")], def => def.key));
        app.Provide(new LookupCollection<SoundEffectDef>([new SoundEffectDef { key = "Pop", audioFile = "Silent", volume = 1 }], def => def.key));
        app.Provide<ICache<SoundAsset>>(sounds);
        tracks = app.Get<SingleSoundTrackService>();
        tracks.Initialize();
        // The second argument picks a clip of the asset by index: 1 gives "Music.1", 0 the clip
        // with the plain name.
        tracks.PlayTrack("Music", 1);
        Turn(1.2f);
    }

    AudioSource Source => Scenes.Find("Sound Track Source")!.Get<AudioSource>()!;

    public void Dispose()
    {
        Scenes.LeaveAll();
        app.Dispose();
    }

    // Seconds after the order to play "Battle": what is heard then, and how loud. Full volume is 0.4.
    [Theory]
    [InlineData("", 0.5f, "Music.1", 0.1f)]
    [InlineData("", 1.05f, "Battle", 0.02f)]
    [InlineData("", 2.3f, "Battle", 0.4f)]
    [InlineData("then Rest", 2.6f, "Rest", 0.4f)]
    [InlineData("then mute", 0.5f, "Battle", 0)]
    [InlineData("then mute and unmute", 0.5f, "Battle", 0.4f)]
    [InlineData("then switch off", 0.5f, "Battle", 0)]
    [InlineData("then switch off, mute and unmute", 0.5f, "Battle", 0)] // as an advert does
    [InlineData("then stop", 3, "Music.1", 0.1f)]
    public void One_track_fades_before_the_next_one_comes(string action, float seconds, string heard, float volume)
    {
        Assert.Equal(("Music.1", 0.4f), (Source.clip!.Name, Source.volume));

        tracks.PlayTrack("Battle", 0);
        Turn(0.5f);
        if (action == "then Rest") tracks.PlayTrack("Rest", 0);
        if (action.Contains("switch off")) app.Execute(new SetBoolGamePropertyCommand(SoundGameProperties.Music, false));
        // The space matters: "unmute" contains "mute", but not " mute".
        if (action.Contains(" mute")) tracks.Mute();
        if (action.EndsWith("unmute")) tracks.Unmute();
        if (action == "then stop") tracks.StopTrack("Music");
        // With 0.5 seconds no frame is turned here, so muting or switching off has to act at once
        // and bring "Battle" in without the rest of the fade.
        Turn(seconds - 0.5f);

        Assert.Equal(heard, Source.clip!.Name);
        Assert.InRange(Source.volume, volume - 0.05f, volume + 0.05f);
    }

    [Fact]
    public void A_piece_goes_on_where_it_was_left()
    {
        tracks.PlayTrack("Battle", 0);
        Turn(5);
        tracks.PlayTrack("Music", 1);
        Turn(0.5f);
        tracks.PlayTrack("Battle", 0); // he has turned back before the change
        Turn(2);
        Assert.Equal(("Battle", 0.4f), (Source.clip!.Name, Source.volume));

        tracks.PlayTrack("Music", 1);
        Turn(1.5f);
        Assert.Equal("Music.1", Source.clip.Name);
        // "Music" ran 1.2 seconds in the constructor and about one more while it faded. Of the
        // last 1.5 seconds, one goes to the fading of "Battle".
        Assert.Equal(2.7, Source.Played, 0.2); // 2.2 seconds before, and half of one now
    }

    [Fact]
    public void No_source_is_heard_when_sounds_are_off()
    {
        app.Get<SoundEffectService>().Initialize();
        Assert.Equal(SoundGameProperties.Volume.DefaultValue, AudioSource.Loudness);
        app.Execute(new SetBoolGamePropertyCommand(SoundGameProperties.Sound, false));
        Assert.Equal(0, AudioSource.Loudness);
    }

    [Fact]
    public void What_is_missing_is_one_log_line()
    {
        using var errors = new LogCapture();
        var effects = app.Get<SoundEffectService>();
        effects.Initialize();
        // Two ways to be missing: "Boing" and "Opera" have no definition, "Pop" and "Silent" lead
        // to an asset without clips. The message names the key, not the audio file.
        effects.PlayOneShot("Boing");
        effects.PlayOneShot("Pop");
        tracks.PlayTrack("Opera");
        tracks.PlayTrack("Silent");
        Turn(1.2f);

        Assert.Equal(["Sound - Boing was not found", "Sound - Pop has no clips", "Sound - Opera was not found", "Sound - Silent has no clips"], errors.Messages);
    }

    /// <summary>
    /// Key and audio file are the same, so a test can tell the track by its clip. The 0.8 here is
    /// heard as 0.4.
    /// </summary>
    static SoundTrackDef Track(string key) => new() { key = key, audioFile = key, volume = 0.8f };

    static void Turn(float seconds)
    {
        // 1.2 seconds make 24 frames. Ending at 0.001 instead of zero keeps the rounding errors of
        // the subtraction from adding one more.
        for (; seconds > 0.001f; seconds -= 0.05f) Frame.Turn(0.05);
    }

    sealed class Sounds : ICache<SoundAsset>
    {
        readonly Dictionary<string, SoundAsset> assets = [];

        public SoundAsset Get(string path)
        {
            if (!assets.TryGetValue(path, out var asset)) assets[path] = asset = new(path == "Silent" ? [] : [Clip(path), Clip($"{path}.1")]);
            return asset;
        }

        /// <summary>A WAV file of sixteen silent seconds.</summary>
        static SoundClip Clip(string name) => SoundClip.Read(name,
        [
            .. "RIFF"u8, 0x24, 0xe8, 3, 0, .. "WAVE"u8,
            .. "fmt "u8, 16, 0, 0, 0, 1, 0, 1, 0, 0x40, 0x1f, 0, 0, 0x80, 0x3e, 0, 0, 2, 0, 16, 0,
            .. "data"u8, 0, 0xe8, 3, 0, .. new byte[0x3e800],
        ]);
    }
}
