using System.Numerics;

namespace Grellix.Game;

/// <summary>A hero has drained a unit, which now flies to it.</summary>
public readonly record struct UnitCatchEvent(Entity entityId, Vector3 unitPosition, Vector3 heroPosition, string unitZoneKey, string unitKey, string heroGuid);

public readonly record struct UnitMaxCatchTimeExceededEvent(string unitKey, Entity unitEntityId, Entity catcherEntityId);

/// <summary>A caught unit sets out on its flight.</summary>
public readonly record struct UnitCaughtEvent(Entity catcherHeroEntityId, Entity caughtUnitEntityId);

/// <summary>It has arrived.</summary>
public readonly record struct UnitEatenEvent(string unitKey, Entity catcherHeroEntityId, Entity eatenUnitId, bool disableEffects);

public readonly record struct UnitEatenOnDifferentPlanetEvent(string unitKey);

/// <summary>Asks for a unit.</summary>
public readonly record struct UnitSpawnRequestedEventData(Entity spawnerEntity, string spawnerKey, string unitKey, Vector3 position, int spawnIndex);

public readonly record struct UnitSpawnedEventData(string key, Entity spawnerEntity, Entity unitEntity);

public readonly record struct UnitDestroyRequestedEventData(Entity entityId);

public readonly record struct UnitDestroyedEventData;
