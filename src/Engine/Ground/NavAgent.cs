using System.Numerics;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>Walks over the ground and never leaves it. It moves after the world's systems, so they read where it got last frame.</summary>
public sealed class NavAgent : Script
{
    const float FarthestGround = 5;

    /// <summary>Who is steered against a house or a tree runs around it as fast as on open ground.</summary>
    const float SteeredPace = 1;

    /// <summary>Who gets on by this share of his way has nothing before him.</summary>
    const float Free = 0.7f;

    /// <summary>Who gets no farther than this share of his way, and not a single step, stands before something.</summary>
    const float Stuck = 0.2f;

    const int WidestObstacle = 6;

    /// <summary>Out of a corner it is led to open ground this far ahead, unless the way there is so many times as long.</summary>
    const int FarthestAhead = 30, FarthestBeside = 16;

    const float LongestDetour = 2.5f;

    /// <summary>Units per second, out from under a new house.</summary>
    const float PushedSpeed = 45, FarthestPushed = 25;

    /// <summary>Whoever turns farther than this (a cosine) no longer wants to go there.</summary>
    const float SameHeading = 0.9f;

    /// <summary>Units per second, taken at once.</summary>
    public float speed = 10;

    /// <summary>So near to its goal it stops.</summary>
    public float stoppingDistance;

    /// <summary>Walkers give way to each other within it. 0: they walk through it.</summary>
    public float radius;

    /// <summary>Off where the simulation moves the object itself.</summary>
    public bool movesObject = true;

    readonly GroundPath path = new(), wayOut = new();
    Ground? ground;
    Vector2 place, stuckAt, heading;

    /// <summary>The side on which it goes round what is before it, until the way ahead is free. Else the next edge could lead it back.</summary>
    Vector2 side;

    /// <summary>So far it still is from its place, because a house has come up where it stood.</summary>
    Vector2 pushedFrom;
    Vector3 goal;
    Vector3? steered;
    int next, nextOut, island;
    bool isOnGround;

    /// <summary>Keeps its path but doesn't follow it.</summary>
    public bool Stopped { get; set; }

    /// <summary>How it moved last. Setting it steers by hand for one frame, whatever the path says.</summary>
    public Vector3 Velocity
    {
        get => steered ?? velocity;
        set => steered = value;
    }

    Vector3 velocity;

    /// <summary>Switched on, it stands on the ground nearest to its object, if there is some near enough.</summary>
    public bool IsOnGround
    {
        get
        {
            if (isOnGround || !IsWorking) return isOnGround;
            if (ground!.Mesh is not { } mesh) return false;
            Stand(mesh, Ground.Flat(Transform.Position), FarthestGround);
            return isOnGround;
        }
    }

    public Vector3 NextPosition => IsOnGround ? Ground.Tall(place + pushedFrom) : Transform.Position;

    public bool HasPath => path.Status != PathStatus.None;

    public GroundPath Path => path;

    /// <summary>What is left of the path.</summary>
    public ReadOnlySpan<Vector3> CornersAhead => CollectionsMarshal.AsSpan(path.Corners)[Math.Min(next, path.Corners.Count)..];

    /// <summary>Along the path; 0 without one.</summary>
    public float RemainingDistance
    {
        get
        {
            if (next >= path.Corners.Count) return 0;
            var left = Vector2.Distance(place, Ground.Flat(path.Corners[next]));
            for (var i = next + 1; i < path.Corners.Count; i++) left += Vector3.Distance(path.Corners[i - 1], path.Corners[i]);
            return left;
        }
    }

    /// <summary>False when it can't even set out.</summary>
    public bool SetDestination(Vector3 point)
    {
        if (HasPath && point == goal) return true;
        goal = point;
        next = 1;
        return PathTo(point, path);
    }

    public void ClearPath() => path.Clear();

    public bool PathTo(Vector3 point, GroundPath path)
    {
        path.Clear();
        return IsOnGround && ground!.Path(Ground.Tall(place), point, path);
    }

    protected override void OnEnabled()
    {
        ground = World.Default.Ground;
        ground.Add(this);
    }

    protected override void OnDisabled()
    {
        ground!.Remove(this);
        ClearPath();
        LeaveWayOut();
        isOnGround = false;
        pushedFrom = default;
        steered = null;
        velocity = default;
    }

    internal Vector2 Place => place;

    internal bool IsWalking => velocity != default;

    internal void Move(GroundMesh mesh, float dt)
    {
        if (!IsOnGround) return;
        var before = place;
        pushedFrom *= 1 - MathF.Min(PushedSpeed * dt / MathF.Max(pushedFrom.Length(), 0.01f), 1);
        if (steered is { } hand) Steer(mesh, Ground.Flat(hand) * dt);
        else if (!Stopped) Follow(path, ref next, MathF.Min(speed * dt, RemainingDistance - stoppingDistance));
        if (steered is not null && HasPath) FindWayOn(mesh);
        steered = null;
        velocity = Ground.Tall((place - before) / dt);
    }

    void Steer(GroundMesh mesh, Vector2 way)
    {
        if (wayOut.Status != PathStatus.None)
        {
            if (way != default && nextOut < wayOut.Corners.Count && Vector2.Dot(Vector2.Normalize(way), heading) > SameHeading)
            {
                Follow(wayOut, ref nextOut, way.Length() * SteeredPace);
                return;
            }

            LeaveWayOut();
        }

        var from = place;
        place = mesh.Slide(from, way, island, SteeredPace);
        if (way == default)
        {
            side = default;
            return;
        }

        var (ahead, length) = (Vector2.Normalize(way), way.Length());
        var isFree = Vector2.Dot(place - from, ahead) > length * Free;
        if (isFree || Vector2.Dot(ahead, side) > 0.5f) side = default;
        if (isFree || Vector2.Distance(from, place) > MathF.Min(length * Stuck, 1) && Vector2.Dot(place - from, side) >= 0) return;
        var round = mesh.Slide(from, side * length * SteeredPace, island);
        if (Vector2.Distance(from, round) < length * Stuck)
        {
            side = FindWayRound(mesh, from, ahead) ?? default;
            round = mesh.Slide(from, side * length * SteeredPace, island);
        }

        if (side == default) FindWayOut(mesh, ahead);
        else place = round;
    }

    /// <summary>Between a house and the shore the ways beside the one ahead may be closed, too, or lead back. Who keeps pushing is led out of there, and on to the ground behind.</summary>
    void FindWayOut(GroundMesh mesh, Vector2 ahead)
    {
        if (Vector2.Distance(place, stuckAt) < 0.1f && Vector2.Dot(ahead, heading) > SameHeading) return; // there is none
        (stuckAt, heading) = (place, ahead);
        var beside = new Vector2(-ahead.Y, ahead.X);
        var isWall = true;
        for (var hand = -1; hand <= 1; hand += 2)
        {
            var way = mesh.Slide(place, Vector2.Normalize(ahead + beside * hand) * FarthestBeside, island, SteeredPace) - place;
            if (way.Length() > 2 && Vector2.Dot(way, ahead) > 0.2f) return;
            isWall &= way.Length() > 2 && Vector2.Dot(way, ahead) > -0.2f;
        }

        for (var far = 10; !isWall && far <= FarthestAhead; far += 5)
            if (mesh.Nearest(place + ahead * far, 1.5f, island, out var behind) >= 0 && FindWayOutTo(behind, far * LongestDetour)) return;
    }

    bool FindWayOutTo(Vector2 goal, float longest)
    {
        nextOut = 1;
        if (ground!.Path(Ground.Tall(place), Ground.Tall(goal), wayOut) && wayOut.Length <= longest) return true;
        wayOut.Clear();
        return false;
    }

    void LeaveWayOut()
    {
        wayOut.Clear();
        stuckAt = heading = default;
    }

    /// <summary>Who runs straight against a tree, a post or the corner of a house is led round it, on the shorter side.</summary>
    Vector2? FindWayRound(GroundMesh mesh, Vector2 from, Vector2 ahead)
    {
        var beside = new Vector2(-ahead.Y, ahead.X);
        for (var far = 1; far <= WidestObstacle; far++)
        {
            for (var hand = -1; hand <= 1; hand += 2)
            {
                var spot = mesh.Slide(from, beside * (far * hand), island);
                if (Vector2.Dot(spot - from, beside) * hand > far * 0.7f && Vector2.Dot(mesh.Slide(spot, ahead * 2, island) - spot, ahead) > 1.5f) return beside * hand;
            }
        }

        return null;
    }

    internal void Shift(GroundMesh mesh, Vector2 by)
    {
        place = mesh.Slide(place, by, island);
        if (wayOut.Status != PathStatus.None) LeaveWayOut(); // from here its next bend may be hidden
        if (HasPath) FindWayOn(mesh);
    }

    internal void MoveObject()
    {
        if (movesObject && isOnGround) Transform.Position = NextPosition with { Y = Transform.Position.Y };
    }

    internal void FollowNewGround(GroundMesh mesh)
    {
        if (!isOnGround) return;
        LeaveWayOut();
        var before = place + pushedFrom;
        LeaveHouse(mesh, place);
        pushedFrom = Vector2.Distance(before, place) < FarthestPushed ? before - place : default;
        if (HasPath) FindWayOn(mesh, isNew: true);
    }

    /// <summary>Not behind it, where it would be hidden, if there is ground before it.</summary>
    void LeaveHouse(GroundMesh mesh, Vector2 from)
    {
        Stand(mesh, from, float.PositiveInfinity);
        if (place.Y < from.Y + 1) return;
        for (var far = 1; far < FarthestPushed; far++)
        {
            if (mesh.Nearest(from - Vector2.UnitY * far, far / 2f, island, out var before) < 0) continue;
            place = before;
            return;
        }
    }

    void Stand(GroundMesh mesh, Vector2 near, float within)
    {
        var triangle = mesh.Nearest(near, within, -1, out place);
        isOnGround = triangle >= 0;
        if (isOnGround) island = mesh.Islands[triangle];
    }

    /// <summary>From each place on the path the next corner is in plain sight, so this needs no look at the ground.</summary>
    void Follow(GroundPath line, ref int bend, float length)
    {
        while (length > 0 && bend < line.Corners.Count)
        {
            var corner = Ground.Flat(line.Corners[bend]);
            var distance = Vector2.Distance(place, corner);
            if (distance > length)
            {
                place += (corner - place) * (length / distance);
                return;
            }

            place = corner;
            length -= distance;
            bend++;
        }
    }

    void FindWayOn(GroundMesh mesh, bool isNew = false)
    {
        var isOpen = !isNew || path.Status == PathStatus.Complete;
        var from = place;
        for (var i = next; isOpen && i < path.Corners.Count; i++)
        {
            var corner = Ground.Flat(path.Corners[i]);
            isOpen = mesh.Walk(from, corner, island, out _, out _);
            from = corner;
            if (!isNew) break;
        }

        if (isOpen) return;
        ClearPath();
        SetDestination(goal);
    }
}
