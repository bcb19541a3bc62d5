/*
 * Sets UnitZoneKeepVisibleMarker on the reserved zones once a bot has waited for more than five
 * seconds with no cargo. The marker then stays until the zone's reservation ends, even if the bot
 * finds work before.
 */
namespace Grellix.Game;

/// <summary>Fills the zones that are reserved for catchers, also out of view, as soon as one of them finds nothing to do.</summary>
public sealed class UnitZoneKeepVisibleSystem(World world) : GameSystem
{
    const float IDLING_DELAY = 5;

    readonly Filter reserved = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneForBotMarker>().Build();
    readonly Filter waiting = world.Filter.With<BotComponent>().With<BotFsmStates.ReturnHome.WaitHunt>().Build();
    EntityStates<Entity>? zones;

    public override void Wake() => zones = EntityStates(reserved, static zone => zone, static (zone, _) =>
    {
        // A zone that is always visible has had this marker since it was generated and must keep
        // it when its reservation ends.
        if (zone.IsAlive && !zone.Get<UnitZoneComponent>().model.AlwaysVisible) zone.Remove<UnitZoneKeepVisibleMarker>();
    });

    public override void Update(float dt)
    {
        // Comes before the early return, so markers are taken off also while nobody is idle.
        zones!.Process();
        if (zones.Count == 0 || !IsAnyIdle()) return;
        foreach (var zone in reserved)
            if (!zone.Has<UnitZoneKeepVisibleMarker>()) zone.Set<UnitZoneKeepVisibleMarker>();
    }

    bool IsAnyIdle()
    {
        foreach (var bot in waiting)
            if (Clock.Time - bot.Get<BotFsmStates.ReturnHome.WaitHunt>().waitStartTime > IDLING_DELAY && bot.Get<HeroComponent>().model.CurrentCargo <= BigDouble.Zero) return true;
        return false;
    }
}
