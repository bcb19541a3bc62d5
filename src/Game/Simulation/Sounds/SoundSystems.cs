/*
 * Holds sound and music keys and the systems that play them. The catch and sale systems read their
 * event streams in each Update and play one sound per matching event, with a limit away from home.
 * The music starts with the day track in Wake and then changes when other code calls, as
 * TeleportSystem does on the way to a planet and back. Movement sounds get a new volume in each
 * frame.
 */
namespace Grellix.Game;

/// <summary>Sounds that only the code plays.</summary>
[KeysOf(typeof(SoundEffectDef))]
static partial class SoundKeys
{
    public const string Catch = "Player_Catch", Sell = "Sell", Button = "Button";
}

[KeysOf(typeof(SoundTrackDef))]
static class MusicKeys
{
    public const string Day = "Music", MiniGame = "MusicMiniGame", Giant = "MusicGiant";
}

/// <summary>A sound for each catch of the player's creature.</summary>
public sealed class SoundPlayerCatchSystem(World world, HeroesModel heroes, GameData gameData, ISoundEffectService sounds) : GameSystem
{
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    public override void Update(float dt)
    {
        foreach (var caught in catches)
        {
            if (!heroes.TryGetByGuid(caught.heroGuid, out var hero)) continue;
            var isOnOtherPlanet = gameData.IsPlayingGalaxySkirmora;
            // On the other planet only the minigame creature counts, at home only the usual one.
            if (isOnOtherPlanet ? !hero.IsMinigamePlayer : !hero.IsPlayer) continue;
            sounds.PlayOneShot(SoundKeys.Catch);
            // Ends the whole Update, so ten catches in one frame make one sound there, but ten at
            // home.
            if (isOnOtherPlanet) return; // there they come in crowds
        }
    }
}

/// <summary>A sound for each sale of the player's creature.</summary>
public sealed class SoundSoldCargoSystem(World world, ISoundEffectService sounds) : GameSystem
{
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();

    public override void Update(float dt)
    {
        foreach (var sale in sales)
            if (sale.isPlayer) sounds.PlayOneShot(SoundKeys.Sell);
    }
}

/// <summary>The music of the place.</summary>
public sealed class SoundtrackPlaySystem(ISoundTrackService music) : GameSystem
{
    public override void Wake() => PlayOriginalMusic();

    public void PlayOriginalMusic() => music.PlayTrack(MusicKeys.Day, 0);

    public void PlayMiniGameMusic() => music.PlayTrack(MusicKeys.MiniGame, 1);

    public void PlayGiantMusic() => music.PlayTrack(MusicKeys.Giant, 2);

    /// <summary>Somebody large is coming.</summary>
    public void FallSilent() => music.StopTrack(MusicKeys.MiniGame);
}

/// <summary>A sound that never ends, and that is as loud as its object is fast.</summary>
public struct MovementSoundComponent
{
    public AudioSource audioSource;
    public float volumeScale;
}

public sealed class MovementSoundProvider : EntityProvider<MovementSoundComponent>
{
    /// <summary>
    /// A source that is already set is kept. Otherwise the object itself must have one, or the
    /// volume can't be set later.
    /// </summary>
    protected override void OnCreated() => component.audioSource ??= Object.Get<AudioSource>()!;
}

public sealed class SoundHeroMovementSystem(World world) : GameSystem
{
    readonly Filter sounds = world.Filter.With<MovementSoundComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in sounds)
        {
            var sound = entity.Get<MovementSoundComponent>();
            // Without a velocity the speed is 0 and the sound is silent. Speed 8 with a scale of
            // 0.05 gives volume 0.4.
            var speed = entity.TryGet<VelocityComponent>(out var own) ? own.velocity.Length() : 0;
            sound.audioSource.volume = speed * sound.volumeScale;
        }
    }
}
