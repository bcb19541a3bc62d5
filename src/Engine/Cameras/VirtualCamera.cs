using System.Numerics;

namespace Grellix.Engine;

/// <summary>A view that the place offers. Of those whose objects are active, the one switched on last is shown.</summary>
[OwnObject]
public sealed class VirtualCamera : Script
{
    [ThreadStatic] static List<VirtualCamera>? active;

    /// <summary>Vertical, in degrees.</summary>
    public float fieldOfView = 50;

    /// <summary>Stands at this one's place plus the offset. Without it, it stands and looks as its object does.</summary>
    public Transform? follow;

    /// <summary>Along the axes of the world.</summary>
    public Vector3 followOffset;

    public Transform? lookAt;

    /// <summary>So far past what it follows the view is moved, without turning.</summary>
    public Vector3 ahead;

    /// <summary>How far the view trembles, in units.</summary>
    public float shakeAmplitude;

    /// <summary>The one that is shown, or none.</summary>
    public static VirtualCamera? Current => active is { Count: > 0 } ? active[^1] : null;

    internal CameraView View
    {
        get
        {
            if (follow is not { Object.IsAlive: true }) return new CameraView(Transform.Position, Transform.Rotation, fieldOfView);
            var place = follow.Position + ahead + followOffset;
            return new CameraView(place, lookAt is { Object.IsAlive: true } ? Maths.LookRotation(lookAt.Position + ahead - place) : Transform.Rotation, fieldOfView);
        }
    }

    protected override void OnEnabled() => (active ??= []).Add(this);

    protected override void OnDisabled() => active!.Remove(this);
}

readonly record struct CameraView(Vector3 Position, Quaternion Rotation, float FieldOfView)
{
    public static CameraView Between(CameraView from, CameraView to, float share) => new(
        Vector3.Lerp(from.Position, to.Position, share),
        Quaternion.Slerp(from.Rotation, to.Rotation, share),
        from.FieldOfView + (to.FieldOfView - from.FieldOfView) * share);
}
