using System.Numerics;

namespace Grellix.Engine;

/// <summary>
/// Finds shortest ways. Such a way is straight from one bend of the ground's edge to the next, so the search goes over
/// the bends that see each other; who sees whom is worked out once, when a search first gets there.
/// </summary>
sealed class PathFinder(GroundMesh mesh)
{
    const int Start = -1;

    readonly int[]?[] links = new int[mesh.Vertices.Length][];
    readonly float[] costs = new float[mesh.Vertices.Length];
    readonly int[] cameFrom = new int[mesh.Vertices.Length], reachedIn = new int[mesh.Vertices.Length], seesGoalIn = new int[mesh.Vertices.Length];
    readonly PriorityQueue<int, float> open = new();
    readonly Stack<View> views = new();
    readonly List<int> seen = new(64), around = new(64);
    readonly int[] seenIn = new int[mesh.Vertices.Length];
    int search, look;


    /// <summary>Both ends lie on the same island.</summary>
    public void Find(Vector2 from, int fromTriangle, Vector2 to, int toTriangle, List<Vector3> corners)
    {
        corners.Add(At(from));
        if (from != to && !mesh.Walk(from, to, mesh.Islands[fromTriangle], out _, out _)) AddBends(from, fromTriangle, to, toTriangle, corners);
        corners.Add(At(to));
    }

    void AddBends(Vector2 from, int fromTriangle, Vector2 to, int toTriangle, List<Vector3> corners)
    {
        search++;
        open.Clear();
        See(to, toTriangle);
        foreach (var vertex in seen) seesGoalIn[vertex] = search;
        See(from, fromTriangle);
        foreach (var vertex in seen) Reach(vertex, Start, Vector2.Distance(from, mesh.Vertices[vertex]), to);

        var (last, best) = (Start, float.PositiveInfinity);
        while (open.TryDequeue(out var vertex, out var estimate) && estimate < best)
        {
            var place = mesh.Vertices[vertex];
            if (seesGoalIn[vertex] == search && costs[vertex] + Vector2.Distance(place, to) is var whole && whole < best) (last, best) = (vertex, whole);
            foreach (var next in links[vertex] ??= FindLinks(vertex)) Reach(next, vertex, costs[vertex] + Vector2.Distance(place, mesh.Vertices[next]), to);
        }

        var first = corners.Count;
        for (; last != Start; last = cameFrom[last])
            if (mesh.Vertices[last] != from && mesh.Vertices[last] != to) corners.Add(At(mesh.Vertices[last]));
        corners.Reverse(first, corners.Count - first);
    }

    void Reach(int vertex, int before, float cost, Vector2 goal)
    {
        if (reachedIn[vertex] == search && costs[vertex] <= cost) return;
        reachedIn[vertex] = search;
        costs[vertex] = cost;
        cameFrom[vertex] = before;
        open.Enqueue(vertex, cost + Vector2.Distance(mesh.Vertices[vertex], goal));
    }

    int[] FindLinks(int vertex)
    {
        var place = mesh.Vertices[vertex];
        See(place, mesh.TriangleAt[vertex]);
        seen.RemoveAll(other => other == vertex || !CanBend(vertex, mesh.Vertices[other] - place));
        return [.. seen];
    }

    /// <summary>Collects the bends that can be seen from a point and round which a way from there can go on.</summary>
    void See(Vector2 eye, int triangle)
    {
        seen.Clear();
        look++;
        mesh.GatherAround(eye, triangle, around);
        foreach (var one in around)
        {
            for (var side = 0; side < 3; side++)
            {
                Notice(eye, mesh.Triangles[one * 3 + side]);
                if (!mesh.IsOnSide(one, side, eye)) Look(eye, one, side, mesh.Vertex(one, side), mesh.Vertex(one, (side + 1) % 3));
            }
        }

        while (views.TryPop(out var view))
        {
            // The corner opposite the side that was looked through parts the view.
            var (rightSide, leftSide) = ((view.Side + 1) % 3, (view.Side + 2) % 3);
            var corner = mesh.Vertex(view.Triangle, leftSide);
            var isRight = GroundMesh.Side(eye, view.Right, corner) < 0;
            var isLeft = GroundMesh.Side(eye, view.Left, corner) > 0;
            if (!isRight && !isLeft) Notice(eye, mesh.Triangles[view.Triangle * 3 + leftSide]);
            if (!isRight) Look(eye, view.Triangle, rightSide, view.Right, isLeft ? view.Left : corner);
            if (!isLeft) Look(eye, view.Triangle, leftSide, isRight ? view.Right : corner, view.Left);
        }
    }

    void Look(Vector2 eye, int triangle, int side, Vector2 right, Vector2 left)
    {
        var next = mesh.Neighbours[triangle * 3 + side];
        if (next >= 0 && GroundMesh.Side(eye, right, left) > 0) views.Push(new View(next, mesh.SideOf(next, triangle), right, left));
    }

    void Notice(Vector2 eye, int vertex)
    {
        if (seenIn[vertex] == look || !CanBend(vertex, mesh.Vertices[vertex] - eye)) return;
        seenIn[vertex] = look;
        seen.Add(vertex);
    }

    /// <summary>Only where both edges lie on one hand of the way. Elsewhere a bend would be a detour.</summary>
    bool CanBend(int vertex, Vector2 way)
    {
        var (before, after) = mesh.Bends[vertex];
        if (before < 0) return before == -2;
        var place = mesh.Vertices[vertex];
        var (toOne, toOther) = (mesh.Vertices[before] - place, mesh.Vertices[after] - place);
        var (one, other) = (GroundMesh.Side(default, way, toOne), GroundMesh.Side(default, way, toOther));
        var tolerance = 0.001f * way.Length() + GroundMesh.Tolerance * MathF.Max(toOne.Length(), toOther.Length()); // who walks along an edge is never exactly on it
        return (one >= -tolerance && other >= -tolerance) || (one <= tolerance && other <= tolerance);
    }

    static Vector3 At(Vector2 point) => new(point.X, 0, point.Y);

    /// <summary>What is seen of a triangle through one of its sides: all between two lines of sight.</summary>
    readonly record struct View(int Triangle, int Side, Vector2 Right, Vector2 Left);
}
