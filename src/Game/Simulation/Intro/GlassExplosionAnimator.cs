using System.Numerics;

namespace Grellix.Game;

/// <summary>Pieces of glass fly apart and settle, while one number goes from 0 to 1.</summary>
public sealed class GlassExplosionAnimator : Script
{
    /// <summary>Without any: all that the object holds.</summary>
    public List<Transform> glassFragments = [];

    /// <summary>Holds, in the same order, the pieces as they lie afterwards.</summary>
    public Transform settled = null!;

    /// <summary>The middle of the blast, in the object's space, and how far the pieces fly from it.</summary>
    public Vector3 explosionPos;
    public float radius = 8;
    public float animateExplosion;

    /// <summary>The part of the time until they are farthest away.</summary>
    public float midPointTime = 0.5f;

    /// <summary>How they rock when they have landed: in degrees, and times a second.</summary>
    public float swayAmplitude = 45, swayFrequency = 2, swayDamping = 2;
    public bool enableFragmentSpin = true;

    readonly List<Flight> flights = [];
    float swayTime;
    bool wasExploded;

    readonly record struct Flight(Transform Piece, Vector3 Start, Vector3 Middle, Vector3 End, Quaternion StartTurn, Quaternion EndTurn);

    protected override void OnStarted()
    {
        if (glassFragments.Count == 0)
            foreach (var child in Transform.Children) glassFragments.Add(child);
        var ends = settled.Children;
        for (var i = 0; i < glassFragments.Count && i < ends.Count; i++)
        {
            var piece = glassFragments[i];
            var start = piece.LocalPosition;
            flights.Add(new Flight(piece, start, Maths.Direction(start - explosionPos) * radius, Transform.ToLocal(ends[i].Position), piece.LocalRotation, ends[i].LocalRotation));
        }
    }

    protected override void OnFrame()
    {
        var there = Math.Clamp(animateExplosion / midPointTime, 0, 1);
        var down = Math.Clamp((animateExplosion - midPointTime) / (1 - midPointTime), 0, 1);
        var sway = Sway();
        foreach (var (piece, start, middle, end, startTurn, endTurn) in flights)
        {
            piece.LocalPosition = Vector3.Lerp(Vector3.Lerp(start, middle, there), end, down);
            var turn = Quaternion.Lerp(startTurn, endTurn, down);
            piece.LocalRotation = sway == 0 ? turn : Quaternion.CreateFromAxisAngle(Vector3.Transform(Vector3.UnitY, endTurn), sway) * turn;
        }
    }

    float Sway()
    {
        if (!enableFragmentSpin || animateExplosion < 1)
        {
            (swayTime, wasExploded) = (0, false);
            return 0;
        }

        if (wasExploded) swayTime += Clock.DeltaTime;
        wasExploded = true;
        return swayAmplitude * (MathF.PI / 180) * MathF.Exp(-swayTime * swayDamping) * MathF.Sin(swayTime * swayFrequency * MathF.Tau);
    }
}
