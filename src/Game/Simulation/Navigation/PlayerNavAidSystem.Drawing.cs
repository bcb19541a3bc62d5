/*
 * Turns a walkable path into the smooth line of arrows for one target. Draw searches the path, has
 * its corners bent, spaces and thins them, leads a curve through the rest, cuts it off near both
 * ends and drops points that a straight line can spare. The lists between these steps are shared
 * by the targets and overwritten by each drawing; what lasts is in the target and its line.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>The curve along which the arrows lie.</summary>
public sealed partial class PlayerNavAidSystem
{
    /// <summary>Around the player and the target, to each side.</summary>
    const float FreeEnds = 2.25f;

    /// <summary>Nor do they begin on the creature's face.</summary>
    const float FreeStart = 8;

    const float LineHeight = 2, CornerDistance = 6, PieceLength = 7.5f, Tolerance = 0.1f, FadeOffset = 5;

    /// <summary>
    /// EdgeOf searches with this path too, so its corners and length hold only until the next
    /// search.
    /// </summary>
    readonly GroundPath path = new();
    readonly List<Vector3> bends = [], corners = [], curve = [], tangents = [];
    readonly WayAlongPaths paths = new(world);
    readonly WayRoundBiters biters = new(world);

    static void Clear(NavSystemTarget target)
    {
        target.rend.points.Clear();
        target.drawnFor = null;
    }

    /// <summary>Searches no way while nothing has moved.</summary>
    void Draw(NavSystemTarget target, Vector3 position, NavAgent agent)
    {
        // The target's place is no part of this, so whoever moves targetPos must also set drawnFor
        // to null, as FollowHerd does.
        var situation = (position, world.Ground.Builds);
        if (target.drawnFor == situation) return;
        Clear(target);
        // Set after Clear, which empties it, and before the search, so that a failed search isn't
        // repeated until the player or the ground changes.
        target.drawnFor = situation;
        if (target.distance <= float.Epsilon || !agent.PathTo(target.targetPos, path)) return;
        target.left = path.Length;
        paths.Bend(path.Corners);
        biters.Bend(path.Corners);

        if (path.Corners.Count < 3)
        {
            corners.Clear();
            corners.AddRange([position, (position + target.targetPos) / 2, target.targetPos]);
        }
        else
        {
            SpaceEvenly(path.Corners, bends);
            ApproximatePositions(bends, CornerDistance, corners);
        }

        CalculatePositions(corners, target.loop, target.resolution, curve, tangents, LineHeight);
        var points = target.rend.points;
        foreach (var point in curve)
            if (!IsNear(point, position, FreeStart) && !IsNear(point, target.targetPos, FreeEnds)) points.Add(point);

        var look = target.rend.Material;
        if (points.Count > 0 && look.Has("_FromPos") && look.Has("_ToPos") && look.Has("_DistanceThreshold") && look.Has("_Animate"))
        {
            look.Set("_FromPos", new Vector4(points[0] - FadeOffset * Vector3.UnitX, 0));
            look.Set("_ToPos", new Vector4(points[^1], 0));
        }

        Simplify(points, Tolerance);
    }

    /// <summary>
    /// A box, not a ball. The curve's LineHeight of 2 counts as well: were it above FreeEnds, on
    /// level ground nothing would be cut off at the target.
    /// </summary>
    static bool IsNear(Vector3 point, Vector3 centre, float free)
    {
        var away = Vector3.Abs(point - centre);
        return away.X <= free && away.Y <= free && away.Z <= free;
    }

    /// <summary>Leaves out corners that lie close before the next one.</summary>
    public static void ApproximatePositions(List<Vector3> vectors, float threshold, List<Vector3> kept)
    {
        kept.Clear();
        kept.Add(vectors[0]);
        // Measures to the next point, not to the last one kept. A straight way of 10 comes in as
        // 0, 5 and 10; 5 isn't above the threshold of 6, so the middle goes and a straight line is
        // left.
        for (var i = 1; i < vectors.Count - 1; i++)
            if (Vector3.Distance(vectors[i + 1], vectors[i]) > threshold) kept.Add(vectors[i]);
        if (vectors.Count > 2) kept.Add(vectors[^1]);
    }

    /// <summary>Beside a far point the curve would swing out around a near one, and of two bends round a tree one would be left out.</summary>
    static void SpaceEvenly(List<Vector3> way, List<Vector3> spaced)
    {
        spaced.Clear();
        spaced.Add(way[0]);
        var length = 0f;
        for (var i = 1; i < way.Count; i++) length += Vector3.Distance(way[i - 1], way[i]);
        // Rounding down makes the steps longer, never shorter, than PieceLength, except on ways
        // under 15, which still get two. A way of 40 gives 5 steps of 8, one of 10 gives 2 of 5.
        var step = length / MathF.Max(2, MathF.Floor(length / PieceLength));
        var left = step; // to the next point
        for (var i = 1; i < way.Count; i++)
        {
            var piece = Vector3.Distance(way[i - 1], way[i]);
            for (; left < piece; left += step) spaced.Add(Vector3.Lerp(way[i - 1], way[i], left / piece));
            // What is left of a step carries over the corner, so distances are counted along the
            // whole way. It is never below zero, so a piece without length adds nothing and isn't
            // divided by.
            left -= piece;
        }

        // The steps add up to the whole length, so rounding decides whether a point lands just
        // before the end. It would double the end, which is added anyway.
        if (Vector3.Distance(spaced[^1], way[^1]) < step / 2) spaced.RemoveAt(spaced.Count - 1);
        spaced.Add(way[^1]);
    }

    /// <summary>Leads a smooth curve through points.</summary>
    public static void CalculatePositions(List<Vector3> points, bool closedLoop, int curveResolution, List<Vector3> curveCoordinates, List<Vector3> tangents, float yOffset)
    {
        curveCoordinates.Clear();
        tangents.Clear();
        var count = points.Count;
        var segments = closedLoop ? count : count - 1;
        for (var i = 0; i < segments; i++)
        {
            var (start, end) = (points[i], points[(i + 1) % count]);
            // Each inner point gets half the way between its two neighbours as tangent, the same
            // from both sides, so the curve has no kink there. An open end has only one neighbour
            // and takes the straight piece.
            var startTangent = i > 0 ? (end - points[i - 1]) / 2 : closedLoop ? (end - points[^1]) / 2 : end - start;
            var endTangent = closedLoop || i < count - 2 ? (points[(i + 2) % count] - start) / 2 : end - start;
            // A segment stops short of its end, because the next one begins there. Only the last
            // must reach it: with 30 points it counts to 29/29, the others to 29/30. The minimum
            // of 1 avoids dividing zero by zero at a resolution of 1.
            var steps = Math.Max(1, i == segments - 1 ? curveResolution - 1 : curveResolution);
            for (var j = 0; j < curveResolution; j++)
            {
                curveCoordinates.Add(Interpolate(start, end, startTangent, endTangent, (float)j / steps, out var tangent) + yOffset * Vector3.UnitY);
                tangents.Add(tangent);
            }
        }
    }

    public static Vector3 Interpolate(Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent, float t, out Vector3 tangent)
    {
        var square = t * t;
        tangent = (6 * square - 6 * t) * start + (3 * square - 4 * t + 1) * startTangent + (6 * t - 6 * square) * end + (3 * square - 2 * t) * endTangent;
        return Interpolate(start, end, startTangent, endTangent, t);
    }

    public static Vector3 Interpolate(Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent, float t)
    {
        // Cubic Hermite weights: t = 0 gives the start, t = 1 the end, and t = 0.5 half of each
        // plus an eighth of the difference between the tangents.
        var (square, cube) = (t * t, t * t * t);
        return (2 * cube - 3 * square + 1) * start + (cube - 2 * square + t) * startTangent + (3 * square - 2 * cube) * end + (cube - square) * endTangent;
    }

    /// <summary>Drops points as long as the line stays within the tolerance of where it was.</summary>
    static void Simplify(List<Vector3> points, float tolerance)
    {
        var kept = 1;
        for (var from = 0; from < points.Count - 1;)
        {
            var to = from + 1;
            while (to + 1 < points.Count && Fits(from, to + 1)) to++;
            // Writing in place is possible because kept never exceeds to, so no point is
            // overwritten before it is read. The first and last points stay, and an empty list
            // passes through untouched.
            points[kept++] = points[to];
            from = to;
        }

        if (kept < points.Count) points.RemoveRange(kept, points.Count - kept);

        // Tests every point between the two, not only the newest, as a longer line may leave an
        // earlier one too far aside. Neighbours have none between them, so each round moves on.
        bool Fits(int from, int to)
        {
            var way = Maths.Direction(points[to] - points[from]);
            for (var i = from + 1; i < to; i++)
            {
                var away = points[i] - points[from];
                if ((away - way * Vector3.Dot(away, way)).Length() > tolerance) return false;
            }

            return true;
        }
    }
}
