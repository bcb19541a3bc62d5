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
}

public struct UnitZoneComponent
{
    public string key;
    public Vector3 position;
    public int scaredAnimIndex;
    public UnitZoneModel model;
}

/// <summary>Belongs to the part of the location where the player is, or to all parts.</summary>
public struct InLocationZoneMarker;
