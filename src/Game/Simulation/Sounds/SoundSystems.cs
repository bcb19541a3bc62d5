namespace Grellix.Game;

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
            if (isOnOtherPlanet ? !hero.IsMinigamePlayer : !hero.IsPlayer) continue;
            sounds.PlayOneShot("Player_Catch");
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
            if (sale.isPlayer) sounds.PlayOneShot("Sell");
    }
}
