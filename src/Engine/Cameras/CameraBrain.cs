using System.Numerics;

namespace Grellix.Engine;

public enum CameraBlendKind
{
    Cut,
    EaseInOut,
    EaseOut,
}

/// <summary>How the picture goes over from one virtual camera to the next.</summary>
public readonly record struct CameraBlend(CameraBlendKind Kind, float Seconds)
{
    internal float Share(float seconds) =>
        Kind == CameraBlendKind.Cut || seconds >= Seconds ? 1
        : Kind == CameraBlendKind.EaseOut ? Curves.OutCubic(seconds / Seconds)
        : Curves.Smooth(seconds / Seconds);
}

/// <summary>Shows the current virtual camera through the camera beside it. Whoever runs the place moves it on, once a frame.</summary>
public sealed class CameraBrain : Script
{
    const float ShakesPerSecond = 9;

    /// <summary>What is left of a way by then, nobody notices.</summary>
    const float NearlyThere = 0.9f;

    VirtualCamera? shown;
    CameraView from, view;
    CameraBlend blend;
    float blended, shaken;

    /// <summary>For every later switch. One that is under way stays as it began.</summary>
    public CameraBlend DefaultBlend { get; set; } = new(CameraBlendKind.EaseOut, 2);

    /// <summary>It still comes from another virtual camera. What has its size in the place may look much too large until then.</summary>
    public bool IsOnItsWay => blend.Share(blended) < NearlyThere;

    /// <summary>What is left of its way takes it no longer than that.</summary>
    public void Hurry(float seconds)
    {
        if (IsOnItsWay && blend.Seconds - blended > seconds) (blend, from, blended) = (new CameraBlend(CameraBlendKind.EaseOut, seconds), view, 0);
    }

    public void Update(float seconds)
    {
        if (VirtualCamera.Current is not { } current) return;
        if (current != shown)
        {
            // From the picture on the screen, so that an interrupted blend never jumps. The first one has none.
            (blend, from, blended) = (shown is null ? default : DefaultBlend, view, 0);
            shown = current;
        }
        else blended += seconds;

        var share = blend.Share(blended);
        view = share < 1 ? CameraView.Between(from, current.View, share) : current.View;
        var rotation = view.Rotation;
        Transform.Place(view.Position + Vector3.Transform(Shake(current.shakeAmplitude, seconds), rotation), rotation);
        if (Object.Get<Camera>() is { } camera) camera.angle = view.FieldOfView;
    }

    protected override void OnDisabled() => shown = null;

    Vector3 Shake(float amplitude, float seconds)
    {
        shaken = amplitude > 0 ? shaken + seconds * ShakesPerSecond : 0;
        return amplitude > 0 ? new Vector3(Noise(shaken, 0), Noise(shaken, 2.1f), 0) * amplitude : default;
    }

    /// <summary>Waves whose lengths have no common measure never repeat.</summary>
    static float Noise(float time, float phase) =>
        (MathF.Sin(time + phase) + MathF.Sin(time * 1.618f + phase * 2) + MathF.Sin(time * 2.414f + phase * 3)) / 3;
}
