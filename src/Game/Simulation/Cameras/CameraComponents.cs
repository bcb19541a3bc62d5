using System.Numerics;

namespace Grellix.Game;

/// <summary>The camera that shows the place, and the rectangle of ground that it sees.</summary>
public struct MainCameraComponent
{
    public float followDealy;
    public Vector3 targetAngle;
    public Vector3 posOffset;
    public Camera camera;
    public Vector3 boundsMin;
    public Vector3 boundsMax;
}

/// <summary>The view that follows the player, and how far from it.</summary>
public struct PlayerCameraComponent
{
    public VirtualCamera camera;
    public Vector3 followOffset;
}

/// <summary>How strongly the player's view trembles: the power, from 0 to 1, of the widest swing.</summary>
public struct CameraShakeComponent
{
    public float currentPower;
    public float maxAmplitude;
}

public struct CameraRigBrainComponent
{
    public CameraBrain brain;
}

/// <summary>Something that tilts to face the camera.</summary>
public struct LookAtCameraComponent
{
    public Transform root;
}

/// <summary>The entity that the player's view follows.</summary>
public struct CameraTargetMarker;

/// <summary>A view that is put before whatever is to be shown.</summary>
public struct FocusCameraComponent
{
    public VirtualCamera virtualCamera;
    public Transform root;
}

/// <summary>How large a thing is for the view that shows it.</summary>
public struct FocusScaleComponent
{
    public Vector3 scale;
}

/// <summary>What a focus camera shows.</summary>
public struct FocusCameraTargetMarker
{
    public Entity entity;

    /// <summary>Else the view rests where it was at first.</summary>
    public bool follows;

    /// <summary>Where the player's creature may stand before a building, to be seen with it.</summary>
    public readonly Vector3? Stage => entity.IsAlive && entity.Has<ConstructionComponent>() && entity.TryGet<SceneObjectComponent>(out var building) ? building.sceneObject.Get<ConstructionConfig>()?.stage?.Position : null;

    public readonly Vector3 Position => entity.IsAlive && entity.TryGet<PositionComponent>(out var position) ? position.position : default;

    public readonly Vector3 Scale =>
        !entity.IsAlive ? Vector3.One
        : entity.TryGet<FocusScaleComponent>(out var focus) ? focus.scale
        : entity.TryGet<ScaleComponent>(out var own) ? new Vector3(own.scale)
        : Vector3.One;
}

public sealed class MainCameraProvider : EntityProvider<MainCameraComponent>
{
    protected override void OnCreated() => component.camera ??= Object.Get<Camera>()!;
}

public sealed class CameraRigBrainProvider : EntityProvider<CameraRigBrainComponent>
{
    protected override void OnCreated() => component.brain ??= Object.Get<CameraBrain>()!;
}

public sealed class PlayerCameraProvider : EntityProvider<PlayerCameraComponent>
{
    protected override void OnCreated() => component.camera ??= Object.Get<VirtualCamera>()!;

    /// <summary>Until something changes it, the view keeps its base offset.</summary>
    protected override void Initialize() => Data.camera.followOffset = Data.followOffset;
}

public sealed class CameraShakeProvider : EntityProvider<CameraShakeComponent>;

public sealed class FocusCameraProvider : EntityProvider<FocusCameraComponent>
{
    protected override void OnCreated() => component.root ??= Transform;
}

public sealed class LookAtCameraProvider : EntityProvider<LookAtCameraComponent>
{
    protected override void OnCreated() => component.root ??= Transform;
}
