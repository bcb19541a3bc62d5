namespace Grellix.Game;

/// <summary>Who has sold little yet, stands at the market with a load, as if it were sold there, and sees no card, hears once that the nest buys it.</summary>
public sealed class MarketAdviceSystem(World world, GamePropertiesModel properties) : GameSystem
{
    /// <summary>Who only walks past isn't told, nor who catches something there.</summary>
    const float SecondsOfWaiting = 1.5f;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<VelocityComponent>().Build();
    float waiting;
    BigDouble lastLoad;
    bool isSaid;

    public override void Update(float dt)
    {
        waiting = IsWaiting() ? waiting + dt : 0;
        if (waiting < SecondsOfWaiting || isSaid) return;
        isSaid = true;
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.SOLD_AT_NEST));
    }

    bool IsWaiting()
    {
        if (near.IsEmpty || properties.Get(GameProperties.Ints.CargoSold) >= PlayerNavAidSystem.FirstSales || !players.TryFirst(out var player) || player.Has<HeroIsFishingMarker>() || player.Get<VelocityComponent>().velocity != default) return false;
        var (load, before) = (player.Get<HeroComponent>().model.CurrentCargo, lastLoad);
        lastLoad = load;
        if (load <= BigDouble.Zero || load != before) return false;
        foreach (var building in near)
            if (building.Get<ConstructionComponent>().model is { Key: ConstructionModel.MarketKey, Lvl: > 0 } && !building.Has<OpenSignMarker>()) return true;
        return false;
    }
}
