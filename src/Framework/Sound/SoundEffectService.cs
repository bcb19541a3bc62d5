/*
 * Plays short sounds by key through one shared audio source. A key leads to its definition, then
 * to a cached asset and one of its variants. Repeats within a short window get quieter, and the
 * player's settings act on the loudness of all sources. Initialize must run before the first
 * sound, as the module does before it connects the button clicks.
 */
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Plays short sounds, any number beside each other.</summary>
public interface ISoundEffectService
{
    void PlayOneShot(string key);
}

public sealed class SoundEffectService(Lifetime lifetime, LookupCollection<SoundEffectDef> soundsDef, GamePropertiesModel properties, ICache<SoundAsset> soundsCache) : ISoundEffectService
{
    const string AUDIO_ROOT_NAME = "Audio Root";

    /// <summary>Sounds that begin so close together are heard as one, and each further one adds less.</summary>
    const double TogetherSeconds = 0.08;
    const float ShareOfNext = 0.55f;

    /// <summary>
    /// For each key, when its current burst began and how many sounds it has had.
    /// </summary>
    readonly Dictionary<string, (double Since, int Count)> recent = [];
    AudioSource oneShotRoot = null!;

    public void Initialize()
    {
        var root = new SceneObject(AUDIO_ROOT_NAME);
        // The service keeps this one source for good, so it must outlive a change of scene.
        root.SurviveScenes();
        oneShotRoot = root.Add<AudioSource>();
        Reaction.On(lifetime, () => properties.Get(SoundGameProperties.Sound) ? properties.Get(SoundGameProperties.Volume) : 0, static loudness => AudioSource.Loudness = loudness);
        // The loudness is static and would otherwise outlast this service.
        lifetime.Register(static () => AudioSource.Loudness = 1);
    }

    public void PlayOneShot(string key)
    {
        if (!soundsDef.TryGet(key, out var def))
        {
            Log.Error($"Sound - {key} was not found");
            return;
        }

        if (!properties.Get(SoundGameProperties.Sound)) return;
        // Only sounds that really play are counted. At volume 1, three together play at 1, 0.55
        // and about 0.3.
        if (soundsCache.Get(def.audioFile).GetClip() is { } clip) oneShotRoot.PlayOneShot(clip, def.volume * MathF.Pow(ShareOfNext, CountBefore(key)));
        else Log.Error($"Sound - {key} has no clips");
    }

    /// <summary>How many of the same have just begun.</summary>
    int CountBefore(string key)
    {
        var (since, count) = recent.GetValueOrDefault(key);
        // The window runs from the first sound of a burst, not the latest: starts at 10.00, 10.05
        // and 10.10 give 0, 1 and 0.
        if (Clock.UnscaledTime > since + TogetherSeconds) (since, count) = (Clock.UnscaledTime, 0);
        recent[key] = (since, count + 1);
        return count;
    }
}

public sealed class SoundEffectModule : SoundModule<ISoundEffectService>
{
    private protected override async Task Register(Resolver resolver, ICache<SoundAsset> sounds)
    {
        var service = await resolver.Register<ISoundEffectService>().ToAsync<SoundEffectService, ICache<SoundAsset>>(sounds);
        service.Initialize();
        Button.AnyClicked = button =>
        {
            if (button.sound.Length > 0 && !button.dimmed.Value) service.PlayOneShot(button.sound);
        };
    }
}
