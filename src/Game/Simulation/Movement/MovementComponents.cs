using System.Numerics;

namespace Grellix.Game;

/// <summary>Where an entity is. The transforms follow it.</summary>
public struct PositionComponent
{
    public Vector3 position;
}

public struct RotationComponent
{
    public Quaternion rotation;
}

/// <summary>Units per second. Who stands still has none.</summary>
public struct VelocityComponent
{
    public Vector3 velocity;
}

public struct SpeedComponent
{
    public float value;
}

/// <summary>The speed an entity is heading for.</summary>
public struct DesiredSpeedComponent
{
    public float value;
}

public struct AccelerationComponent
{
    public float value;
}

/// <summary>For a while an entity gains speed this many times faster.</summary>
public struct AccelerationMultComponent
{
    public float value;
}

/// <summary>The share of the turn still to make that is made in a second.</summary>
public struct RotationSpeedComponent
{
    public float value;
}

/// <summary>The part of the scene that an entity moves.</summary>
public struct TransformComponent
{
    public Transform transform;
}

public struct VisualRootComponent
{
    public Transform visualRoot;
}

public struct ScaleComponent
{
    public Vector3 baseScale;
    public float scale;
    public Transform root;
}

/// <summary>An entity's own object and another one that belongs to it.</summary>
public struct SceneObjectComponent
{
    public SceneObject sceneObject;
    public SceneObject? additionalSceneObject;
}

/// <summary>The creature that the player steers.</summary>
public struct PlayerHeroMarker;

public sealed class TransformProvider : EntityProvider<TransformComponent>
{
    protected override void OnCreated() => component.transform ??= Transform;
}

public sealed class VisualRootProvider : EntityProvider<VisualRootComponent>
{
    protected override void OnCreated() => component.visualRoot ??= Transform;
}
