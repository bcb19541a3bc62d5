using System.Numerics;

namespace Grellix.Game;

/// <summary>The sign of this building is open.</summary>
public struct OpenSignMarker;

/// <summary>
/// Shows the sign of the building at which the player has stopped: of several the nearest one, and none to who hunts beside it.
/// It closes when he runs on. One that he has asked for comes first, then that of a building against which he runs or stands: it opens at once, also beside a field.
/// </summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context, QuestGiversModel givers, SubscriptionsModel plans, ConstructionUpgradesNotifierSystem notifiers) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    /// <summary>From so near a sign opens, however small its building is, if there is nothing else nearer.</summary>
    const float Reach = 28;

    /// <summary>So much nearer another building must be, that nothing flickers.</summary>
    const float Nearer = 0.85f;

    /// <summary>Whoever stands so near a field still hunts there. Fields are round: beside their corners there is room for buildings.</summary>
    const float AtEdge = 3;

    /// <summary>What was called closes as soon as the player has gone so far.</summary>
    const float Leaving = 6;

    /// <summary>Who is faster, in units a second, runs past. Who was slower for so many seconds has stopped: for less he changes keys, or aims.</summary>
    const float PassingSpeed = 15, StopSeconds = 0.4f;

    /// <summary>While he holds somebody or runs after him, and so long after that, he hunts. If he stands beside a building for longer than a catch takes, or touches it, he wants its sign, too.</summary>
    const float HuntSeconds = 1, StopSecondsInHunt = 3;

    /// <summary>Who runs for so long goes away. A step aside closes nothing.</summary>
    const float RunSeconds = 0.3f;

    /// <summary>Whoever has a building's wall so near before him touches it, if he stands there or steers towards it (a cosine).</summary>
    const float Touching = 4, Towards = 0.8f;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter buildings = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter gates = world.Filter.With<GateComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter fog = world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyMarker>().With<FogAreaCanUnlockMarker>().Build();
    readonly Filter open = world.Filter.With<OpenSignMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter fields = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().Build();

    (Entity Building, Vector3 From) called;
    Entity expected;
    Entity touched;
    (Vector3 Place, float Seconds, float RunSeconds) stop;
    float sinceHunt = HuntSeconds;

    /// <summary>He hunts and hasn't stood still for long: nobody offers him anything.</summary>
    public bool IsChasing => sinceHunt < HuntSeconds && stop.Seconds < StopSecondsInHunt;

    /// <summary>He holds somebody or runs after him, or did so just now.</summary>
    public bool IsHunting => sinceHunt < HuntSeconds;

    bool HasStopped => stop.Seconds >= (sinceHunt < HuntSeconds && !touched.IsAlive ? StopSecondsInHunt : StopSeconds);

    /// <summary>Opens the sign of a building at which the player doesn't stand.</summary>
    /// <param name="building">Its entity.</param>
    /// <param name="player">Where he is.</param>
    public void Call(Entity building, Vector3 player) => called = (building, player);

    /// <summary>The player has tapped a building that is far away: when he comes there he sees its sign, also beside a field.</summary>
    public void Expect(Entity building) => expected = building;

    public override void Update(float dt)
    {
        WatchStop(dt);
        touched = default;
        var chosen = Choose();
        if (chosen.IsAlive && chosen != called.Building && !(chosen.Has<OpenSignMarker>() ? IsStaying(chosen) : HasStopped || (chosen == touched && sinceHunt >= HuntSeconds))) chosen = default;
        foreach (var entity in open)
        {
            if (entity == chosen) continue;
            entity.Remove<OpenSignMarker>();
            if (entity == expected) expected = default;
        }

        if (chosen.IsAlive && !chosen.Has<OpenSignMarker>()) chosen.Set<OpenSignMarker>();
        base.Update(dt);
    }

    public override void Dispose()
    {
        (called, expected) = (default, default);
        base.Dispose();
    }

    protected override void Fill(Entity entity, ConstructionUiDynamicData data)
    {
        var construction = entity.Get<ConstructionComponent>();
        var scale = entity.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.ConstructionKey = construction.model.Key;
        data.WorldPos = construction.position + construction.worldUiOffset * scale;
        data.Scale = scale;
    }

    bool IsStaying(Entity building) => (building == touched && sinceHunt >= HuntSeconds) || stop.RunSeconds <= RunSeconds;

    void WatchStop(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        sinceHunt = player.Has<HeroIsFishingMarker>() || IsRunningAfter(player) ? 0 : sinceHunt + dt;
        var place = player.Get<PositionComponent>().position;
        var size = player.TryGet<ScaleComponent>(out var own) ? MathF.Min(own.scale, 1) : 1;
        stop = Vector3.Distance(place, stop.Place) > PassingSpeed * size * dt ? (place, 0, stop.RunSeconds + dt) : (place, stop.Seconds + dt, 0);
    }

    /// <summary>Whoever can carry no more only passes them on his way home.</summary>
    bool IsRunningAfter(Entity player) => player.TryGet<VelocityComponent>(out var own) && own.velocity != default
        && player.TryGet<HeroComponent>(out var hero) && hero.model.CurrentCargo < hero.model.CargoSize && UnitInDangerMarker.IsAnyInDangerOf(player, fleeing);

    Entity Choose()
    {
        var (chosen, shortest) = (default(Entity), float.MaxValue);
        if (!players.TryFirst(out var player)) return chosen;
        var place = player.Get<PositionComponent>().position;
        if (called.Building.IsAlive && Vector3.Distance(place, called.From) < Leaving) return called.Building;
        called = default;
        var heading = player.TryGet<VelocityComponent>(out var own) ? own.velocity : default;
        foreach (var entity in near)
            if (Touches(entity, place, heading) && WayTo(entity, place) is var way && way < shortest) (touched, shortest) = (entity, way);
        if (touched.IsAlive) return touched;
        if (expected.IsAlive && WayTo(expected, place) < Reach) return touched = expected;
        foreach (var entity in near)
            if (entity.Has<QuestPointerTargetMarker>()) return entity; // the line has led him here, also to a field's edge

        var wayToField = float.MaxValue;
        foreach (var field in fields)
            if (field.Get<UnitZoneComponent>() is var zone) wayToField = MathF.Min(wayToField, Vector3.Distance(zone.position, place) - zone.model.PatrolBox.X);
        if (wayToField < AtEdge) return chosen;

        var reach = gates.IsEmpty && timedGates.IsEmpty && fog.IsEmpty ? MathF.Min(Reach, wayToField) : 0;
        foreach (var entity in buildings)
            if (WayTo(entity, place) is var way && way < shortest && (entity.Has<PlayerNearbyMarker>() || way < reach * SizeOf(entity)) && HasNews(entity)) (chosen, shortest) = (entity, way);

        return chosen.IsAlive && shortest - chosen.Get<ConstructionComponent>().model.Radius / 2 > wayToField ? default : chosen; // behind it, he looks at the field
    }

    /// <summary>At its top level a building has nothing more to say, unless somebody there has a task, a reward or an offer. Who touches or taps it sees its sign all the same.</summary>
    bool HasNews(Entity building)
    {
        var (model, label) = (building.Get<ConstructionComponent>().model, building.Get<ConstructionComponent>().labelModel);
        return building.Has<OpenSignMarker>() || model.Lvl < model.MaxLvl || model.WorldUIKey is not (CoreConstants.WorldUIKeys.AMPLIFIER or CoreConstants.WorldUIKeys.WINTER_BASE)
            || givers.Get(model.Key).Notice > QuestNotice.CanNotStart || (plans.HasSign && model.AdditionalWorldUIKeys.Contains(CoreConstants.WorldUIKeys.BASE)) || notifiers.HasSomethingToDo(label);
    }

    static float WayTo(Entity building, Vector3 place) => Vector3.Distance(building.Get<ConstructionComponent>().position, place) * (building.Has<OpenSignMarker>() ? Nearer : 1);

    bool Touches(Entity building, Vector3 place, Vector3 heading)
    {
        var ahead = Maths.Direction(building.Get<ConstructionComponent>().position - place);
        return (heading == default || Vector3.Dot(Maths.Direction(heading), ahead) > Towards)
            && world.Ground.Blocked(place, place + ahead * Touching * SizeOf(building));
    }

    static float SizeOf(Entity building) => building.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
}
