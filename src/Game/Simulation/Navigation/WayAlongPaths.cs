using System.Numerics;

namespace Grellix.Game;

/// <summary>Leads a way along the paths and bridges of the land, and round what stands there.</summary>
sealed class WayAlongPaths(World world)
{
    /// <summary>What a step costs in the middle of a path, at its edge, beside all paths, and through a lamp or a bed of flowers. A path that is much longer than the meadow isn't worth it.</summary>
    const float OnPath = 1, AtEdge = 1.3f, BesidePaths = 1.5f, ThroughThing = 8;

    /// <summary>So wide a bridge is, and so far one passes beside a thing.</summary>
    const float WidthOfCrossing = 8, BesideThing = 1;

    /// <summary>The land is divided into squares of this size, so far around the shortest way.</summary>
    const float Square = 2.5f, Around = 45;

    /// <summary>How many squares the ends of the way may lie off the next one.</summary>
    const int Approach = 2;

    /// <summary>Whoever walks so far beside the way, or without any so far on, gets another one.</summary>
    const float Strayed = 8, Moved = 10;

    /// <summary>From the player the way leads back to itself within so much.</summary>
    const float Ahead = 9;

    /// <summary>A straight piece may cost so much more than the bends that it replaces.</summary>
    const float Straighter = 1.02f;

    static readonly (int X, int Y)[] neighbours = [(1, 0), (0, 1), (-1, 0), (0, -1), (1, 1), (-1, 1), (-1, -1), (1, -1)];

    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();
    readonly List<Vector3> route = [], found = [];
    readonly List<float> spent = [];
    readonly PriorityQueue<int, float> open = new();
    float[] prices = [], costs = [];
    int[] before = [];
    int columns, rows;
    Vector3 corner;
    (Vector3 To, int Builds, int Ways) foundFor;
    Vector3 foundFrom;

    /// <param name="way">The bends of the shortest way.</param>
    public void Bend(List<Vector3> way)
    {
        var ground = world.Ground;
        if (ground.Ways.Count == 0) return;
        var (from, to) = (way[0], way[^1]);
        var situation = (to, ground.Builds, ground.WaysVersion);
        if (foundFor == situation && TryFollow(from, way)) return;
        (foundFor, foundFrom) = (situation, from);
        Find(way);
        TryFollow(from, way);
    }

    /// <summary>False when the player has left the way that was found.</summary>
    bool TryFollow(Vector3 from, List<Vector3> way)
    {
        if (route.Count == 0) return Vector3.Distance(from, foundFrom) < Moved;
        var (at, place, nearest) = (0, default(Vector3), float.PositiveInfinity);
        for (var i = 1; i < route.Count; i++)
        {
            var on = NearestOn(route[i - 1], route[i], from);
            if (Vector3.Distance(on, from) is var distance && distance < nearest) (at, place, nearest) = (i, on, distance);
        }

        if (nearest > Strayed) return false;
        way.Clear();
        way.Add(from);
        var (next, left) = (at, Ahead);
        var ahead = place;
        while (left > 0 && next < route.Count)
        {
            var step = Vector3.Distance(ahead, route[next]);
            if (step > left)
            {
                ahead += (route[next] - ahead) * (left / step);
                break;
            }

            (ahead, left) = (route[next++], left - step);
        }

        if (world.Ground.Blocked(from, ahead)) (next, ahead) = (at, place);
        if (next < route.Count) way.Add(ahead);
        for (; next < route.Count; next++) way.Add(route[next]);
        if (way.Count == 1) way.Add(route[^1]);
        return true;
    }

    void Find(List<Vector3> shortest)
    {
        route.Clear();
        Divide(shortest);
        var (from, to) = (shortest[0], shortest[^1]);
        open.Clear();
        foreach (var (square, place) in Near(from))
            if (!world.Ground.Blocked(from, place)) Reach(square, -1, Vector3.Distance(from, place) * prices[square], to);

        var last = -1;
        while (last < 0 && open.TryDequeue(out var square, out var total))
        {
            var (x, y, place) = (square % columns, square / columns, PlaceOf(square));
            if (total > costs[square] + Vector3.Distance(place, to) + 0.01f) continue;
            if (Vector3.Distance(place, to) < Approach * Square && !world.Ground.Blocked(place, to)) last = square;
            foreach (var (right, up) in neighbours)
            {
                if (x + right < 0 || x + right >= columns || y + up < 0 || y + up >= rows) continue;
                var next = square + right + up * columns;
                var cost = costs[square] + Square * (right != 0 && up != 0 ? 1.4142f : 1) * (prices[square] + prices[next]) / 2;
                if (cost < costs[next] && !world.Ground.Blocked(place, PlaceOf(next))) Reach(next, square, cost, to);
            }
        }

        if (last < 0) return;
        found.Clear();
        found.Add(to);
        for (; last >= 0; last = before[last]) found.Add(PlaceOf(last));
        found.Add(from);
        found.Reverse();
        Straighten();
    }

    void Reach(int square, int last, float cost, Vector3 to)
    {
        if (cost >= costs[square]) return;
        (costs[square], before[square]) = (cost, last);
        open.Enqueue(square, cost + Vector3.Distance(PlaceOf(square), to) * OnPath);
    }

    /// <summary>Leaves out the bends that only come from the squares.</summary>
    void Straighten()
    {
        spent.Clear();
        spent.Add(0);
        for (var i = 1; i < found.Count; i++) spent.Add(spent[^1] + CostOf(found[i - 1], found[i]));
        route.Add(found[0]);
        for (var i = 0; i < found.Count - 1;)
        {
            var end = i + 1;
            while (end + 1 < found.Count && CostOf(found[i], found[end + 1]) <= (spent[end + 1] - spent[i]) * Straighter && !world.Ground.Blocked(found[i], found[end + 1])) end++;
            route.Add(found[end]);
            i = end;
        }
    }

    float CostOf(Vector3 from, Vector3 to)
    {
        var length = Vector3.Distance(from, to);
        var (steps, sum) = ((int)(length / Square * 2) + 1, 0f);
        for (var i = 0; i < steps; i++) sum += prices[SquareAt(Vector3.Lerp(from, to, (i + 0.5f) / steps))];
        return sum * length / steps;
    }

    void Divide(List<Vector3> shortest)
    {
        var (low, high) = (shortest[0], shortest[0]);
        foreach (var bend in shortest) (low, high) = (Vector3.Min(low, bend), Vector3.Max(high, bend));
        corner = low - new Vector3(Around, 0, Around);
        (columns, rows) = ((int)((high.X - low.X + 2 * Around) / Square) + 1, (int)((high.Z - low.Z + 2 * Around) / Square) + 1);
        if (prices.Length < columns * rows) (prices, costs, before) = (new float[columns * rows], new float[columns * rows], new int[columns * rows]);
        Array.Fill(prices, BesidePaths);
        Array.Fill(costs, float.PositiveInfinity);
        foreach (var path in world.Ground.Ways) Pave(path.Line(), path.width);
        foreach (var crossing in crossings) Pave([crossing.Get<CrossingComponent>().start, crossing.Get<CrossingComponent>().end], WidthOfCrossing);
        foreach (var thing in world.Ground.Things)
            foreach (var (square, _) in Near(thing.Transform.Position, thing.Transform.Position, thing.Reach + BesideThing)) prices[square] = ThroughThing;
    }

    void Pave(ReadOnlySpan<Vector3> line, float width)
    {
        for (var i = 1; i < line.Length; i++)
            foreach (var (square, aside) in Near(line[i - 1], line[i], width / 2))
                prices[square] = MathF.Min(prices[square], OnPath + (AtEdge - OnPath) * aside / (width / 2));
    }

    /// <summary>The squares whose middles lie so near to a line, and how near.</summary>
    IEnumerable<(int Square, float Distance)> Near(Vector3 from, Vector3 to, float reach)
    {
        (from.Y, to.Y) = (0, 0);
        var (low, high) = ((Vector3.Min(from, to) - corner) / Square, (Vector3.Max(from, to) - corner) / Square);
        var wide = reach / Square;
        for (var y = Math.Max((int)(low.Z - wide), 0); y <= Math.Min(high.Z + wide, rows - 1); y++)
            for (var x = Math.Max((int)(low.X - wide), 0); x <= Math.Min(high.X + wide, columns - 1); x++)
            {
                var place = PlaceOf(x + y * columns);
                if (Vector3.Distance(NearestOn(from, to, place), place) is var distance && distance <= reach) yield return (x + y * columns, distance);
            }
    }

    IEnumerable<(int Square, Vector3 Place)> Near(Vector3 end)
    {
        foreach (var (square, _) in Near(end, end, Approach * Square)) yield return (square, PlaceOf(square));
    }

    Vector3 PlaceOf(int square) => new(corner.X + (square % columns + 0.5f) * Square, 0, corner.Z + (square / columns + 0.5f) * Square);

    int SquareAt(Vector3 place) => (int)((place.X - corner.X) / Square) + (int)((place.Z - corner.Z) / Square) * columns;

    static Vector3 NearestOn(Vector3 from, Vector3 to, Vector3 point)
    {
        var along = to - from;
        return along == default ? from : from + along * Math.Clamp(Vector3.Dot(point - from, along) / along.LengthSquared(), 0, 1);
    }
}
