using System.Numerics;

namespace Grellix.Game;

/// <summary>The sign of this building is open.</summary>
public struct OpenSignMarker;

/// <summary>This gate has nothing to say now: the player hunts near it.</summary>
public struct GateIsSilentMarker;

/// <summary>
/// Shows the sign of the building at which the player has stopped: of several the nearest one. It closes when he runs on.
/// One that he has asked for comes first, then that of a building beside or on which he stands, or to which the line at the top leads, whatever lives there.
/// Whoever stands farther away sees it only if nobody is there to be hunted. The same holds for gates.
/// </summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context, QuestGiversModel givers, SubscriptionsModel plans, ConstructionUpgradesNotifierSystem notifiers) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    /// <summary>From so near a sign opens, however small its building is, if there is nothing else nearer. Whoever begins a game stands a step beyond it: he first sees the land.</summary>
    const float Reach = 33;

    /// <summary>From here his body touches what one sees of it, whichever side he stands on.</summary>
    const float Beside = 19;

    /// <summary>So far its walls are from its middle.</summary>
    const float Edge = 7;

    /// <summary>On the place of one that isn't built yet.</summary>
    const float OnIt = 10;

    /// <summary>So much nearer another building must be, that nothing flickers.</summary>
    const float Nearer = 0.85f;

    /// <summary>A building's wall lies before its middle, and a gate's doesn't. So its way counts as shorter.</summary>
    const float AtGate = 0.8f;

    /// <summary>Whoever stands so near a field hunts there.</summary>
    const float AtField = 16;

    /// <summary>What was called closes as soon as the player has gone so far, and what was sent away may open again.</summary>
    const float Leaving = 6;

    /// <summary>Who is faster, in units a second, runs past. Who was slower for so many seconds has stopped: for less he changes keys, or aims.</summary>
    const float PassingSpeed = 15, StopSeconds = 0.3f;

    /// <summary>While he holds somebody, runs after him or is hurt, and so long after that, he hunts. If he has run towards a building, or stands beside it for longer than a catch takes, he wants its sign, too.</summary>
    const float HuntSeconds = 1, StopSecondsInHunt = 3;

    /// <summary>Who stands among prey for so long, near a building that he can pay, wants that.</summary>
    const float SecondsToBuy = 1;

    /// <summary>So long he looks for the next one.</summary>
    const float SecondsToLookOn = 4;

    /// <summary>Who runs for so long goes away. A step aside closes nothing.</summary>
    const float RunSeconds = 0.3f;

    /// <summary>Whoever has a building's wall so near before him touches it, if he stands there or steers towards it (a cosine).</summary>
    const float Touching = 4, Towards = 0.8f;

    /// <summary>Who rests for less beside a wall has only lifted his thumb on his way.</summary>
    const float LiftSeconds = 0.05f;

    /// <summary>By then anybody has read that a building has nothing more to sell. Its sign could cover the one beside it.</summary>
    const float SecondsToRead = 4;

    /// <summary>Who is so near is seen, and a sign could lie over him.</summary>
    const float InSight = 50;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter buildings = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter gates = world.Filter.With<GateComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter boards = world.Filter.With<GateDescriptionComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build();
    readonly Filter fog = world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyMarker>().With<FogAreaCanUnlockMarker>().Build();
    readonly Filter open = world.Filter.With<OpenSignMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter fields = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().Build();

    (Entity Building, Vector3 From) called;
    Vector3? dismissedAt;
    Entity expected;
    Entity touched;
    Entity asked;
    readonly List<Entity> read = [];
    float secondsOfRead;
    readonly Atom<bool> isPreyNear = new(false);
    Vector3 lastWay;
    bool isAmongPrey, isSteering;
    (Vector3 Place, float Seconds, float RunSeconds) stop;
    float sinceHunt = SecondsToLookOn;

    /// <summary>He hunts and hasn't stood still for long: nobody offers him anything.</summary>
    public bool IsChasing => sinceHunt < HuntSeconds && stop.Seconds < StopSecondsInHunt;

    /// <summary>He holds somebody or runs after him, or did so just now.</summary>
    public bool IsHunting => sinceHunt < HuntSeconds;

    /// <summary>He runs, and hasn't stopped since: nothing that he passes speaks to him.</summary>
    public bool IsPassing { get; private set; }

    /// <summary>Somebody whom the line at the top wants can be seen: the open sign is small then. Without one nobody looks for him.</summary>
    public bool IsPreyNear => isPreyNear.Value;

    /// <summary>Opens the sign of a building at which the player doesn't stand.</summary>
    /// <param name="building">Its entity.</param>
    /// <param name="player">Where he is.</param>
    public void Call(Entity building, Vector3 player) => (called, dismissedAt, asked) = ((building, player), null, building);

    /// <summary>The player leans on one building and can't reach this one from there: its sign would take the place of the other's.</summary>
    public bool IsBusyElsewhere(Entity building, Vector3 player) => touched.IsAlive && touched != building && touched.Has<OpenSignMarker>() && WayTo(building, player) > Beside * SizeOf(building);

    /// <summary>The player wants to read all of the open sign.</summary>
    public void Ask()
    {
        if (open.TryFirst(out var building)) asked = building;
    }

    /// <summary>Closes the open sign, until the player has gone some steps or taps its building.</summary>
    public void Dismiss() => (called, expected, dismissedAt) = (default, default, stop.Place);

    /// <summary>The player has tapped a building that is far away: when he comes there he sees its sign, also beside a field.</summary>
    public void Expect(Entity building)
    {
        expected = building;
        read.Remove(building);
    }

    public override void Update(float dt)
    {
        WatchStop(dt);
        touched = default;
        var chosen = Choose();
        if (IsReadBy(chosen, dt)) chosen = default;
        if (chosen.IsAlive && chosen != called.Building && !(chosen.Has<OpenSignMarker>() ? IsStaying(chosen) : HasCome(chosen) && IsSeen(chosen))) chosen = default;
        if (dismissedAt is { } place && Vector3.Distance(stop.Place, place) > Leaving) dismissedAt = null;
        if (dismissedAt is not null) chosen = default; // nor does the next one come in its place
        foreach (var entity in open)
        {
            if (entity == chosen) continue;
            entity.Remove<OpenSignMarker>();
            if (entity == expected) expected = default;
            if (entity == asked) asked = default;
        }

        var isNew = chosen.IsAlive && !chosen.Has<OpenSignMarker>();
        if (isNew) chosen.Set<OpenSignMarker>();
        isPreyNear.Value = chosen.IsAlive && (isNew ? FindPrey() : isPreyNear.Value); // whoever comes or goes later moves no button under his finger
        base.Update(dt);
    }

    public override void Dispose()
    {
        (called, expected, asked, dismissedAt, IsPassing) = (default, default, default, null, false);
        read.Clear();
        base.Dispose();
    }

    protected override void Fill(Entity entity, ConstructionUiDynamicData data)
    {
        var construction = entity.Get<ConstructionComponent>();
        var scale = entity.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.ConstructionKey = construction.model.Key;
        data.WorldPos = construction.position + construction.worldUiOffset * scale;
        data.Scale = scale;
        data.IsAsked = entity == asked || entity == expected;
    }

    bool FindPrey()
    {
        if (!players.TryFirst(out var player) || !player.TryGet<HeroComponent>(out var hero) || hero.model.WantedUnit.Length == 0) return false;
        var place = player.Get<PositionComponent>().position;
        foreach (var entity in units)
            if (entity.Get<UnitComponent>() is var unit && unit.model.Key == hero.model.WantedUnit && Vector3.Distance(unit.position, place) < InSight) return true;
        return false;
    }

    bool HasCome(Entity building) => sinceHunt >= HuntSeconds ? stop.Seconds >= StopSeconds || (building == touched && (isSteering || stop.Seconds >= LiftSeconds))
        : stop.Seconds >= (building == expected || HasRunTo(building) ? StopSeconds : StopSecondsInHunt);

    /// <summary>For who is tiny the picture ends before the building does. A part of it is to be seen.</summary>
    bool IsSeen(Entity building)
    {
        if (Camera.Main is not { } camera) return true;
        var place = building.Get<ConstructionComponent>().position;
        var seen = camera.ToViewport(place + Maths.Direction(stop.Place - place) * Edge * SizeOf(building));
        return seen.X is > 0 and < 1 && seen.Y is > 0 and < 1;
    }

    bool HasRunTo(Entity building) =>
        building.Get<ConstructionComponent>().position - stop.Place is var way && (way.Length() < OnIt * SizeOf(building) || Vector3.Dot(lastWay, Maths.Direction(way)) > Towards);

    bool IsStaying(Entity building) => (building == touched && sinceHunt >= HuntSeconds) || stop.RunSeconds <= RunSeconds;

    void WatchStop(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        sinceHunt = player.Has<HeroIsFishingMarker>() || IsRunningAfter(player) || !world.System<HeroRestSystem>().IsSafe ? 0 : sinceHunt + dt;
        if (player.TryGet<VelocityComponent>(out var way) && way.velocity != default) lastWay = Maths.Direction(way.velocity);
        var place = player.Get<PositionComponent>().position;
        var size = player.TryGet<ScaleComponent>(out var own) ? MathF.Min(own.scale, 1) : 1;
        stop = Vector3.Distance(place, stop.Place) > PassingSpeed * size * dt ? (place, 0, stop.RunSeconds + dt) : (place, stop.Seconds + dt, 0);
        IsPassing = stop.RunSeconds > RunSeconds || (IsPassing && stop.Seconds < StopSeconds);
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
        isAmongPrey = sinceHunt < SecondsToLookOn || IsAtField(place);
        var toGate = float.MaxValue;
        foreach (var gate in gates) toGate = MathF.Min(toGate, Silence(gate, place));
        foreach (var gate in timedGates) toGate = MathF.Min(toGate, Silence(gate, place));

        shortest = toGate *= AtGate; // whichever he stands nearer to
        var heading = player.TryGet<VelocityComponent>(out var own) ? own.velocity : default;
        isSteering = heading != default;
        foreach (var entity in near)
            if (!read.Contains(entity) && Touches(entity, place, heading) && WayTo(entity, place) is var way && way < shortest) (touched, shortest) = (entity, way);
        var goal = default(Entity); // the line has led him here
        foreach (var entity in near)
            if (entity.Has<QuestPointerTargetMarker>()) goal = entity;
        if (touched.IsAlive && (!goal.IsAlive || touched == goal || HasToSay(touched))) return touched;
        touched = default;
        if (expected.IsAlive && WayTo(expected, place) < Reach) return touched = expected;
        foreach (var entity in buildings)
            if (!read.Contains(entity) && WayTo(entity, place) is var way && way < shortest && way < Beside * SizeOf(entity)) (chosen, shortest) = (entity, way);
        if (goal.IsAlive && (!chosen.IsAlive || !HasToSay(chosen) || WayTo(goal, place) < Beside * SizeOf(goal))) return goal;
        var isHunter = isAmongPrey && (open.IsEmpty || stop.Seconds < StopSeconds); // one that is open stays while he stands
        if (chosen.IsAlive || (isHunter && stop.Seconds < SecondsToBuy)) return chosen;

        var reach = fog.IsEmpty ? MathF.Min(Reach, toGate) : 0;
        foreach (var board in boards) reach = MathF.Min(reach, Vector3.Distance(board.Get<GateDescriptionComponent>().position, place)); // he reads that
        foreach (var entity in buildings)
            if (WayTo(entity, place) is var way && way < shortest && (entity.Has<PlayerNearbyMarker>() || way < reach * SizeOf(entity)) && (isHunter ? CanBuy(entity) : HasNews(entity))) (chosen, shortest) = (entity, way);
        return chosen;
    }

    /// <summary>What has nothing to say goes after a while, and comes again for who comes back. What he has asked for stays, and so does where the line leads him.</summary>
    bool IsReadBy(Entity chosen, float dt)
    {
        for (var i = read.Count - 1; i >= 0; i--) // RemoveAll would build a delegate in each frame
            if (!read[i].IsAlive || WayTo(read[i], stop.Place) > Reach * SizeOf(read[i]) || HasToSay(read[i])) read.RemoveAt(i);
        var isIdle = chosen.IsAlive && chosen.Has<OpenSignMarker>() && chosen != called.Building && chosen != asked && !chosen.Has<QuestPointerTargetMarker>() && !HasToSay(chosen);
        secondsOfRead = isIdle ? secondsOfRead + dt : 0;
        if (secondsOfRead <= SecondsToRead) return false;
        read.Add(chosen);
        return true;
    }

    bool IsAtField(Vector3 place)
    {
        foreach (var field in fields)
            if (field.Get<UnitZoneComponent>() is var zone && Vector3.Distance(zone.position, place) < zone.model.PatrolBox.X + AtField) return true;
        return false;
    }

    /// <summary>How far it is. One that is silent is as good as nowhere.</summary>
    float Silence(Entity gate, Vector3 place)
    {
        var way = Vector3.Distance(gate.Get<PositionComponent>().position, place);
        if (isAmongPrey && way > Beside)
        {
            gate.Set<GateIsSilentMarker>();
            return float.MaxValue;
        }

        if (gate.Has<GateIsSilentMarker>()) gate.Remove<GateIsSilentMarker>();
        return way;
    }

    /// <summary>At its top level a building has nothing more to say, unless somebody there has a task, a reward or an offer. Who touches or taps it sees its sign all the same.</summary>
    bool HasNews(Entity building) => building.Has<OpenSignMarker>() || HasToSay(building);

    bool CanBuy(Entity building) => notifiers.HasSomethingToDo(building.Get<ConstructionComponent>().labelModel);

    bool HasToSay(Entity building)
    {
        var (model, label) = (building.Get<ConstructionComponent>().model, building.Get<ConstructionComponent>().labelModel);
        return model.Lvl < model.MaxLvl || model.WorldUIKey is not (CoreConstants.WorldUIKeys.AMPLIFIER or CoreConstants.WorldUIKeys.WINTER_BASE)
            || givers.Get(model.Key).Notice > QuestNotice.CanNotStart || (plans.HasSign && model.AdditionalWorldUIKeys.Contains(CoreConstants.WorldUIKeys.BASE)) || notifiers.HasSomethingToDo(label);
    }

    static float WayTo(Entity building, Vector3 place) => Vector3.Distance(building.Get<ConstructionComponent>().position, place) * (building.Has<OpenSignMarker>() ? Nearer : 1);

    bool Touches(Entity building, Vector3 place, Vector3 heading)
    {
        var (way, size) = (building.Get<ConstructionComponent>().position - place, SizeOf(building));
        var ahead = Maths.Direction(way);
        return way.Length() < Beside * size && (heading == default || Vector3.Dot(Maths.Direction(heading), ahead) > Towards) // else it is a hedge, or a tree
            && world.Ground.Blocked(place, place + ahead * Touching * size);
    }

    static float SizeOf(Entity building) => building.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
}
