using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A way along the ground, smooth through its points and with round ends. Where it is still and meets others of its colour, they flow together.</summary>
public sealed class Path : GroundMark
{
    const int Steps = 8, RoundSteps = 5;

    /// <summary>Between two corners its edge may be so far off.</summary>
    const float Farthest = 0.08f;

    /// <summary>How fast its width varies. It is the same for all, so a way keeps within its edge.</summary>
    const float Wave = 4.5f;

    /// <summary>In the object's space. Their height doesn't count.</summary>
    public List<Vector3> points = [];
    public float width = 4;

    /// <summary>How much its width varies.</summary>
    public float rough = 0.06f;

    /// <summary>One walks on it, and whoever is shown the way somewhere is led along it.</summary>
    public bool leads;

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

    private protected override bool IsListed => leads;

    /// <summary>Its middle line in the world.</summary>
    public Vector3[] Line() => Array.ConvertAll(SmoothWay.Through(points.ToArray(), Steps), point => Vector3.Transform(point, Transform.Matrix));

    protected internal override void Draw(DrawList list)
    {
        if (points.Count < 2) return;

        var curve = SmoothWay.Through(points.ToArray(), Steps);
        var rows = new List<Row>();
        void Add(Vector3 at, Vector2 way, float half)
        {
            var side = new Vector2(-way.Y, way.X);
            rows.Add(RowOf(new Vector2(at.X, at.Z), side, -side, half));
        }

        var length = 0f;
        for (var i = 0; i < curve.Length; i++)
        {
            if (i > 0) length += Vector3.Distance(curve[i], curve[i - 1]);
            var step = curve[Math.Min(i + 1, curve.Length - 1)] - curve[Math.Max(i - 1, 0)];
            var way = Vector2.Normalize(new Vector2(step.X, step.Z));
            var half = width / 2 * (1 + rough * MathF.Sin(length / Wave));
            if (i == 0) Round(curve[i], way, half, 0);
            Add(curve[i], way, half);
            if (i == curve.Length - 1) Round(curve[i], way, half, 1);
        }

        var (left, right) = (rows.ConvertAll(static row => row.LeftEnd).ToArray(), rows.ConvertAll(static row => row.RightEnd).ToArray());
        int[] bends = [.. SmoothWay.FindBends(left, Farthest).Union(SmoothWay.FindBends(right, Farthest)).Order()];
        var (mesh, matrix) = (list.Ground, Transform.Matrix);
        var first = mesh.VertexCount;
        foreach (var bend in bends)
        {
            var row = rows[bend];
            this.Add(mesh, matrix, row.LeftEnd, 1);
            this.Add(mesh, matrix, row.Left, 0);
            this.Add(mesh, matrix, row.Right, 0);
            this.Add(mesh, matrix, row.RightEnd, 1);
        }

        AddStrips(mesh, first, bends.Length, closed: false);

        void Round(Vector3 at, Vector2 way, float half, int end)
        {
            var side = new Vector2(-way.Y, way.X);
            for (var s = 0; s < RoundSteps; s++)
            {
                var (sin, cos) = MathF.SinCos((end == 0 ? s : RoundSteps - 1 - s) * MathF.PI / 2 / RoundSteps);
                var along = way * cos * (end == 0 ? -1 : 1);
                rows.Add(RowOf(new Vector2(at.X, at.Z), along + side * sin, along - side * sin, half));
            }
        }
    }

    /// <summary>Its fading edge is as wide at the ends as beside the way.</summary>
    Row RowOf(Vector2 at, Vector2 left, Vector2 right, float half)
    {
        var (full, faded) = (MathF.Max(half - soft / 2, 0), half + soft / 2);
        return new Row(at + left * faded, at + left * full, at + right * full, at + right * faded);
    }

    readonly record struct Row(Vector2 LeftEnd, Vector2 Left, Vector2 Right, Vector2 RightEnd);
}
