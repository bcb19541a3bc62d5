namespace Grellix.Game;

/// <summary>Tells the player once that there is no room left, or, among those that could knock him out, what he would lose. What to do then says the line at the top. A load in which animals make room for better ones isn't called full again.</summary>
public sealed class HeroCargoNotificationSystem(World world, HeroRestSystem rest, CurrenciesModel currencies) : GameSystem
{
    readonly EventStream<UnitLetGoEvent> leaving = world.Events<UnitLetGoEvent>();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    EntityStates<Entity>? blocked;
    bool makesRoom;

    public override void Wake() => blocked = EntityStates(
        world.Filter.With<PlayerHeroMarker>().With<HeroAttackBlockedByCargoMarker>().With<HeroComponent>().Build(), Notify);

    public override void Update(float dt)
    {
        foreach (var _ in leaving) makesRoom = true;
        foreach (var sale in sales)
            if (sale.isPlayer) makesRoom = false;
        blocked!.Process();
    }

    public override void Dispose() => makesRoom = false;

    Entity Notify(Entity hero)
    {
        if (makesRoom) return hero;
        var model = hero.Get<HeroComponent>().model;
        world.PublishNextFrame(new HeroAttackBlockedByCargoEvent(model.Key));
        var load = rest.IsSafe || model.IsMinigamePlayer ? "" : UINotificationsMessageState.SayLoad(model, currencies);
        world.PublishNextFrame(load.Length > 0 ? new UINotificationMessageEventData(UiConstants.Messages.LOAD_WORTH, load) : new UINotificationMessageEventData(UiConstants.Messages.CARGO_FULL));
        return hero;
    }
}

/// <summary>A load that is seen only while there is one.</summary>
public struct DeliverVisualComponent
{
    public Renderer visualRenderer;
}

public sealed class DeliverVisualProvider : EntityProvider<DeliverVisualComponent>;

/// <summary>Shows what bots carry home.</summary>
public sealed class HeroVisualDeliverSystem(World world) : GameSystem
{
    readonly Filter loads = world.Filter.With<OwnerHeroComponent>().With<DeliverVisualComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var load in loads)
        {
            if (!load.Get<OwnerHeroComponent>().ownerHeroEntity.TryGet<HeroComponent>(out var owner) || owner.model.BotBehaviour != BotBehaviour.Deliver) continue;
            load.Get<DeliverVisualComponent>().visualRenderer.Enabled = owner.model.CurrentCargo > BigDouble.Zero;
        }
    }
}
