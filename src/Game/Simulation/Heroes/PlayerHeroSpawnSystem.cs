namespace Grellix.Game;

/// <summary>Brings the player's creature into each place, and switches it off while the one of the minigame is played.</summary>
public sealed class PlayerHeroSpawnSystem(World world, HeroesModel heroes, GameData gameData) : GameSystem
{
    HeroModel? player;

    public override void Wake()
    {
        if (heroes.AllValues.Count == 0) return; // a place for trying things out
        player = heroes.LocationPlayer;
        if (gameData.IsPlayingGalaxySkirmora)
        {
            player = heroes.MainPlayer;
            world.Execute(new TeleportToOtherPlanetCommand(TeleportToOtherPlanetCommand.Home)); // the game was closed on the other planet
        }

        SpawnPlayer();
    }

    public void SpawnPlayer()
    {
        world.PublishNextFrame(new HeroSpawnRequestedEventData(player!.Key, player.Guid, isPlayer: true, isMinigamePlayer: false));
        player = heroes.LocationPlayer;
    }

    /// <param name="enable">Whether the location's creature is played.</param>
    public void AlternateBetweenPlayers(bool enable) => world.PublishNextFrame(new HeroDestroyRequestedEventData(player!.Key, enable));
}
