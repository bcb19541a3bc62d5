namespace Grellix.Game;

/// <summary>Tells the player once that there is no room left.</summary>
public sealed class HeroCargoNotificationSystem(World world) : GameSystem
{
    EntityStates<Entity>? blocked;

    public override void Wake() => blocked = EntityStates(
        world.Filter.With<PlayerHeroMarker>().With<HeroAttackBlockedByCargoMarker>().With<HeroComponent>().Build(), Notify);

    public override void Update(float dt) => blocked!.Process();

    Entity Notify(Entity hero)
    {
        world.PublishNextFrame(new HeroAttackBlockedByCargoEvent(hero.Get<HeroComponent>().model.Key));
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CARGO_FULL));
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
