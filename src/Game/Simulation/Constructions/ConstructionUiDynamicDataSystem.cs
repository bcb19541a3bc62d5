using System.Numerics;

namespace Grellix.Game;

/// <summary>The sign of this building is open.</summary>
public struct OpenSignMarker;

/// <summary>This gate has nothing to say now: the player hunts near it.</summary>
public struct GateIsSilentMarker;

/// <summary>
/// Shows the card of the building for which the player has come: where the line at the top leads, as soon as he stops there; else what he stands beside, or where he can do something,
/// once he stands for a moment. Whoever hunts sees none, unless he has asked for it, which comes first, or stays where he can do something.
/// </summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context, QuestGiversModel givers, SubscriptionsModel plans, ConstructionUpgradesNotifierSystem notifiers, GuidanceModel guidance) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    /// <summary>Who has been led to a building is there.</summary>
    const float Reach = 33;

    /// <summary>From here his body touches what one sees of it, whichever side he stands on: he stands at the building.</summary>
    const float Beside = 20;

    /// <summary>He has stopped short of it. If nothing else is there that he could want, he has come for it.</summary>
    const float ShortOfIt = 25.5f;

    /// <summary>So far its walls are from its middle.</summary>
    const float Edge = 7;

    /// <summary>On the place of one that isn't built yet.</summary>
    const float OnIt = 10;

    /// <summary>So much nearer another building must be, that nothing flickers.</summary>
    const float Nearer = 0.85f;

    /// <summary>The way to that where the line leads, or to which he has run, counts as so much shorter.</summary>
    const float AtGoal = 0.75f;

    /// <summary>Whoever stands so near a field hunts there.</summary>
    const float AtField = 16;

    /// <summary>Whoever stands still so near one waits for its animals, if he can carry more.</summary>
    const float OnField = 9;

    /// <summary>Nobody runs so far within a frame: a door or a boat has brought him.</summary>
    const float Brought = 10;

    /// <summary>What was called closes as soon as the player has gone so far, and what was sent away may open again.</summary>
    const float Leaving = 6;

    /// <summary>Who is faster, in units a second, runs past. Who was slower for so many seconds has stopped: for less he changes keys, or aims.</summary>
    const float PassingSpeed = 15, StopSeconds = 0.15f;

    /// <summary>Many run in short bursts. Where the line doesn't lead them, such a stop opens nothing.</summary>
    const float StaySeconds = 0.4f;

    /// <summary>While he holds somebody, runs after him or is hurt, and so long after that, he hunts.</summary>
    const float HuntSeconds = 1;

    /// <summary>Whoever has run right up to a building and stays there has come for it, also if his arms find somebody there.</summary>
    const float SecondsAtIt = 1;

    /// <summary>Who has stood still for so long wants to stay there, whatever runs into his tentacles.</summary>
    const float RestSeconds = 3;

    /// <summary>So long after a giant's last blow, or after he has been let go, the fight is over. Until then nothing is for sale.</summary>
    const float SecondsOfFight = 4;

    /// <summary>So long he looks for the next one.</summary>
    const float SecondsToLookOn = 4;

    /// <summary>So long the sign of a finished building stays: then it has been read.</summary>
    const float SecondsToRead = 4;

    /// <summary>Who runs for so long goes away. A step aside closes nothing.</summary>
    const float RunSeconds = 0.3f;

    /// <summary>Whoever has a building's wall so near before him touches it, if he stands there or steers towards it (a cosine).</summary>
    const float Touching = 4, Sideways = 0.5f, Towards = 0.8f, StraightTowards = 0.95f;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter buildings = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter gates = world.Filter.With<GateComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter boards = world.Filter.With<GateDescriptionComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build();
    readonly Filter fog = world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyMarker>().With<FogAreaCanUnlockMarker>().Build();
    readonly Filter open = world.Filter.With<OpenSignMarker>().Build();
    readonly Filter blows = world.Filter.With<BlowComponent>().Build();
    readonly Filter roused = world.Filter.With<GiantMarker>().With<UnitInDangerMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter fields = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().Build();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();

    (Entity Building, Vector3 From) called;
    Vector3? dismissedAt, landedAt;
    Entity expected;
    Entity touched;

    /// <summary>The line has led him to this one. While its card is open it stays the goal, wherever the line leads next: he may be about to tap it.</summary>
    Entity goal;

    /// <summary>Its card was open last, and he hasn't gone away: after a step aside he still stands there.</summary>
    Entity visited;

    /// <summary>He has sold something there last. While he stands between it and the next goal, he may want to pay there.</summary>
    string soldAt = "";

    Vector3 lastWay;
    bool isAtField, isSeeking, isSteering;
    (Vector3 Place, float Seconds, float RunSeconds) stop;
    float sinceHunt = SecondsToLookOn, sinceHeld = HuntSeconds, sinceFight = SecondsOfFight, idleSeconds;

    /// <summary>He hunts and hasn't stood still for long: nobody offers him anything.</summary>
    public bool IsChasing => IsHunting && stop.Seconds < RestSeconds;

    /// <summary>He holds somebody or runs after him, or did so just now.</summary>
    public bool IsHunting => sinceHunt < HuntSeconds;

    /// <summary>Somebody is within his reach, or was just now.</summary>
    public bool IsAmongPrey { get; private set; }

    /// <summary>He fights a giant, or did so just now.</summary>
    public bool IsFightingGiant => sinceFight < SecondsOfFight;

    /// <summary>He runs, and hasn't stopped since: nothing that he passes speaks to him.</summary>
    public bool IsPassing { get; private set; }

    /// <summary>Opens the sign of a building at which the player doesn't stand.</summary>
    /// <param name="building">Its entity.</param>
    /// <param name="player">Where he is.</param>
    public void Call(Entity building, Vector3 player) => (called, dismissedAt) = ((building, player), null);

    /// <summary>The player leans on one building and can't reach this one from there: its sign would take the place of the other's.</summary>
    public bool IsBusyElsewhere(Entity building, Vector3 player) => touched.IsAlive && touched != building && touched.Has<OpenSignMarker>() && WayTo(building, player) > Beside * SizeOf(building);

    /// <summary>Closes the open sign, until the player has gone some steps or taps its building.</summary>
    public void Dismiss() => (called, expected, dismissedAt) = (default, default, stop.Place);

    /// <summary>The player has tapped a building that is far away: when he comes there he sees its sign, also beside a field.</summary>
    public void Expect(Entity building) => expected = building;

    /// <summary>A boat has brought the player here. It offers the way back once he has left it, or when he taps it: who still taps or steers would be carried back.</summary>
    public void Land(Vector3 place) => landedAt = place;

    public override void Update(float dt)
    {
        foreach (var sale in sales)
            if (sale.isPlayer) soldAt = sale.constructionKey;
        WatchStop(dt);
        touched = default;
        var chosen = Choose();
        if (chosen.IsAlive && chosen != called.Building && !(chosen.Has<OpenSignMarker>() ? IsStaying(chosen) : HasCome(chosen) && IsSeen(chosen))) chosen = default;
        if (dismissedAt is { } place && Vector3.Distance(stop.Place, place) > Leaving) dismissedAt = null;
        idleSeconds = chosen.IsAlive && chosen.Has<OpenSignMarker>() && !HasToSay(chosen) ? idleSeconds + dt : 0;
        if (idleSeconds > SecondsToRead) Dismiss();
        sinceFight = blows.IsEmpty && roused.IsEmpty ? sinceFight + dt : 0;
        if (dismissedAt is not null || IsFightingGiant) chosen = default; // nor does the next one come in its place
        foreach (var entity in open)
        {
            if (entity == chosen) continue;
            entity.Remove<OpenSignMarker>();
            if (entity == expected) expected = default;
        }

        if (chosen.IsAlive && !chosen.Has<OpenSignMarker>()) chosen.Set<OpenSignMarker>();
        if (chosen.IsAlive) visited = chosen;
        else if (visited.IsAlive && WayTo(visited, stop.Place) > Reach) visited = default;
        base.Update(dt);
    }

    public override void Dispose()
    {
        (called, expected, goal, visited, dismissedAt, landedAt, IsPassing, sinceFight) = (default, default, default, default, null, null, false, SecondsOfFight);
        soldAt = "";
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

    /// <summary>Whoever runs right into a building need not stop.</summary>
    bool HasCome(Entity building) => building == expected ? stop.Seconds >= StopSeconds
        : (HasRunUpTo(building) && stop.Seconds >= SecondsAtIt && CanDoSomething(building)) || (sinceHeld > 0 && (stop.Seconds >= SecondsToStop(building) || (building == touched && isSteering && !IsHunting && HasRunUpTo(building))));

    /// <summary>Nobody who hunts gets a card before he rests, unless he has let go, runs right up to a building and stays there.</summary>
    float SecondsToStop(Entity building) =>
        sinceHeld >= HuntSeconds && HasRunUpTo(building) ? IsHunting ? StaySeconds : StopSeconds
        : IsHunting ? RestSeconds
        : IsGoal(building) ? StopSeconds
        : IsOnWayPast(building) ? RestSeconds : StaySeconds;

    /// <summary>He runs where the line leads, and only rests not far from this one.</summary>
    bool IsOnWayPast(Entity building) => WayTo(building, stop.Place) is var past && past >= Beside * SizeOf(building) && !HasSoldAt(building) && lastWay != default && guidance.Target is { } target
        && target.Position - stop.Place is var way && way.Length() > past && Vector3.Dot(lastWay, Maths.Direction(way)) > Towards;

    bool HasSoldAt(Entity building) => building.Get<ConstructionComponent>().model.Key == soldAt;

    bool IsMeant(Entity building, bool isTouched = false) => building.Has<OpenSignMarker>() || HasStoppedBefore(building)
        || ((isTouched || IsFaced(building)) && (IsBeside(building) || CanDoSomething(building)));

    bool IsBeside(Entity building) => WayTo(building, stop.Place) < Beside * SizeOf(building);

    /// <summary>Whoever pauses on his way to something else has what he passes at his side, or behind him.</summary>
    bool IsFaced(Entity building) => lastWay == default || building == visited || HasSoldAt(building) || HasRunTo(building, IsBeside(building) ? Sideways : Towards);

    /// <summary>He has run to it, and leaves some room, as one does before a house.</summary>
    bool HasStoppedBefore(Entity building) => lastWay != default && WayTo(building, stop.Place) < ShortOfIt * SizeOf(building) && HasRunTo(building, StraightTowards);

    bool CanDoSomething(Entity building) =>
        IsDoor(building) || givers.Get(building.Get<ConstructionComponent>().model.Key).Notice > QuestNotice.CanNotStart || notifiers.HasSomethingToDo(building.Get<ConstructionComponent>().labelModel);

    static bool IsDoor(Entity building) => building.Get<ConstructionComponent>().model.WorldUIKey
        is CoreConstants.WorldUIKeys.TELEPORT or CoreConstants.WorldUIKeys.TELEPORT_ICE or CoreConstants.WorldUIKeys.TELEPORT_LAB or CoreConstants.WorldUIKeys.TELEPORT_UTILITY;

    /// <summary>For who is tiny the picture ends before the building does. A part of it is to be seen.</summary>
    bool IsSeen(Entity building)
    {
        if (Camera.Main is not { } camera) return true;
        var place = building.Get<ConstructionComponent>().position;
        var seen = camera.ToViewport(place + Maths.Direction(stop.Place - place) * Edge * SizeOf(building));
        return seen.X is > 0 and < 1 && seen.Y is > 0 and < 1;
    }

    bool HasRunTo(Entity building, float towards = Towards) =>
        building.Get<ConstructionComponent>().position - stop.Place is var way && (way.Length() < OnIt * SizeOf(building) || Vector3.Dot(lastWay, Maths.Direction(way)) > towards);

    /// <summary>He would have run into it. Whom a door or a boat has brought stands where he wants to.</summary>
    bool HasRunUpTo(Entity building) => IsBeside(building) && (lastWay == default || HasRunTo(building, StraightTowards));

    bool IsStaying(Entity building) => (building == touched && sinceHunt >= HuntSeconds) || stop.RunSeconds <= RunSeconds;

    void WatchStop(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        sinceHunt = player.Has<HeroIsFishingMarker>() || IsRunningAfter(player) || !world.System<HeroRestSystem>().IsSafe ? 0 : sinceHunt + dt;
        var place = player.Get<PositionComponent>().position;
        sinceHeld = player.Has<HeroIsFishingMarker>() ? 0 : sinceHeld + dt;
        var size = player.TryGet<ScaleComponent>(out var own) ? MathF.Min(own.scale, 1) : 1;
        var isRunning = Vector3.Distance(place, stop.Place) > PassingSpeed * size * dt;
        if (Vector3.Distance(place, stop.Place) > Brought) lastWay = default;
        else if (isRunning && player.TryGet<VelocityComponent>(out var way) && way.velocity != default) lastWay = Maths.Direction(way.velocity); // a step aside turns him to nothing
        stop = isRunning ? (place, 0, stop.RunSeconds + dt) : (place, stop.Seconds + dt, 0);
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
        isAtField = IsAtField(place, AtField);
        isSeeking = sinceHunt < SecondsToLookOn || isAtField;
        IsAmongPrey = player.TryGet<HeroComponent>(out var hunter) && world.System<ConstructionUnitSaleSystem>().IsPlayerHunting(hunter);
        var toGate = float.MaxValue;
        foreach (var gate in gates) toGate = MathF.Min(toGate, Silence(gate, place));
        foreach (var gate in timedGates) toGate = MathF.Min(toGate, Silence(gate, place));

        shortest = toGate; // whichever he stands nearer to
        var heading = player.TryGet<VelocityComponent>(out var own) ? own.velocity : default;
        isSteering = heading != default;
        foreach (var entity in near)
            if (!IsWayBack(entity) && Touches(entity, place, heading) && WayTo(entity, place) is var way && way < shortest && (IsGoal(entity) || IsMeant(entity, IsBeside(entity)))) (touched, shortest) = (entity, way);
        if (expected.IsAlive && !touched.IsAlive && WayTo(expected, place) < Reach) return touched = expected;
        chosen = touched;
        var isBusy = open.IsEmpty && (IsHuntingHere(player, place) || !boards.IsEmpty || !fog.IsEmpty); // one that is open stays while he stands
        var isLeaning = touched.IsAlive && WayTo(touched, place) < Beside * SizeOf(touched); // from farther away it is a hedge
        var keepsGoal = goal.IsAlive && goal.Has<OpenSignMarker>() && HasToSay(goal);
        var (isAtGoal, isAtBoat) = (false, false);
        foreach (var entity in buildings)
        {
            var way = WayTo(entity, place);
            isAtBoat |= way < ShortOfIt && IsWayBack(entity);
            var isGoal = keepsGoal ? entity == goal : IsGoal(entity); // short of it, too, whoever runs about there: the pointer ends here
            if (IsWayBack(entity) || (way >= Beside * SizeOf(entity) && ((isBusy && !isGoal && !IsRestingBeside(entity)) || (way >= ShortOfIt * SizeOf(entity) && !ConstructionUnitSaleSystem.IsWithinArms(entity, place))))) continue;
            if (isGoal) (goal, isAtGoal, way) = (entity, true, way * AtGoal);
            else if (!IsMeant(entity)) continue;
            else if (HasSoldAt(entity) || (lastWay != default && HasRunTo(entity))) way *= AtGoal;
            if (!(isGoal ? isLeaning : touched.IsAlive) && way < shortest) (chosen, shortest) = (entity, way);
        }

        if (landedAt is { } landing && !isAtBoat && Vector3.Distance(place, landing) > Leaving) landedAt = null;
        return isAtGoal && !(chosen.IsAlive && (HasToSay(chosen) || !goal.Has<QuestPointerTargetMarker>())) ? goal : chosen; // for a full load alone no card makes way
    }

    /// <summary>Whoever shall unload at home may want to pay there right after it.</summary>
    bool IsGoal(Entity building) => building.Has<QuestPointerTargetMarker>() || (guidance.Call != HomeCall.None && guidance.Target?.Building == building.Get<ConstructionComponent>().model.Key);

    /// <summary>Whoever can carry no more, or has nobody near, has come for a building. From where he sells there he can buy, too.</summary>
    bool IsHuntingHere(Entity player, Vector3 place) => player.TryGet<HeroComponent>(out var hero) && !hero.model.IsFull
        && (IsAtField(place, OnField) || world.System<ConstructionUnitSaleSystem>().IsPlayerHunting(hero));

    /// <summary>Whoever catches where he stands still has the time to buy what its mark offers.</summary>
    bool IsRestingBeside(Entity building) => stop.Seconds >= RestSeconds && notifiers.HasSomethingToDo(building.Get<ConstructionComponent>().labelModel);

    bool IsWayBack(Entity building) => landedAt is not null && building.Get<ConstructionComponent>().model.WorldUIKey == CoreConstants.WorldUIKeys.TELEPORT;

    bool IsAtField(Vector3 place, float within)
    {
        foreach (var field in fields)
            if (field.Get<UnitZoneComponent>() is var zone && Vector3.Distance(zone.position, place) < zone.model.PatrolBox.X + within) return true;
        return false;
    }

    /// <summary>How far it is. One that is silent is as good as nowhere.</summary>
    float Silence(Entity gate, Vector3 place)
    {
        var way = Vector3.Distance(gate.Get<PositionComponent>().position, place);
        if (way > Beside && (isSeeking || IsAtBuilding(place)))
        {
            gate.Set<GateIsSilentMarker>();
            return float.MaxValue;
        }

        if (gate.Has<GateIsSilentMarker>()) gate.Remove<GateIsSilentMarker>();
        return way;
    }

    bool IsAtBuilding(Vector3 place)
    {
        foreach (var building in near)
            if (building.Get<ConstructionComponent>().model.WorldUIKey is { Length: > 0 } && Vector3.Distance(building.Get<ConstructionComponent>().position, place) < Beside * SizeOf(building)) return true;
        return false;
    }

    /// <summary>At its top level a building has nothing more to say, unless somebody there has a task, a reward or an offer.</summary>
    public bool HasToSay(Entity building)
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
        return way.Length() < (isAtField ? Beside : ShortOfIt) * size && (heading == default || Vector3.Dot(Maths.Direction(heading), ahead) > Towards) // else it is a hedge, or a tree
            && world.Ground.Blocked(place, place + ahead * Touching * size);
    }

    static float SizeOf(Entity building) => GroundBeside.RoomAround(building);
}
