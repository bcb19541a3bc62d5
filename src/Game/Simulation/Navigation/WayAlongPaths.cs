using System.Numerics;

namespace Grellix.Game;

/// <summary>Leads a way along the paths and bridges of the land, unless that is much longer. Bushes, lamps and puddles stand beside them.</summary>
sealed class WayAlongPaths(World world)
{
    /// <summary>A step beside the paths counts as so many, and the whole way may be so much longer than the shortest one.</summary>
    const float BesidePaths = 1.7f, LongestDetour = 1.35f;

    /// <summary>Nobody needs a path for less.</summary>
    const float ShortWay = 25;

    /// <summary>Between two stones of a path, and so near to each other stones of two paths are where these meet.</summary>
    const float StoneDistance = 6, Joined = 9;

    /// <summary>So far from its ends one looks for a path, and a stone may lie so far beside open ground.</summary>
    const float Approach = 45, BesideGround = 2;

    /// <summary>Whoever walks so far beside the way, or without any so far on, gets another one.</summary>
    const float Strayed = 8, Moved = 10;

    /// <summary>From the player the way leads back to itself within so much.</summary>
    const float Ahead = 9;

    /// <summary>So little a bend may be off to be none.</summary>
    const float Straight = 1.2f;

    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();
    readonly List<Vector3> stones = [], route = [], found = [];
    readonly List<int[]?> links = [];
    readonly PriorityQueue<int, float> open = new();
    float[] costs = [];
    int[] before = [];
    (int Builds, int Ways) builtFor = (-1, -1);
    (Vector3 To, int Builds, int Ways) foundFor;
    Vector3 foundFrom;

    /// <param name="way">The bends of the shortest way.</param>
    /// <param name="length">How long that is.</param>
    public void Bend(List<Vector3> way, float length)
    {
        var ground = world.Ground;
        if (ground.Ways.Count == 0 || length < ShortWay) return;
        var (from, to) = (way[0], way[^1]);
        var situation = (to, ground.Builds, ground.WaysVersion);
        if (foundFor != situation || !TryFollow(from, way))
        {
            (foundFor, foundFrom) = (situation, from);
            Find(from, to, length);
            TryFollow(from, way);
        }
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

    void Find(Vector3 from, Vector3 to, float shortest)
    {
        route.Clear();
        LayStones();
        Array.Fill(costs, float.PositiveInfinity);
        open.Clear();
        for (var i = 0; i < stones.Count; i++)
            if (Vector3.Distance(from, stones[i]) is < Approach and var distance && !world.Ground.Blocked(from, stones[i])) Reach(i, -1, distance * BesidePaths);

        var (last, best) = (-1, shortest * BesidePaths);
        while (open.TryDequeue(out var stone, out var cost) && cost < best)
        {
            if (cost > costs[stone]) continue;
            if (Vector3.Distance(stones[stone], to) is < Approach and var rest && cost + rest * BesidePaths < best && !world.Ground.Blocked(stones[stone], to)) (last, best) = (stone, cost + rest * BesidePaths);
            foreach (var next in links[stone] ??= FindLinks(stone)) Reach(next, stone, cost + Vector3.Distance(stones[stone], stones[next]));
        }

        if (last < 0) return;
        found.Clear();
        found.Add(to);
        for (; last >= 0; last = before[last]) found.Add(stones[last]);
        found.Add(from);
        found.Reverse();
        var length = 0f;
        for (var i = 1; i < found.Count; i++) length += Vector3.Distance(found[i - 1], found[i]);
        if (length > shortest * LongestDetour) return;

        route.Add(from);
        for (var i = 0; i < found.Count - 1;)
        {
            var end = i + 1;
            while (end + 1 < found.Count && IsStraight(i, end + 1)) end++;
            route.Add(found[end]);
            i = end;
        }
    }

    void Reach(int stone, int last, float cost)
    {
        if (cost >= costs[stone]) return;
        (costs[stone], before[stone]) = (cost, last);
        open.Enqueue(stone, cost);
    }

    int[] FindLinks(int stone)
    {
        var near = new List<int>();
        for (var i = 0; i < stones.Count; i++)
            if (i != stone && Vector3.DistanceSquared(stones[i], stones[stone]) < Joined * Joined && !world.Ground.Blocked(stones[stone], stones[i])) near.Add(i);
        return [.. near];
    }

    bool IsStraight(int first, int last)
    {
        for (var i = first + 1; i < last; i++)
            if (Vector3.Distance(NearestOn(found[first], found[last], found[i]), found[i]) > Straight) return false;
        return !world.Ground.Blocked(found[first], found[last]);
    }

    /// <summary>Only when ground or paths have changed.</summary>
    void LayStones()
    {
        if (builtFor == (builtFor = (world.Ground.Builds, world.Ground.WaysVersion))) return;
        stones.Clear();
        foreach (var path in world.Ground.Ways) Lay(path.Line());
        foreach (var crossing in crossings) Lay([crossing.Get<CrossingComponent>().start, crossing.Get<CrossingComponent>().end]);
        links.Clear();
        foreach (var _ in stones) links.Add(null);
        (costs, before) = (new float[stones.Count], new int[stones.Count]);
    }

    void Lay(ReadOnlySpan<Vector3> line)
    {
        var left = 0f; // to the next stone
        for (var i = 1; i < line.Length; i++)
        {
            var length = Vector3.Distance(line[i - 1], line[i]);
            for (; left <= length; left += StoneDistance) Add(Vector3.Lerp(line[i - 1], line[i], length > 0 ? left / length : 0));
            left -= length;
        }

        Add(line[^1]);
    }

    void Add(Vector3 stone)
    {
        if (world.Ground.Nearest(stone with { Y = 0 }, BesideGround, out var place)) stones.Add(place);
    }

    static Vector3 NearestOn(Vector3 from, Vector3 to, Vector3 point)
    {
        var along = to - from;
        return along == default ? from : from + along * Math.Clamp(Vector3.Dot(point - from, along) / along.LengthSquared(), 0, 1);
    }
}
