using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A way along the ground, smooth through its points and with round ends. Where it is still and meets others of its colour, they flow together.</summary>
public sealed class Path : FlatShape
{
    const int Steps = 8, RoundSteps = 5;

    /// <summary>Between two corners its edge may be so far off.</summary>
    const float Farthest = 0.08f;

    /// <summary>In the object's space. Their height doesn't count.</summary>
    public List<Vector3> points = [];
    public float width = 4;

    /// <summary>How much its width varies.</summary>
    public float rough = 0.06f;

    public override Bounds Bounds
    {
        get
        {
            var bounds = Bounds.None;
            foreach (var point in points) bounds = bounds.With(point with { Y = 0 });
            var reach = new Vector3(width, 0, width);
            return new Bounds(bounds.Min - reach, bounds.Max + reach).Transformed(Transform.Matrix);
        }
    }

    protected internal override void Draw(DrawList list)
    {
        if (points.Count < 2) return;

        var curve = SmoothWay.Through(points.ToArray(), Steps);
        var left = new List<Vector2>();
        var right = new List<Vector2>();
        void Add(Vector3 at, Vector2 way, float half)
        {
            var side = new Vector2(-way.Y, way.X) * half;
            left.Add(new Vector2(at.X, at.Z) + side);
            right.Add(new Vector2(at.X, at.Z) - side);
        }

        var length = 0f;
        for (var i = 0; i < curve.Length; i++)
        {
            if (i > 0) length += Vector3.Distance(curve[i], curve[i - 1]);
            var step = curve[Math.Min(i + 1, curve.Length - 1)] - curve[Math.Max(i - 1, 0)];
            var way = Vector2.Normalize(new Vector2(step.X, step.Z));
            var half = width / 2 * (1 + rough * MathF.Sin(length / width * 2.3f));
            if (i == 0) Round(curve[i], way, width / 2, 0);
            Add(curve[i], way, half);
            if (i == curve.Length - 1) Round(curve[i], way, half, 1);
        }

        var (one, other) = (left.ToArray(), right.ToArray());
        int[] bends = [.. SmoothWay.FindBends(one, Farthest).Union(SmoothWay.FindBends(other, Farthest)).Order()];
        Fill(list.Ground, Array.ConvertAll(bends, bend => one[bend]), Array.ConvertAll(bends, bend => other[bend]), closed: false);

        void Round(Vector3 at, Vector2 way, float half, int end)
        {
            for (var s = 1; s < RoundSteps; s++)
            {
                var (sin, cos) = MathF.SinCos((end == 0 ? s : RoundSteps - s) * MathF.PI / 2 / RoundSteps);
                var along = way * half * cos * (end == 0 ? -1 : 1);
                Add(at + new Vector3(along.X, 0, along.Y), way, half * sin);
            }
        }
    }
}
