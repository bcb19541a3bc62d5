using System.Numerics;

namespace Grellix.Game;

/// <summary>Makes the helpers that the player has earned since. Those that he has too many of stay.</summary>
public readonly record struct UpdateBotsCountFlow : IFlow;

public sealed class UpdateBotsCountFlowRunner(
    World world, HeroesModel heroes, BotsModel bots, BotHeroSpawnSystem spawning, ConstructionsModel constructions, LocationsModel locations) : IFlowRunner<UpdateBotsCountFlow>
{
    const float Room = 7;

    public Task Execute(FlowContext context, UpdateBotsCountFlow flow)
    {
        if (!constructions.TryGet("bot_shop", out var shop) || shop.Location != locations.Current.Key) return Task.CompletedTask;
        UpdateBotsCount(context, bots.CatchersCount, "bot_catcher");
        UpdateBotsCount(context, bots.WinterCatchersCount, "bot_catcher_winter");
        UpdateBotsCount(context, bots.DeliversCount, "bot_deliver");
        UpdateBotsCount(context, bots.CaveDeliversCount, "bot_cave_deliver");
        return Task.CompletedTask;
    }

    void UpdateBotsCount(FlowContext context, int totalBotsCount, string botKey)
    {
        var count = 0;
        foreach (var hero in heroes.AllValues)
            if (!hero.IsPlayer && hero.Key == botKey) count++;
        for (; count < totalBotsCount; count++) CreateNewBot(context, $"bot__{count}_{Guid.NewGuid()}", botKey);
    }

    void CreateNewBot(FlowContext context, string guid, string key)
    {
        context.Execute(new CreateConfiguredBotCommand(guid, key));
        var hero = heroes.GetByGuid(guid);
        if (constructions.TryGet(hero.StartConstruction, out var start)) hero.Position = ChoosePlace(world.FindBeside(start));
        spawning.SpawnBot(key, guid);
    }

    /// <summary>Those who come together don't stand in each other.</summary>
    Vector3 ChoosePlace(Vector3 middle) => world.Ground.Nearest(middle + Room * (Chance.OnSphere() with { Y = 0 }), Room, out var place) ? place : middle;
}
