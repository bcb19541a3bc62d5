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

    AudioSource audioSource = null!;
    string? currentTrack;
    float targetVolume = 1;
    Tween transition;
    (SoundTrackDef Def, int? Index)? next; // comes when the fade-out has ended

    bool IsMusicOn => properties.Get(SoundGameProperties.Music);

    public void Initialize()
    {
        var source = new SceneObject(AUDIO_SOURCE_NAME);
        source.SurviveScenes();
        audioSource = source.Add<AudioSource>(static source => source.loop = true);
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

        if (currentTrack == key) return;
        transition.Stop();
        next = (def, index);
        if (audioSource.IsPlaying) FadeTo(0).OnCompleted(StartNext);
        else StartNext();
    }

    void StartNext()
    {
        if (next is not var (def, index)) return;
        next = null;
        currentTrack = def.key;
        var sound = clipsCache.Get(def.audioFile);
        audioSource.clip?.Forget(); // minutes of music take much room
        audioSource.clip = index is { } number ? sound.GetClipByIndex(number) : sound.GetClip();
        if (audioSource.clip is null) Log.Error($"Sound - {def.key} has no clips");
        audioSource.volume = 0;
        targetVolume = def.volume * properties.Get(SoundGameProperties.Volume);
        FadeTo(IsMusicOn ? targetVolume : 0);
        audioSource.Play();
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
