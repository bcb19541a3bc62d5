/*
 * Adds frame time to the marker of each held unit and, independently of that count, answers escape
 * events by blocking the unit, publishing a message and perhaps hurting the catcher.
 */
namespace Grellix.Game;

/// <summary>Counts how long units have been held.</summary>
public sealed class UnitCatchingTimerSystem(World world) : GameSystem
{
    readonly Filter held = world.Filter.With<UnitComponent>().With<UnitCatchingMarker>().Build();
    readonly ComponentStore<UnitCatchingMarker> times = world.Store<UnitCatchingMarker>();

    public override void Update(float dt)
    {
        foreach (var entity in held) times.Get(entity).catchingTime += dt;
    }
}

/// <summary>Who wasn't caught in time breaks free. For a while no tentacle can hold it, and some hurt their catcher.</summary>
public sealed class UnitMaxCatchTimeExceededSystem(World world, GameData gameData) : GameSystem
{
    const float FreeSeconds = 2;

    readonly EventStream<UnitMaxCatchTimeExceededEvent> escapes = world.Events<UnitMaxCatchTimeExceededEvent>();

    public override void Update(float dt)
    {
        foreach (var escape in escapes)
        {
            var entity = escape.unitEntityId;
            // A unit still blocked is skipped, so a repeated event neither restarts the two
            // seconds nor hurts the catcher again.
            if (!entity.IsAlive || entity.Has<BlockFishingTimerMarker>()) continue;
            entity.Set(new BlockFishingTimerMarker { time = FreeSeconds });
            world.PublishNextFrame(new UINotificationMessageEventData(gameData.IsPlayingGalaxySkirmora ? UiConstants.Messages.TORN_AWAY : UiConstants.Messages.CATCH_TIME_EXCEEDED));
            // Without a share or a living catcher only the damage is skipped; block and message
            // stand.
            if (entity.Get<UnitComponent>().model.Def.catchBreakDamagePercent is not { } share || !escape.catcherEntityId.IsAlive) continue;
            // A share of current health, not of the maximum: 0.1 takes 20 from 200, then 18 from
            // 180.
            var damage = escape.catcherEntityId.Get<HeroComponent>().model.CurrentHealth * share;
            world.PublishNextFrame(new HeroDamageRequestedEvent(escape.catcherEntityId, default, damage, ignoreResist: false, visualEffect: true, isOwnDoing: true));
        }
    }
}
