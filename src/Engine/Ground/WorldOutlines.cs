/*
 * Draws flat strips afresh on each Draw call, from the ground's edges, the physics colliders and
 * the corners still ahead of each agent. Outline goes round one collider's shape, and every
 * stretch ends in Line, which adds two triangles to the draw list's loose mesh. Only the colours
 * last from one call to the next.
 */
using System.Numerics;

namespace Grellix.Engine;

/// <summary>For those who build places: draws over one where its walkable ground ends, what is solid, what reports contacts, and where walkers are going.</summary>
public sealed class WorldOutlines : Renderer
{
    const float Height = 0.4f, Width = 0.4f;
    const int RoundCorners = 16;

    public Color ground = new(0.2f, 0.4f, 1), solid = new(1, 0.2f, 0.2f), trigger = new(1, 0.85f, 0.2f), path = new(1, 1, 1);

    public override Bounds Bounds => new(new Vector3(-1e5f), new Vector3(1e5f));

    protected internal override void Draw(DrawList list)
    {
        foreach (var (from, to) in World.Default.Ground.Edges()) Line(list, from, to, ground);
        foreach (var collider in World.Default.Physics.Colliders) Outline(list, collider);
        foreach (var agent in World.Default.Ground.Agents)
        {
            var last = agent.NextPosition;
            foreach (var corner in agent.CornersAhead)
            {
                Line(list, last, corner, path);
                last = corner;
            }
        }
    }

    void Outline(DrawList list, Collider collider)
    {
        var body = collider.Body;
        var across = new Vector2(-body.Axis.Y, body.Axis.X);
        var count = body.Radius > 0 ? RoundCorners : 4;
        // Beginning at the last corner closes the ring with the first line.
        var last = Corner(count - 1);
        for (var i = 0; i < count; i++)
        {
            var next = Corner(i);
            Line(list, last, next, collider.trigger ? trigger : solid);
            last = next;
        }

        Vector3 Corner(int number)
        {
            // The half step keeps sine and cosine off zero. With 4 corners the angles are 45, 135,
            // 225 and 315 degrees, whose signs give the box corners (1, 1), (-1, 1), (-1, -1) and
            // (1, -1).
            var (sin, cos) = MathF.SinCos((number + 0.5f) * MathF.Tau / count);
            var reach = body.Radius > 0 ? new Vector2(cos, sin) * body.Radius : new Vector2(MathF.Sign(cos), MathF.Sign(sin)) * body.Half;
            return Ground.Tall(body.Centre + body.Axis * reach.X + across * reach.Y);
        }
    }

    static void Line(DrawList list, Vector3 from, Vector3 to, Color color)
    {
        var way = to - from;
        // A way of no length would normalize to NaN, so anything shorter than 0.001 is dropped.
        if (way.LengthSquared() < 1e-6f) return;
        var aside = Vector3.Normalize(new Vector3(-way.Z, 0, way.X)) * Width / 2;
        var mesh = list.Loose;
        int Add(Vector3 point) => mesh.Add(point with { Y = Height }, Vector3.UnitY, color.Packed);
        var (a, b, c, d) = (Add(from - aside), Add(from + aside), Add(to + aside), Add(to - aside));
        mesh.AddTriangle(a, b, c);
        mesh.AddTriangle(a, c, d);
    }
}
