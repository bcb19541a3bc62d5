using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Plays short sounds, any number beside each other.</summary>
public interface ISoundEffectService
{
    void PlayOneShot(string key);
}

public sealed class SoundEffectService(LookupCollection<SoundEffectDef> soundsDef, GamePropertiesModel properties, ICache<SoundAsset> soundsCache) : ISoundEffectService
{
    const string AUDIO_ROOT_NAME = "Audio Root";

    AudioSource oneShotRoot = null!;

    public void Initialize()
    {
        var root = new SceneObject(AUDIO_ROOT_NAME);
        root.SurviveScenes();
        oneShotRoot = root.Add<AudioSource>();
    }

    public void PlayOneShot(string key)
    {
        if (!soundsDef.TryGet(key, out var def))
        {
            Log.Error($"Sound - {key} was not found");
            return;
        }

        if (!properties.Get(SoundGameProperties.Sound)) return;
        if (soundsCache.Get(def.audioFile).GetClip() is { } clip) oneShotRoot.PlayOneShot(clip, def.volume * properties.Get(SoundGameProperties.Volume));
        else Log.Error($"Sound - {key} has no clips");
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
