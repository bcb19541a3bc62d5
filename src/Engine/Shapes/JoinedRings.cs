using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>The line around circles on the ground that flow together.</summary>
public sealed class JoinedRings : FlatShape
{
    const int Steps = 60;

    /// <summary>Where two meet, the line goes round the corner in such a curve: a share of the smaller circle.</summary>
    const float Curve = 0.5f;

    /// <summary>An end that meets no other circle: there the arc only begins anew.</summary>
    const int None = -1;

    /// <summary>From the middle of a circle to its line one looks so often for water: a line on the other bank warns of nobody.</summary>
    const int Looks = 4;

    /// <summary>At the water it runs out over so many steps.</summary>
    const int Taper = 5;

    readonly List<(float From, float To, int By)> hidden = [];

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
            var (open, last) = (-MathF.PI, None);
            foreach (var (from, to, by) in hidden)
            {
                if (from > open) DrawOpen(list, i, (open, last), (from, by));
                if (to > open) (open, last) = (to, by);
            }

            if (open < MathF.PI) DrawOpen(list, i, (open, last), (MathF.PI, None));
        }
    }

    void DrawOpen(DrawList list, int circle, (float Angle, int By) begin, (float Angle, int By) end)
    {
        var (from, to) = (Round(list, circle, begin), Round(list, circle, end));
        if (to > from) DrawArc(list, Circles[circle], from, to);
    }

    /// <summary>Draws the curve to the other circle, once for both.</summary>
    /// <returns>Where the arc ends at it.</returns>
    float Round(DrawList list, int circle, (float Angle, int By) end)
    {
        if (end.By == None) return end.Angle;
        var ((middle, radius), (other, otherRadius)) = (Circles[circle], Circles[end.By]);
        var (way, curve) = (other - middle, Curve * MathF.Min(radius, otherRadius));
        var (distance, toCurve, fromOther) = (way.Length(), radius + curve, otherRadius + curve);
        var towards = MathF.Atan2(way.Y, way.X);
        var side = MathF.Sin(end.Angle - towards) < 0 ? -1 : 1;
        var half = MathF.Acos(Math.Clamp((distance * distance + toCurve * toCurve - fromOther * fromOther) / (2 * distance * toCurve), -1, 1));
        var (sin, cos) = MathF.SinCos(towards + side * half);
        var center = middle + new Vector2(cos, sin) * toCurve;
        for (var i = 0; i < Circles.Count; i++) // a third one leaves no room for it
            if (i != circle && i != end.By && Vector2.Distance(center, Circles[i].Middle) < Circles[i].Radius + curve) return end.Angle;

        if (circle < end.By)
        {
            var (one, two) = (middle - center, other - center);
            var from = MathF.Atan2(one.Y, one.X);
            var turn = MathF.IEEERemainder(MathF.Atan2(two.Y, two.X) - from, MathF.Tau);
            DrawArc(list, (center, curve), MathF.Min(from, from + turn), MathF.Max(from, from + turn));
        }

        return end.Angle + MathF.IEEERemainder(towards + side * half - end.Angle, MathF.Tau);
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
                hidden.Add((-MathF.PI, MathF.PI, i));
                return;
            }

            var middleAngle = MathF.Atan2(way.Y, way.X);
            var half = MathF.Acos(Math.Clamp((distance * distance + radius * radius - other * other) / (2 * distance * radius), -1, 1));
            var (from, to) = (middleAngle - half, middleAngle + half);
            if (from < -MathF.PI) hidden.Add((from + MathF.Tau, MathF.PI, i));
            if (to > MathF.PI) hidden.Add((-MathF.PI, to - MathF.Tau, i));
            hidden.Add((MathF.Max(from, -MathF.PI), MathF.Min(to, MathF.PI), i));
        }

        hidden.Sort(static (one, other) => one.From.CompareTo(other.From));
    }

    void DrawArc(DrawList list, (Vector2 Middle, float Radius) circle, float from, float to)
    {
        if (to - from < 0.001f) return;

        // Where it meets another one, both go a little farther, or there would be a notch between them.
        var more = width * 0.1f / circle.Radius;
        (from, to) = (from - more, to + more);
        Span<Vector2> inside = stackalloc Vector2[Math.Max(2, (int)MathF.Ceiling(Steps * (to - from) / MathF.Tau) + 1)];
        Span<Vector2> outside = stackalloc Vector2[inside.Length];
        for (var i = 0; i < inside.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(from + (to - from) * i / (inside.Length - 1));
            inside[i] = circle.Middle + new Vector2(cos, sin) * (circle.Radius - width / 2);
            outside[i] = circle.Middle + new Vector2(cos, sin) * (circle.Radius + width / 2);
        }

        for (var (first, end) = (0, 0); first < inside.Length; first = end + 1)
        {
            for (end = first; end < inside.Length && IsSeen(circle.Middle, inside[end]);) end++;
            if (end <= first + 1) continue;
            if (first > 0) RunOut(inside[first..end], outside[first..end], fromEnd: false);
            if (end < inside.Length) RunOut(inside[first..end], outside[first..end], fromEnd: true);
            Fill(list.Ground, inside[first..end], outside[first..end], closed: false);
        }
    }

    static void RunOut(Span<Vector2> inside, Span<Vector2> outside, bool fromEnd)
    {
        for (var i = 0; i < Math.Min(Taper, inside.Length / 2); i++)
        {
            var (at, gone) = (fromEnd ? inside.Length - 1 - i : i, 0.5f * (1 - (float)i / Taper));
            (inside[at], outside[at]) = (Vector2.Lerp(inside[at], outside[at], gone), Vector2.Lerp(outside[at], inside[at], gone));
        }
    }

    bool IsSeen(Vector2 middle, Vector2 point)
    {
        var ground = World.Default.Ground;
        if (!onLand || !ground.IsThere) return true;
        for (var i = 0; i < Looks; i++)
        {
            var place = Ground.Tall(Vector2.Lerp(point, middle, 0.5f * i / Looks));
            if (!ground.Nearest(place, Shore, out _) && !ground.IsInland(place)) return false; // it goes on over a pond
        }

        return true;
    }
}
