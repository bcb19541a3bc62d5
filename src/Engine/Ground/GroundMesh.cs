using System.Numerics;
using Clipper2Lib;

namespace Grellix.Engine;

/// <summary>The open ground as triangles, flat: x and z of the world. It never changes; a new one takes its place.</summary>
sealed class GroundMesh
{
    /// <summary>Positions that are off by less still count as on the ground.</summary>
    internal const float Tolerance = 0.002f;

    /// <summary>A power of two, so that both number kinds hold each corner exactly.</summary>
    const float Scale = 1024;

    /// <summary>So that turning moves no corner noticeably.</summary>
    const int Finer = 256;

    const int MostSteps = 100_000, MostTurns = 32;
    const float StraightAgainst = 0.004f;

    public readonly Vector2[] Vertices;

    /// <summary>Three vertices for each triangle, counter-clockwise seen with x to the right and z up.</summary>
    public readonly int[] Triangles;

    /// <summary>Beyond the side from a triangle's vertex i to the next one: a triangle, or -1.</summary>
    public readonly int[] Neighbours;

    /// <summary>By triangle: which of the separate pieces of ground it belongs to.</summary>
    public readonly int[] Islands;

    /// <summary>By vertex: the neighbours on the edge of the ground, if a way can bend round it; -1 if not, -2 where several edges meet.</summary>
    public readonly (int Before, int After)[] Bends;

    /// <summary>By vertex: one triangle that has it.</summary>
    public readonly int[] TriangleAt;

    readonly Vector2 origin;
    readonly float cellSize;
    readonly int columns, rows;
    readonly int[] cellStarts, cellTriangles;
    List<int> around = new(64);

    public GroundMesh(Paths64 open)
    {
        var vertices = new List<Vector2>();
        var triangles = new List<int>();
        if (!TryCut(open, vertices, triangles)) throw new InvalidOperationException("The ground can't be cut into triangles");

        Vertices = [.. vertices];
        Triangles = [.. triangles];
        Neighbours = FindNeighbours();
        Islands = FindIslands();
        Bends = FindBends();
        TriangleAt = new int[Vertices.Length];
        for (var i = 0; i < Triangles.Length; i++) TriangleAt[Triangles[i]] = i / 3;

        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var vertex in Vertices) (low, high) = (Vector2.Min(low, vertex), Vector2.Max(high, vertex));
        if (Vertices.Length == 0) low = high = default;
        origin = low;
        cellSize = Math.Max(8, Math.Max(high.X - low.X, high.Y - low.Y) / 400);
        columns = (int)((high.X - low.X) / cellSize) + 1;
        rows = (int)((high.Y - low.Y) / cellSize) + 1;
        (cellStarts, cellTriangles) = FillCells();
    }

    public bool IsEmpty => Triangles.Length == 0;

    /// <summary>For another thread: only what a search notes on its way is its own.</summary>
    public GroundMesh Copy()
    {
        var copy = (GroundMesh)MemberwiseClone();
        copy.around = new List<int>(64);
        return copy;
    }

    public static Point64 ToPoint(Vector2 point) => new((long)MathF.Round(point.X * Scale), (long)MathF.Round(point.Y * Scale));

    public static double ToLength(float length) => length * Scale;

    public Vector2 Vertex(int triangle, int corner) => Vertices[Triangles[triangle * 3 + corner]];

    /// <summary>More than 0 when the point is to the left of the way from one to the other.</summary>
    public static double Side(Vector2 from, Vector2 to, Vector2 point) =>
        ((double)to.X - from.X) * ((double)point.Y - from.Y) - ((double)to.Y - from.Y) * ((double)point.X - from.X);

    /// <summary>The triangle under a point, on one island or on any (-1). -1 when there is none.</summary>
    public int Locate(Vector2 point, int island = -1)
    {
        var (column, row) = CellOf(point);
        if (column < 0 || row < 0 || column >= columns || row >= rows) return -1;
        var found = -1;
        foreach (var triangle in TrianglesIn(column, row))
        {
            if (island >= 0 && Islands[triangle] != island) continue;
            if (IsInside(triangle, point, 0)) return triangle;
            if (found < 0 && IsInside(triangle, point, Tolerance)) found = triangle;
        }

        return found;
    }

    /// <summary>The nearest point of the ground, on one island or on any (-1).</summary>
    /// <returns>Its triangle, or -1 when nothing is near enough.</returns>
    public int Nearest(Vector2 point, float within, int island, out Vector2 nearest)
    {
        nearest = point;
        if (IsEmpty) return -1;
        var under = Locate(point, island);
        if (under >= 0) return under;

        var best = within;
        var found = -1;
        var (column, row) = CellOf(point);
        (column, row) = (Math.Clamp(column, 0, columns - 1), Math.Clamp(row, 0, rows - 1));
        for (var ring = 0; ring <= Math.Max(columns, rows) && (ring - 1) * cellSize <= best; ring++)
        {
            for (var y = Math.Max(0, row - ring); y <= Math.Min(rows - 1, row + ring); y++)
            {
                var isWhole = Math.Abs(y - row) == ring;
                for (var x = column - ring; x <= column + ring; x += isWhole || ring == 0 ? 1 : ring * 2)
                {
                    if (x < 0 || x >= columns) continue;
                    foreach (var triangle in TrianglesIn(x, y))
                    {
                        if (island >= 0 && Islands[triangle] != island) continue;
                        for (var i = 0; i < 3; i++)
                        {
                            if (Neighbours[triangle * 3 + i] >= 0) continue; // from outside, an edge of the ground is always the nearest
                            var on = NearestOn(Vertex(triangle, i), Vertex(triangle, (i + 1) % 3), point);
                            var distance = Vector2.Distance(on, point);
                            if (distance > best || (distance == best && found >= 0)) continue;
                            (best, found, nearest) = (distance, triangle, on);
                        }
                    }
                }
            }
        }

        return found;
    }

    /// <summary>Goes straight from one point to another. False when the ground ends on the way: there, along that edge.</summary>
    public bool Walk(Vector2 from, Vector2 to, int island, out Vector2 end, out Vector2 edge)
    {
        var triangle = TriangleTowards(ref from, to, island, out edge);
        end = from;
        if (triangle < 0) return false;

        var entered = -1;
        for (var step = 0; step < MostSteps; step++)
        {
            var side = SideTowards(triangle, entered, from, to, out var corner);
            if (corner >= 0)
            {
                // Behind a corner the way goes on in any of the triangles that meet there.
                end = from = Vertices[corner];
                triangle = TriangleTowards(ref from, to, island, out edge);
                if (triangle < 0) return false;
                entered = -1;
                continue;
            }

            if (side < 0)
            {
                end = to;
                return true;
            }

            var next = Neighbours[triangle * 3 + side];
            if (next < 0)
            {
                var (a, b) = (Vertex(triangle, side), Vertex(triangle, (side + 1) % 3));
                edge = b - a;
                var (before, after) = (Side(a, b, from), Side(a, b, to));
                end = before <= 0 ? from : Vector2.Lerp(from, to, (float)(before / (before - after)));
                return false;
            }

            entered = SideOf(next, triangle);
            triangle = next;
        }

        return false;
    }

    /// <summary>Goes as far as the ground allows, and along its edge where it ends. Where two islands touch in a point, it stays on its own.</summary>
    /// <param name="pace">The share of the way that it keeps at least along an edge, unless it runs straight against it.</param>
    public Vector2 Slide(Vector2 from, Vector2 way, int island, float pace = 0)
    {
        var (place, left) = (from, way);
        for (var turn = 0; turn < MostTurns && left.LengthSquared() > 1e-8f; turn++)
        {
            if (Walk(place, place + left, island, out var end, out var edge))
            {
                place = end;
                break;
            }

            left -= end - place;
            place = end;
            if (edge == default) break;
            var longest = left.Length();
            left = edge * (Vector2.Dot(left, edge) / edge.LengthSquared());
            if (Vector2.Dot(left, way) <= 0) break; // a corner
            var share = left.Length() / longest;
            if (share > StraightAgainst && share < pace) left *= pace / share;
        }

        return Nearest(place, float.PositiveInfinity, island, out var nearest) < 0 ? from : nearest;
    }

    /// <summary>All triangles that have this point, also as a corner or on a side.</summary>
    public void GatherAround(Vector2 point, int triangle, List<int> found)
    {
        found.Clear();
        found.Add(triangle);
        for (var i = 0; i < found.Count; i++)
        {
            for (var side = 0; side < 3; side++)
            {
                var next = Neighbours[found[i] * 3 + side];
                if (next >= 0 && !found.Contains(next) && IsInside(next, point, Tolerance)) found.Add(next);
            }
        }
    }

    /// <summary>Is the point so close to this side that nothing is seen through it?</summary>
    public bool IsOnSide(int triangle, int side, Vector2 point)
    {
        var (a, b) = (Vertex(triangle, side), Vertex(triangle, (side + 1) % 3));
        return Side(a, b, point) <= Tolerance * Vector2.Distance(a, b);
    }

    /// <summary>The triangle in which a straight way begins. Right beside a corner it begins in the corner: there all ways are open that lead away from it.</summary>
    int TriangleTowards(ref Vector2 from, Vector2 to, int island, out Vector2 edge)
    {
        edge = default;
        var first = Locate(from, island);
        if (first < 0) return -1;
        for (var corner = 0; corner < 3; corner++)
            if (Vector2.Distance(Vertex(first, corner), from) < 5 * Tolerance) from = Vertex(first, corner);
        GatherAround(from, first, around);
        if (around.Count == 1 && !IsOnAnySide(first, from)) return first;

        foreach (var triangle in around)
        {
            var leaves = false;
            for (var side = 0; side < 3 && !leaves; side++)
            {
                if (!IsOnSide(triangle, side, from) || !IsBeyond(triangle, side, to)) continue;
                leaves = true;
                if (Neighbours[triangle * 3 + side] < 0 && edge == default) edge = Vertex(triangle, (side + 1) % 3) - Vertex(triangle, side);
            }

            if (!leaves) return triangle;
        }

        return -1;
    }

    bool IsOnAnySide(int triangle, Vector2 point) => IsOnSide(triangle, 0, point) || IsOnSide(triangle, 1, point) || IsOnSide(triangle, 2, point);

    bool IsBeyond(int triangle, int side, Vector2 point)
    {
        var (a, b) = (Vertex(triangle, side), Vertex(triangle, (side + 1) % 3));
        return Side(a, b, point) < -Tolerance * Vector2.Distance(a, b);
    }

    /// <summary>The side through which a straight way leaves the triangle, or -1 when it ends inside. Or the corner through which it goes.</summary>
    int SideTowards(int triangle, int entered, Vector2 from, Vector2 to, out int corner)
    {
        corner = -1;
        var (first, second) = (-1, -1);
        for (var side = 0; side < 3; side++)
        {
            if (side == entered || !IsBeyond(triangle, side, to)) continue;
            if (first < 0) first = side;
            else second = side;
        }

        if (second < 0) return first;

        // Two sides meet in a corner: the way passes it on one hand.
        if ((first + 1) % 3 != second) (first, second) = (second, first);
        var hand = Side(from, to, Vertex(triangle, second));
        if (Math.Abs(hand) <= Tolerance * Vector2.Distance(from, to)) corner = Triangles[triangle * 3 + second];
        return hand > 0 ? first : second;
    }

    /// <summary>The side of a triangle beyond which that neighbour lies.</summary>
    public int SideOf(int triangle, int neighbour)
    {
        for (var side = 0; side < 2; side++)
            if (Neighbours[triangle * 3 + side] == neighbour) return side;
        return 2;
    }

    bool IsInside(int triangle, Vector2 point, float tolerance)
    {
        var isBeside = false;
        for (var side = 0; side < 3; side++)
        {
            var (a, b) = (Vertex(triangle, side), Vertex(triangle, (side + 1) % 3));
            var hand = Side(a, b, point);
            if (hand < 0 && (tolerance == 0 || hand < -tolerance * Vector2.Distance(a, b))) return false;
            isBeside |= hand < 0;
        }

        return !isBeside || IsNear(triangle, point, 2 * tolerance);
    }

    /// <summary>Behind the tip of a thin triangle a point is close to the lines of both sides, and yet far away.</summary>
    bool IsNear(int triangle, Vector2 point, float within)
    {
        for (var side = 0; side < 3; side++)
            if (Vector2.Distance(NearestOn(Vertex(triangle, side), Vertex(triangle, (side + 1) % 3), point), point) <= within) return true;
        return false;
    }

    internal static Vector2 NearestOn(Vector2 a, Vector2 b, Vector2 point)
    {
        var along = b - a;
        return a + along * Math.Clamp(Vector2.Dot(point - a, along) / along.LengthSquared(), 0, 1);
    }

    (int Column, int Row) CellOf(Vector2 point)
    {
        var cell = (point - origin) / cellSize;
        return ((int)MathF.Floor(Math.Clamp(cell.X, -1, columns)), (int)MathF.Floor(Math.Clamp(cell.Y, -1, rows)));
    }

    ReadOnlySpan<int> TrianglesIn(int column, int row)
    {
        var cell = row * columns + column;
        return cellTriangles.AsSpan(cellStarts[cell]..cellStarts[cell + 1]);
    }

    /// <summary>
    /// Cuts the outlines into triangles. The library sometimes loses ground where edges lie on a grid, so it gets
    /// them turned, and the areas are compared.
    /// </summary>
    public static bool TryCut(Paths64 open, List<Vector2> vertices, List<int> triangles)
    {
        if (open.Count == 0) return true;
        var numbers = new Dictionary<(long, long), int>();
        foreach (var angle in (ReadOnlySpan<double>)[0.7, 1.2, 2.3, 0])
        {
            numbers.Clear();
            vertices.Clear();
            triangles.Clear();
            var (sin, cos) = Math.SinCos(angle);
            var turned = new Paths64(open.Count);
            foreach (var outline in open)
            {
                var path = new Path64(outline.Count);
                foreach (var point in outline)
                {
                    var place = new Point64((point.X * cos - point.Y * sin) * Finer, (point.X * sin + point.Y * cos) * Finer);
                    path.Add(place);
                    if (numbers.TryAdd((place.X, place.Y), vertices.Count)) vertices.Add(new Vector2(point.X / Scale, point.Y / Scale));
                }

                turned.Add(path);
            }

            if (Clipper.Triangulate(turned, out var faces, true) != TriangulateResult.success) continue;
            var area = turned.Sum(Clipper.Area);
            if (Math.Abs(faces.Sum(static face => Math.Abs(Clipper.Area(face))) - area) > area * 1e-9) continue;
            foreach (var face in faces)
            {
                if (Clipper.Area(face) < 0) face.Reverse();
                foreach (var point in face) triangles.Add(numbers[(point.X, point.Y)]);
            }

            return true;
        }

        return false;
    }

    int[] FindNeighbours()
    {
        var neighbours = new int[Triangles.Length];
        var sides = new Dictionary<(int, int), int>(Triangles.Length);
        for (var i = 0; i < Triangles.Length; i++) sides[(Triangles[i], Triangles[After(i)])] = i / 3;
        for (var i = 0; i < Triangles.Length; i++) neighbours[i] = sides.GetValueOrDefault((Triangles[After(i)], Triangles[i]), -1);
        return neighbours;
    }

    int[] FindIslands()
    {
        var islands = new int[Triangles.Length / 3];
        Array.Fill(islands, -1);
        var count = 0;
        var open = new Stack<int>();
        for (var first = 0; first < islands.Length; first++)
        {
            if (islands[first] >= 0) continue;
            islands[first] = count;
            open.Push(first);
            while (open.TryPop(out var triangle))
            {
                for (var side = 0; side < 3; side++)
                {
                    var next = Neighbours[triangle * 3 + side];
                    if (next < 0 || islands[next] >= 0) continue;
                    islands[next] = count;
                    open.Push(next);
                }
            }

            count++;
        }

        return islands;
    }

    (int, int)[] FindBends()
    {
        var bends = new (int Before, int After)[Vertices.Length];
        Array.Fill(bends, (-1, -1));
        for (var i = 0; i < Triangles.Length; i++)
        {
            if (Neighbours[i] >= 0) continue;
            var (from, to) = (Triangles[i], Triangles[After(i)]);
            bends[from].After = bends[from].After == -1 ? to : -2;
            bends[to].Before = bends[to].Before == -1 ? from : -2;
        }

        for (var i = 0; i < bends.Length; i++)
        {
            var (before, after) = bends[i];
            if (before == -2 || after == -2) bends[i] = (-2, -2);
            else if (before < 0 || Side(Vertices[before], Vertices[i], Vertices[after]) >= 0) bends[i] = (-1, -1);
        }

        return bends;
    }

    static int After(int corner) => corner % 3 == 2 ? corner - 2 : corner + 1;

    (int[] Starts, int[] Triangles) FillCells()
    {
        var entries = new List<(int Cell, int Triangle)>();
        for (var triangle = 0; triangle < Triangles.Length / 3; triangle++)
        {
            var (a, b, c) = (Vertex(triangle, 0), Vertex(triangle, 1), Vertex(triangle, 2));
            var margin = new Vector2(Tolerance);
            var (left, bottom) = CellOf(Vector2.Min(a, Vector2.Min(b, c)) - margin);
            var (right, top) = CellOf(Vector2.Max(a, Vector2.Max(b, c)) + margin);
            for (var row = Math.Max(0, bottom); row <= Math.Min(rows - 1, top); row++)
                for (var column = Math.Max(0, left); column <= Math.Min(columns - 1, right); column++)
                    if (ReachesCell(triangle, column, row)) entries.Add((row * columns + column, triangle));
        }

        var starts = new int[columns * rows + 1];
        foreach (var (cell, _) in entries) starts[cell + 1]++;
        for (var cell = 0; cell < columns * rows; cell++) starts[cell + 1] += starts[cell];
        var filled = new int[columns * rows];
        var triangles = new int[entries.Count];
        foreach (var (cell, triangle) in entries) triangles[starts[cell] + filled[cell]++] = triangle;
        return (starts, triangles);
    }

    /// <summary>False when the whole cell lies beyond one side of the triangle.</summary>
    bool ReachesCell(int triangle, int column, int row)
    {
        var half = new Vector2(cellSize / 2 + Tolerance);
        var centre = origin + new Vector2(column + 0.5f, row + 0.5f) * cellSize;
        for (var side = 0; side < 3; side++)
        {
            var (a, b) = (Vertex(triangle, side), Vertex(triangle, (side + 1) % 3));
            var reach = half.X * (Math.Abs(b.X - a.X) + Math.Abs(b.Y - a.Y));
            if (Side(a, b, centre) < -reach) return false;
        }

        return true;
    }
}
