using System.Numerics;

namespace Grellix.Engine;

/// <summary>Smooth ways through given points.</summary>
static class SmoothWay
{
    /// <summary>A curve that passes all points, with so many steps from one to the next.</summary>
    public static Vector2[] Through(ReadOnlySpan<Vector2> points, int steps, bool closed = false)
    {
        var flat = new Vector3[points.Length];
        for (var i = 0; i < flat.Length; i++) flat[i] = new Vector3(points[i], 0);
        return Array.ConvertAll(Through(flat, steps, closed), static point => new Vector2(point.X, point.Y));
    }

    public static Vector3[] Through(ReadOnlySpan<Vector3> points, int steps, bool closed = false)
    {
        var count = points.Length;
        if (count < 3 && !closed) return points.ToArray();

        var parts = closed ? count : count - 1;
        var curve = new Vector3[parts * steps + (closed ? 0 : 1)];
        for (var i = 0; i < parts; i++)
        {
            var (b, c) = (points[i], points[(i + 1) % count]);
            var a = i > 0 || closed ? points[(i + count - 1) % count] : b + (b - c);
            var d = i + 2 < count || closed ? points[(i + 2) % count] : c + (c - b);
            for (var s = 0; s < steps; s++) curve[i * steps + s] = At(a, b, c, d, s / (float)steps);
        }

        if (!closed) curve[^1] = points[^1];
        return curve;
    }

    /// <summary>The points that a curve needs to look the same: none where it runs straight on. With the first and the last one.</summary>
    /// <param name="curve">The curve.</param>
    /// <param name="farthest">So far it may be off.</param>
    public static List<int> FindBends(ReadOnlySpan<Vector2> curve, float farthest)
    {
        var bends = new List<int> { 0 };
        for (var i = 2; i < curve.Length; i++)
            if (!IsStraight(curve[bends[^1]..(i + 1)], farthest)) bends.Add(i - 1);
        if (curve.Length > 1) bends.Add(curve.Length - 1);
        return bends;
    }

    static bool IsStraight(ReadOnlySpan<Vector2> part, float farthest)
    {
        var way = part[^1] - part[0];
        var length = way.Length();
        if (length <= farthest) return false;
        foreach (var point in part)
            if (MathF.Abs(way.X * (point.Y - part[0].Y) - way.Y * (point.X - part[0].X)) > farthest * length) return false;
        return true;
    }

    /// <summary>Between the middle two of four points.</summary>
    public static Vector3 At(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) => 0.5f * (2 * b + (c - a) * t
        + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
}
