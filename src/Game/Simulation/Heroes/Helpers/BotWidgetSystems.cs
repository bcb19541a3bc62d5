using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets the load of a bot be seen for a while after it has changed, and lets a carrier that rests say why when the player comes to it.</summary>
public sealed class BotUiSystem(World world, GamePropertiesModel properties) : GameSystem
{
    const float ACTIVE_SECONDS = 2, SecondsToRead = 4, Near = 16;

    /// <summary>So far around it its words would hide somebody.</summary>
    const float WordsReach = 24;

    /// <summary>Whoever passes by again knows it.</summary>
    const double SecondsToForget = 300;

    readonly Filter shown = world.Filter.With<UpdateBotUiMarker>().Build();
    readonly Filter resting = world.Filter.With<BotComponent>().With<BotFsmStates.ReturnHome.WaitCargo>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter prey = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build();
    bool isNearAny;
    double said = double.NegativeInfinity;

    public override void Update(float dt)
    {
        foreach (var entity in shown)
            if ((entity.Get<UpdateBotUiMarker>().time += dt) >= (entity.Get<UpdateBotUiMarker>().isResting ? SecondsToRead : ACTIVE_SECONDS)) entity.Remove<UpdateBotUiMarker>();

        var wasNearAny = isNearAny;
        var near = FindNear();
        isNearAny = near.IsAlive;
        if (!isNearAny || wasNearAny || near.Has<UpdateBotUiMarker>() || Clock.Time < said + SecondsToForget) return;
        near.Set(new UpdateBotUiMarker { isResting = true });
        said = Clock.Time;
    }

    public override void Dispose() => isNearAny = false;

    /// <summary>One speaks for all, until one has taken a load: then the player knows. Nor does it speak while he reads something else, or before somebody whom he may want to catch.</summary>
    Entity FindNear()
    {
        if (properties.Get(GameProperties.Booleans.LoadTakenSeen) || world.System<RightMomentSystem>() is { MaySpeak: false } || !players.TryFirst(out var player) || player.Get<HeroComponent>().model.WantsCarriers) return default;
        foreach (var bot in resting)
            if (Vector3.DistanceSquared(bot.Get<PositionComponent>().position, player.Get<PositionComponent>().position) < Near * Near && !HidesPrey(bot.Get<PositionComponent>().position)) return bot;
        return default;
    }

    bool HidesPrey(Vector3 place)
    {
        foreach (var unit in prey)
            if (Vector3.DistanceSquared(unit.Get<UnitComponent>().position, place) < WordsReach * WordsReach) return true;
        return false;
    }
}

public sealed class BotsCargoUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<BotCargoUiDynamicData>(
    context, world.Filter.With<BotComponent>().With<UpdateBotUiMarker>().Build(), static lifetime => new BotCargoUiDynamicData(lifetime))
{
    protected override void Fill(Entity entity, BotCargoUiDynamicData data)
    {
        var bot = entity.Get<HeroComponent>();
        (data.BotHeroGuid, data.WorldPos, data.IsResting) = (bot.model.Guid, bot.position, entity.Get<UpdateBotUiMarker>().isResting);
    }
}
