using System.Numerics;

namespace Grellix.Game;

/// <summary>Clods are thrown up and outwards, while one number goes from 0 to 1. What lay farther away flies higher.</summary>
public sealed class GroundExplosionAnimation : Script
{
    public List<Transform> explosionDebriefs = [];

    /// <summary>In the object's space.</summary>
    public Vector3 explosionPosition;
    public float explosionRadius = 6;
    public float explosionForceMax = 10, explosionForceMin = 0.6f;

    /// <summary>How much farther away they land, as a part of how far away they lay.</summary>
    public float spreadAmount = 1;

    /// <summary>How high they are in the course of it.</summary>
    public Curve yBehaviour = static time => MathF.Sin(time * MathF.PI);
    public float animateExplosion;

    readonly List<Flight> flights = [];

    readonly record struct Flight(Transform Clod, Vector3 Start, Vector3 End, float Lift);

    protected override void OnStarted()
    {
        if (explosionDebriefs.Count == 0)
            foreach (var child in Transform.Children) explosionDebriefs.Add(child);
        foreach (var clod in explosionDebriefs)
        {
            var start = clod.LocalPosition;
            var away = start - explosionPosition;
            var share = away.Length() / explosionRadius;
            if (share < 1) share *= explosionForceMin;
            flights.Add(new Flight(clod, start, start + (away with { Y = 0 }) * spreadAmount, explosionForceMax * share));
        }
    }

    protected override void OnFrame()
    {
        var up = yBehaviour(animateExplosion);
        foreach (var (clod, start, end, lift) in flights)
            clod.LocalPosition = Vector3.Lerp(start, end, Math.Clamp(animateExplosion, 0, 1)) + lift * up * Vector3.UnitY;
    }
}
