using System.Numerics;

namespace Grellix.Game;

/// <summary>Where units come from: a zone or a farm.</summary>
public struct UnitSpawnerBaseComponent
{
    public Entity selfEntity;
    public Vector3 position;
    public Vector3 spawnBox;
    public Vector3 patrolBox;
    public SpawnerType type;
    public string key;
    public float spawnRadius;

    /// <summary>Its units that are in the world, in the order in which they came.</summary>
    public List<Entity> units;
}

public struct UnitZoneComponent
{
    public string key;
    public Vector3 position;

    /// <summary>In which of several ways its units take fright this time.</summary>
    public int scaredAnimIndex;
    public UnitZoneModel model;
}

/// <summary>Belongs to the part of the location where the player is, or to all parts.</summary>
public struct InLocationZoneMarker;

public struct UnitZoneActiveMarker;

public struct UnitZoneUnlockedMarker;

/// <summary>Near the view, or kept visible. Only then its units are in the world.</summary>
public struct UnitZoneVisibleMarker;

/// <summary>Visible wherever the camera is.</summary>
public struct UnitZoneKeepVisibleMarker;

/// <summary>Visible because something shows it.</summary>
public struct UnitZoneKeepVisibleFocusedMarker;

/// <summary>No unit is left.</summary>
public struct UnitZoneClearedMarker;

/// <summary>No unit is left, and none waits to appear.</summary>
public struct UnitZoneExpiredMarker;

/// <summary>Its pool is empty, too, and refills after a longer time.</summary>
public struct UnitZoneGlobalClearedMarker;

/// <summary>Shows in the world when the next unit comes.</summary>
public struct UnitZoneHasVisualTimerMarker;

/// <summary>Shows when the pool is refilled.</summary>
public struct UnitZoneHasVisualGlobalTimerMarker;

public struct UnitZoneHeroInsideMarker;

/// <summary>So many seconds it scares nobody.</summary>
public struct UnitZoneScaredCooldownComponent
{
    public float remainingTime;
}

/// <summary>Belongs to the planet minigame.</summary>
public struct MinigameComponent;

/// <summary>The last unit of a zone is gone.</summary>
public readonly record struct UnitZoneClearedEventData(Entity entity);
