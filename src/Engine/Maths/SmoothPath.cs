/*
 * Measures the curve once at evenly spaced places and keeps the distance walked up to each. At
 * searches this table for a share of the length and turns it into a place for AtPart, which counts
 * in parts: 1.25 is a quarter into the second.
 */
using System.Numerics;

namespace Grellix.Engine;

/// <summary>A curve through all its points (Catmull-Rom) that is walked at an even speed.</summary>
public sealed class SmoothPath
{
    const int SamplesPerPart = 10;

    readonly Vector3[] points;
    readonly float[] lengths;

    /// <param name="points">At least one.</param>
    public SmoothPath(params ReadOnlySpan<Vector3> points)
    {
        this.points = points.ToArray();
        // Three points give 21 entries, the first being 0; a single point gives one, and Length is
        // 0.
        lengths = new float[(points.Length - 1) * SamplesPerPart + 1];
        var last = points[0];
        for (var i = 1; i < lengths.Length; i++)
        {
            var next = AtPart((float)i / SamplesPerPart);
            lengths[i] = lengths[i - 1] + Vector3.Distance(last, next);
            last = next;
        }
    }

    public float Length => lengths[^1];

    /// <summary>The point at a share of the length, from 0 to 1.</summary>
    public Vector3 At(float share)
    {
        if (share <= 0 || Length == 0) return points[0];
        if (share >= 1) return points[^1];

        var goal = share * Length;
        var next = Array.BinarySearch(lengths, goal);
        // The complement is the first entry beyond the goal, which thus lies between next - 1 and
        // next.
        if (next < 0) next = ~next;
        if (next == 0) return points[0];
        // With next 13 and the goal midway between its entries: (12 + 0.5) / 10 = 1.25.
        return AtPart((next - 1 + (goal - lengths[next - 1]) / (lengths[next] - lengths[next - 1])) / SamplesPerPart);
    }

    Vector3 AtPart(float place)
    {
        // The very end belongs to the last part, with share 1.
        var part = Math.Min((int)place, points.Length - 2);
        var share = place - part;
        var (from, to) = (points[part], points[part + 1]);
        // An end has no neighbour, so the other point is mirrored: from 1 and to 3 give -1.
        var before = part > 0 ? points[part - 1] : from * 2 - to;
        var after = part + 2 < points.Length ? points[part + 2] : to * 2 - from;
        return SmoothWay.At(before, from, to, after, share);
    }
}
