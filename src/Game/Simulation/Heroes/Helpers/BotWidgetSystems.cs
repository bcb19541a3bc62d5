namespace Grellix.Game;

/// <summary>Lets the load of a bot be seen for a while after it has changed.</summary>
public sealed class BotUiSystem(World world) : GameSystem
{
    const float ACTIVE_SECONDS = 2;

    readonly Filter shown = world.Filter.With<UpdateBotUiMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in shown)
            if ((entity.Get<UpdateBotUiMarker>().time += dt) >= ACTIVE_SECONDS) entity.Remove<UpdateBotUiMarker>();
    }
}

public sealed class BotsCargoUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<BotCargoUiDynamicData>(
    context, world.Filter.With<BotComponent>().With<UpdateBotUiMarker>().Build(), static lifetime => new BotCargoUiDynamicData(lifetime))
{
    protected override void Fill(Entity entity, BotCargoUiDynamicData data)
    {
        var bot = entity.Get<HeroComponent>();
        (data.BotHeroGuid, data.WorldPos) = (bot.model.Guid, bot.position);
    }
}
