using System.Numerics;
using Clipper2Lib;

namespace Grellix.Engine;

/// <summary>An outline on the ground: a circle, a box or a polygon, placed by its object.</summary>
public abstract class GroundShape : Script
{
    /// <summary>More than 0: a circle.</summary>
    public float radius;

    /// <summary>A box: its size along the object's x axis.</summary>
    public float width;

    /// <summary>A box: its size along the object's z axis.</summary>
    public float depth;

    /// <summary>A polygon: x and z of its corners.</summary>
    public List<Vector2> points = [];

    Ground? ground;
    int seenVersion;

    internal int BuiltVersion { get; private set; }

    private protected bool HasShape => radius > 0 || width > 0 || points.Count > 0;

    internal void AddOutline(Paths64 paths)
    {
        BuiltVersion = seenVersion = Transform.Version;
        MakeOutline(paths);
    }

    /// <summary>True when it has moved and come to rest, so that a house which grows is cut out once.</summary>
    internal bool HasSettledElsewhere()
    {
        var version = Transform.Version;
        var isAtRest = version == seenVersion;
        seenVersion = version;
        return isAtRest && version != BuiltVersion;
    }

    private protected abstract void MakeOutline(Paths64 paths);

    private protected void AddOwnShape(Paths64 paths, float margin)
    {
        if (radius > 0) Outline.AddCircle(paths, Transform, radius, margin);
        else if (points.Count > 0) Outline.AddPolygon(paths, Transform, points, margin);
        else Outline.AddBox(paths, Transform, new Vector2(-width / 2, 0), new Vector2(width / 2, 0), depth / 2, margin);
    }

    protected override void OnEnabled()
    {
        ground = World.Default.Ground;
        ground.Add(this);
    }

    protected override void OnDisabled() => ground!.Remove(this);
}

/// <summary>Where one can walk. All such shapes of a place are united.</summary>
public sealed class GroundArea : GroundShape
{
    readonly Paths64 outline = [];
    Rect64 bounds;
    int outlineVersion = -1;

    internal bool Covers(Point64 point)
    {
        if (outlineVersion != Transform.Version)
        {
            outline.Clear();
            AddOwnShape(outline, 0);
            (bounds, outlineVersion) = (Clipper.GetBounds(outline), Transform.Version);
        }

        return outline.Count > 0 && bounds.Contains(point) && Clipper.PointInPolygon(point, outline[0]) != PointInPolygonResult.IsOutside;
    }

    /// <summary>Whether it is round, and a point is in it or so far beyond. One walks on a few corners of it, but sees a circle.</summary>
    internal bool IsRoundAt(Vector3 point, float beyond) => radius > 0 && ((point - Transform.Position) with { Y = 0 }).Length() <= Outline.Reach(Transform, radius, beyond);

    private protected override void MakeOutline(Paths64 paths) => AddOwnShape(paths, 0);
}

/// <summary>Closes the ground under a wall, a door or a house while it is switched on. Without a shape of its own it takes the solid colliders of the object and all below.</summary>
public sealed class GroundBlocker : GroundShape
{
    /// <summary>How far walkers keep away from it.</summary>
    public float margin = 1;

    /// <summary>From its middle to where one can walk again. 0: it isn't round.</summary>
    internal float RoundReach => radius > 0 ? Outline.Reach(Transform, radius, margin) : 0;

    private protected override void MakeOutline(Paths64 paths)
    {
        if (HasShape)
        {
            AddOwnShape(paths, margin);
            return;
        }

        foreach (var collider in Object.GetAllBelow<Collider>())
        {
            if (collider.trigger || !collider.Enabled) continue;
            var at = collider.Transform;
            switch (collider)
            {
                case CircleCollider circle: Outline.AddCircle(paths, at, circle.radius, margin); break;
                case BoxCollider box: Outline.AddBox(paths, at, new Vector2(-box.width / 2, 0), new Vector2(box.width / 2, 0), box.depth / 2, margin); break;
                case SegmentCollider segment: Outline.AddBox(paths, at, segment.from, segment.to, 0, Math.Max(margin, 0.1f)); break;
            }
        }
    }
}

/// <summary>Shapes of objects as polygons on the ground, all turning the same way. The margin is the same however the object is scaled.</summary>
static class Outline
{
    const int RoundCorners = 12;

    /// <summary>So turned, no side lies straight across any of the eight ways that keys steer: nobody stops dead at a tree.</summary>
    const float Turned = 0.25f;

    public static float Reach(Transform at, float radius, float margin) => radius * Math.Max(Math.Abs(at.Scale.X), Math.Abs(at.Scale.Z)) + margin;

    public static void AddCircle(Paths64 paths, Transform at, float radius, float margin)
    {
        var centre = Flat(at.Position);
        var reach = Reach(at, radius, margin);
        var outline = new Path64(RoundCorners);
        for (var i = 0; i < RoundCorners; i++)
        {
            var (sin, cos) = MathF.SinCos((i + Turned) * MathF.Tau / RoundCorners);
            outline.Add(GroundMesh.ToPoint(centre + new Vector2(cos, sin) * reach));
        }

        paths.Add(outline);
    }

    public static void AddBox(Paths64 paths, Transform at, Vector2 from, Vector2 to, float halfDepth, float margin)
    {
        var (start, end) = (Place(at, from), Place(at, to));
        if (Vector2.DistanceSquared(start, end) < 1e-6f) return;
        var ahead = Vector2.Normalize(end - start);
        var aside = new Vector2(-ahead.Y, ahead.X) * (halfDepth * Math.Abs(at.Scale.Z) + margin);
        (start, end) = (start - ahead * margin, end + ahead * margin);
        paths.Add([GroundMesh.ToPoint(start - aside), GroundMesh.ToPoint(end - aside), GroundMesh.ToPoint(end + aside), GroundMesh.ToPoint(start + aside)]);
    }

    public static void AddPolygon(Paths64 paths, Transform at, List<Vector2> points, float margin)
    {
        var outline = new Path64(points.Count);
        foreach (var point in points) outline.Add(GroundMesh.ToPoint(Place(at, point)));
        if (!Clipper.IsPositive(outline)) outline.Reverse();
        if (margin == 0) paths.Add(outline);
        else paths.AddRange(Clipper.InflatePaths([outline], GroundMesh.ToLength(margin), JoinType.Miter, EndType.Polygon));
    }

    static Vector2 Place(Transform at, Vector2 point) => Flat(at.ToWorld(new Vector3(point.X, 0, point.Y)));

    static Vector2 Flat(Vector3 point) => new(point.X, point.Z);
}
