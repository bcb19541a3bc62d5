/*
 * Builds fields of random obstacles as Clipper polygons, gives them to GroundMesh and PathFinder,
 * and checks the answers against brute force over the same rings. The slow side rests on one test
 * of whether a point is inside, from which come the test of a straight leg, the table of vertices
 * that see each other and the shortest length. Other tests slide a point over the ground and check
 * where it ends. Seeds are fixed, so a failure can be repeated, but adding or reordering random
 * draws changes the cases that follow.
 */
using System.Numerics;
using Clipper2Lib;

namespace Grellix.Engine.Tests;

/// <summary>Compares the ground with plain, slow searches over the same polygons.</summary>
public class GroundMeshTests
{
    const float Size = 100;

    /// <summary>
    /// xUnit makes a new instance for each test case, so each starts this sequence afresh, whatever
    /// ran before.
    /// </summary>
    readonly Random random = new(3);

    [Theory]
    [InlineData(1, 8)]
    [InlineData(2, 25)]
    public void Ways_are_the_shortest(int seed, int obstacles)
    {
        var open = Field(seed, obstacles);
        var mesh = new GroundMesh(open);
        var finder = new PathFinder(mesh);
        var links = Links(open, mesh.Vertices);
        for (var query = 0; query < 40; query++)
        {
            // Also from corners and edges of the ground, where walkers often stand.
            var (from, to) = (query % 3 == 0 ? mesh.Vertices[random.Next(mesh.Vertices.Length)] : RandomPoint(), RandomPoint());
            // Both points are first moved onto the ground. The end is sought only on the start's
            // island, so that a way between them exists; -1 sets no such limit.
            var start = mesh.Nearest(from, float.PositiveInfinity, -1, out from);
            var end = mesh.Nearest(to, float.PositiveInfinity, mesh.Islands[start], out to);
            var corners = new List<Vector3>();
            finder.Find(from, start, to, end, corners);

            var way = corners.Select(Ground.Flat).ToList();
            // Legs are checked apart from the length, as a way cutting through an obstacle could
            // otherwise only show up as too short.
            Assert.All(way.Zip(way.Skip(1)), leg => Assert.True(IsOpen(open, leg.First, leg.Second), $"{leg} leaves the ground"));
            Assert.Equal(ShortestLength(open, mesh.Vertices, links, from, to), Length(way), 0.05);
        }
    }

    [Fact]
    public void The_nearest_point_is_on_the_ground_and_nothing_is_nearer()
    {
        var open = Field(4, 50);
        var mesh = new GroundMesh(open);
        for (var query = 0; query < 500; query++)
        {
            // Spreads the points from -30 to 130, so many lie outside the field as well as in its
            // holes.
            var point = RandomPoint() * 1.6f - new Vector2(Size * 0.3f);
            Assert.True(mesh.Nearest(point, 1000, -1, out var nearest) >= 0);
            var distance = Contains(open, point) ? 0 : open.SelectMany(ring => ring.Zip(ring.Skip(1).Append(ring[0]))).Min(edge => Distance(point, At(edge.First), At(edge.Second)));
            Assert.Equal(distance, Vector2.Distance(point, nearest), 0.01);
            Assert.Equal(distance < 3.99f, mesh.Nearest(point, 4, -1, out _) >= 0 && distance < 3.99f);
        }
    }

    [Fact]
    public void From_beside_a_corner_one_gets_away_in_each_open_direction()
    {
        var open = Field(6, 60);
        var mesh = new GroundMesh(open);
        for (var query = 0; query < 60_000; query++)
        {
            var aside = random.NextSingle() * MathF.Tau;
            var near = mesh.Vertices[random.Next(mesh.Vertices.Length)] + new Vector2(MathF.Cos(aside), MathF.Sin(aside)) * random.NextSingle() * 0.01f;
            mesh.Nearest(near, 1000, -1, out var place);
            var angle = random.NextSingle() * MathF.Tau;
            var way = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * 0.3f;
            // Samples the way from 0.0015 to 0.3, crowded towards the start by the cube: part 6
            // gives (6/35)³ · 0.3. Directions that meet an obstacle are passed over. The very
            // start is left out, since a place on an edge may be rounded just outside.
            if (!Enumerable.Range(6, 30).All(part => Contains(open, place + way * MathF.Pow(part / 35f, 3)))) continue;
            Assert.True(Vector2.Distance(place, mesh.Slide(mesh.Slide(place, way, -1), way, -1)) > 0.2f, $"Stuck at {place} on the way {way}");
        }
    }

    [Fact]
    public void Nobody_slides_past_the_tip_of_a_narrow_piece()
    {
        // The first piece narrows to a tip at the origin, less than half a degree wide. The step
        // asks for 0.15 beyond the tip, and the place must stay within 0.01 of it.
        Paths64 pieces = [Outline(new(0, 0), new(30, 0), new(30, 0.25f)), Outline(new(-50, 0), new(-40, 0), new(-40, 10))];
        var place = new GroundMesh(pieces).Slide(new Vector2(5, 0), new Vector2(-5.15f, 0), -1);
        Assert.InRange(place.Length(), 0, 0.01f);

        static Path64 Outline(params Vector2[] corners) => new(corners.Select(GroundMesh.ToPoint));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(6, 0.7)]
    [InlineData(60, 0.866)]
    public void Along_an_edge_one_keeps_a_pace(float degreesAside, double pace)
    {
        Paths64 square = [new Path64(new[] { new Vector2(0, 0), new(10, 0), new(10, 10), new(0, 10) }.Select(GroundMesh.ToPoint))];
        var (sin, cos) = MathF.SinCos(degreesAside * MathF.PI / 180);
        // The step has length 1 and is aimed into the lower edge. At 60 degrees its share along
        // the edge is 0.866 and stays; at 6 it is only 0.105 and is raised to the 0.7 passed here;
        // straight on, at 0, it stays 0.
        var place = new GroundMesh(square).Slide(new Vector2(2, 0), new Vector2(sin, -cos), -1, 0.7f);
        Assert.Equal(pace, place.X - 2, 0.01);
    }

    [Fact]
    public void Sliding_never_leaves_the_ground_whatever_the_step()
    {
        var open = Field(5, 60);
        var mesh = new GroundMesh(open);
        mesh.Nearest(new Vector2(Size / 2), 1000, -1, out var place);
        var island = mesh.Islands[mesh.Locate(place)];
        var travelled = 0f;
        for (var step = 0; step < 20_000; step++)
        {
            // The whole-number division keeps one heading for 50 steps, then turns it by 2.4
            // radians. Every tenth step is 40 long, to try leaps across obstacles.
            var (sin, cos) = MathF.SinCos(step / 50 * 2.4f);
            var next = mesh.Slide(place, new Vector2(cos, sin) * (step % 10 == 0 ? 40 : 0.3f), island, step % 3 * 0.35f);
            Assert.True(mesh.Locate(next, island) >= 0, $"Step {step} left the ground: {place} to {next}");
            travelled += Vector2.Distance(place, next);
            place = next;
        }

        // The steps ask for 2,000 · 40 + 18,000 · 0.3 = 85,400 in all, so 5,000 leaves ample room
        // for stops at edges.
        Assert.True(travelled > 5000, $"It got stuck after {travelled}");
    }

    static Paths64 Field(int seed, int obstacles)
    {
        var random = new Random(seed);
        var blocked = new Paths64();
        for (var i = 0; i < obstacles; i++)
        {
            var centre = new Vector2(random.NextSingle(), random.NextSingle()) * Size;
            var corners = random.Next(3, 9);
            var (turn, radius) = (random.NextSingle(), 2 + random.NextSingle() * 6);
            // The quarter turn sets the squares parallel to the axes. Their radius runs from 2 to
            // 6: for i = 4 it is 8 % 5 + 2 = 5.
            if (i % 2 == 0) (centre, corners, turn, radius) = (new Vector2(MathF.Round(centre.X / 10), MathF.Round(centre.Y / 10)) * 10, 4, MathF.PI / 4, 2 * i % 5 + 2); // walls on a grid
            blocked.Add(new Path64(Enumerable.Range(0, corners).Select(j => GroundMesh.ToPoint(
                centre + new Vector2(MathF.Cos(turn + j * MathF.Tau / corners), MathF.Sin(turn + j * MathF.Tau / corners)) * radius))));
        }

        var area = new Path64([GroundMesh.ToPoint(default), GroundMesh.ToPoint(new(Size, 0)), GroundMesh.ToPoint(new(Size)), GroundMesh.ToPoint(new(0, Size))]);
        // The obstacles all wind the same way, so with NonZero their overlaps stay blocked. The
        // result lists outer rings and holes alike, and obstacles over the border are trimmed.
        return Clipper.BooleanOp(ClipType.Difference, [area], blocked, FillRule.NonZero);
    }

    Vector2 RandomPoint() => new Vector2(random.NextSingle(), random.NextSingle()) * Size;

    /// <summary>Which vertices see each other.</summary>
    static bool[,] Links(Paths64 open, Vector2[] vertices)
    {
        var links = new bool[vertices.Length, vertices.Length];
        for (var i = 0; i < vertices.Length; i++)
            for (var j = 0; j < i; j++) links[i, j] = links[j, i] = IsOpen(open, vertices[i], vertices[j]);
        return links;
    }

    /// <summary>
    /// A shortest way bends only at vertices. Costs start with the vertices seen from the start,
    /// the others at infinity, and are lowered over the links until a round changes nothing. The
    /// 1e-6 keeps rounding from prolonging that. At the end only vertices that see the goal count;
    /// Min throws if there are none.
    /// </summary>
    static double ShortestLength(Paths64 open, Vector2[] vertices, bool[,] links, Vector2 from, Vector2 to)
    {
        if (IsOpen(open, from, to)) return Vector2.Distance(from, to);
        var costs = Array.ConvertAll(vertices, vertex => IsOpen(open, from, vertex) ? (double)Vector2.Distance(from, vertex) : double.PositiveInfinity);
        for (var changed = true; changed;)
        {
            changed = false;
            for (var i = 0; i < vertices.Length; i++)
                for (var j = 0; j < vertices.Length; j++)
                {
                    var cost = costs[i] + Vector2.Distance(vertices[i], vertices[j]);
                    if (!links[i, j] || cost >= costs[j] - 1e-6) continue;
                    costs[j] = cost;
                    changed = true;
                }
        }

        return vertices.Select((vertex, i) => costs[i] + Vector2.Distance(vertex, to)).Where((_, i) => IsOpen(open, vertices[i], to)).Min();
    }

    static bool IsOpen(Paths64 open, Vector2 from, Vector2 to)
    {
        // Samples lie at most 0.25 apart, ends included: a distance of 10 gives 42 parts. The 2
        // added keeps the division valid when both points are the same.
        var count = (int)(Vector2.Distance(from, to) * 4) + 2;
        for (var i = 0; i <= count; i++)
        {
            var point = Vector2.Lerp(from, to, (float)i / count);
            // A leg along an edge may fall just outside by rounding, so a point within 0.01 of an
            // edge still passes.
            if (!Contains(open, point) && open.SelectMany(ring => ring.Zip(ring.Skip(1).Append(ring[0]))).Min(edge => Distance(point, At(edge.First), At(edge.Second))) > 0.01f) return false;
        }

        return true;
    }

    /// <summary>
    /// An odd count means ground: 1 inside an outer ring, 2 in a hole, 3 on an island within that
    /// hole. A point exactly on a ring is not counted as inside it.
    /// </summary>
    static bool Contains(Paths64 open, Vector2 point) =>
        open.Count(ring => Clipper.PointInPolygon(GroundMesh.ToPoint(point), ring) == PointInPolygonResult.IsInside) % 2 == 1;

    static double Length(List<Vector2> way) => way.Zip(way.Skip(1)).Sum(leg => Vector2.Distance(leg.First, leg.Second));

    /// <summary>
    /// Projects the point on the edge and clamps to its ends: from (3, 4) to the edge (0, 0)–(10,
    /// 0) the share is 0.3 and the distance 4. The ends must differ, or the share is 0 / 0.
    /// </summary>
    static float Distance(Vector2 point, Vector2 a, Vector2 b)
    {
        var along = b - a;
        return Vector2.Distance(point, a + along * Math.Clamp(Vector2.Dot(point - a, along) / along.LengthSquared(), 0, 1));
    }

    /// <summary>
    /// Turns Clipper's whole numbers back into ground units, 1024 to one. That grid of about 0.001
    /// is finer than the tolerances of 0.01 above.
    /// </summary>
    static Vector2 At(Point64 point) => new(point.X / 1024f, point.Y / 1024f);
}
