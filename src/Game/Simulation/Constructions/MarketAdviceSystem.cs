namespace Grellix.Game;

/// <summary>Tells whoever has built the market what it is good for: the load that he carries then pays no more than before. Who stands there with one, as if it were sold there, and sees no card, hears once that the nest buys it.</summary>
public sealed class MarketAdviceSystem(World world, ConstructionsModel constructions) : GameSystem
{
    /// <summary>Who only walks past isn't told, nor who catches something there.</summary>
    const float SecondsOfWaiting = 1.5f;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<VelocityComponent>().Build();
    readonly EventStream<ConstructionUpgradedEvent> purchases = world.Events<ConstructionUpgradedEvent>();
    float waiting;
    BigDouble lastLoad;
    bool isSaid;

    public override void Update(float dt)
    {
        foreach (var purchase in purchases)
            if (purchase.constructionKey == ConstructionModel.MarketKey && constructions.Get(purchase.constructionKey).Lvl == 1) Say(UiConstants.Messages.MARKET_BUILT);

        waiting = IsWaiting() ? waiting + dt : 0;
        if (waiting >= SecondsOfWaiting && !isSaid) Say(UiConstants.Messages.SOLD_AT_NEST);
    }

    void Say(string message)
    {
        isSaid = true;
        world.PublishNextFrame(new UINotificationMessageEventData(message));
    }

    bool IsWaiting()
    {
        if (near.IsEmpty || !players.TryFirst(out var player) || player.Get<VelocityComponent>().velocity != default) return false;
        var (load, before) = (player.Get<HeroComponent>().model.CurrentCargo, lastLoad);
        lastLoad = load;
        if (load <= BigDouble.Zero || load != before) return false;
        foreach (var building in near)
            if (building.Get<ConstructionComponent>().model is { Key: ConstructionModel.MarketKey, Lvl: > 0 } && !building.Has<OpenSignMarker>()) return true;
        return false;
    }
}
