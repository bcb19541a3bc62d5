using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>An uneven, rounded piece of ground: grass, sand, snow, a puddle.</summary>
public sealed class Patch : FlatShape
{
    /// <summary>So far it runs out in time, of how far it comes and goes along the shore.</summary>
    const float Wash = 1;

    const float UnevenFrom = 0.3f;

    /// <summary>From side to side, and from front to back.</summary>
    public Vector2 size = new(2, 2);

    /// <summary>How uneven it is: 0 gives an ellipse.</summary>
    public float rough = 0.12f;

    /// <summary>Another number gives another outline.</summary>
    public int seed;

    /// <summary>Instead of a size: the curve around the patch, which all points can be seen from its middle.</summary>
    public List<Vector2> points = [];

    /// <summary>How far its edge comes and goes beyond the points, as where water meets the land.</summary>
    public float waves;

    public override Bounds Bounds
    {
        get
        {
            var reach = size / 2 * (1 + rough) + new Vector2(soft);
            foreach (var point in points) reach = Vector2.Max(reach, Vector2.Abs(point) * 1.2f);
            return Around(reach.X, reach.Y);
        }
    }

    /// <summary>Nobody sees corners in a soft edge.</summary>
    protected internal override void Draw(DrawList list)
    {
        if (points.Count > 2)
        {
            var curve = SmoothWay.Through(points.ToArray(), waves > 0 ? 16 : soft > 1 ? 6 : 10, closed: true);
            if (waves > 0) curve = Roll(curve);
            Fill(list.Ground, SmoothWay.FindBends(curve, soft > 1 ? 0.22f : 0.09f).ConvertAll(bend => curve[bend]).ToArray(), waves * Wash);
            return;
        }

        var farthest = 0.03f + 0.04f * soft; // between two corners it may be so far off
        var corners = Math.Clamp((int)(1.6f * MathF.Sqrt(MathF.Max(size.X, size.Y) / farthest)), 16, 56);
        if (rough > UnevenFrom) corners = (int)(corners * (1 + 2 * rough)); // its bays are tight
        Span<Vector2> outline = stackalloc Vector2[corners];
        for (var i = 0; i < outline.Length; i++)
        {
            var angle = i * MathF.Tau / outline.Length;
            var (sin, cos) = MathF.SinCos(angle);
            var wave = MathF.Sin(angle * 2 + seed * 1.7f) * 0.5f + MathF.Sin(angle * 3 + seed * 2.9f) * 0.35f + MathF.Sin(angle * 5 + seed * 4.3f) * 0.15f;
            outline[i] = new Vector2(cos, sin) * size / 2 * (1 + rough * wave);
        }

        Fill(list.Ground, outline);
    }

    /// <summary>Moves the edge outward, here more and there less.</summary>
    Vector2[] Roll(Vector2[] curve)
    {
        var rolled = new Vector2[curve.Length];
        var (length, side) = (0f, 0f);
        for (var i = 0; i < curve.Length; i++) side += Cross(curve[i], curve[(i + 1) % curve.Length]);
        for (var i = 0; i < curve.Length; i++)
        {
            var (before, after) = (curve[(i + curve.Length - 1) % curve.Length], curve[(i + 1) % curve.Length]);
            var way = Vector2.Normalize(after - before) * MathF.Sign(side);
            var wave = 1.6f + MathF.Sin(length * 0.42f) + 0.5f * MathF.Sin(length * 0.19f);
            rolled[i] = curve[i] + new Vector2(way.Y, -way.X) * waves * wave;
            length += Vector2.Distance(curve[i], after);
        }

        return rolled;
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
