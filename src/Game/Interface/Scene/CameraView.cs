/*
 * Keeps one camera for each type, so that code can find it without knowing its object. A
 * CameraView fetches its camera when created, registers it when started and takes it out when
 * destroyed.
 */
namespace Grellix.Game;

public enum CameraType
{
    World,
    UI,
}

/// <summary>The cameras of the place by what they are for.</summary>
public static class CameraUtils
{
    /// <summary>
    /// Made on first use in each thread, so a camera registered on one thread isn't found from
    /// another.
    /// </summary>
    [field: ThreadStatic]
    public static Dictionary<CameraType, Camera> Cameras => field ??= [];

    /// <summary>The first one of a type stays.</summary>
    public static void RegisterCamera(CameraType cameraType, Camera camera)
    {
        if (!Cameras.TryAdd(cameraType, camera)) Log.Error($"There is a camera of type {cameraType} already");
    }

    public static void UnregisterCamera(CameraType cameraType) => Cameras.Remove(cameraType);

    public static Camera? GetCamera(CameraType cameraType) => Cameras.GetValueOrDefault(cameraType);
}

/// <summary>Makes the camera beside it known.</summary>
public sealed class CameraView : Script
{
    public CameraType cameraType;

    Camera? cameraView;

    protected override void OnCreated() => cameraView = Object.Get<Camera>();

    protected override void OnStarted()
    {
        if (cameraView is not null) CameraUtils.RegisterCamera(cameraType, cameraView);
    }

    protected override void OnDestroyed()
    {
        // A second camera of the type was refused, and must not remove the first one's entry.
        if (cameraView is not null && CameraUtils.GetCamera(cameraType) == cameraView) CameraUtils.UnregisterCamera(cameraType);
    }
}
