using System.Numerics;

namespace Grellix.Game;

/// <summary>Who stands at a market with his load, as if it were sold there, hears once what the market takes, and who buys the load. With his first sale after it was built he reads what it has done for that.</summary>
public sealed class MarketAdviceSystem(World world, ConstructionsModel constructions, GamePropertiesModel properties) : GameSystem
{
    /// <summary>Who only walks past isn't told. Whose arms catch there meanwhile may have come for that, so he hears it later.</summary>
    const float SecondsOfWaiting = 1.5f, SecondsOfCatching = 5;

    /// <summary>Who comes with less than this part of a load wants something else. Whose arms catch there has come for the animals until his load is nearly full.</summary>
    const double GoodPart = 0.5, FullPart = 0.8;

    /// <summary>Of the way to its middle. Whoever stops farther off is only passing.</summary>
    const float AtItsDoor = 0.75f;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<VelocityComponent>().Build();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    readonly HashSet<string> said = [];
    float waiting;
    BigDouble lastLoad;

    /// <summary>Whoever has more levels of it has understood.</summary>
    const int LevelToKnow = 4;

    public override void Update(float dt)
    {
        foreach (var sale in sales)
            if (sale is { isPlayer: true, constructionKey: ConstructionModel.HomeKey }) TellOfSpices();
        var (message, isCatching) = FindMessage();
        waiting = message is null ? 0 : waiting + (isCatching ? dt * SecondsOfWaiting / SecondsOfCatching : dt);
        if (waiting >= SecondsOfWaiting && said.Add(message!)) world.PublishNextFrame(new UINotificationMessageEventData(message!));
    }

    void TellOfSpices()
    {
        if (properties.Get(GameProperties.Booleans.SpicesSeen) || !constructions.TryGet(ConstructionModel.MarketKey, out var market) || market.Lvl is < 1 or >= LevelToKnow) return;
        world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.SpicesSeen, true));
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.SPICED));
    }

    (string? Message, bool IsCatching) FindMessage()
    {
        if (near.IsEmpty || !players.TryFirst(out var player) || player.Get<VelocityComponent>().velocity != default) return default;
        var hero = player.Get<HeroComponent>().model;
        var (load, before) = (hero.CurrentCargo, lastLoad);
        lastLoad = load;
        if (load < before) return default;
        var isCatching = load > before || player.Has<HeroIsFishingMarker>();
        if (load < hero.CargoSize * (isCatching ? FullPart : GoodPart)) return default;
        foreach (var building in near)
            if (building.Get<ConstructionComponent>().model is { Lvl: > 0 } market && Vector3.Distance(market.Pos, hero.Position) < market.Radius * AtItsDoor && MessageAt(market.Key) is { } message) return (message, isCatching);
        return default;
    }

    static string? MessageAt(string building) => building switch
    {
        ConstructionModel.MarketKey => UiConstants.Messages.SOLD_AT_NEST,
        "cave_market" => UiConstants.Messages.SOLD_AT_COCOON,
        _ => null,
    };
}
