/*
 * Sorts still colliders into square cells of ground, in a dictionary that holds only occupied
 * cells. Add and Remove enter a collider in each cell that the square around its reach overlaps.
 * Both Gather methods empty the caller's list, then fill it with the content of the cells under a
 * circle or along a line. They give candidates only; the exact test is left to the caller.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>Colliders that never move, by the squares of ground they stand on, so that a query only meets those nearby.</summary>
sealed class ColliderGrid
{
    const float CellSize = 16;

    readonly Dictionary<(int, int), List<Collider>> cells = [];

    public void Add(Collider collider)
    {
        var (left, bottom, right, top) = CellsOf(collider.Body);
        for (var x = left; x <= right; x++)
            for (var y = bottom; y <= top; y++)
                (CollectionsMarshal.GetValueRefOrAddDefault(cells, (x, y), out _) ??= []).Add(collider);
    }

    /// <summary>
    /// The body must cover the same cells as at Add, since a cell that isn't there throws here.
    /// </summary>
    public void Remove(Collider collider)
    {
        var (left, bottom, right, top) = CellsOf(collider.Body);
        for (var x = left; x <= right; x++)
            for (var y = bottom; y <= top; y++)
            {
                var cell = cells[(x, y)];
                cell.Remove(collider);
                if (cell.Count == 0) cells.Remove((x, y));
            }
    }

    /// <summary>Collects who may touch a circle on the ground. One that is large may come more than once.</summary>
    public void Gather(Vector2 centre, float radius, List<Collider> found)
    {
        found.Clear();
        var (left, bottom) = CellAt(centre - new Vector2(radius));
        var (right, top) = CellAt(centre + new Vector2(radius));
        for (var x = left; x <= right; x++)
            for (var y = bottom; y <= top; y++)
                if (cells.TryGetValue((x, y), out var cell)) found.AddRange(cell);
    }

    /// <summary>Collects who may stand on a straight way over the ground.</summary>
    public void Gather(Vector2 from, Vector2 to, List<Collider> found)
    {
        found.Clear();
        var ((x, y), (lastX, lastY)) = (CellAt(from), CellAt(to));
        var way = to - from;
        var (stepX, stepY) = (Math.Sign(way.X), Math.Sign(way.Y));
        // The share of the way at which the next cell edge in x is crossed. From x 10 to 40 that
        // is (16 - 10) / 30 = 0.2, then 16 / 30 more for each further edge.
        var nextX = stepX == 0 ? float.PositiveInfinity : ((x + (stepX > 0 ? 1 : 0)) * CellSize - from.X) / way.X;
        var nextY = stepY == 0 ? float.PositiveInfinity : ((y + (stepY > 0 ? 1 : 0)) * CellSize - from.Y) / way.Y;
        // One pass for the first cell and one for each edge crossed: from cell (0, 0) to (2, 1)
        // makes four.
        for (var left = Math.Abs(lastX - x) + Math.Abs(lastY - y); left >= 0; left--)
        {
            if (cells.TryGetValue((x, y), out var cell)) found.AddRange(cell);
            if (nextX < nextY)
            {
                x += stepX;
                nextX += CellSize / Math.Abs(way.X);
            }
            else
            {
                y += stepY;
                nextY += CellSize / Math.Abs(way.Y);
            }
        }
    }

    static (int, int, int, int) CellsOf(in Body body)
    {
        var (left, bottom) = CellAt(body.Centre - new Vector2(body.Reach));
        var (right, top) = CellAt(body.Centre + new Vector2(body.Reach));
        return (left, bottom, right, top);
    }

    /// <summary>
    /// Floor, as a bare cast would put both -1 and 1 into cell 0.
    /// </summary>
    static (int, int) CellAt(Vector2 point) => ((int)MathF.Floor(point.X / CellSize), (int)MathF.Floor(point.Y / CellSize));
}
