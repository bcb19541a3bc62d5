using System.Numerics;

namespace Grellix.Game;

/// <summary>A hero has been sent to a planet, or is back.</summary>
public readonly record struct HeroTeleportedEventData(string key);

/// <summary>The way to the planets and home.</summary>
public sealed partial class TeleportSystem
{
    /// <summary>Nobody on a planet wants to hear of an offer, and no event ends before he is home.</summary>
    static readonly string[] pausedOnPlanets = ["MapGenerationSystem", "OfferTriggerSystem", "RVBingeTriggerSystem", "PiggyBankTriggerSystem", "TimedEventsSystem"];

    /// <summary>Where he was before his flight, in whatever land. There he lands again.</summary>
    public (Vector3 Position, string? Biom)? SetOutFrom { get; set; }

    /// <summary>Changes over to the creature of the planets. Sky and light follow by themselves (<see cref="Mood"/>).</summary>
    /// <param name="isRevive">It goes on where it was.</param>
    /// <param name="bringHome">First sends the other one to the launch pad, where the next start finds him if the game ends meanwhile.</param>
    public async Task TeleportHeroToPlanet(bool isRevive, Func<Task>? bringHome)
    {
        if (minigames is not { HasAvailableGames: true, CurrentModel: { } planet }) return;
        if (!isRevive && bringHome is not null) await bringHome();
        LetWork(false);
        playerSpawn.AlternateBetweenPlayers(false);
        runs.ActivateMiniGamePlayer(true);
        var hero = heroesModel.MinigamePlayer;
        if (!isRevive)
        {
            EmptyLoad(hero);
            runs.ResetStateCompletely(false);
        }

        world.Execute(new TeleportToOtherPlanetCommand(planet.Key));
        soundtrack.PlayMiniGameMusic();
        await Wait.Frames(2); // by then it is there
        if (!gameData.IsPlayingGalaxySkirmora) return;
        world.Execute(new SetHeroHealthCommand(hero.Guid));
        var entity = hero.entity;
        TeleportHero(hero.Key, hero.Guid, planet.PlanetPosition, ref entity);
        input.UnblockInput();
        world.PublishNextFrame(new HeroTeleportedEventData(nameof(TeleportHeroToPlanet)));
    }

    /// <summary>The one way home, which every end of a run takes. Who is there already gets his hands and full speed back, and no more.</summary>
    /// <param name="emptyCargo">What the creature carries is lost.</param>
    public void TeleportHeroToHome(bool emptyCargo)
    {
        input.UnblockInput();
        TimeScale.StopSlowMotion();
        if (!gameData.IsPlayingGalaxySkirmora) return;
        LetWork(true);
        if (emptyCargo) EmptyLoad(heroesModel.MinigamePlayer);
        runs.ActivateMiniGamePlayer(false);
        playerSpawn.AlternateBetweenPlayers(true);
        runs.ResetStateCompletely(false);
        world.Execute(new TeleportToOtherPlanetCommand(TeleportToOtherPlanetCommand.Home));
        soundtrack.PlayOriginalMusic();
        world.RequestAppUpdateFlow(); // all that has waited
        world.PublishNextFrame(new HeroTeleportedEventData(nameof(TeleportHeroToHome)));
    }

    /// <summary>Also what a fall at home would leave it.</summary>
    void EmptyLoad(HeroModel hero)
    {
        var batch = new BatchCommand();
        batch.Add(new EmptyCargoHeroCommand(hero.Guid));
        batch.Add(new RemoveHeroCargoCurrenciesCommand(hero.Guid, [.. hero.CurrentCurrencies.Keys]));
        world.Execute(batch);
    }

    void LetWork(bool isAtHome)
    {
        foreach (var system in SimulationOrder.Rows)
            if (pausedOnPlanets.Contains(system.Name)) world.System(system).Enabled = isAtHome;
    }
}
