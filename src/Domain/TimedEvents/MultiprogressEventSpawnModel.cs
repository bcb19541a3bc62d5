using System.Numerics;

namespace Grellix.Domain;

/// <summary>One ring whose animals may carry the event's currency. Its slots belong to the ring: whoever lives there carries them.</summary>
public sealed class SpawnPoint
{
    public required int index;
    public required string unitZoneKey;
    public required int maximumEventUnitsConcurrent;

    /// <summary>How much of the currency one slot holds.</summary>
    public required int currencyCount;
    public required FormulaPredicate? spawnCondition;
    public required MultiprogressEventSpawnModel model;
    public required UnitZoneModel? unitZone;
    public int assignedSlots;

    /// <summary>Those that an animal in the world carries now.</summary>
    public int fullSlots;
}

/// <summary>Where the currency of an event falls, and when. Nothing of it is saved: after a restart the rings fill at once.</summary>
public sealed class MultiprogressEventSpawnModel : Model<MultiprogressEventSpawnDef, MultiprogressEventSpawnData>
{
    readonly AppSharedFormulaContext formulas;
    readonly ITimeService time;
    readonly UnitZonesModel zones;
    readonly HeroesModel heroes;
    readonly Queue<GameTime> catches = [];
    readonly Computed<bool> isEnabled, isCompassAvailable;
    readonly Atom<int> slotsInWorld = new(0);
    List<SpawnPoint>? points;

    /// <summary>Of rings that have closed. It falls elsewhere without a wait.</summary>
    int moved;

    public MultiprogressEventSpawnModel(
        Lifetime lifetime, MultiprogressEventSpawnDef def, MultiprogressEventSpawnData data, AppSharedFormulaContext formulas, ITimeService time, UnitZonesModel zones,
        HeroesModel heroes) : base(lifetime, def, data)
    {
        (this.formulas, this.time, this.zones, this.heroes) = (formulas, time, zones, heroes);
        isEnabled = new Computed<bool>(lifetime, () => Holds(Def.enabledExpression));
        isCompassAvailable = new Computed<bool>(lifetime, () => Holds(Def.showCompassCondition));
    }

    public string Key => Def.key;
    public string Currency => Def.currency;

    /// <summary>What one sees of it on its carrier.</summary>
    public string Template => Def.template;

    public string PointerTemplate => Def.pointerTemplate;
    public int MaximumConcurrentCurrency => Def.maximumConcurrentCurrency;
    public float RespawnTime => Def.respawnTime;
    public bool IsEnabled => isEnabled.Value;

    /// <summary>The player is shown the way to the nearest carrier.</summary>
    public bool IsCompassAvailable => isCompassAvailable.Value;

    /// <summary>The item that brings the compass. Its condition is nothing but that name.</summary>
    public string? CompassItem => Def.showCompassCondition?.Expression;

    public List<SpawnPoint> SpawnPoints => points ??= [.. Def.spawnPoints.Select(CreatePoint)];

    /// <summary>How much of the currency is in the world. Who reads it is told when some falls or is caught.</summary>
    public int SlotsInWorld { get => slotsInWorld.Value; private set => slotsInWorld.Value = value; }

    public int AmountToSpawn => MaximumConcurrentCurrency - SlotsInWorld;

    /// <summary>One more may fall: there is room, and the oldest catch was long enough ago.</summary>
    public bool ShouldAssignSlot => IsEnabled && AmountToSpawn > 0 && (moved > 0 || !catches.TryPeek(out var oldest) || time.SecondsLeft(oldest, RespawnTime) == 0);

    public bool IsSpawnPointAvailable(SpawnPoint point) => Holds(point.spawnCondition) && point.unitZone is { IsActive: true, IsUnlocked: true };

    /// <summary>How much of what shall still fall the open rings can hold if this one gets the next slot. None takes half of two, so a wrong choice leaves something over.</summary>
    /// <param name="next">Nothing: as it is now.</param>
    public int CountRoom(SpawnPoint? next = null)
    {
        var sums = 1UL; // bit n: exactly n fit
        foreach (var point in SpawnPoints)
        {
            if (!IsSpawnPointAvailable(point)) continue;
            for (var taken = point.assignedSlots + (point == next ? 1 : 0); taken < point.maximumEventUnitsConcurrent; taken++) sums |= sums << point.currencyCount;
        }

        var held = next?.currencyCount ?? 0;
        return held + BitOperations.Log2(sums & ((2UL << Math.Clamp(AmountToSpawn - held, 0, 62)) - 1));
    }

    public SpawnPoint? GetSpawnPoint(string unitZoneKey)
    {
        foreach (var point in SpawnPoints)
            if (point.unitZoneKey == unitZoneKey)
                return point;
        return null;
    }

    /// <param name="mayBe">Leaves out rings to which it says no.</param>
    public SpawnPoint? GetNearestSpawnPointToHero(Func<SpawnPoint, bool>? mayBe = null)
    {
        if (heroes.LocationPlayerOrNone is not { } player) return null;
        var (nearest, least) = (default(SpawnPoint), float.PositiveInfinity);
        foreach (var point in SpawnPoints)
        {
            if (point.unitZone is not { } zone || point.assignedSlots == 0 || mayBe?.Invoke(point) == false) continue;
            if (Vector3.Distance(zone.Pos, player.Position) is var distance && distance < least) (nearest, least) = (point, distance);
        }

        return nearest;
    }

    public void AddAssignedSlot(SpawnPoint point)
    {
        point.assignedSlots++;
        SlotsInWorld += point.currencyCount;
        if (moved > 0) moved = Math.Max(moved - point.currencyCount, 0);
        else catches.TryDequeue(out _);
    }

    public void ProcessCaughtUnit(SpawnPoint point)
    {
        point.assignedSlots--;
        SlotsInWorld -= point.currencyCount;
        catches.Enqueue(time.Now);
    }

    /// <summary>The ring has closed.</summary>
    public void TakeSlotsBack(SpawnPoint point)
    {
        var held = point.assignedSlots * point.currencyCount;
        (point.assignedSlots, SlotsInWorld, moved) = (0, SlotsInWorld - held, moved + held);
    }

    /// <summary>The event is over, and the next one begins afresh.</summary>
    internal void Clear()
    {
        foreach (var point in SpawnPoints) point.assignedSlots = 0;
        (SlotsInWorld, moved) = (0, 0);
        catches.Clear();
    }

    bool Holds(FormulaPredicate? condition) => condition?.Calc(formulas) ?? true;

    SpawnPoint CreatePoint(string key, int index) => new()
    {
        index = index,
        unitZoneKey = key,
        maximumEventUnitsConcurrent = Def.maximumEventUnitsConcurrent[index],
        currencyCount = Def.currencyCount[index],
        spawnCondition = Def.spawnCondition[index],
        model = this,
        unitZone = zones.TryGet(key, out var zone) ? zone : null,
    };
}

/// <summary>What falls in all events.</summary>
public sealed class MultiprogressEventSpawnsModel(
    Lifetime lifetime, Func<MultiprogressEventSpawnDef, MultiprogressEventSpawnData, MultiprogressEventSpawnModel> factory, LookupCollection<MultiprogressEventSpawnDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<MultiprogressEventSpawnDef, MultiprogressEventSpawnData, MultiprogressEventSpawnModel>(lifetime, factory, defs, gameData.MultiprogressEventSpawns.Lookup)
{
    public new List<MultiprogressEventSpawnModel> Values => base.Values;
}
