namespace Grellix.Framework;

/// <summary>Plays one piece of music at a time and fades from one to the next.</summary>
public interface ISoundTrackService
{
    void PlayTrack(string key);

    void PlayTrack(string key, int trackIndex);

    /// <summary>Afterwards only another track can be played.</summary>
    void StopTrack(string key);

    void Mute();

    void Unmute();
}

public sealed class SingleSoundTrackService(
    Lifetime lifetime, LookupCollection<SoundTrackDef> soundTracksDef, GamePropertiesModel properties, ICache<SoundAsset> clipsCache) : ISoundTrackService
{
    const string AUDIO_SOURCE_NAME = "Sound Track Source";
    const float TRANSITION_DURATION = 1;

    /// <summary>The second at which each piece was left. There it goes on when it comes again.</summary>
    readonly Dictionary<SoundClip, double> left = [];

    AudioSource audioSource = null!;
    string? currentTrack;
    float targetVolume = 1;
    Tween transition;
    (SoundTrackDef Def, SoundClip? Clip)? next; // comes when the fade-out has ended

    bool IsMusicOn => properties.Get(SoundGameProperties.Music);

    public void Initialize()
    {
        var source = new SceneObject(AUDIO_SOURCE_NAME);
        source.SurviveScenes();
        audioSource = source.Add<AudioSource>(static source => source.loop = source.isMusic = true);
        Reaction.On(lifetime, () => IsMusicOn, Toggle);
    }

    public void PlayTrack(string key) => PlayTrack(key, null);

    public void PlayTrack(string key, int trackIndex) => PlayTrack(key, (int?)trackIndex);

    public void StopTrack(string key)
    {
        if (key != currentTrack || !audioSource.IsPlaying) return;
        transition.Stop();
        next = null;
        audioSource.Stop();
    }

    public void Mute()
    {
        if (IsMusicOn) Toggle(false);
    }

    public void Unmute()
    {
        if (IsMusicOn) Toggle(true);
    }

    void PlayTrack(string key, int? index)
    {
        if (!soundTracksDef.TryGet(key, out var def))
        {
            Log.Error($"Sound - {key} was not found");
            return;
        }

        if (currentTrack == key)
        {
            Stay();
            return;
        }

        transition.Stop();
        var sound = clipsCache.Get(def.audioFile);
        next = (def, index is { } number ? sound.GetClipByIndex(number) : sound.GetClip());
        if (audioSource.IsPlaying) FadeWhenReady(next.Value.Clip).Forget();
        else StartNext();
    }

    /// <summary>Another piece was about to come, but isn't wanted any more.</summary>
    void Stay()
    {
        if (next is null) return;
        next = null;
        transition.Stop();
        FadeTo(IsMusicOn ? targetVolume : 0);
    }

    /// <summary>The old piece is heard until the new one can follow without a pause.</summary>
    async Task FadeWhenReady(SoundClip? clip)
    {
        if (clip is { IsReady: false })
        {
            clip.Prepare();
            await Wait.Until(() => clip.IsReady || next?.Clip != clip);
            if (next?.Clip != clip) return;
        }

        transition.Stop();
        _ = FadeTo(0).OnCompleted(StartNext);
    }

    void StartNext()
    {
        if (next is not var (def, clip)) return;
        next = null;
        currentTrack = def.key;
        if (audioSource.clip is { } last && last != clip)
        {
            left[last] = audioSource.Played;
            last.Forget(); // minutes of music take much room
        }

        audioSource.clip = clip;
        if (clip is null) Log.Error($"Sound - {def.key} has no clips");
        audioSource.volume = 0;
        targetVolume = def.volume * properties.Get(SoundGameProperties.Volume);
        FadeTo(IsMusicOn ? targetVolume : 0);
        audioSource.Play(clip is null ? 0 : left.GetValueOrDefault(clip));
    }

    Tween FadeTo(float volume) =>
        transition = Tween.To(audioSource, static source => source.volume, static (source, value) => source.volume = value, volume, TRANSITION_DURATION).Unscaled();

    void Toggle(bool enabled)
    {
        transition.Stop();
        StartNext(); // it doesn't wait for a fade-out that nobody hears any more
        transition.Stop();
        audioSource.volume = enabled ? targetVolume : 0;
    }
}

public sealed class SoundTrackModule : SoundModule<ISoundTrackService>
{
    private protected override async Task Register(Resolver resolver, ICache<SoundAsset> sounds) =>
        (await resolver.Register<ISoundTrackService>().ToAsync<SingleSoundTrackService, ICache<SoundAsset>>(sounds)).Initialize();
}
