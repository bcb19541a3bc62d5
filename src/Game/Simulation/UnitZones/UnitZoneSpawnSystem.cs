using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Fills the zones that are shown. What a zone holds is saved; the world only has the units of zones near the view. They come
/// back when the zone is shown again.
/// </summary>
public sealed class UnitZoneSpawnSystem(World world, MinigamesModel minigames, HeroesModel heroes, ShynessSystem shyness) : GameSystem
{
    /// <summary>So long a zone waits after it asked for a place that can't be reached.</summary>
    const float PauseAfterNoWay = 0.5f;
    const int PositionTries = 12;

    readonly Filter shownZones = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>()
        .With<UnitZoneVisibleMarker>().With<UnitZoneActiveMarker>().With<UnitZoneUnlockedMarker>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<UnitSpawnRequestedEventData> spawnRequests = world.Events<UnitSpawnRequestedEventData>();
    readonly EventStream<UnitDestroyRequestedEventData> destroyRequests = world.Events<UnitDestroyRequestedEventData>();
    readonly Dictionary<UnitZoneModel, int> unitZonesToSpawn = [];
    readonly List<(Entity Zone, Vector3 Position)> requestedNow = [];
    readonly List<Vector3> positions = [];

    /// <summary>Of them the player has heard since the start that they wait until he goes.</summary>
    readonly HashSet<string> shy = [];
    readonly PlanetUnits planetUnits = new(world, minigames, heroes);
    EntityStates<GeneratedUnitZone>? zones;

    struct GeneratedUnitZone
    {
        /// <summary>Its units, also after the zone itself has gone.</summary>
        public List<Entity> units;

        /// <summary>Asks under its own name whether a place can be reached.</summary>
        public Entity question;
        public double nextQuestion;
    }

    public override void Wake() => zones = EntityStates<GeneratedUnitZone>(shownZones, InitVisibleZone, CleanupVisibleZone);

    public override void Update(float dt)
    {
        requestedNow.Clear();
        zones!.Process();
        unitZonesToSpawn.Clear();
        foreach (var entry in zones) SpawnTimedUnits(entry.Entity.Get<UnitZoneComponent>(), entry.Entity, ref entry.Record);
        if (unitZonesToSpawn.Count > 0) world.Execute(new SpawnUnitsCommand(unitZonesToSpawn));
    }

    GeneratedUnitZone InitVisibleZone(Entity entity)
    {
        var zone = entity.Get<UnitZoneComponent>().model;
        var units = entity.Get<UnitSpawnerBaseComponent>().units;
        var present = CountPresent(units);
        var place = entity.Get<UnitZoneComponent>().position;
        if (zone.NeedToGeneratePosition) FindTakenPositions(entity, units);
        for (var missing = zone.UnitCount - present; missing > 0; missing--)
        {
            if (!zone.CanSpawn || zone.SpawnOnlyInReachableZone) world.Execute(new ConvertUnitToTimerUnitZoneCommand(zone.Key));
            else if (zone.IsMiniGameZone) planetUnits.Spawn(entity, zone).Forget();
            else SpawnUnit(entity, zone, zone.NeedToGeneratePosition ? GeneratePosition(zone, place, positions) : RandomPosition(zone, place));
        }

        if (zone.SpawnOnlyInReachableZone) world.Execute(new SetMaxUnitZoneRespawnCountCommand(zone.Key));
        return new GeneratedUnitZone { units = units, question = zone.SpawnOnlyInReachableZone ? ReachableQuestion.Create(world) : default };
    }

    /// <summary>Without those that are on their way out of the world.</summary>
    int CountPresent(List<Entity> units)
    {
        if (units.Count == 0) return 0;
        world.System<FishingRodsAttackSystem>().BookBatch(); // so that the saved count has no caught ones
        var count = 0;
        foreach (var unit in units)
            if (!unit.Has<UnitIsCatchedMarker>() && !IsBeingDestroyed(unit)) count++;
        return count;
    }

    bool IsBeingDestroyed(Entity unit)
    {
        foreach (var request in destroyRequests)
            if (request.entityId == unit) return true;
        return false;
    }

    /// <summary>The saved counts stay as they are.</summary>
    void CleanupVisibleZone(Entity entity, GeneratedUnitZone zone)
    {
        if (zone.question.IsAlive) zone.question.Destroy();
        foreach (var unit in zone.units)
        {
            if (!unit.IsAlive) continue;
            if (unit.Has<UnitKeepAliveMarker>() && !unit.Get<UnitComponent>().isMinigame) return; // those of a wave go with it
            world.PublishNextFrame(new UnitDestroyRequestedEventData(unit));
        }
    }

    void SpawnTimedUnits(in UnitZoneComponent component, Entity entity, ref GeneratedUnitZone record)
    {
        var zone = component.model;
        var waiting = zone.RespawnUnitCount;
        if (waiting < 1) return;

        var free = zone.MaxUnitCount - zone.UnitCount;
        if (zone.NeedToGeneratePosition) FindTakenPositions(entity, record.units);

        for (; waiting > 0 && free > 0 && zone.CanSpawn; waiting--, free--)
        {
            var position = zone.NeedToGeneratePosition ? GeneratePosition(zone, component.position, positions) : RandomPosition(zone, component.position);
            if (!zone.IsMiniGameZone && !ComeOut(zone, component.position, ref position)) return;
            if (!CheckReachable(zone, ref record, ref position)) return;
            unitZonesToSpawn[zone] = unitZonesToSpawn.GetValueOrDefault(zone) + 1;
            if (zone.IsMiniGameZone) planetUnits.Spawn(entity, zone).Forget();
            else SpawnUnit(entity, zone, position);
        }
    }

    /// <summary>Where he isn't who stands there, or beside him if they are curious.</summary>
    bool ComeOut(UnitZoneModel zone, Vector3 home, ref Vector3 position)
    {
        if (shyness.IsAvoidedBy(zone.Unit))
        {
            if (shyness.KeepAway(home, ref position, zone.UnitCount == 0)) return true;
            if (zone.UnitCount == 0 && world.System<LoiteringSystem>().HasStoodLong && world.System<RightMomentSystem>().MayAnswer && shy.Add(zone.UnitKey))
                world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.UNITS_KEEP_AWAY));
            return false;
        }

        var beside = position;
        shyness.Lure(zone.Unit, ref beside);
        if (world.Ground.PieceAt(beside, 0) >= 0) position = beside;
        return true;
    }

    /// <summary>Also of those that are on their way into the world.</summary>
    void FindTakenPositions(Entity zone, List<Entity> units)
    {
        positions.Clear();
        foreach (var unit in units) positions.Add(unit.Get<UnitComponent>().position with { Y = 0 });
        foreach (var request in spawnRequests)
            if (request.spawnerEntity == zone) positions.Add(request.position);
        foreach (var request in requestedNow)
            if (request.Zone == zone) positions.Add(request.Position);
    }

    void SpawnUnit(Entity spawner, UnitZoneModel zone, Vector3 position)
    {
        requestedNow.Add((spawner, position));
        world.PublishNextFrame(new UnitSpawnRequestedEventData(spawner, zone.Key, zone.UnitKey, position, 0));
        zone.WaitToSpawn = false;
    }

    /// <summary>Some zones fill only where the player can go. Each answer is good for one unit, at the place that was asked about.</summary>
    bool CheckReachable(UnitZoneModel zone, ref GeneratedUnitZone record, ref Vector3 position)
    {
        if (!zone.SpawnOnlyInReachableZone) return true;
        if (record.question.TryGet<NavigationReachableMarker>(out var answer))
        {
            record.question.Remove<NavigationReachableMarker>();
            if (answer.isReachable) record.nextQuestion = 0;
            position = answer.to;
            return answer.isReachable;
        }

        if (Clock.Time < record.nextQuestion || !players.TryFirst(out var player)) return false;
        record.nextQuestion = Clock.Time + PauseAfterNoWay;
        world.PublishNextFrame(new NavigationReachableCheckRequestedEvent
        {
            checkEntity = record.question,
            from = player.Get<HeroComponent>().position with { Y = 0 },
            to = position,
        });
        return false;
    }

    /// <summary>Each place in the zone is as likely as any other.</summary>
    static Vector3 RandomPosition(UnitZoneModel zone, Vector3 centre)
    {
        var spot = Chance.InDisc();
        return centre + new Vector3(spot.X, 0, spot.Y) * zone.SpawnBox;
    }

    /// <summary>Outside the forbidden circle, and away from the others. If that can't be had, the emptiest of the tries stands.</summary>
    static Vector3 GeneratePosition(UnitZoneModel zone, Vector3 centre, List<Vector3> taken)
    {
        var (best, farthest) = (default(Vector3), -1f);
        for (var attempt = 0; attempt < PositionTries; attempt++)
        {
            var position = RandomPosition(zone, centre);
            var isOutside = LeaveCircle(zone, centre, ref position);
            var room = isOutside ? RoomAt(position, taken) : 0;
            if (room > farthest) (best, farthest) = (position, room);
            if (isOutside && (!zone.HasMinSpawnDistance || room >= zone.MinDistanceBetween)) break;
        }

        taken.Add(best);
        return best;
    }

    static bool LeaveCircle(UnitZoneModel zone, Vector3 centre, ref Vector3 position)
    {
        if (!zone.HasExcludeCircle) return true;
        var way = position - zone.ExcludeCirclePos;
        var distance = way.Length();
        if (distance >= zone.ExcludeCircleRadius) return true;
        var pushed = position + Maths.Direction(way) * (zone.ExcludeCircleRadius - distance);
        if (Vector3.Distance(pushed, centre) >= zone.SpawnBox.X) return false;
        position = pushed;
        return true;
    }

    /// <summary>How far away the nearest one is.</summary>
    static float RoomAt(Vector3 position, List<Vector3> taken)
    {
        var nearest = float.MaxValue;
        foreach (var other in taken) nearest = MathF.Min(nearest, Vector3.Distance(position, other));
        return nearest;
    }
}
