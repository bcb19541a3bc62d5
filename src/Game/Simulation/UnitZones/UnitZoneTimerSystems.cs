/*
 * Turns the markers on zone entities into what the player sees there: a WorldTimer in the scene,
 * and two kinds of data for the UI. Each system picks its zones by a filter, and EntityStates or
 * the TrackedUiDataSystem base pairs each match with a timer or data object of its own. The
 * filters all ask for UnitZoneVisibleMarker, so UnitZoneVisibilitySystem decides when these
 * displays may exist.
 */
namespace Grellix.Game;

/// <summary>Shows over an empty zone when its next unit comes.</summary>
public sealed class UnitZoneWorldTimerSystem(World world, TemplateCache templates, ITimeService time) : GameSystem
{
    readonly Filter empty = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneClearedMarker>()
        .With<UnitZoneVisibleMarker>().With<UnitZoneActiveMarker>().With<UnitZoneHasVisualTimerMarker>().Build();
    /// <summary>
    /// Null until Wake has run, so Update must not come first.
    /// </summary>
    EntityStates<WorldTimer>? timers;

    public override void Wake() => timers = EntityStates(empty, Show, static (_, timer) => timer.Hide());

    public override void Update(float dt) => timers!.Process();

    WorldTimer Show(Entity entity)
    {
        var zone = entity.Get<UnitZoneComponent>();
        // NextSpawnDate is read once, when the timer appears: a later change of it doesn't reach a
        // timer that already stands. The model goes along because the timer hides its root while
        // MaxUnitCount isn't above 0.
        return WorldTimer.Show(templates, zone.position + zone.model.TimerOffset, zone.model.NextSpawnDate, time, zone.model);
    }
}

/// <summary>Publishes how long it takes until the pool of an empty zone is refilled.</summary>
public sealed class UnitZoneTimerUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<UnitZoneTimerUiDynamicData>(
    context,
    world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneGlobalClearedMarker>()
        .With<UnitZoneVisibleMarker>().With<UnitZoneActiveMarker>().With<UnitZoneHasVisualGlobalTimerMarker>().Build(),
    static lifetime => new UnitZoneTimerUiDynamicData(lifetime))
{
    protected override void Fill(Entity entity, UnitZoneTimerUiDynamicData data)
    {
        var zone = entity.Get<UnitZoneComponent>();
        data.UnitZoneKey = zone.key;
        data.WorldPos = zone.position + zone.model.TimerOffset;
    }
}

/// <summary>Publishes what the locked zones near the view ask for.</summary>
public sealed class UnitZoneUnlockUiDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<UnitZoneUnlockUiDynamicData>(
    context,
    world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneVisibleMarker>().With<UnitZoneActiveMarker>().Without<UnitZoneUnlockedMarker>().Build(),
    static lifetime => new UnitZoneUnlockUiDynamicData(lifetime))
{
    protected override void Fill(Entity entity, UnitZoneUnlockUiDynamicData data)
    {
        var zone = entity.Get<UnitZoneComponent>();
        data.UnitZoneKey = zone.key;
        // The zone's own position, without the TimerOffset that lifts the timers away from it.
        data.WorldPos = zone.position;
    }
}
