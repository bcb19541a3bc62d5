using System.Numerics;
using Clipper2Lib;

namespace Grellix.Engine;

/// <summary>Where one can walk, flat at height 0, and those who walk there.</summary>
public sealed class Ground
{
    const float NarrowestGap = 0.5f;

    const float FarthestEnd = 10;

    /// <summary>What changes is worked out beside the game and counts after so many frames. So the game takes the same course on every machine.</summary>
    const int FramesUntilNew = 20;

    /// <summary>A place that is being set up changes at once: nobody may stand where a house comes.</summary>
    const int FramesOfSettingUp = 30;

    readonly List<GroundShape> shapes = [];
    readonly List<GroundArea> lands = [];
    readonly List<NavAgent> agents = [];
    readonly List<Shapes.Path> ways = [];
    readonly List<Shapes.Shadow> things = [];
    readonly Crowd crowd = new();
    readonly Atom<int> builds = new(0);
    GroundMesh? mesh;
    PathFinder? finder;
    Task<(GroundMesh, PathFinder)>? next;
    int frames, nextFrame;
    bool isStale;

    /// <summary>How often the open ground was worked out.</summary>
    public int Builds => builds.Value;

    /// <summary>How many ways were searched.</summary>
    public long Searches { get; private set; }

    public IReadOnlyList<NavAgent> Agents => agents;

    /// <summary>What is drawn on the ground for people to walk on.</summary>
    public IReadOnlyList<Shapes.Path> Ways => ways;

    /// <summary>What stands there and isn't alive, by its shadow. One may walk through some of it.</summary>
    public IReadOnlyList<Shapes.Shadow> Things => things;

    /// <summary>Rises with each way that comes or goes.</summary>
    public int WaysVersion { get; private set; }

    /// <summary>Whether there is any to walk on.</summary>
    public bool IsThere => Mesh is { IsEmpty: false };

    /// <summary>The nearest walkable point, if there is one that near, measured in three dimensions.</summary>
    public bool Nearest(Vector3 point, float within, out Vector3 hit)
    {
        hit = point;
        var aside = within * within - point.Y * point.Y;
        if (!(aside >= 0) || Mesh is not { } ground || ground.Nearest(Flat(point), MathF.Sqrt(aside), -1, out var nearest) < 0) return false;
        hit = Tall(nearest);
        return true;
    }

    /// <summary>It belongs to a land, though a pond or a house may close it there.</summary>
    public bool IsInland(Vector3 point)
    {
        var place = GroundMesh.ToPoint(Flat(point));
        foreach (var land in lands)
            if (land.Covers(place)) return true;
        return false;
    }

    /// <summary>It belongs to a round land, or to its shore, which is so wide.</summary>
    public bool IsOnRoundLand(Vector3 point, float shore)
    {
        foreach (var land in lands)
            if (land.IsRoundAt(point, shore)) return true;
        return false;
    }

    /// <summary>The piece of ground at a point or beside it, -1 if none is that near. Within a piece one can walk everywhere. Who reads it hears when ways open or close.</summary>
    public int PieceAt(Vector3 point, float within)
    {
        var ground = Mesh;
        _ = builds.Value;
        var triangle = ground?.Nearest(Flat(point), within, -1, out _) ?? -1;
        return triangle < 0 ? -1 : ground!.Islands[triangle];
    }

    /// <summary>The shortest way, or the one that leads as near as one can get. False when an end is too far from any ground.</summary>
    public bool Path(Vector3 from, Vector3 to, GroundPath path)
    {
        path.Clear();
        Searches++;
        if (Mesh is not { } ground) return false;

        var start = ground.Nearest(Flat(from), FarthestEnd, -1, out var first);
        var end = ground.Nearest(Flat(to), FarthestEnd, -1, out var last);
        if (start < 0 || end < 0) return false;

        path.Status = PathStatus.Complete;
        if (ground.Islands[start] != ground.Islands[end])
        {
            path.Status = PathStatus.Partial;
            end = ground.Nearest(last, float.PositiveInfinity, ground.Islands[start], out last);
        }

        finder!.Find(first, start, last, end, path.Corners);
        return true;
    }

    /// <summary>Does the straight line leave the ground?</summary>
    public bool Blocked(Vector3 from, Vector3 to) => Mesh is not { } ground || !ground.Walk(Flat(from), Flat(to), -1, out _, out _);

    /// <summary>Whether something round stands there that keeps walkers no farther from its middle, such as a tree.</summary>
    public bool IsBelowRound(Vector3 point, float widest)
    {
        foreach (var shape in shapes)
            if (shape is GroundBlocker blocker && blocker.RoundReach is > 0 and var reach && reach <= widest && Vector2.DistanceSquared(Flat(blocker.Transform.Position), Flat(point)) < reach * reach) return true;
        return false;
    }

    /// <summary>The edges of the open ground, for those who draw it.</summary>
    public IEnumerable<(Vector3 From, Vector3 To)> Edges()
    {
        if (Mesh is not { } ground) yield break;
        for (var i = 0; i < ground.Triangles.Length; i++)
            if (ground.Neighbours[i] < 0) yield return (Tall(ground.Vertex(i / 3, i % 3)), Tall(ground.Vertex(i / 3, (i + 1) % 3)));
    }

    /// <summary>Takes in what was opened or closed since the last frame, and moves the agents.</summary>
    public void Turn(float dt)
    {
        if (mesh is not null) TakeInChanges();

        if (!(dt > 0) || Mesh is not { } ground) return;
        for (var i = 0; i < agents.Count; i++) agents[i].Move(ground, dt);
        crowd.KeepApart(agents, ground, dt);
        for (var i = 0; i < agents.Count; i++) agents[i].MoveObject();
    }

    /// <summary>Worked out when it is first needed. What changes later is seen some frames after.</summary>
    internal GroundMesh? Mesh
    {
        get
        {
            if (mesh is null && isStale) Build();
            return mesh;
        }
    }

    internal void Add(GroundShape shape)
    {
        shapes.Add(shape);
        if (shape is GroundArea land) lands.Add(land);
        isStale = true;
    }

    internal void Remove(GroundShape shape)
    {
        shapes.RemoveAt(shapes.LastIndexOf(shape));
        if (shape is GroundArea land) lands.Remove(land);
        isStale = true;
        if (lands.Count > 0) return;
        (mesh, finder, next, frames, isStale) = (null, null, null, 0, false);
        builds.Invalidate();
    }

    internal void Add(NavAgent agent) => agents.Add(agent);

    internal void Remove(NavAgent agent) => agents.RemoveAt(agents.LastIndexOf(agent));

    internal void Add(Shapes.GroundMark mark)
    {
        if (mark is Shapes.Shadow thing) things.Add(thing);
        else if (mark is Shapes.Path way)
        {
            ways.Add(way);
            WaysVersion++;
        }
    }

    internal void Remove(Shapes.GroundMark mark)
    {
        if (mark is Shapes.Shadow thing) things.RemoveAt(things.LastIndexOf(thing));
        else if (mark is Shapes.Path way)
        {
            ways.RemoveAt(ways.LastIndexOf(way));
            WaysVersion++;
        }
    }

    internal static Vector2 Flat(Vector3 point) => new(point.X, point.Z);

    internal static Vector3 Tall(Vector2 point) => new(point.X, 0, point.Y);

    void TakeInChanges()
    {
        frames++;
        foreach (var shape in shapes) isStale |= shape.HasSettledElsewhere();
        if (next is not null)
        {
            if (frames < nextFrame) return;
            Use(next.GetAwaiter().GetResult());
            next = null;
        }
        else if (isStale && frames <= FramesOfSettingUp) Build();
        else if (isStale) BuildBeside();
    }

    void BuildBeside()
    {
        if (Outlines() is not var (areas, blocked)) return;
        next = Task.Run(() => WorkOut(areas, blocked));
        nextFrame = frames + FramesUntilNew;
    }

    void Build()
    {
        if (Outlines() is var (areas, blocked)) Use(WorkOut(areas, blocked));
    }

    /// <summary>None without any land.</summary>
    (Paths64 Areas, Paths64 Blocked)? Outlines()
    {
        isStale = false;
        var (areas, blocked) = (new Paths64(), new Paths64());
        foreach (var shape in shapes) shape.AddOutline(shape is GroundArea ? areas : blocked);
        return areas.Count == 0 ? null : (areas, blocked);
    }

    void Use((GroundMesh Mesh, PathFinder Finder) ground)
    {
        (mesh, finder) = ground;
        foreach (var agent in agents) agent.FollowNewGround(mesh);
        builds.Value++;
    }

    static (GroundMesh, PathFinder) WorkOut(Paths64 areas, Paths64 blocked)
    {
        var mesh = KnownGrounds.Get(KnownGrounds.Numbers(areas, blocked), () => new GroundMesh(CloseGaps(Clipper.BooleanOp(ClipType.Difference, areas, blocked, FillRule.NonZero))));
        return (mesh, new PathFinder(mesh));
    }

    /// <summary>Between two things that all but touch there is no way. Walkers would get stuck in it.</summary>
    static Paths64 CloseGaps(Paths64 open)
    {
        var wide = Clipper.InflatePaths(open, -GroundMesh.ToLength(NarrowestGap / 2), JoinType.Miter, EndType.Polygon);
        var kept = Clipper.InflatePaths(wide, GroundMesh.ToLength(NarrowestGap / 2 + 0.01f), JoinType.Miter, EndType.Polygon);
        return Clipper.BooleanOp(ClipType.Intersection, open, kept, FillRule.NonZero);
    }
}
