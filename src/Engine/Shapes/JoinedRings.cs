using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>The line around circles on the ground that flow together.</summary>
public sealed class JoinedRings : FlatShape
{
    const int Steps = 48;

    readonly List<(float From, float To)> hidden = [];

    public float width = 1;

    /// <summary>In the world. They may change in each frame.</summary>
    public List<(Vector2 Middle, float Radius)> Circles { get; } = [];

    public override Bounds Bounds
    {
        get
        {
            var bounds = Bounds.None;
            foreach (var (middle, radius) in Circles)
            {
                var (at, reach) = (Ground.Tall(middle), new Vector3(radius + width, 0, radius + width));
                bounds = bounds.With(at - reach).With(at + reach);
            }

            return bounds;
        }
    }

    protected internal override void Draw(DrawList list)
    {
        for (var i = 0; i < Circles.Count; i++)
        {
            FindHidden(i);
            var open = -MathF.PI;
            foreach (var (from, to) in hidden)
            {
                DrawArc(list, Circles[i], open, from);
                open = MathF.Max(open, to);
            }

            DrawArc(list, Circles[i], open, MathF.PI);
        }
    }

    /// <summary>Which of its angles lie within other circles, in their order.</summary>
    void FindHidden(int circle)
    {
        hidden.Clear();
        var (middle, radius) = Circles[circle];
        for (var i = 0; i < Circles.Count; i++)
        {
            var way = Circles[i].Middle - middle;
            var (distance, other) = (way.Length(), Circles[i].Radius);
            if (i == circle || distance >= radius + other || distance + other <= radius && (distance + other < radius || i > circle)) continue;
            if (distance + radius <= other)
            {
                hidden.Add((-MathF.PI, MathF.PI));
                return;
            }

            var middleAngle = MathF.Atan2(way.Y, way.X);
            var half = MathF.Acos(Math.Clamp((distance * distance + radius * radius - other * other) / (2 * distance * radius), -1, 1));
            var (from, to) = (middleAngle - half, middleAngle + half);
            if (from < -MathF.PI) hidden.Add((from + MathF.Tau, MathF.PI));
            if (to > MathF.PI) hidden.Add((-MathF.PI, to - MathF.Tau));
            hidden.Add((MathF.Max(from, -MathF.PI), MathF.Min(to, MathF.PI)));
        }

        hidden.Sort(static (one, other) => one.From.CompareTo(other.From));
    }

    void DrawArc(DrawList list, (Vector2 Middle, float Radius) circle, float from, float to)
    {
        if (to - from < 0.001f) return;

        // Where it meets another one, both go a little farther, or there would be a notch between them.
        var more = width * 0.3f / circle.Radius;
        if (from > -MathF.PI) from -= more;
        if (to < MathF.PI) to += more;
        Span<Vector2> inside = stackalloc Vector2[Math.Max(2, (int)MathF.Ceiling(Steps * (to - from) / MathF.Tau) + 1)];
        Span<Vector2> outside = stackalloc Vector2[inside.Length];
        for (var i = 0; i < inside.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(from + (to - from) * i / (inside.Length - 1));
            inside[i] = circle.Middle + new Vector2(cos, sin) * (circle.Radius - width / 2);
            outside[i] = circle.Middle + new Vector2(cos, sin) * (circle.Radius + width / 2);
        }

        Fill(list.Ground, inside, outside, closed: false);
    }
}
