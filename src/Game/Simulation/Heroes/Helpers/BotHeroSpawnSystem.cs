/*
 * On waking, asks for each bot among the location's heroes to be spawned in the next frame. Each
 * update then copies MovementSpeed from the model into SpeedComponent, so a change in the model
 * reaches the bot without further calls.
 */
namespace Grellix.Game;

/// <summary>Brings the player's helpers into the place, and keeps their pace up to date.</summary>
public sealed class BotHeroSpawnSystem(World world, HeroesModel heroes) : GameSystem
{
    readonly Filter bots = world.Filter.With<BotComponent>().With<HeroComponent>().With<SpeedComponent>().Build();

    public override void Wake()
    {
        foreach (var hero in heroes.LocationHeroes)
            if (hero.IsBot) SpawnBot(hero.Key, hero.Guid);
    }

    public override void Update(float dt)
    {
        foreach (var bot in bots) bot.Get<SpeedComponent>().value = bot.Get<HeroComponent>().model.MovementSpeed.ToFloatUnsafe();
    }

    public void SpawnBot(string key, string guid) => world.PublishNextFrame(new HeroSpawnRequestedEventData(key, guid, isPlayer: false, isMinigamePlayer: false));
}
