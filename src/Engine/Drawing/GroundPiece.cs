using System.Numerics;
using System.Runtime.InteropServices;
using Clipper2Lib;
using Grellix.Engine.Shapes;

namespace Grellix.Engine;

/// <summary>
/// One still shape on the ground, without what others hide of it. Grounds lie over each other in many layers, and
/// without a graphics card each pixel costs as often as it is painted.
/// </summary>
sealed class GroundPiece(FlatShape shape)
{
    /// <summary>What hides others ends so far within its own edge, and has fewer corners: long thin triangles cost, too.</summary>
    const float Inset = 0.5f, Coarseness = 0.35f;

    /// <summary>So far the ground reaches below its own fading edge, or light would come through between them.</summary>
    const float Overlap = 0.02f;

    /// <summary>What is smaller hides nothing worth the work.</summary>
    const float LeastArea = 30;

    /// <summary>Two ways of the same colour meet in a curve. Its radius and half of their width are so much together, so a lighter edge keeps its width.</summary>
    const float Curve = 9, LeastCurve = 2;

    /// <summary>What lies this close together is drawn together. Smaller shapes aren't taken apart, as each part has its price.</summary>
    const float PartSize = 48;
    const int LeastTriangles = 150;

    readonly Mesh seen = new();
    readonly List<Part> parts = [];
    Vertex[] vertices = [];
    ushort[] edge = [], inside = [];
    Paths64 solid = [], cover = [];
    Rect64 reach;
    string layer = "";
    float height;
    Color color;
    int place = -1, form;

    public FlatShape Shape { get; } = shape;

    public Bounds Bounds { get; private set; }

    /// <summary>By the last camera that has looked. New ones count as seen.</summary>
    public bool IsSeen { get; set; } = true;

    /// <summary>Nothing of it is painted that others hide.</summary>
    public bool IsCut { get; private set; }

    /// <summary>Where it stands in the merged ground: a whole coast has many parts, and few of them are in the picture.</summary>
    public ReadOnlySpan<Part> Parts => CollectionsMarshal.AsSpan(parts);

    /// <summary>Whether it has changed.</summary>
    public bool Notice()
    {
        var (newPlace, newForm) = (Shape.Transform.Version, Shape.Shape);
        if (newPlace == place && newForm == form && Shape.color == color) return false;
        (place, form, color) = (newPlace, newForm, Shape.color);
        return true;
    }

    /// <summary>Takes the shape as it is now. What it hides of others comes with <see cref="FindCover"/>.</summary>
    public void Read(MeshStream own)
    {
        own.Clear();
        Shape.Draw(new DrawList(own));
        (vertices, edge, inside) = (own.Next.UsedVertices.ToArray(), own.Next.UsedIndices.ToArray(), []);
        (solid, cover, reach) = ([], [], default);
        Bounds = Shape.Bounds;
        ShowWhole();
        layer = Shape.Object.Layer;
    }

    /// <summary>Looks at nothing but itself, so that many can do it side by side.</summary>
    public void FindCover()
    {
        if (vertices.Length == 0 || vertices[0].Color >> 24 < 255 || Bounds.Size.X * Bounds.Size.Z < LeastArea) return;

        height = vertices[0].Position.Y;
        foreach (ref var vertex in vertices.AsSpan())
            if (MathF.Abs(vertex.Position.Y - height) > 1e-3f) return;

        SplitOffInside();
        solid = Grow(Clipper.Union(Outlines(), FillRule.NonZero), Overlap);
        reach = Clipper.GetBounds([[.. vertices.Select(static vertex => GroundMesh.ToPoint(new Vector2(vertex.Position.X, vertex.Position.Z)))]]); // round marks have nothing solid
        cover = Clipper.SimplifyPaths(Grow(solid, -Inset), GroundMesh.ToLength(Coarseness));
        if (Clipper.Area(cover) < GroundMesh.ToLength(LeastArea) * GroundMesh.ToLength(1)) cover = [];
    }

    /// <summary>Fills the corners between this way and those of its colour that it meets. It changes nothing but the edge, which the others don't look at.</summary>
    /// <param name="all">In their order. The later one of two fills the corner.</param>
    public void RoundCorners(ReadOnlySpan<GroundPiece> all)
    {
        if (Shape is not Shapes.Path way || solid.Count == 0) return;

        var (ways, half) = (new Paths64(solid), HalfOf(way));
        foreach (var other in all)
        {
            if (other == this) break;
            if (other.Shape is not Shapes.Path met || met.color != way.color || other.height != height || other.layer != layer || !other.reach.Intersects(reach)) continue;
            if (Clipper.Intersect(solid, other.solid, FillRule.NonZero).Count == 0) continue;
            ways.AddRange(other.solid);
            half = MathF.Max(half, HalfOf(met));
        }

        if (ways.Count == solid.Count) return;
        var corners = new Mesh();
        AddCorners(corners, Clipper.Union(ways, FillRule.NonZero), MathF.Max(Curve - half, LeastCurve));
        if (corners.IndexCount == 0) return;
        var first = vertices.Length;
        vertices = [.. vertices, .. corners.UsedVertices];
        edge = [.. edge, .. corners.UsedIndices.ToArray().Select(corner => (ushort)(first + corner))];
        foreach (ref var vertex in corners.UsedVertices) Bounds = Bounds.With(vertex.Position);
        ShowWhole();
    }

    /// <summary>Half the width of what doesn't fade.</summary>
    static float HalfOf(Shapes.Path way) => (way.width - way.soft) / 2;

    /// <summary>What a disc of this radius can't reach from outside, with a soft edge where it is open.</summary>
    void AddCorners(Mesh mesh, Paths64 ways, float radius)
    {
        var filled = Clipper.Difference(Round(Round(ways, radius), -radius - 2 * Overlap), ways, FillRule.NonZero);
        var (points, triangles) = (new List<Vector2>(), new List<int>());
        if (!GroundMesh.TryCut(filled, points, triangles)) return;

        var first = mesh.VertexCount;
        foreach (var point in points) Add(point, 0);
        for (var i = 0; i < triangles.Count; i += 3) mesh.AddTriangle(first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
        foreach (var outline in filled)
            for (var i = 0; i < outline.Count; i++)
            {
                if (!IsOpen(outline, i)) continue;
                var (a, b) = (ToWorld(outline[i]), ToWorld(outline[(i + 1) % outline.Count]));
                var corner = Add(a, 0);
                Add(b, 0);
                Add(b + Outward(outline, i, IsOpen(outline, i + 1) ? i + 1 : i) * Shape.soft, 1);
                Add(a + Outward(outline, IsOpen(outline, i - 1) ? i - 1 : i, i) * Shape.soft, 1);
                mesh.AddTriangle(corner, corner + 1, corner + 2);
                mesh.AddTriangle(corner, corner + 2, corner + 3);
            }

        bool IsOpen(Path64 outline, int side)
        {
            var (a, b) = SideOf(outline, side);
            return !IsAtEdge((a + b) / 2, ways);
        }

        int Add(Vector2 point, float faded) => mesh.Add(new Vector3(point.X, height, point.Y), Vector3.UnitY, vertices[0].Color, new Vector2(faded, 0));
    }

    /// <summary>Another one has changed or is gone.</summary>
    public void Forget(GroundPiece other)
    {
        if (IsCut && IsHiddenBy(other)) ShowWhole();
    }

    /// <summary>Adds what can be seen of it.</summary>
    public void AddTo(Mesh mesh)
    {
        var (firstVertex, firstIndex) = (mesh.VertexCount, mesh.IndexCount);
        foreach (ref var vertex in seen.UsedVertices) mesh.Add(vertex.Position, vertex.Normal, vertex.Color, vertex.Picture);
        var corners = seen.UsedIndices;
        for (var i = 0; i < corners.Length; i += 3) mesh.AddTriangle(firstVertex + corners[i], firstVertex + corners[i + 1], firstVertex + corners[i + 2]);
        foreach (ref var part in CollectionsMarshal.AsSpan(parts))
        {
            part = part with { Call = new GroundCall(mesh, firstIndex, part.Call.IndexCount) };
            firstIndex += part.Call.IndexCount;
        }
    }

    /// <summary>Takes away what others hide. Changes nothing but itself, too.</summary>
    /// <param name="above">Those that lie over it.</param>
    /// <returns>How much work it was: the corners that were looked at.</returns>
    public int Cut(ReadOnlySpan<GroundPiece> above)
    {
        IsCut = true;
        var work = TakeAwayBelow(above);
        if (seen.TriangleCount >= LeastTriangles) TakeApart();
        else BeOnePart();
        return work;
    }

    int TakeAwayBelow(ReadOnlySpan<GroundPiece> above)
    {
        var hiding = new List<GroundPiece>();
        foreach (var other in above)
            if (IsHiddenBy(other)) hiding.Add(other);
        if (hiding.Count == 0) return 0;

        Begin();
        if (!TryAddOpen(hiding)) Add(inside, hiding);
        Add(edge, hiding);
        return edge.Length + solid.Sum(static outline => outline.Count) + hiding.Sum(static other => other.cover.Sum(static outline => outline.Count));
    }

    void ShowWhole()
    {
        IsCut = false;
        Begin();
        Add(inside, []);
        Add(edge, []);
        BeOnePart();
    }

    void BeOnePart()
    {
        parts.Clear();
        parts.Add(new Part(Bounds, new GroundCall(seen, 0, seen.IndexCount)));
    }

    /// <summary>Triangles of the same square become neighbours. The few large ones, which reach over many, are a part of their own.</summary>
    void TakeApart()
    {
        parts.Clear();
        var corners = seen.UsedIndices.ToArray();
        var count = 0;
        foreach (var square in Enumerable.Range(0, corners.Length / 3).Select(i => (First: i * 3, Bounds: BoundsOf(corners.AsSpan(i * 3, 3)))).GroupBy(triangle => SquareOf(triangle.Bounds)))
        {
            var (first, bounds) = (count, Bounds.None);
            foreach (var triangle in square)
            {
                corners.AsSpan(triangle.First, 3).CopyTo(seen.Indices.AsSpan(count));
                (count, bounds) = (count + 3, bounds.With(triangle.Bounds));
            }

            parts.Add(new Part(bounds, new GroundCall(seen, first, count - first)));
        }
    }

    Bounds BoundsOf(ReadOnlySpan<ushort> corners)
    {
        var bounds = Bounds.None;
        foreach (var corner in corners) bounds = bounds.With(seen.Vertices[corner].Position).With(seen.Vertices[corner].Position + seen.Vertices[corner].Normal); // so far waves wash
        return bounds;
    }

    static (int X, int Z)? SquareOf(Bounds triangle) => MathF.Max(triangle.Size.X, triangle.Size.Z) > PartSize ? null
        : ((int)MathF.Floor(triangle.Center.X / PartSize), (int)MathF.Floor(triangle.Center.Z / PartSize));

    void Begin()
    {
        seen.Clear();
        foreach (ref var vertex in vertices.AsSpan()) seen.Add(vertex.Position, vertex.Normal, vertex.Color, vertex.Picture);
    }

    void Add(ushort[] corners, List<GroundPiece> hiding)
    {
        for (var i = 0; i < corners.Length; i += 3)
            if (!hiding.Exists(other => other.Hides(vertices, corners.AsSpan(i, 3)))) seen.AddTriangle(corners[i], corners[i + 1], corners[i + 2]);
    }

    bool TryAddOpen(List<GroundPiece> hiding)
    {
        var covers = new Paths64();
        foreach (var other in hiding) covers.AddRange(other.cover);
        var open = Clipper.Difference(solid, covers, FillRule.NonZero);
        var (corners, triangles) = (new List<Vector2>(), new List<int>());
        if (!GroundMesh.TryCut(open, corners, triangles)) return false;

        var first = seen.VertexCount;
        foreach (var corner in corners) seen.Add(new Vector3(corner.X, height, corner.Y), Vector3.UnitY, vertices[0].Color);
        for (var i = 0; i < triangles.Count; i += 3) seen.AddTriangle(first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
        return true;
    }

    bool IsHiddenBy(GroundPiece other) =>
        other.cover.Count > 0 && !reach.IsEmpty() && other.height == height && other.layer == layer && other.reach.Intersects(reach);

    /// <summary>Whether a small triangle lies under this piece with its corners and the middles between them.</summary>
    bool Hides(Vertex[] all, ReadOnlySpan<ushort> corners)
    {
        for (var i = 0; i < 3; i++)
        {
            var (at, next) = (all[corners[i]].Position, all[corners[(i + 1) % 3]].Position);
            if (!Hides(at) || !Hides((at + next) / 2)) return false;
        }

        return true;
    }

    bool Hides(Vector3 at)
    {
        var (point, around) = (GroundMesh.ToPoint(new Vector2(at.X, at.Z)), 0);
        foreach (var outline in cover)
            if (Clipper.PointInPolygon(point, outline) == PointInPolygonResult.IsInside) around++;
        return around % 2 == 1; // a hole lies within another outline
    }

    /// <summary>The triangles that don't fade.</summary>
    void SplitOffInside()
    {
        var (fading, full) = (new List<ushort>(), new List<ushort>());
        for (var i = 0; i < edge.Length; i += 3)
        {
            var corners = edge.AsSpan(i, 3);
            var isFull = vertices[corners[0]].Picture == default && vertices[corners[1]].Picture == default && vertices[corners[2]].Picture == default;
            (isFull ? full : fading).AddRange(corners);
        }

        (edge, inside) = ([.. fading], [.. full]);
    }

    Paths64 Outlines()
    {
        var outlines = new Paths64(inside.Length / 3);
        for (var i = 0; i < inside.Length; i += 3)
        {
            var outline = new Path64(3);
            for (var corner = 0; corner < 3; corner++)
            {
                var at = vertices[inside[i + corner]].Position;
                outline.Add(GroundMesh.ToPoint(new Vector2(at.X, at.Z)));
            }

            if (Clipper.Area(outline) < 0) outline.Reverse();
            outlines.Add(outline);
        }

        return outlines;
    }

    static bool IsAtEdge(Vector2 point, Paths64 outlines)
    {
        foreach (var outline in outlines)
            for (var i = 0; i < outline.Count; i++)
            {
                var (a, b) = (ToWorld(outline[i]), ToWorld(outline[(i + 1) % outline.Count]));
                if (Vector2.DistanceSquared(GroundMesh.NearestOn(a, b, point), point) < 4 * Overlap * Overlap) return true;
            }

        return false;
    }

    /// <summary>Between two sides, or away from one.</summary>
    static Vector2 Outward(Path64 outline, int side, int next)
    {
        var ((a, b), (c, d)) = (SideOf(outline, side), SideOf(outline, next));
        var way = Maths.Direction(b - a) + Maths.Direction(d - c);
        return Maths.Direction(new Vector2(way.Y, -way.X));
    }

    static (Vector2 From, Vector2 To) SideOf(Path64 outline, int side)
    {
        var count = outline.Count;
        return (ToWorld(outline[(side + count) % count]), ToWorld(outline[(side + 1 + count) % count]));
    }

    static Vector2 ToWorld(Point64 point) => new Vector2(point.X, point.Y) / (float)GroundMesh.ToLength(1);

    static Paths64 Round(Paths64 outlines, float by) =>
        Clipper.InflatePaths(outlines, GroundMesh.ToLength(by), JoinType.Round, EndType.Polygon, 2, GroundMesh.ToLength(Overlap));

    static Paths64 Grow(Paths64 outlines, float by) => Clipper.InflatePaths(outlines, GroundMesh.ToLength(by), JoinType.Miter, EndType.Polygon);

    /// <summary>Triangles that lie close together.</summary>
    public readonly record struct Part(Bounds Bounds, GroundCall Call);
}
