using System.Numerics;

namespace Grellix.Domain;

/// <summary>One zone of a location that spawns units of one kind.</summary>
[DDEObject]
public sealed class UnitZoneDef
{
    [DDE("key")] public string key;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    [DDE("location_zone", null), DDEConstant(typeof(CoreConstants.LocationZones))] public string? locationZone;
    [DDE("condition_expression", null)] public FormulaPredicate? activePredicate;
    /// <summary>It lives on a planet: it goes with the creature there, and only in its waves.</summary>
    [DDE("is_minigame_zone", false)] public bool isMiniGameZone;
    [DDE("pos_x")] public float posX;
    [DDE("pos_z")] public float posZ;
    /// <summary>Nobody can skip the time until a special one fills again.</summary>
    [DDE("rarity_type", UnitZoneRarityType.Normal)] public UnitZoneRarityType rarityType;
    /// <summary>Who lives in it.</summary>
    [DDE("unit_key"), DDEExternalKey(typeof(UnitDef))] public string unitKey;
    /// <summary>How many live in it at most.</summary>
    [DDE("unit_count")] public int unitCount;
    /// <summary>So many come until it is empty for long. Without it they never run out.</summary>
    [DDE("global_unit_count", 0)] public int globalUnitCount;
    [DDE("unit_always_moving", false)] public bool unitAlwaysMoving;
    /// <summary>How far from its middle they appear.</summary>
    [DDE("spawn_radius")] public float spawnRadius;
    /// <summary>Seconds until the next one comes.</summary>
    [DDE("spawn_time")] public float spawnTimeSeconds;
    /// <summary>After that time all that are missing come at once, not only one.</summary>
    [DDE("spawn_together", false)] public bool spawnTogether;
    /// <summary>Seconds from one such crowd to the next. The lengths take turns.</summary>
    [DDE("global_cooldown_seconds", null)] public List<float>? globalCooldownSeconds;
    /// <summary>How far from its middle units stroll.</summary>
    [DDE("max_patrol_area")] public float maxPatrolArea;
    /// <summary>How far from its middle they flee, where the usual range would lead them into danger.</summary>
    [DDE("flight_range", null)] public float? flightRange;
    [DDE("lvl_on_map", 0)] public int lvlOnMap;
    [DDE("bot_priority", 0)] public int botPriority;
    [DDE("timer_off_x", 0f)] public float timerOffsetX;
    [DDE("timer_off_z", 0f)] public float timerOffsetZ;
    [DDE("exclude_circle_x", 0f)] public float excludeCircleX;
    [DDE("exclude_circle_z", 0f)] public float excludeCircleZ;
    [DDE("exclude_circle_radius", null)] public float? excludeCircleRadius;
    /// <summary>New units keep this distance from each other.</summary>
    [DDE("min_distance_between", null)] public float? minDistanceBetween;
    /// <summary>Nothing comes by itself: a command puts its units in.</summary>
    [DDE("manual_spawn", false)] public bool manualSpawn;
    [DDE("has_timer", false)] public bool hasVisualTimer;
    /// <summary>While it is empty a clock stands in it: so long until the next one comes.</summary>
    [DDE("show_timer_ui", false)] public bool showTimerUi;
    /// <summary>Meanwhile a clock stands over it, with the price of not waiting.</summary>
    [DDE("show_global_timer_ui", false)] public bool showGlobalTimerUi;
    /// <summary>Its units are shown from any distance.</summary>
    [DDE("always_visible", false)] public bool alwaysVisible;
    [DDE("activate_global_timer_on_clear", false)] public bool activateGlobalTimerOnClear;
    [DDE("ignore_distance_to_center", false)] public bool ignoreDistanceToCenter;
    /// <summary>What opening it costs, beside its condition.</summary>
    [DDE("unlock_price", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble>? unlockPrice;
    [DDE("spawn_only_in_reachable", false)] public bool spawnOnlyInReachable;
    /// <summary>On planets a unit comes at least so many seconds after its ring opens.</summary>
    [DDE("min_spawn_sec", 0f)] public float minSpawnSeconds;
    /// <summary>On planets a unit comes at most so many seconds later, so that they don't come all at once.</summary>
    [DDE("max_spawn_sec", 0f)] public float maxSpawnSeconds;
    /// <summary>They come in a ring around the player.</summary>
    [DDE("circular_formation", false)] public bool circularFormation;

    /// <summary>Its units come for a quest only. They share the ring of others.</summary>
    public bool IsOfQuest(CheckedTables tables) => tables.Def.Units.TryGet(unitKey, out var unit) && unit.huntOnlyOnQuest is not null;
}

public enum UnitZoneRarityType
{
    Normal = 0,
    Special = 1,
}

/// <summary>A zone refills, its units appear where they may walk, and nobody is bitten who stands at a building or hunts others.</summary>
sealed class UnitZonesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.UnitZones.Items)
        {
            if (def.globalUnitCount != 0 && def.globalCooldownSeconds is null or { Count: 0 })
                tables.Report(def, "global_unit_count", $"{def.key}: The pool has no cooldown");
            if (!def.isMiniGameZone && def.maxPatrolArea < def.spawnRadius)
                tables.Report(def, "max_patrol_area", $"{def.key}: The patrol area is smaller than the spawn radius");
            if (!tables.Def.Units.TryGet(def.unitKey, out var unit)) continue;
            if (def.manualSpawn && !def.isMiniGameZone && unit is { keepAlive: false, lifetime: <= 0 })
                tables.Report(def, "manual_spawn", $"{def.key}: Who is called goes when one looks away: {unit.key} needs keep_alive");
            if (unit.visibleAttackZone) CheckReach(def, def.maxPatrolArea + unit.detectionRadius, tables);
        }
    }

    static void CheckReach(UnitZoneDef zone, float reach, CheckedTables tables)
    {
        foreach (var building in tables.Def.Constructions.Items)
            if (building.location == zone.location && Vector2.Distance(new Vector2(zone.posX, zone.posZ), new Vector2(building.posX, building.posZ)) < reach + building.radius)
                tables.Report(zone, "pos_x", $"{zone.key}: Who reads the sign of {building.key} is bitten");
        foreach (var other in tables.Def.UnitZones.Items)
            if (other.location == zone.location && other != zone && !other.isMiniGameZone && !other.IsOfQuest(tables) && Vector2.Distance(new Vector2(zone.posX, zone.posZ), new Vector2(other.posX, other.posZ)) < reach + other.maxPatrolArea)
                tables.Report(zone, "pos_x", $"{zone.key}: Who hunts in {other.key} is bitten");
    }
}
