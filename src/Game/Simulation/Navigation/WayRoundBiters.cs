using System.Numerics;

namespace Grellix.Game;

/// <summary>Bends a way round the red rings of all that hurt, also if they only hit back, as far as there is room beside them: arms take hold of whoever is near.</summary>
sealed class WayRoundBiters(World world)
{
    /// <summary>So far from the red line one is safe, and so much nearer each further try is.</summary>
    const float BesideRing = 4, StepNearer = 3;

    /// <summary>From one bend to the next, and the longest way round.</summary>
    const float Turn = MathF.Tau / 24, LongestTurn = 0.65f * MathF.Tau;

    /// <summary>A tree on the way is passed, a ravine isn't.</summary>
    const float LargestTree = 4, LongestDetour = 2;

    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().With<UnitZoneUnlockedMarker>().Build();
    readonly GroundPath path = new();
    readonly List<Vector3> shorter = [], longer = [];

    /// <param name="way">Its bends. Who is among biters, or is led to them, goes straight there.</param>
    public void Bend(List<Vector3> way)
    {
        foreach (var zone in zones)
        {
            var ring = zone.Get<UnitZoneComponent>().model;
            if (ring is not { HasActiveUnits: true, Unit: { FightsBack: true } biter }) continue;
            var (middle, least) = (zone.Get<UnitZoneComponent>().position with { Y = 0 }, ring.Def.maxPatrolArea);
            var line = least + (biter.Def.visibleAttackZone ? biter.DetectionRadius : UnitVisualAttackZoneSystem.Margin);
            var radius = MathF.Min(line + BesideRing, MathF.Min(Vector3.Distance(way[0], middle), Vector3.Distance(way[^1], middle)) - 0.1f);
            if (radius > least) Bend(way, middle, radius, least);
        }
    }

    void Bend(List<Vector3> way, Vector3 middle, float radius, float least)
    {
        var (first, last, entry, exit) = (-1, -1, default(Vector3), default(Vector3));
        for (var i = 1; i < way.Count; i++)
        {
            if (!Crosses(way[i - 1], way[i], middle, radius, out var into, out var outOf)) continue;
            if (first < 0) (first, entry) = (i, into);
            (last, exit) = (i, outOf);
        }

        if (first < 0) return;
        var from = MathF.Atan2(entry.Z - middle.Z, entry.X - middle.X);
        var turn = MathF.IEEERemainder(MathF.Atan2(exit.Z - middle.Z, exit.X - middle.X) - from, MathF.Tau);
        var (arc, nearest) = (shorter, Walk(shorter, middle, radius, least, from, turn));
        if (nearest < radius - LargestTree && Walk(longer, middle, radius, least, from, turn - MathF.CopySign(MathF.Tau, turn)) is var other && other > nearest + StepNearer) (arc, nearest) = (longer, other);
        if (nearest <= 0) return;
        way.RemoveRange(first, last - first);
        way.InsertRange(first, arc);
        for (var (i, left) = (first, arc.Count); left > 0; left--) // straight to where the ring is touched
            if (Crosses(way[i - 1], way[i + 1], middle, nearest - 1, out _, out _) || world.Ground.Blocked(way[i - 1], way[i + 1])) i++;
            else way.RemoveAt(i);
    }

    /// <summary>Fills the arc, as far out as the ground is open.</summary>
    /// <returns>How near it comes to the middle. 0: there is no way.</returns>
    float Walk(List<Vector3> arc, Vector3 middle, float radius, float least, float from, float turn)
    {
        arc.Clear();
        if (MathF.Abs(turn) > LongestTurn) return 0;
        var (steps, nearest) = ((int)MathF.Ceiling(MathF.Abs(turn) / Turn), radius);
        for (var i = 0; i <= steps; i++)
        {
            var (z, x) = MathF.SinCos(from + turn * i / Math.Max(steps, 1));
            var (away, place) = (radius, default(Vector3));
            while (away > least && !world.Ground.Nearest(middle + away * new Vector3(x, 0, z), LargestTree, out place)) away -= StepNearer;
            if (away <= least) return 0;
            nearest = MathF.Min(nearest, Vector3.Distance(place, middle));
            if (arc.Count > 0 && world.Ground.Blocked(arc[^1], place))
            {
                if (!world.Ground.Path(arc[^1], place, path) || path.Status != PathStatus.Complete || path.Length > LongestDetour * Vector3.Distance(arc[^1], place) + LargestTree) return 0;
                for (var corner = 1; corner < path.Corners.Count - 1; corner++) arc.Add(path.Corners[corner]);
            }

            arc.Add(place);
        }

        return nearest;
    }

    static bool Crosses(Vector3 from, Vector3 to, Vector3 middle, float radius, out Vector3 entry, out Vector3 exit)
    {
        var (way, length) = (Maths.Direction(to - from), Vector3.Distance(from, to));
        var nearest = Vector3.Dot(middle - from, way);
        var half = radius * radius - (from + way * nearest - middle).LengthSquared();
        half = half > 0 ? MathF.Sqrt(half) : -1;
        (entry, exit) = (from + way * Math.Clamp(nearest - half, 0, length), from + way * Math.Clamp(nearest + half, 0, length));
        return half > 0 && nearest + half > 0 && nearest - half < length;
    }
}
